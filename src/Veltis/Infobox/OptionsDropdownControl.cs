/*
 * A tab and the panel of two toggles that it unfolds. A press reads isPressed to choose between
 * opening and closing the panel, then flips it. A change of selection or mode ends in
 * DetermineActiveState, which resets the tab, closes the panel and takes the tab's height away.
 * The toggles hold the choices themselves; their press handlers only report.
 */
namespace Veltis.Infobox;

/// <summary>The tab that unfolds the options of Select others. They count only while it has a height, and no mode gives it one.</summary>
[InfoBoxPart("Options Dropdown Tab", Order = InfoBoxPartAttribute.Foot + 1)]
public sealed class OptionsDropdownTab : InfoBoxSection<OptionsDropdownTab>
{
    private AnimatedButton button = null!;

    public bool isPressed { get; private set; }

    public bool IsActive() => Data.CurrentHeight > 0;

    /// <summary>
    /// Answers with the height already aimed at, so asking never unfolds the tab: after Hide it is
    /// 0, although DesiredHeight is Metrics.Touch.
    /// </summary>
    public override float GetDesiredHeight() => Data.TargetHeight;

    public override void UpdateFromSelectionChange() => DetermineActiveState(force: false);

    public override void DetermineActiveState(bool force)
    {
        SetToClose();
        OptionsDropdownControl.Required.Close(force);
        Data.Hide();
    }

    /// <summary>
    /// The assignment is also the argument, so flag and button change together. The panel is left
    /// alone; DetermineActiveState closes it separately.
    /// </summary>
    public void SetToClose() => button.Reflect(isPressed = false);

    public void ButtonPressed()
    {
        InfoBox.Report("Selection options");
        if (isPressed) OptionsDropdownControl.Required.CloseFromButton(force: false);
        else OptionsDropdownControl.Required.Open(force: false);
        // Must follow the branch, which needs the old value: false opens the panel, then becomes
        // true.
        button.Reflect(isPressed = !isPressed);
    }

    protected override void Build()
    {
        Data.DesiredHeight = Metrics.Touch;
        button = this.AddRowButton("selection_options", ButtonPressed).Dock(Align.Top, Metrics.Touch).Reflecting();
    }
}

[InfoBoxPart("Options Dropdown Controls", Order = InfoBoxPartAttribute.Foot + 2)]
public sealed class OptionsDropdownControl : FoldingSection<OptionsDropdownControl>
{
    public AnimatedButton sameSystemToggle { get; private set; } = null!;
    public AnimatedButton sameRegionToggle { get; private set; } = null!;

    public bool IsSameSystemOnly() => sameSystemToggle.IsOn();

    public bool IsSameRegionOnly() => sameRegionToggle.IsOn();

    public void SameSystemButtonPressed() => InfoBox.Report("Selection settings", "Selection: Same system");

    public void SameRegionButtonPressed() => InfoBox.Report("Selection settings", "Selection: Same region");

    // The tab closes it.
    public override void UpdateFromSelectionChange() { }

    protected override void Build()
    {
        // One touch height for each of the two rows; a further row needs more, since the section
        // cuts off what does not fit.
        Data.DesiredHeight = 2 * Metrics.Touch;
        var rows = this.AddFill("Options", "content_box_bg_special").Dock(Align.Top, Data.DesiredHeight).Column();
        sameSystemToggle = rows.AddRowButton("same_system", SameSystemButtonPressed).Toggling();
        sameRegionToggle = rows.AddRowButton("same_region", SameRegionButtonPressed).Toggling();
    }
}
