namespace Veltis.Timeline;

/// <summary>
/// Shows the selection alone. Undo stops at the isolation; the way back to what was there is to leave the mode. It is part of the
/// history, and so comes back with a view and goes with it.
/// </summary>
public static class IsolateStructureManager
{
    public static bool IsIsolateModeOn() => HistoryManager.instance is { IsIsolated: true };

    public static void ToggleIsolateMode()
    {
        if (IsIsolateModeOn())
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

    public static void ActivateIsolateMode() => HistoryManager.Required.TrackHistoryFromIsolate();

    /// <param name="resetHistory">False for content that takes the place of what is shown: then nothing is played.</param>
    public static void DeactivateIsolateMode(bool resetHistory)
    {
        if (resetHistory)
            HistoryManager.Required.StopTrackingIsolateHistory();
        else
            CancelIsolateMode();
    }

    public static void CancelIsolateMode() => HistoryManager.Required.DropIsolation();
}
