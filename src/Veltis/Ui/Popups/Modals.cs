namespace Veltis.Ui;

/// <summary>The popups, warning screens and dialogs on screen. While there is one, <see cref="Controls"/> are off.</summary>
public static class Modals
{
    private static readonly List<ModalPanel> backToFront = [];
    private static long keysTakenIn = -1;

    static Modals() => World.OnReset(() =>
    {
        backToFront.Clear();
        keysTakenIn = -1;
    });

    /// <summary>The one that has the pointer and the keyboard.</summary>
    public static ModalPanel? Front => backToFront.Count > 0 ? backToFront[^1] : null;

    internal static void Add(ModalPanel panel)
    {
        Controls.DisableControls(panel);
        backToFront.Remove(panel);
        backToFront.Insert(backToFront.FindLastIndex(other => other.Layer <= panel.Layer) + 1, panel);
        if (Front == panel) UiFocus.Clear();
    }

    internal static void Remove(ModalPanel panel)
    {
        bool wasInFront = Front == panel;
        backToFront.Remove(panel);
        Controls.EnableControls(panel);
        if (wasInFront) Front?.TakeFocus();
    }

    /// <summary>True once a frame, so that the key that removes one panel does not also answer the one behind it.</summary>
    internal static bool ClaimKeys(ModalPanel panel)
    {
        if (Front != panel || keysTakenIn == Clock.Frame) return false;
        keysTakenIn = Clock.Frame;
        return true;
    }
}
