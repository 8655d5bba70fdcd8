namespace Veltis.Infobox;

/// <summary>The bar above the text of a tour stop or slice: it folds that text away, and may link to lab activities on the web.</summary>
public sealed class AboutThisViewButton : UiComponent
{
    public static float Height => InfoBoxRoom.Size(Metrics.Touch, 64);

    private AnimatedButton headerButton = null!, labButton = null!;
    private RotationAnimation arrow = null!;
    private bool wantsLabButton;

    public bool IsExpanded { get; set; }

    /// <summary>While it is unset there is no link.</summary>
    private static string? LabAddress => OutsideLinks.Find(OutsideLinks.LabActivitiesSetting)?.AbsoluteUri;

    public void Configure(Action onClick)
    {
        this.Row(Space.XS);
        headerButton = this.AddPlainButton("Header Button", onClick).Row(Space.XS, (Space.S, 0)).Tall(Height - InfoBoxRoom.Size(Space.S, Space.XS)).GrowWide();
        headerButton.AddText("about_this_view", TextStyle.Strong).OneLine().ShrinksTo(TypeScale.Caption).Filling();
        arrow = headerButton.AddFoldArrow();
        labButton = this.AddButton("lab_activities", LabButtonCallback, ButtonStyle.Link, "link").Tall(Height - InfoBoxRoom.Size(Space.S, Space.XS)).Hidden();
        LocalizationManager.Required.onLanguageChange.Add(this, _ => SetLabButtonState(wantsLabButton));
    }

    public void SetArrowState(bool isExpanded, bool animate)
    {
        IsExpanded = isExpanded;
        arrow.Turn(isExpanded, animate);
    }

    public void InvokeHeaderButtonCallback() => headerButton.button.Clicked.Raise();

    /// <summary>The activities exist in English only.</summary>
    public void SetLabButtonState(bool isOn)
    {
        wantsLabButton = isOn;
        labButton.Object.SetActive(isOn && LocalizationManager.Required.currentLanguage == "en" && LabAddress != null);
    }

    public void LabButtonCallback() => Host.OpenAddress(LabAddress);
}
