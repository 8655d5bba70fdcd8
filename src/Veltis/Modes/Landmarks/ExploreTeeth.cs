/*
 * Lets the user switch a tooth between its sets of landmarks, for two managers that can show
 * teeth. The generic landmark manager is served while it is on, and the dental one otherwise. A
 * press is reported, lights its button, changes the subview of that manager and then refreshes the
 * info box. Buttons, enum values and subview names are matched by position, so their orders must
 * agree.
 */
namespace Veltis.Modes;

/// <summary>The info box's four buttons that choose which landmarks a tooth shows.</summary>
[InfoBoxPart(ModeSections.ExploreTeeth, Order = InfoBoxPartAttribute.Header + 3, SizedByMode = true)]
public sealed class ExploreTeeth : InfoBoxSection<ExploreTeeth>
{
    /// <summary>
    /// Empty until Build has run, so the properties below throw before that.
    /// </summary>
    private AnimatedButton[] buttons = [];

    public AnimatedButton standardButton => buttons[(int)DentalDetailsState.Standard];
    public AnimatedButton cuspsButton => buttons[(int)DentalDetailsState.Cusps];
    public AnimatedButton fossaeButton => buttons[(int)DentalDetailsState.Fossae];
    public AnimatedButton surfacesButton => buttons[(int)DentalDetailsState.Surfaces];

    private static DentalDetailsManager Dental => DentalDetailsManager.Required;
    private static GenericLandmarkManager Generic => GenericLandmarkManager.Required;

    public override float GetDesiredHeight() => Data.DesiredHeight;

    /// <summary>
    /// Lights the button from the subview the manager holds, so a change made elsewhere shows here
    /// too.
    /// </summary>
    public override void UpdateFromSelectionChange() => Light(Generic.IsOn ? Generic.Subview : Dental.Subview);

    public void SetToStandardMode() => Light("standard");

    public void SetToCuspsMode() => Light("cusps");

    public void SetToFossaeMode() => Light("fossae");

    public void SetToSurfacesMode() => Light("surfaces");

    public void StandardButtonPressed() => Press(DentalDetailsState.Standard, SetToStandardMode);

    public void CuspsButtonPressed() => Press(DentalDetailsState.Cusps, SetToCuspsMode);

    public void FossaeButtonPressed() => Press(DentalDetailsState.Fossae, SetToFossaeMode);

    public void SurfacesButtonPressed() => Press(DentalDetailsState.Surfaces, SetToSurfacesMode);

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_normal");
        // Must follow the order of SubviewNames, as Zip pairs them by position: "cusps", the
        // second name, gets CuspsButtonPressed and the picture "tooth_cusps".
        Action[] presses = [StandardButtonPressed, CuspsButtonPressed, FossaeButtonPressed, SurfacesButtonPressed];
        buttons = [.. DentalDetailsManager.SubviewNames.Zip(presses, (name, press) =>
            row.AddRowTool("tooth_" + name, "tooth_" + name, press).Reflecting())];
    }

    /// <summary>
    /// A name that is none of the four leaves every button unlit, such as the empty subview of a
    /// generic view that isn't dental.
    /// </summary>
    private void Light(string subview)
    {
        foreach (var (button, name) in buttons.Zip(DentalDetailsManager.SubviewNames)) button.Reflect(name == subview);
    }

    private void Press(DentalDetailsState state, Action setMode)
    {
        // Reports the enum's name, as in "DD: Cusps", while the managers are given the lower-case
        // "cusps". A press in a generic view is reported the same way.
        InfoBox.Report(DentalDetailsManager.Usage, $"DD: {state}");
        setMode();
        string subview = DentalDetailsManager.SubviewNames[(int)state];
        if (Generic.IsOn) Generic.GoToState(subview);
        else Dental.GoToSubview(subview);
        InfoBox.Required.UpdateAfterSelectionChange();
    }
}
