namespace Veltis.Timeline;

/// <summary>Shows the selection alone. Undo stops at the isolation; the way back to what was there is to leave the mode.</summary>
public static class IsolateStructureManager
{
    private static bool isolateModeOn;

    static IsolateStructureManager() => World.OnReset(CancelIsolateMode);

    /// <summary>
    /// Leaving loses what was done meanwhile, so the user is asked: on "ok" call <see cref="DeactivateIsolateMode"/>
    /// with true.
    /// </summary>
    public static Signal exitRequested { get; } = new();

    public static bool IsIsolateModeOn() => isolateModeOn;

    public static void ToggleIsolateMode()
    {
        if (isolateModeOn)
            exitRequested.Raise();
        else
            ActivateIsolateMode();
    }

    public static void ActivateIsolateMode()
    {
        isolateModeOn = true;
        HistoryManager.Required.TrackHistoryFromIsolate();
    }

    /// <param name="resetHistory">False for callers that are about to play another view.</param>
    public static void DeactivateIsolateMode(bool resetHistory)
    {
        if (resetHistory)
            HistoryManager.Required.StopTrackingIsolateHistory();
        isolateModeOn = false;
    }

    public static void CancelIsolateMode() => isolateModeOn = false;
}
