namespace Veltis.Timeline;

/// <summary>Shows the selection alone. Undo stops at the isolation; the way back to what was there is to leave the mode.</summary>
public static class IsolateStructureManager
{
    private static bool isolateModeOn;

    static IsolateStructureManager() => World.OnReset(CancelIsolateMode);

    public static bool IsIsolateModeOn() => isolateModeOn;

    public static void ToggleIsolateMode()
    {
        if (isolateModeOn)
            PopupManager.Required.OpenIsolateWarningPopupWindow();
        else
            ActivateIsolateMode();
    }

    /// <summary>Leaving loses what was done meanwhile, so the user is asked.</summary>
    public static void OpenIsolateWarningPopupWindow(this PopupManager popups)
    {
        var leave = new PopupAnswer("ok", _ => DeactivateIsolateMode(resetHistory: true));
        popups.Open(new(PopupID.IsolateWarning, "isolatemode")
        {
            BodyTextID = "exitisolatewarning",
            Buttons = [new("cancel"), leave with { Highlighted = true, Ending = PopupEnding.Vanishes }],
        });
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
