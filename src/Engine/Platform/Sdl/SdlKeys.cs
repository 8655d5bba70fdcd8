/*
 * Translates SDL key codes into the engine's keys for SdlEvents, which drops those that come out
 * as Key.None.
 */
using SDL;
using static SDL.SDL_Keycode;

namespace Engine.Platform.Sdl;

internal static class SdlKeys
{
    /// <summary>
    /// The first arm only casts, so Key must number everything up to SDLK_DELETE as SDL does. The
    /// two ranges need F1 to F12 and Keypad1 to Keypad9 to be consecutive: F3 is F1 + 2. SDL places
    /// keypad 0 after 9, hence its own arm.
    /// </summary>
    public static Key ToKey(SDL_Keycode code) => code switch
    {
        <= SDLK_DELETE => (Key)code,
        >= SDLK_F1 and <= SDLK_F12 => Key.F1 + (int)(code - SDLK_F1),
        >= SDLK_KP_1 and <= SDLK_KP_9 => Key.Keypad1 + (int)(code - SDLK_KP_1),
        SDLK_KP_0 => Key.Keypad0,
        SDLK_KP_PERIOD => Key.KeypadPeriod,
        SDLK_KP_DIVIDE => Key.KeypadDivide,
        SDLK_KP_MULTIPLY => Key.KeypadMultiply,
        SDLK_KP_MINUS => Key.KeypadMinus,
        SDLK_KP_PLUS => Key.KeypadPlus,
        SDLK_KP_ENTER => Key.KeypadEnter,
        SDLK_UP => Key.Up,
        SDLK_DOWN => Key.Down,
        SDLK_RIGHT => Key.Right,
        SDLK_LEFT => Key.Left,
        SDLK_INSERT => Key.Insert,
        SDLK_HOME => Key.Home,
        SDLK_END => Key.End,
        SDLK_PAGEUP => Key.PageUp,
        SDLK_PAGEDOWN => Key.PageDown,
        SDLK_LSHIFT => Key.LeftShift,
        SDLK_RSHIFT => Key.RightShift,
        SDLK_LCTRL => Key.LeftControl,
        SDLK_RCTRL => Key.RightControl,
        SDLK_LALT => Key.LeftAlt,
        SDLK_RALT => Key.RightAlt,
        SDLK_LGUI => Key.LeftCommand,
        SDLK_RGUI => Key.RightCommand,
        SDLK_AC_BACK => Key.Escape,
        _ => Key.None,
    };
}
