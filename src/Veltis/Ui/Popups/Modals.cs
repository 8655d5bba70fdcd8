namespace Veltis.Ui;

/// <summary>The popups, warning screens and dialogs on screen. While there is one, the scene takes no input.</summary>
public static class Modals
{
    private static readonly List<ModalPanel> backToFront = [];
    private static bool owesControls;
    private static long keysTakenIn = -1;

    static Modals() => World.OnReset(() =>
    {
        backToFront.Clear();
        (owesControls, keysTakenIn) = (false, -1);
    });

    /// <summary>The one that has the pointer and the keyboard.</summary>
    public static ModalPanel? Front => backToFront.Count > 0 ? backToFront[^1] : null;

    internal static void Add(ModalPanel panel)
    {
        backToFront.Remove(panel);
        backToFront.Insert(backToFront.FindLastIndex(other => other.Layer <= panel.Layer) + 1, panel);
        owesControls |= Controls.AreControlsEnabled();
        Controls.DisableControls();
        if (Front == panel) UiFocus.Clear();
    }

    /// <param name="enableControls">What becomes of scene input once the last one has gone; null for how it was found.</param>
    internal static void Remove(ModalPanel panel, bool? enableControls)
    {
        bool wasInFront = Front == panel;
        if (!backToFront.Remove(panel)) return;
        owesControls = enableControls ?? owesControls;
        if (Front is { } next)
        {
            if (wasInFront) next.TakeFocus();
            return;
        }
        if (owesControls) Controls.EnableControls();
        owesControls = false;
    }

    /// <summary>True once a frame, so that the key that removes one panel does not also answer the one behind it.</summary>
    internal static bool ClaimKeys(ModalPanel panel)
    {
        if (Front != panel || keysTakenIn == Clock.Frame) return false;
        keysTakenIn = Clock.Frame;
        return true;
    }
}
