namespace Veltis.Infobox;

/// <summary>
/// The area that unfolds under the main buttons: a definition, a list of diseases, or the text about a view.
/// It is as high as its content, and scrolls where the screen is too low for that.
/// </summary>
[InfoBoxPart("Definitions and Diseases Area", Order = InfoBoxPartAttribute.Definitions)]
public sealed class DefinitionsAndDiseasesControl : InfoBoxSection<DefinitionsAndDiseasesControl>
{
    private const float ListInset = Space.S;

    /// <summary>Some three lines: fewer are not worth scrolling.</summary>
    private const float LeastText = 120;

    /// <summary>A low empty line, so that a muscle's origin, insertion and action can be told apart at a glance.</summary>
    private const string ParagraphGap = "\n<size=9> \n</size>";

    private readonly List<DiseaseRow> nihObjects = [];
    private UiRect textBlock = null!;
    private SceneObject scrollBar = null!;
    private SceneObject? described;

    /// <summary>The reader of a story has tapped a structure, for whose name it was folded away.</summary>
    private bool hasGivenWay;

    public ScrollView scrollRect { get; private set; } = null!;
    public Label definitionText { get; private set; } = null!;
    public AboutThisViewButton AboutThisViewButton { get; private set; } = null!;

    /// <summary>Raised before the area takes its room, so that others can make way.</summary>
    public Signal TakingRoom { get; } = new();

    public IReadOnlyList<DiseaseRow> DiseaseRows => nihObjects;

    /// <summary>A story is being read on a phone: the rows that can wait fold away, to leave room for it and its picture.</summary>
    public static bool StoryNeedsRoom => UniversalAppMaster.IsIPhone()
        && instance is { CurrentState: DefinitionsAndDiseasesExpandedForInfoState, AboutThisViewButton.IsExpanded: true };

    /// <summary>Also while it makes way for the name of a structure.</summary>
    public bool IsStoryRead => AboutThisViewButton.IsExpanded || hasGivenWay;

    /// <summary>There is only the line that unfolds it.</summary>
    public bool HasFoldedStory => CurrentState is DefinitionsAndDiseasesExpandedForInfoState && !AboutThisViewButton.IsExpanded;

    public bool ShowsText => IsOn() && !HasFoldedStory;

    /// <summary>With less room it is of no use.</summary>
    public float LeastHeight => Math.Min(LeastText, GetDesiredHeight());

    private static MainButtonsControl Buttons => MainButtonsControl.Required;

    private UiRect Content => scrollRect.Content!;

    public bool IsOn() => CurrentState is not DefinitionsAndDiseasesNotExpandedState;

    /// <summary>The box is also told of changes that leave the selection as it is.</summary>
    public override void UpdateFromSelectionChange()
    {
        if (hasGivenWay && Selected == null) SetInfoHeaderToggleState(isExpanded: true);
        bool isSame = Selected != null && Selected == described;
        described = Selected;
        UpdateFromSelectionChange(nihNeedsUpdate: isSame);
    }

    /// <param name="nihNeedsUpdate">Keeps the open diseases open and the list where it is.</param>
    public void UpdateFromSelectionChange(bool nihNeedsUpdate)
    {
        bool Wants(AnimatedButton tab) => Buttons.IsOpen() && tab.IsOn();
        bool diseases = Wants(Buttons.diseasesButton), definition = Wants(Buttons.definitionsButton);
        if (InfoBoxModes.HasSubject && diseases) Enter(new DefinitionsAndDiseasesExpandedForDiseasesState(this, nihNeedsUpdate));
        else if (InfoBoxModes.HasSubject && definition) Enter(new DefinitionsAndDiseasesExpandedForDefinitionsState(this));
        else if (Wants(Buttons.infoButton)) Enter(new DefinitionsAndDiseasesExpandedForInfoState(this));
        else if (!diseases && !definition) ChangeState(new DefinitionsAndDiseasesNotExpandedState(this));

        void Enter(State state) => ChangeState(state, skipIfSame: false);
    }

    public override void LanguageChange() => UpdateFromSelectionChange(nihNeedsUpdate: true);

    public void DefinitionsPressed() => Toggle(new DefinitionsAndDiseasesExpandedForDefinitionsState(this));

    public void DiseasesPressed() => Toggle(new DefinitionsAndDiseasesExpandedForDiseasesState(this, nihNeedsUpdate: false));

    /// <summary>A folded story unfolds, also where there was no room for the line that does it.</summary>
    public void InfoPressed()
    {
        if (HasFoldedStory)
        {
            Buttons.infoButton.TurnOn(force: true);
            SetInfoHeaderToggleState(isExpanded: true);
            return;
        }
        AboutThisViewButton.SetArrowState(isExpanded: CurrentState is not DefinitionsAndDiseasesExpandedForInfoState, animate: false);
        hasGivenWay = false;
        Toggle(new DefinitionsAndDiseasesExpandedForInfoState(this));
    }

    /// <summary>The box keeps its width, so only the height has to follow; what the user has opened stays open.</summary>
    public void UpdateFromRotation() => Resize();

    public void Resize()
    {
        if (IsOn()) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    public override float GetDesiredHeight()
    {
        if (!IsOn()) return 0;
        Rect.RebuildLayout();
        return GetTextScrollRectVerticalOffset() + Content.Height;
    }

    /// <summary>A strip that cuts its first line in two is worse than nothing.</summary>
    public float GetAllowedHeight()
    {
        float desired = GetDesiredHeight(), allowed = Math.Clamp(InfoBox.Required.GetRemainingSpace(), 0, desired);
        return allowed < Math.Min(desired, AboutThisViewButton.Height) ? 0 : allowed;
    }

    public bool ShouldScrollingBeDisabled() => GetAllowedHeight() == GetDesiredHeight();

    public void UpdateScrollbar()
    {
        scrollRect.Vertical = !ShouldScrollingBeDisabled();
        scrollBar.SetActive(scrollRect.Vertical);
        if (!scrollRect.Vertical) ScrollTo(0);
    }

    public void UpdateContentWithDefinitions()
    {
        Clear();
        string definition = BoldLabels.Definitions.AddBoldTagsToSpecialText(ReadDefinition());
        ShowText(definition.Replace("\\n", "\n"));
    }

    public void UpdateContentWithDiseases(bool nihNeedsUpdate)
    {
        // By disease, not by place: another language sorts the list another way.
        string[] open = [.. nihObjects.Where(row => nihNeedsUpdate && row.IsOpen).Select(row => row.Item.id)];
        float scrolled = nihNeedsUpdate ? Content.Y : 0;
        Clear();
        foreach (var item in new NIHItemComparer().Sorted((Selected == null ? null : LocalizationManager.Required.readNIH(Selected)) ?? []))
            nihObjects.Add(Content.AddChild("Disease").Object.Add(new DiseaseRow(item, isFirst: nihObjects.Count == 0, FollowRow)));
        Rect.RebuildLayout();
        foreach (var row in nihObjects.Where(row => open.Contains(row.Item.id))) row.SetOpen(true, animate: false);
        ScrollTo(scrolled);
    }

    public void UpdateInfoTextArea()
    {
        Clear();
        ShowHeader(true);
        ShowText(AboutThisViewButton.IsExpanded ? InfoBoxModes.Story?.StoryText ?? "" : "");
    }

    public void SetInfoHeaderToggleState(bool isExpanded)
    {
        hasGivenWay = false;
        AboutThisViewButton.SetArrowState(isExpanded, animate: true);
        if (CurrentState is not DefinitionsAndDiseasesExpandedForInfoState) return;
        UpdateInfoTextArea();
        Resize();
    }

    public void ToggleInfoHeaderState()
    {
        SetInfoHeaderToggleState(!AboutThisViewButton.IsExpanded);
        InfoBox.Report("About View Toggle", AboutThisViewButton.IsExpanded.ToString());
    }

    /// <summary>Takes away whatever content is shown.</summary>
    public void Clear()
    {
        foreach (var row in nihObjects) row.Hidden().Object.Destroy();
        nihObjects.Clear();
        definitionText.Text = "";
        textBlock.Hidden();
        ShowHeader(false);
        ScrollTo(0);
    }

    protected override void Build()
    {
        scrollRect = this.AddList("Scroll View", padding: new Edges(ListInset, 0, ListInset, Space.XS));
        scrollBar = scrollRect.Object.Child("Scroll Bar")!;
        textBlock = Content.AddChild("Text Block").Column(0, new Edges(TextInset - ListInset, Space.XS, TextInset - ListInset, Space.M));
        definitionText = textBlock.AddWords("Definition Text", InfoBoxRoom.BodyText).Set(text => text.LineSpacing = 1.06f);
        AboutThisViewButton = this.AddChild<AboutThisViewButton>("About This View")
            .Dock(Align.Top, AboutThisViewButton.Height, (ListInset, 0));
        AboutThisViewButton.Configure(ToggleInfoHeaderState);
        // On a low screen the story has the place of the name, which whoever taps a structure wants to see.
        SelectionFunctions.Required.selectionEdited.Add(this, () =>
        {
            if (!StoryNeedsRoom || !InfoBoxRoom.IsLow || Selected == null || TimelineManagerFunctions.Required.IsSettingUp) return;
            SetInfoHeaderToggleState(isExpanded: false);
            hasGivenWay = true;
        });
        ForceState(new DefinitionsAndDiseasesNotExpandedState(this));
    }

    private static string? ReadDefinition()
    {
        var landmark = InfoBoxModes.LandmarkView?.Landmark;
        string id = guiMenu.Required.TextIDOf(landmark?.StructureID ?? Selected?.Name ?? "");
        if (id.Contains('@') && StructureManager.structureList.ContainsKey(id[1..])) id = id[1..];
        return LocalizationManager.Required.readDefinition(id, landmark?.DefinitionEntryID);
    }

    private void Toggle(State content) =>
        ChangeState(CurrentState?.GetType() == content.GetType() ? new DefinitionsAndDiseasesNotExpandedState(this) : content);

    private void ShowText(string text)
    {
        textBlock.Object.SetActive(text != "");
        Rect.RebuildLayout();
        string[] paragraphs = text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        definitionText.Text = string.Join(ParagraphGap, paragraphs
            .Select(paragraph => LocalizationManager.Required.ModifyTextBasedOnCurrentLanguage(paragraph, definitionText).text));
    }

    private float GetTextScrollRectVerticalOffset() => AboutThisViewButton.Object.ActiveSelf ? AboutThisViewButton.Height : 0;

    private void ShowHeader(bool shown)
    {
        AboutThisViewButton.Object.SetActive(shown);
        scrollRect.Stretch(new Edges(0, GetTextScrollRectVerticalOffset(), 0, 0));
    }

    private void ScrollTo(float fromTop)
    {
        scrollRect.StopMovement();
        Content.Y = fromTop;
    }

    /// <summary>An explanation that opens below the edge of a full list is brought into view.</summary>
    private void FollowRow(DiseaseRow row)
    {
        Resize();
        if (!row.IsOpen || !scrollRect.Vertical) return;
        float top = -row.Rect.OffsetMax.Y, bottom = top + row.Rect.Height;
        ScrollTo(Math.Min(top, Math.Max(Content.Y, bottom - Data.TargetHeight)));
    }
}
