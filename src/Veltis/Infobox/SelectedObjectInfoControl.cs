namespace Veltis.Infobox;

/// <summary>Names what is selected, in the user's language and in Latin, and says what it is a part of.</summary>
[InfoBoxPart("SelectedObjectInfo", Order = InfoBoxPartAttribute.Names)]
public sealed partial class SelectedObjectInfoControl : InfoBoxSection<SelectedObjectInfoControl>
{
    /// <summary>Of a lesson's box with all its buttons.</summary>
    private const float HeightWithGroups = 470;

    /// <summary>A box that may not grow higher has no room for large names.</summary>
    private const float LeastRoom = 600;

    private const int TightName = 30;
    private const float NameGap = 2;

    private UiRect content = null!;
    private bool hasMadeWay, groupsMakeWay, latinMakesWay;

    public Label primaryText { get; private set; } = null!;
    public Label latinText { get; private set; } = null!;
    public Label landmarkDetailsText { get; private set; } = null!;

    private static bool IsTight => InfoBoxRoom.IsLow || InfoBox.Required.MaxHeight < LeastRoom;

    private static bool HasName => Selected != null || InfoBoxModes.InLandmarkView;

    public bool IsActive() => CurrentState is not SelectedObjectInfoOffState;

    public bool IsOpen() => CurrentState is SelectedObjectInfoBreadcrumbOpenState;

    /// <summary>Whether the mode lets the user climb to the groups of a structure.</summary>
    public static bool ShouldBeNormalView() =>
        !InfoBoxModes.Has(InfoBoxTraits.PicksLandmarks | InfoBoxTraits.HidesNames | InfoBoxTraits.NoTrail);

    public override void UpdateFromSelectionChange()
    {
        if (!InfoBoxModes.Has(InfoBoxTraits.HidesNames)) RadiusBlaster.ResetRadiusBlast();
        if (InfoBoxModes.Has(InfoBoxTraits.HidesNames) || (!HasName && InfoBoxModes.KeepBoxOnScreen))
        {
            wasOpen |= IsOpen();
            ChangeState(new SelectedObjectInfoOffState(this));
        }
        // Otherwise a box with nothing to name is on its way out, and leaves as it is.
        else if (HasName)
        {
            UpdateText();
            ChangeState(StateForSubject(), skipIfSame: false);
        }
    }

    public void UpdateText()
    {
        if (InfoBoxModes.InLandmarkView)
        {
            var landmark = InfoBoxModes.LandmarkView?.Landmark;
            ShowTexts(landmark?.Name ?? LocalizationManager.Text(InfoBoxModes.LandmarkView?.BlankSelectionTextID ?? "selectlandmark"),
                landmark?.Latin, landmark?.Text);
        }
        else if (Selected is { } selected) ShowTexts(NameOf(selected), LatinNameOf(selected), null);
    }

    public override float GetDesiredHeight()
    {
        if (!IsActive() || hasMadeWay || (SelectionFunctions.Required.SelectedObjects.Count == 0 && !InfoBoxModes.InLandmarkView)) return 0;
        content.RebuildLayout();
        float nameHeight = breadcrumbButton.Rect.Height;
        return nameHeight + (IsOpen() ? TrailHeight(nameHeight) : 0);
    }

    /// <summary>Follows a change of the room that the box has.</summary>
    public void Resize()
    {
        SetTight(IsTight);
        if (HasName) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    /// <summary>
    /// A low screen has room for the name or for a story, not for both. A definition gets that of the groups, and where this is not
    /// enough that of the Latin name, too.
    /// </summary>
    internal void MakeWayForText()
    {
        bool leaves = InfoBoxRoom.IsLow && DefinitionsAndDiseasesControl.StoryNeedsRoom;
        bool hidesGroups = InfoBoxRoom.IsLow && !IsOpen()
            && (DefinitionsAndDiseasesControl.Required.ShowsText || InfoBoxModes.InStory || InfoBox.Required.MaxHeight < HeightWithGroups);
        var before = (hasMadeWay, groupsMakeWay, latinMakesWay);
        (hasMadeWay, groupsMakeWay) = (leaves, hidesGroups);
        if (groupsMakeWay != before.groupsMakeWay) UpdateBreadcrumbTrailAvailability();
        latinMakesWay = IsTight && LatinTakesRoom();
        if (before == (hasMadeWay, groupsMakeWay, latinMakesWay)) return;
        ShowLatin();
        ((InfoBoxSectionState)CurrentState!).Resize();
    }

    /// <summary>The name in the object's record, or else the label in its own name.</summary>
    internal static string NameOf(SceneObject obj) =>
        StructureManager.GetStructureName(guiMenu.Required.TextIDOf(obj.Name)) is { Length: > 0 } name ? name : obj.Name.Split('#')[0];

    protected override void Build()
    {
        content = this.AddChild("Content").Dock(Align.Top, 0).Column().FitHeight();
        var style = ButtonStyle.Link with { Ground = StateColors.Same("clear") };
        breadcrumbButton = content.AddPlainButton("Breadcrumb Button", BreadcrumbToggleButtonPressed, style).Reflecting();
        breadcrumbButton.Get<Box>()!.Rounded(0);
        primaryText = breadcrumbButton.AddWords("Name", TextStyle.Title).ShrinksTo(TypeScale.Caption);
        SetTight(IsTight);
        latinText = breadcrumbButton.AddLatin("Latin Name", InfoBoxRoom.BodyText.Size);
        landmarkDetailsText = breadcrumbButton.AddWords("Landmark Details", InfoBoxRoom.BodyText);
        BuildTrail();
        ForceState(new SelectedObjectInfoBreadcrumbNormalState(this));
    }

    private static string? LatinNameOf(SceneObject obj) =>
        StructureManager.GetStructureLatinName(guiMenu.Required.TextIDOf(obj.Name)) is { Length: > 0 } latin
            ? latin
            : StructureManager.structureList.GetValueOrDefault(guiMenu.Required.RecordIDOf(obj.Name))?.fields.latinName;

    private State StateForSubject()
    {
        if (!ShouldBeNormalView()) return new SelectedObjectInfoBreadcrumbTextOnlyState(this);
        bool reopens = (wasOpen || IsOpen()) && IsTrailAvailable();
        wasOpen = false;
        return reopens ? new SelectedObjectInfoBreadcrumbOpenState(this) : new SelectedObjectInfoBreadcrumbNormalState(this);
    }

    /// <summary>Or a long name would leave no room for a text and the buttons.</summary>
    private void SetTight(bool isTight)
    {
        breadcrumbButton.Column(NameGap, (TextInset, isTight ? Space.XS : InfoBoxRoom.Size(Space.M, Space.S)));
        primaryText.FontSize = isTight ? TightName : InfoBoxRoom.Size(40, 34);
    }

    /// <summary>Without the Latin name there would be enough for a text, for the line that unfolds a story, or for the buttons.</summary>
    private bool LatinTakesRoom()
    {
        var area = DefinitionsAndDiseasesControl.Required;
        float latin = latinText.Text == "" ? 0 : latinText.PreferredHeight + NameGap;
        float growth = GetDesiredHeight() - Data.TargetHeight - (latinMakesWay ? 0 : latin);
        bool Lacks(float height) => VisibilityButtonsControl.instance?.LacksRoom(height + growth) == true;
        return Lacks(latin + (area.ShowsText ? area.LeastHeight : 0)) || Lacks(latin + area.LeastHeight) && !Lacks(area.LeastHeight);
    }

    private void ShowLatin() => latinText.Object.SetActive(latinText.Text != "" && !latinMakesWay);

    private void ShowTexts(string name, string? latin, string? details)
    {
        (primaryText.Text, latinText.Text) = (BoldLabels.Heading(name), LatinNames.AddsTo(name, latin) ? latin! : "");
        landmarkDetailsText.Text = BoldLabels.Landmarks.AddBoldTagsToSpecialText(details);
        ShowLatin();
        landmarkDetailsText.Object.SetActive(landmarkDetailsText.Text != "");
    }
}
