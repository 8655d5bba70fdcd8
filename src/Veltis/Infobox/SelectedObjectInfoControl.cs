namespace Veltis.Infobox;

/// <summary>Names what is selected, in the user's language and in Latin, and says what it is a part of.</summary>
[InfoBoxPart("SelectedObjectInfo", Order = InfoBoxPartAttribute.Names)]
public sealed partial class SelectedObjectInfoControl : InfoBoxSection<SelectedObjectInfoControl>
{
    /// <summary>Of a lesson's box with all its buttons.</summary>
    private const float HeightWithGroups = 470;

    private UiRect content = null!;
    private bool hasMadeWay, groupsMakeWay;

    public Label primaryText { get; private set; } = null!;
    public Label latinText { get; private set; } = null!;
    public Label landmarkDetailsText { get; private set; } = null!;

    public bool IsActive() => CurrentState is not SelectedObjectInfoOffState;

    public bool IsOpen() => CurrentState is SelectedObjectInfoBreadcrumbOpenState;

    /// <summary>Whether the mode lets the user climb to the groups of a structure.</summary>
    public static bool ShouldBeNormalView() =>
        !InfoBoxModes.Has(InfoBoxTraits.PicksLandmarks | InfoBoxTraits.HidesNames | InfoBoxTraits.NoTrail);

    public override void UpdateFromSelectionChange()
    {
        if (!InfoBoxModes.Has(InfoBoxTraits.HidesNames)) RadiusBlaster.ResetRadiusBlast();
        bool hasName = Selected != null || InfoBoxModes.InLandmarkView;
        if (InfoBoxModes.Has(InfoBoxTraits.HidesNames) || (!hasName && InfoBoxModes.KeepBoxOnScreen))
        {
            wasOpen |= IsOpen();
            ChangeState(new SelectedObjectInfoOffState(this));
        }
        // Otherwise a box with nothing to name is on its way out, and leaves as it is.
        else if (hasName)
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
        if (IsOpen() && Selected != null) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    /// <summary>A low screen has room for the name or for a story, not for both; a definition gets that of the groups.</summary>
    internal void MakeWayForText()
    {
        bool leaves = InfoBoxRoom.IsLow && DefinitionsAndDiseasesControl.StoryNeedsRoom;
        bool hidesGroups = InfoBoxRoom.IsLow && !IsOpen()
            && (DefinitionsAndDiseasesControl.Required.ShowsText || InfoBoxModes.InStory || InfoBox.Required.MaxHeight < HeightWithGroups);
        if ((leaves, hidesGroups) == (hasMadeWay, groupsMakeWay)) return;
        (hasMadeWay, groupsMakeWay) = (leaves, hidesGroups);
        UpdateBreadcrumbTrailAvailability();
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
        breadcrumbButton.Column(2, (TextInset, InfoBoxRoom.Size(Space.M, Space.S))).Get<Box>()!.Rounded(0);
        primaryText = breadcrumbButton.AddWords("Name", TextStyle.Title with { Size = InfoBoxRoom.Size(40, 34) })
            .ShrinksTo(TypeScale.Caption);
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

    private void ShowTexts(string name, string? latin, string? details)
    {
        (primaryText.Text, latinText.Text) = (BoldLabels.Heading(name), latin ?? "");
        landmarkDetailsText.Text = BoldLabels.Landmarks.AddBoldTagsToSpecialText(details);
        latinText.Object.SetActive(LatinNames.AddsTo(name, latin));
        landmarkDetailsText.Object.SetActive(landmarkDetailsText.Text != "");
    }
}
