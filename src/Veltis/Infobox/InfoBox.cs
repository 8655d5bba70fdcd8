namespace Veltis.Infobox;

/// <summary>
/// The card that says what is selected: a stack of sections, to which it relays changes of the selection and of the mode.
/// Where it stands is the business of <see cref="InfoBoxPositioner"/>.
/// </summary>
public sealed class InfoBox : SingleStateMachine<InfoBox>
{
    public const string HitCategory = "Content Box";

    public const string Path = "universal_assets/prefabs/InfoBox";

    /// <summary>Of the room where the body stands below the box: long texts scroll, so that it stays large enough to know it by.</summary>
    private const float ShareAboveBody = 2 / 3f;

    /// <summary>The same on a phone that lies on its side, where a name of two lines and the buttons need no more.</summary>
    private const float LowShareAboveBody = 0.61f;

    private IInfoBoxSection[] sections = [];
    private bool selectionIsStale, modeIsStale, languageIsStale;
    private Launch? described;
    private (float Share, float CoveredBelow) limits;

    public bool initialized { get; private set; }

    /// <summary>The height that the stack may take.</summary>
    public float MaxHeight { get; set; } = 1300;

    /// <summary>The height that the stack will have once its sections have stopped moving.</summary>
    public float TargetHeight => sections.Sum(section => section.Data.TargetHeight);

    private static InfoBoxPositioner Positioner => InfoBoxPositioner.Required;

    /// <summary>The sections whose height the mode decides.</summary>
    internal List<InfoBoxSectionData> ModeSections { get; } = [];

    public bool StateExists() => CurrentState != null;

    /// <summary>Tells analytics of a press in the box.</summary>
    public static void Report(string action, string? label = null) => PemrodAnalyticsWrapper.doEventHit(HitCategory, action, label);

    /// <summary>The box does this by itself when <see cref="ContentModes.Changed"/> is raised.</summary>
    public void DetermineActiveState()
    {
        var state = InfoBoxModes.NewState();
        var launch = ContentLauncher.instance?.Last;
        state.GoesOn = state.GetType() == CurrentState?.GetType() && ReferenceEquals(launch, described);
        described = launch;
        if (state is InfoBoxMicroanatomyState) Positioner.MoveOffScreen();
        else Place();
        TopHeaderControl.Required.UpdateText();
        ChangeState(state, state.SkipIfSame);
    }

    public void UpdateAfterSelectionChange()
    {
        selectionIsStale = false;
        Place();
        foreach (var section in sections) section.UpdateFromSelectionChange();
        Positioner.ChooseEdge();
    }

    /// <param name="force">Without animation.</param>
    public void UpdateSectionStates(bool force)
    {
        Log.Message("Info Box - UpdateSectionStates");
        foreach (var section in sections) section.DetermineActiveState(force);
    }

    public void UpdateSectionsWithLimitedVariableSpace() => DefinitionsAndDiseasesControl.Required.Resize();

    /// <summary>What the other sections leave for the definitions area; negative when they need more than there is.</summary>
    public float GetRemainingSpace() => MaxHeight - TargetHeight + DefinitionsAndDiseasesControl.Required.Data.TargetHeight;

    public void UpdateFromRotation(bool landscape)
    {
        StopAllTasks();
        MeasureRoom();
        StartTask(WaitThenUpdateSpace());
    }

    protected override void Begin()
    {
        // The others lay themselves out by the visibility buttons, and the definitions take the room that is left.
        sections = [.. Parts.All<InfoBoxPartAttribute>().Select(AddSection).OrderBy(section => section switch
        {
            VisibilityButtonsControl => 0,
            DefinitionsAndDiseasesControl => 2,
            _ => 1,
        })];
        this.AddFill("Outline", "clear").Floating().Stretch().Rounded(Metrics.PanelRadius).Outlined("info_box_outline").Passive();
        CoverWhileAside();
        Rect.RebuildLayout();
        initialized = true;
        UpdateFromRotation(landscape: false);
        ForceState(new InfoBoxStandardViewState());

        OrientationManager.Required.onOrientationChange.Add(this, UpdateFromRotation);
        ScreenRoom.Changed.Add(this, FitIntoRoom);
        SelectionFunctions.Required.selectionChanged.Add(this, () => selectionIsStale = true);
        ContentModes.Changed.Add(this, () => modeIsStale = selectionIsStale = true);
        HistoryManager.Required.replayed.Add(this, () => modeIsStale = true);
        ViewLoader.Required.viewChanged.Add(this, () => modeIsStale = true);
        StructureManager.onLoaded.Add(this, _ => languageIsStale = true);
    }

    // A script selects hundreds of structures in one call; only where it ends is worth describing.
    protected override void LateStep()
    {
        if (languageIsStale)
        {
            languageIsStale = false;
            foreach (var section in sections) section.LanguageChange();
        }
        if (modeIsStale)
        {
            modeIsStale = false;
            DetermineActiveState();
        }
        if (selectionIsStale) UpdateAfterSelectionChange();
        if (limits != Limits()) FitIntoRoom();
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.InfoBox)]
    private static SceneObject Build()
    {
        var frame = new SceneObject("Info Box Frame").AsUi().At(Align.BottomRight).Pivoted(Align.TopRight);
        var card = frame.AddFill("Info Box", "content_box_bg_normal").Rounded(Metrics.PanelRadius).Raised().Masked().Column().FitHeight();
        frame.Object.Add(new InfoBoxPositioner(card.Rect)).FitWidth();
        card.Object.Add<InfoBox>();
        return frame.Object;
    }

    private static void Place()
    {
        if (InfoBoxModes.KeepBoxOnScreen) Positioner.MakeAlwaysAvailable();
        else if (InfoBoxModes.Selected == null) Positioner.MoveOffScreen();
        else Positioner.MoveOnScreen();
    }

    /// <summary>What is cut off can't be read, so a press on it means the box and not what lies there.</summary>
    private void CoverWhileAside()
    {
        var cover = this.AddFill("Fetch Back", "clear").Floating().Dock(Align.Left, 0).OnClick(TopHeaderControl.Required.OnButtonPressed).Hidden();
        Positioner.moved.Add(this, _ =>
        {
            cover.Object.SetActive(Positioner.IsAside);
            // No wider than what is in sight, where the keyboard looks for it.
            cover.Rect.Wide(Math.Max(0, Positioner.GetOffScreenPosition() - Positioner.Rect.X));
        });
    }

    private IInfoBoxSection AddSection(Part<InfoBoxPartAttribute> part)
    {
        var section = (IInfoBoxSection)this.AddChild(part.Mark.Key).Object.Add(part.Create<Component>());
        if (part.Mark.SizedByMode) ModeSections.Add(section.Data);
        return section;
    }

    /// <summary>
    /// The share of the room that the box may take, and what stands below the body on an upright phone, such as the picture of a slice.
    /// </summary>
    private static (float Share, float CoveredBelow) Limits()
    {
        var mode = ContentModes.First<IStagedMode>();
        return (!Positioner.LeavesRoomOnlyBelow(mode) ? 1 : InfoBoxRoom.IsLow ? LowShareAboveBody : ShareAboveBody,
            mode != null && Positioner.StandsAboveBody ? Math.Max(0, mode.Covered.Bottom - ScreenRoom.Taken.Bottom) : 0);
    }

    private void MeasureRoom()
    {
        limits = Limits();
        MaxHeight = limits.Share * (InfoBoxRoom.Height - limits.CoveredBelow) - 2 * InfoBoxRoom.Margin;
    }

    // The bars round the box lay themselves out for the same change.
    private IEnumerator<Wait> WaitThenUpdateSpace()
    {
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        FitIntoRoom();
    }

    private void FitIntoRoom()
    {
        MeasureRoom();
        Positioner.FitWidth();
        Positioner.UpdateFromRotation(Screen.IsLandscape);
        VisibilityButtonsControl.Required.Resize();
        SelectedObjectInfoControl.Required.Resize();
        DefinitionsAndDiseasesControl.Required.UpdateFromRotation();
    }
}
