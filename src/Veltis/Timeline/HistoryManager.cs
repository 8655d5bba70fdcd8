namespace Veltis.Timeline;

/// <summary>
/// Undo, redo and refresh. The history is a stack of bases: the view that was opened, and above it
/// the jumps into extra scenes and the isolations made since. Each has its own steps.
/// </summary>
[MainScenePart]
public sealed partial class HistoryManager : Singleton<HistoryManager>
{
    private readonly List<HistoryObject> histories = [];
    private int _currentHistory;
    private bool shouldHaltHistory;

    /// <summary>Raised whenever undo or redo may have become available or unavailable.</summary>
    public Signal historyChanged { get; } = new();

    /// <summary>Raised after a step has been played again.</summary>
    public Signal replayed { get; } = new();

    public HistoryObject? currentHistory => histories.ElementAtOrDefault(_currentHistory);

    /// <summary>The selection is shown alone, and the base below has what was there before.</summary>
    public bool IsIsolated => histories.Exists(static history => history.IsFromIsolate);

    /// <summary>The base that takes steps and can be stepped through: none while the history is halted.</summary>
    private HistoryObject? LiveHistory => shouldHaltHistory ? null : currentHistory;

    private bool HasLaterBase => _currentHistory < histories.Count - 1;

    public void HaltHistory(bool val)
    {
        shouldHaltHistory = val;
        UpdateHistoryButtons();
    }

    public bool IsHistoryHalted() => shouldHaltHistory;

    public bool ShouldUndoBeAvailable() => LiveHistory?.ShouldUndoBeAvailable() == true;

    public bool ShouldRedoBeAvailable() => LiveHistory is { } history && (HasLaterBase || history.ShouldRedoBeAvailable());

    public void UpdateHistoryButtons() => historyChanged.Raise();

    public void Clear(bool force = false)
    {
        if (force || !shouldHaltHistory)
            histories.Clear();
    }

    public void Undo()
    {
        // A move that is under way is the last thing that the user did.
        CameraFunctions.Required.ReportCentering();
        if (LiveHistory is not { } history || !history.ShouldUndoBeAvailable())
            return;

        if (history.currentAction >= 0)
            history.GoToPreviousAction();
        else if (_currentHistory > 0)
            CrossToBase(_currentHistory - 1);
        NotifyReplayed();
    }

    public void Redo()
    {
        if (LiveHistory is not { } history || !ShouldRedoBeAvailable())
            return;

        if (history.ShouldRedoBeAvailable())
            history.GoToNextAction();
        else
            CrossToBase(_currentHistory + 1);
        NotifyReplayed();
    }

    /// <summary>Returns to the view as it was opened and forgets its steps.</summary>
    public void Refresh()
    {
        if (shouldHaltHistory)
            return;

        while (_currentHistory > 0 && currentHistory is { IsFromGoTo: true })
            _currentHistory--;
        if (currentHistory is not { } history)
        {
            Log.Warning("Trying to refresh history when there is no history to be refreshed.");
            return;
        }

        history.GoToOriginalAction();
        history.Clear();
        NotifyReplayed();
    }

    public string GetCurrentTimeline(bool shouldIgnoreSelection = false, bool useOriginalCameraAngle = false) =>
        GetCurrentScript(shouldIgnoreSelection, useOriginalCameraAngle).ToString();

    public TimelineScript GetCurrentScript(bool shouldIgnoreSelection = false, bool useOriginalCameraAngle = false) =>
        currentHistory?.GenerateCurrentTimeline(shouldIgnoreSelection, useOriginalCameraAngle) ?? TimelineScript.Empty;

    public string GetOriginalTimeline() => currentHistory?.GenerateTimelineAtAction(-1, requireOriginalCameraAction: true).ToString() ?? "";

    public string GetCurrentScene() => currentHistory?.baseScene ?? "";

    public string GetCurrentGender() => currentHistory?.baseGender ?? "";

    public string SaveCurrentActionTimelineForEasyLoad() => currentHistory?.SaveCurrentActionTimelineForEasyLoad().ToString() ?? "";

    /// <summary>Plays the current step again, for coming back from a view that halted the history. Returns the script played.</summary>
    public string GoToCurrentAction(bool ignoreARRotation = false, bool returnFromGALView = false, bool useOriginalCameraAngle = false)
    {
        if (currentHistory is not { } history)
            return "";

        var options = new TimelineOptions { KeepsRigRotation = ignoreARRotation || returnFromGALView, FollowsLabTable = returnFromGALView };
        string script = history.GoToCurrentAction(useOriginalCameraAngle, options).ToString();
        NotifyReplayed();
        return script;
    }

    private void CrossToBase(int index)
    {
        currentHistory!.SaveCurrentActionTimelineForEasyLoad();
        _currentHistory = index;
        currentHistory.GoToCurrentAction();
    }

    private void NotifyReplayed()
    {
        UpdateHistoryButtons();
        replayed.Raise();
    }
}
