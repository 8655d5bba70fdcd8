/*
 * Gives keys, modifiers and mouse buttons their numbers; Inputs casts keys and buttons to int as
 * codes for two separate ButtonStates, so a key and a button may share a number.
 */
namespace Engine.Input;

/// <summary>Keys by their meaning in the user's layout. A key that prints has the code of its lower-case character.</summary>
public enum Key
{
    None = 0, Backspace = 8, Tab = 9, Enter = 13, Escape = 27, Space = 32,
    Plus = '+', Comma = ',', Minus = '-', Period = '.', Slash = '/', EqualsSign = '=', LeftBracket = '[', RightBracket = ']',
    /// <summary>
    /// Names without a number count on from the one before, so D9 is 57, the code of '9'; a name
    /// put in between would shift the rest.
    /// </summary>
    D0 = '0', D1, D2, D3, D4, D5, D6, D7, D8, D9,
    A = 'a', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Delete = 127,
    Keypad0 = 256, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    KeypadPeriod = 266, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
    Up = 273, Down, Right, Left, Insert, Home, End, PageUp, PageDown,
    F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    RightShift = 303, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt, RightCommand, LeftCommand,
}

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2, Alt = 4, Command = 8 }

public enum MouseButton { Left = 0, Right = 1, Middle = 2 }
