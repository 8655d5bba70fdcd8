namespace Engine.Input;

/// <summary>
/// The input of the current frame, built from events only. Events that would hide a change of the same frame wait for the
/// next one, so a key that goes down and up between two frames still gives one down frame and then one up frame.
/// </summary>
public static class Inputs
{
    private static readonly Queue<InputEvent> queue = [];
    private static readonly List<Typing> typed = [];
    private static readonly HashSet<Key> physicallyHeld = [];
    private static ButtonStates keys = new(), buttons = new();
    private static TouchList touches = new();

    static Inputs() => World.OnReset(() =>
    {
        queue.Clear();
        typed.Clear();
        physicallyHeld.Clear();
        (keys, buttons, touches) = (new(), new(), new());
        MousePosition = MouseDelta = Wheel = Vector2.Zero;
        MouseInside = TextFocus = false;
    });

    /// <summary>Framebuffer pixels from the bottom left.</summary>
    public static Vector2 MousePosition { get; private set; }

    public static Vector2 MouseDelta { get; private set; }

    /// <summary>False until the mouse has been seen over the window, and after it left.</summary>
    public static bool MouseInside { get; private set; }

    /// <summary>Notches turned in this frame; y is positive away from the user.</summary>
    public static Vector2 Wheel { get; private set; }

    /// <summary>Fingers and the pen. Walk it by index: an enumerator would allocate.</summary>
    public static IReadOnlyList<Touch> Touches => touches.All;

    /// <summary>Set by the focused text field. Meanwhile every key but Escape goes to <see cref="Typed"/> alone.</summary>
    public static bool TextFocus { get; set; }

    /// <summary>What this frame brought for the focused text field, in order.</summary>
    public static IReadOnlyList<Typing> Typed => typed;

    /// <summary>Known also while a text field has the focus.</summary>
    public static KeyModifiers Modifiers =>
        Modifier(Key.LeftShift, Key.RightShift, KeyModifiers.Shift) | Modifier(Key.LeftControl, Key.RightControl, KeyModifiers.Control)
        | Modifier(Key.LeftAlt, Key.RightAlt, KeyModifiers.Alt) | Modifier(Key.LeftCommand, Key.RightCommand, KeyModifiers.Command);

    public static bool AnyButtonHeld => buttons.AnyHeld;

    /// <summary>Events are still waiting for a later frame.</summary>
    public static bool HasBacklog => queue.Count > 0;

    public static bool IsHeld(Key key) => keys.IsHeld((int)key);
    public static bool WentDown(Key key) => keys.WentDown((int)key);
    public static bool WentUp(Key key) => keys.WentUp((int)key);
    public static bool IsHeld(MouseButton button) => buttons.IsHeld((int)button);
    public static bool WentDown(MouseButton button) => buttons.WentDown((int)button);
    public static bool WentUp(MouseButton button) => buttons.WentUp((int)button);

    public static void Post(InputEvent e) => queue.Enqueue(e);

    internal static void TakeSnapshot()
    {
        keys.NextFrame();
        buttons.NextFrame();
        touches.NextFrame();
        typed.Clear();
        MouseDelta = Wheel = Vector2.Zero;
        while (queue.TryPeek(out var next) && TryApply(next)) queue.Dequeue();
    }

    private static bool TryApply(InputEvent next)
    {
        // A press or release stays where it happened, and may move the focus: whatever follows it waits for the next frame.
        if (buttons.AnyChanged && next is not MouseButtonEvent) return false;
        switch (next)
        {
            case KeyEvent e: return TryApplyKey(e);
            case TouchEvent e: return touches.TryApply(e);
            case MouseButtonEvent e:
                // The way to a press is no part of the drag that starts with it.
                if (e.Down && MouseDelta != Vector2.Zero) return false;
                return buttons.TrySet((int)e.Button, e.Down);
            case FocusLostEvent: return TryReleaseAll();
            case MouseMoveEvent e:
                if (MouseInside || buttons.AnyHeld) MouseDelta += e.Position - MousePosition;
                (MousePosition, MouseInside) = (e.Position, true);
                break;
            case MouseLeftEvent: MouseInside = false; break;
            case WheelEvent e: Wheel += e.Notches; break;
            case TextEvent e when TextFocus: typed.Add(new(Text: e.Text)); break;
            case CompositionEvent e when TextFocus: typed.Add(new(Composition: e.Text, Caret: e.Caret)); break;
        }
        return true;
    }

    private static bool TryApplyKey(KeyEvent e)
    {
        // What is held with a key counts in the key's own frame, though a quick hand has let go of Control by then.
        if (!e.Down && keys.AnyWentDown) return false;
        bool forScene = !e.Down || (!e.IsRepeat && (!TextFocus || e.Key == Key.Escape));
        if (forScene && !keys.TrySet((int)e.Key, e.Down)) return false;
        if (e.Down) physicallyHeld.Add(e.Key);
        else physicallyHeld.Remove(e.Key);
        if (e.Down && TextFocus) typed.Add(new(e.Key, Modifiers));
        return true;
    }

    private static bool TryReleaseAll()
    {
        if (keys.AnyChanged) return false;
        physicallyHeld.Clear();
        keys.ReleaseAll();
        buttons.ReleaseAll();
        touches.CancelAll();
        return true;
    }

    private static KeyModifiers Modifier(Key left, Key right, KeyModifiers flag) =>
        physicallyHeld.Contains(left) || physicallyHeld.Contains(right) ? flag : KeyModifiers.None;
}
