namespace Veltis.Startup;

// Keeps the record up to date. Nobody reports to it: when something has changed and come to rest, it asks what is on screen and writes a
// whole new record, so no field can be left over from an earlier place.
public sealed partial class SaveStateManager
{
    private const float SecondsAtRest = 0.3f;
    private const int LongestSearch = 200;

    private (CameraPose Pose, int Place, SlidingScreen? Front) seen;
    private double? changedAt;

    /// <summary>Writes the record now, if anything has changed.</summary>
    public void Record()
    {
        if (changedAt == null || !loaded || ExtraScenes.Required.IsLoading) return;
        changedAt = null;
        var place = MenuStateManager.Instance.CurrentMenuState;
        state = new();
        state.SaveMainMenuChange(place.ID);
        state.SaveScrollChange(place.LastScrollPosition, Menu.rememberedState.openContainers);
        Describe(state);
        state.Save();
    }

    protected override void Begin()
    {
        if (Arrival.AsUser) StartTask(Watch());
    }

    private static void Describe(SaveState record)
    {
        var (mode, search) = (ContentModes.Naming.OfType<IResumedMode>().FirstOrDefault(), SearchScreen.Required);
        bool isSearching = search.IsUp;
        bool isInMenus = isSearching || Menu.IsMainMenuOpen;
        if (mode != null && (!isInMenus || ContentLauncher.Required.Last is { OverMenu: true })) mode.Remember(record);
        else if (isSearching) record.SaveSearchChange(search.queryField.Text is { Length: > 0 } term ? term : EmptySearch);
        else if (!isInMenus && !ContentModes.Has(ModeTraits.OwnView))
        {
            record.SaveViewChange();
            // The info box finds the title of a shipped view by it.
            record.contentSettings = ViewLoader.Required.quickviewsID;
            HistoryManager.Required.Remember(record);
            record.framing = CameraFunctions.Required.Framing.ToString();
        }
    }

    private void NoteChange() => changedAt = Clock.Time;

    private IEnumerator<Wait> Watch()
    {
        yield return Wait.Until(IsLoaded);
        foreach (var signal in (Signal[])
            [ContentModes.Changed, HistoryManager.Required.historyChanged, SelectionFunctions.Required.selectionChanged])
            signal.Add(this, NoteChange);
        GenderController.Required.genderChangeEvent.Add(this, _ => NoteChange());
        Menu.menuStateChanged.Add(this, _ => NoteChange());
        Menu.scrollChanged.Add(this, _ => NoteChange());
        SearchScreen.Required.queryField.ValueChanged.Add(this, _ => NoteChange());
        ContentLauncher.Required.Opened.Add(this, NoteChange);
        guiMenu.Required.viewOpened.Add(this, _ => NoteChange());
        Host.Paused.Add(this, RecordBeforePause);
        while (true)
        {
            Look();
            if (Clock.Time - changedAt >= SecondsAtRest) Record();
            yield return Wait.NextFrame;
        }
    }

    private void Look()
    {
        var now = (ObjectInspectionCamera.Required.Pose, ContentModes.First<IResumedMode>()?.Place ?? 0, SlidingScreens.Front);
        // Any press may have set something that only its mode knows of, such as a switch of the beating heart.
        if (now != seen || Inputs.WentUp(MouseButton.Left) || Inputs.Touches.Count > 0) NoteChange();
        seen = now;
    }

    private void RecordBeforePause(bool paused)
    {
        if (!paused) return;
        NoteChange();
        Record();
    }

    [ResumeStep(SaveState.PlainView)]
    private static bool ResumeView(SaveState saved)
    {
        return guiMenu.Required.OpenForeignView(saved.ViewBehindIsolation ?? saved.View, saved.gender, saved.scene,
            () => HistoryManager.Required.Recall(saved), saved.contentSettings, saved.framing);
    }
}
