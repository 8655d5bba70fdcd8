/*
 * Runs the cross section mode, from opening a section to stepping, flipping and leaving.
 * DoCrossSectionStuff and StepTo both end in StartGoing, which replaces any running task with
 * ReadyGoToSlice; that task closes the stack, waits, slides the target slice out and then plays
 * its camera view. currTargetSlice changes at the start of this and currSlice only as the stack is
 * told to move, so the two differ in between. IsAnimating guards the whole passage against steps,
 * flips and input on the model.
 */
namespace Veltis.Modes;

/// <summary>Steps through a stack of slices: the stack comes together, stands a moment, and one slice slides free.</summary>
[MainScenePart]
public sealed partial class CrossSectionManager : Singleton<CrossSectionManager>, IInfoBoxSource, IStagedMode
{
    public const string ScreenName = "Cross Section View";

    /// <summary>How long the stack stands still when it has just come in or come together, and how long the camera then waits.</summary>
    private const float FirstPause = 1.5f, Pause = 0.75f, BeforeCamera = 1;

    private bool crossSectionModeActive, animatingSlices;
    private TaskHandle? going;

    public CrossSection? currentCrossSection { get; private set; }

    /// <summary>The index of the slice that stands free; -1 while the stack is whole.</summary>
    public int currSlice { get; private set; } = -1;

    /// <summary>It runs ahead of <see cref="currSlice"/>, and is what title and counter show.</summary>
    public int currTargetSlice { get; private set; }

    public bool currFlippedBottom { get; private set; } = true;

    bool IMode.IsOn => crossSectionModeActive;
    ModeRank IMode.Rank => ModeRank.Detail;
    string IMode.HelpTopic => "ob_xsections";
    string IMode.ScreenName => ScreenName;
    string IMode.ExitMode => Kind;

    // A saved or shared view knows nothing of how the stack stands.
    ModeTraits IMode.Traits => ModeTraits.ShowsSlices | ModeTraits.OwnView | ModeTraits.NoSexChange | ModeTraits.NoSaving
        | ModeTraits.NoSharing | ModeTraits.NoMultiSelectKey | (IsAnimating() ? ModeTraits.NoHistory : ModeTraits.None);

    string IInfoBoxSource.Title => GetCurrentSliceName();
    VisibilityButtons? IInfoBoxSource.Buttons => VisibilityButtons.Fade;
    InfoBoxTraits IInfoBoxSource.BoxTraits => InfoBoxTraits.HasControls | InfoBoxTraits.NoTrail | InfoBoxTraits.NoDetails;
    Vector2 IStagedMode.Stage => SliceStack.Stage;
    Edges IStagedMode.Covered => CrossSectionSliceViewer.Required.Covered;

    private static SliceStack? Stack => SliceStack.instance;

    public bool IsCrossSectionModeActive() => crossSectionModeActive;

    /// <summary>
    /// Both halves are needed: the flag covers the pauses in which the stack stands still, and
    /// IsMoving covers the final slide, after the flag has been cleared, and a flip, which does not
    /// set it.
    /// </summary>
    public bool IsAnimating() => animatingSlices || Stack is { IsMoving: true };

    public string GetCurrentSliceName() => currentCrossSection?.slices.ElementAtOrDefault(currTargetSlice)?.name ?? "";

    /// <summary>
    /// While the stack is whole, currSlice is -1 and the target stands in, so the counter already
    /// shows where the stack is heading.
    /// </summary>
    public int GetCurrentSliceIndex() => currSlice < 0 ? currTargetSlice : currSlice;

    public int GetCurrentTotalSlices() => currentCrossSection?.slices.Count ?? 0;

    /// <summary>
    /// Null while the stack is whole, since index -1 finds no element; PlayView relies on this.
    /// </summary>
    public CrossSectionSlice? GetCurrentSlice() => currentCrossSection?.slices.ElementAtOrDefault(currSlice);

    public CrossSection? GetCrossSection() => currentCrossSection;

    public string GetFlipName() => (currFlippedBottom ? currentCrossSection?.bottomFlip : currentCrossSection?.topFlip) ?? "";

    public bool IsFlippedBottom() => currFlippedBottom;

    /// <summary>Leaves all other content and opens a cross section at a slice, seen from the bottom unless told otherwise.</summary>
    /// <param name="report">Tells the usage statistics how the user came to it.</param>
    public void DoCrossSectionStuff(CrossSectionObject displayObj, bool flip = true, Action? report = null)
    {
        var section = displayObj.crossSection;
        // SetCrossSection needs at least one slice: with none, Math.Clamp would get a maximum of 0
        // below its minimum of 1 and throw.
        if (section.slices.Count == 0) return;
        // Compared by reference: reopening the same object keeps this mode, while an object from
        // before a language change counts as another section.
        IMode[] kept = section == currentCrossSection ? [this] : [];
        ContentLauncher.Required.Open(new(Open) { Scene = section.id, Keeps = kept, Report = report });

        void Open()
        {
            GenderController.Required.Borrow(section.gender);
            HistoryManager.Required.HaltHistory(false);
            EnterCrossSectionMode();
            ViewLoader.Required.executeCrossSectionView(displayObj);
            SetCrossSection(section, displayObj.sliceNum, flip);
            ContentModes.Changed.Raise();
            guiMenu.Required.GoToScreenAnalytics();
        }
    }

    /// <param name="targetSlice">From 1.</param>
    public void SetCrossSection(CrossSection crossSection, int targetSlice, bool flip = true)
    {
        // Another section starts whole, so ReadyGoToSlice skips the regrouping. For the same
        // section the free slice is remembered and slides back first.
        if (crossSection != currentCrossSection) currSlice = -1;
        (currentCrossSection, currFlippedBottom) = (crossSection, flip);
        // Turns a number from 1 into an index within range: of 8 slices, 0 and 1 give index 0, 3
        // gives 2, and 99 gives 7.
        StartGoing(Math.Clamp(targetSlice, 1, crossSection.slices.Count) - 1);
    }

    public void EnterCrossSectionMode()
    {
        crossSectionModeActive = true;
        ObjectInspectionCamera.Required.LimitRotation(false);
        BottomBarIPhone.instance?.EnterCrossSectionMode(true);
    }

    /// <summary>Ends every movement, and takes the stack away: without its controls it would be of no use.</summary>
    public void LeaveCrossSectionMode()
    {
        // The flag is cleared before the teardown, so a further call, such as one from the scenes'
        // Unloaded event, returns here.
        if (!crossSectionModeActive) return;
        (crossSectionModeActive, currSlice) = (false, -1);
        StopWaitingForAnimationToFinish();
        CrossSectionSliceViewer.Required.Close();
        ObjectInspectionCamera.Required.LimitRotation(false);
        CameraFunctions.Required.CameraStop();
        guiMenu.Required.destroyExtraScenes();
    }

    public void StopWaitingForAnimationToFinish()
    {
        // A stopped task does not reach the line that clears animatingSlices, so it is cleared
        // here; otherwise IsAnimating would stay true and keep steps and model input blocked.
        going?.Stop();
        animatingSlices = false;
    }

    public void PreviousSlice() => StepTo(currSlice - 1);

    public void NextSlice() => StepTo(currSlice + 1);

    public void Flip()
    {
        if (IsAnimating() || currSlice < 0) return;
        // This call also stores the new side in currFlippedBottom, so the viewer below must be
        // told afterwards.
        AnimateSlices(!currFlippedBottom);
        CrossSectionSliceViewer.Required.Flip(currFlippedBottom);
    }

    public void GoToSlice(int i)
    {
        ObjectInspectionCamera.Required.LimitRotation(true);
        AnimateSlices(i);
    }

    public void AnimateSlices(int newSlice) => AnimateSlices(newSlice, currFlippedBottom);

    public void AnimateSlices(bool flippedBottom) => AnimateSlices(currSlice, flippedBottom);

    /// <param name="newSlice">-1 for the whole stack.</param>
    public void AnimateSlices(int newSlice, bool flippedBottom)
    {
        // Nothing happens when both slice and side are unchanged, so a repeated request neither
        // moves the stack nor restarts the history.
        if (currentCrossSection is not { } section || (newSlice, flippedBottom) == (currSlice, currFlippedBottom)) return;
        bool turnsOver = flippedBottom != currFlippedBottom;
        if (newSlice < 0) SceneParent.instance?.StartAnimateGlassBodyIn(0);
        // Move needs the slice that is free now, so it has to run before currSlice is overwritten.
        Stack?.Move(currSlice, newSlice, section.axis, flippedBottom);
        (currSlice, currFlippedBottom) = (newSlice, flippedBottom);
        // A flip or a regrouping plays its view at once. For a slice that slides out,
        // ReadyGoToSlice does so after the BeforeCamera wait.
        if (turnsOver || newSlice < 0) PlayView();
    }

    public void UpdateForGenderChange(string gender) => CrossSectionSliceViewer.Required.UpdateImage();

    void IMode.Leave(bool replay) => LeaveCrossSectionMode();

    InfoBoxState IInfoBoxSource.NewState() => new InfoBoxCrossSectionsState();

    protected override void Wake()
    {
        ContentModes.Register(this);
        UnitLoader.Route("crossSection", this);
        // The condition is a method rather than a value, so the gate can follow the state of the
        // stack without being opened and closed by hand.
        InputGate.Close(this, "slices move", InputKinds.Model, when: IsAnimating);
    }

    protected override void Begin()
    {
        LocalizationManager.Required.languageChangeEvent.Add(this, LanguageChange);
        GenderController.Required.genderChangeEvent.Add(this, UpdateForGenderChange);
        ExtraScenes.Required.Unloaded.Add(this, LeaveCrossSectionMode);
        // The event reports later changes of language; this call does the first load.
        LanguageChange();
    }

    private void StepTo(int index)
    {
        // Back from index 0 asks for -1 and next from the last slice asks for the total; both are
        // dropped here. From a whole stack, where currSlice is -1, next leads to index 0.
        if (!crossSectionModeActive || IsAnimating() || index < 0 || index >= GetCurrentTotalSlices()) return;
        StartGoing(index);
        ContentModes.Changed.Raise();
    }

    private void StartGoing(int index)
    {
        // Two runs at once would both move the stack and set currSlice, so the earlier one is
        // stopped first.
        going?.Stop();
        going = StartTask(ReadyGoToSlice(index));
    }

    /// <summary>
    /// Going from index 2 to 3, the stack closes, stands for 0.75 seconds and lets slice 3 out, and
    /// the camera follows 1 second later. A newly opened section has nothing to close and stands
    /// for 1.5 seconds.
    /// </summary>
    private IEnumerator<Wait> ReadyGoToSlice(int targetSlice)
    {
        (currTargetSlice, animatingSlices) = (targetSlice, true);
        // Kept in a variable because GoToSlice(-1) resets currSlice, and the length of the pause
        // below still depends on it.
        bool regroups = currSlice >= 0;
        if (regroups) GoToSlice(-1);
        // Also passes when there is no stack, so the task cannot hang on a missing scene.
        yield return Wait.Until(() => Stack is not { IsMoving: true });
        yield return Wait.Seconds(regroups ? Pause : FirstPause);
        GoToSlice(targetSlice);
        // From here the stack's own movement decides. Once it rests, the user may step on during
        // the wait below; StartGoing then stops this task, and the camera view of the slice just
        // left is not played.
        animatingSlices = false;
        CrossSectionSliceViewer.Required.OpenBeside();
        yield return Wait.Seconds(BeforeCamera);
        SceneParent.instance?.StartAnimateGlassBodyOut();
        PlayView();
    }

    /// <summary>The history starts anew from it, or a reset would bring back the camera of another slice.</summary>
    private void PlayView()
    {
        // A free slice has one timeline for each side; a whole stack has no current slice and
        // falls back to the section's own.
        string timeline = GetCurrentSlice()?.Timeline(currFlippedBottom) ?? currentCrossSection!.timeline;
        // When the timeline cannot be started, the history stays as it was.
        if (!TimelineManagerFunctions.Required.initTimeline(timeline)) return;
        HistoryManager.Required.Clear();
        HistoryManager.Required.TrackHistoryFromView(timeline);
    }
}

/// <summary>
/// Wraps a section in a view made on the spot, so that ViewLoader can show it like a predefined
/// one; the section's id serves as both the view's id and its scene.
/// </summary>
public static class CrossSectionViews
{
    /// <summary>Shows the whole stack, whose scene is there already.</summary>
    public static bool executeCrossSectionView(this ViewLoader views, CrossSectionObject obj) =>
        views.executeView(new(obj.crossSection.timeline, obj.crossSection.id, obj.crossSection.name)
        {
            scene = obj.crossSection.id,
            originalSize = ViewLoader.DefaultScale,
        });
}
