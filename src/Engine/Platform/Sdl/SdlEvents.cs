/*
 * Drains SDL's queue once per frame, when Session calls Pump before it steps the world. Each event
 * is first offered to Translate, whose result is posted to Inputs; when that is null, HandleWindow
 * looks at the event's type and tells Host or the window. Positions leave here in framebuffer
 * pixels with y counted from the bottom. Pump's result makes Session force a redraw.
 */
using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Engine.Platform.Sdl;

/// <summary>Turns the window system's events into the engine's.</summary>
internal sealed unsafe class SdlEvents(SdlWindow window)
{
    private readonly ClickTwins twins = new();
    /// <summary>
    /// Pressure comes in axis events of its own, so the latest value is kept and added to each
    /// later pen event. Until one arrives, a pen presses with 1.
    /// </summary>
    private float penPressure = 1;

    /// <summary>True when the window's contents were lost or resized and must be drawn again.</summary>
    public bool Pump()
    {
        bool exposed = false;
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            // Null also stands for input that was deliberately dropped. Such an event still
            // reaches HandleWindow, which ignores types it does not list.
            if (Translate(e) is { } input) Inputs.Post(input);
            else exposed |= HandleWindow(e.Type);
        }
        return exposed;
    }

    /// <summary>
    /// Gives the one input event that SDL's event stands for, or null; a mouse press also posts a
    /// move by itself, ahead of the returned event.
    /// </summary>
    private InputEvent? Translate(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_KEY_DOWN or SDL_EVENT_KEY_UP:
                // Keys without a counterpart in the engine are dropped here.
                return SdlKeys.ToKey(e.key.key) is var key and not Key.None ? new KeyEvent(key, e.key.down, e.key.repeat) : null;
            case SDL_EVENT_TEXT_INPUT: return new TextEvent(e.text.GetText() ?? "");
            case SDL_EVENT_TEXT_EDITING: return Composition(e.edit.GetText() ?? "", e.edit.start);
            case SDL_EVENT_MOUSE_MOTION: return new MouseMoveEvent(ToScreen(e.motion.x, e.motion.y));
            case SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_MOUSE_BUTTON_UP:
                // This comes before the move is posted, so a repeated press leaves no trace at
                // all. Releases must pass through it too, since they are compared among
                // themselves.
                if (twins.Contains((int)e.button.Button, e.button.down, e.button.timestamp)) return null;
                // The window may have opened under a mouse that has not moved since.
                if (e.button.down) Inputs.Post(new MouseMoveEvent(ToScreen(e.button.x, e.button.y)));
                return ToButton(e.button.Button) is { } button ? new MouseButtonEvent(button, e.button.down) : null;
            case SDL_EVENT_MOUSE_WHEEL: return new WheelEvent(new(e.wheel.x, e.wheel.y));
            case SDL_EVENT_WINDOW_MOUSE_LEAVE: return new MouseLeftEvent();
            case SDL_EVENT_FINGER_DOWN: return Finger(e.tfinger, TouchPhase.Began);
            case SDL_EVENT_FINGER_MOTION: return Finger(e.tfinger, TouchPhase.Moved);
            case SDL_EVENT_FINGER_UP: return Finger(e.tfinger, TouchPhase.Ended);
            case SDL_EVENT_FINGER_CANCELED: return Finger(e.tfinger, TouchPhase.Canceled);
            case SDL_EVENT_PEN_DOWN: return Pen(e.ptouch.which, TouchPhase.Began, e.ptouch.x, e.ptouch.y);
            case SDL_EVENT_PEN_MOTION: return Pen(e.pmotion.which, TouchPhase.Moved, e.pmotion.x, e.pmotion.y);
            case SDL_EVENT_PEN_UP: return Pen(e.ptouch.which, TouchPhase.Ended, e.ptouch.x, e.ptouch.y);
            case SDL_EVENT_PEN_AXIS when e.paxis.axis == SDL_PenAxis.SDL_PEN_AXIS_PRESSURE:
                penPressure = e.paxis.value;
                return null;
            default: return null;
        }
    }

    /// <summary>
    /// True only for events after which the picture must be drawn anew.
    /// </summary>
    private bool HandleWindow(SDL_EventType type)
    {
        switch (type)
        {
            case SDL_EVENT_QUIT: Host.Close(); break;
            case SDL_EVENT_WINDOW_MINIMIZED: Host.Paused.Raise(true); break;
            case SDL_EVENT_WINDOW_RESTORED: Host.Paused.Raise(false); break;
            case SDL_EVENT_WINDOW_FOCUS_GAINED: Host.FocusChanged.Raise(true); break;
            case SDL_EVENT_WINDOW_FOCUS_LOST:
                // Posted as input as well as raised on Host, so the input side hears of the loss
                // in order with the keys and buttons before it.
                Inputs.Post(new FocusLostEvent());
                Host.FocusChanged.Raise(false);
                break;
            case SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED or SDL_EVENT_WINDOW_EXPOSED:
                // Screen raises Changed only if a value differs, so a window that was merely
                // uncovered is redrawn without a new layout.
                window.ReportSize();
                return true;
        }
        return false;
    }

    // The input method counts whole characters, our texts 16-bit units.
    private static CompositionEvent Composition(string text, int caret) =>
        new(text, caret < 0 ? text.Length : text.EnumerateRunes().Take(caret).Sum(rune => rune.Utf16SequenceLength));

    /// <summary>
    /// Other buttons, such as those at the side, give null; their press still moves the pointer.
    /// </summary>
    private static MouseButton? ToButton(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => MouseButton.Left,
        SDLButton.SDL_BUTTON_RIGHT => MouseButton.Right,
        SDLButton.SDL_BUTTON_MIDDLE => MouseButton.Middle,
        _ => null,
    };

    // Fingers on a touch pad are not on the screen; the system makes mouse and wheel events of them.
    private static TouchEvent? Finger(in SDL_TouchFingerEvent finger, TouchPhase phase) =>
        SDL_GetTouchDeviceType(finger.touchID) is SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE
            or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE
            ? null
            : new((long)finger.fingerID, phase, Screen.FlipY(new Vector2(finger.x, finger.y) * Screen.Size));

    /// <summary>
    /// Pens get negative ids, 0 becoming -1 and 5 becoming -6, so that they do not meet fingers
    /// numbered from zero up.
    /// </summary>
    private TouchEvent Pen(SDL_PenID pen, TouchPhase phase, float x, float y) =>
        new(-1 - (long)pen, phase, ToScreen(x, y), true, penPressure);

    /// <summary>
    /// With a density of 2 and a screen height of 1600, (100, 50) becomes (200, 1500).
    /// </summary>
    private Vector2 ToScreen(float x, float y) => Screen.FlipY(new Vector2(x, y) * window.PixelDensity);
}
