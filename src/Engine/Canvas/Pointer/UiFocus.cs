namespace Engine.Canvas;

/// <summary>The one control that is selected. A press anywhere else ends its selection.</summary>
public static class UiFocus
{
    public static Selectable? Selected { get; private set; }

    public static void Select(Selectable? control)
    {
        if (control == Selected) return;
        var before = Selected;
        Selected = control;
        before?.NoteFocus(false);
        // The control that lost the focus may have passed it on already.
        if (Selected == control) control?.NoteFocus(true);
    }

    public static void Clear() => Select(null);
}
