namespace Engine.Input;

/// <summary>What the window, the driver or a test tells the program. Positions are framebuffer pixels from the bottom left.</summary>
public abstract record InputEvent;

public sealed record KeyEvent(Key Key, bool Down, bool IsRepeat = false) : InputEvent;

public sealed record TextEvent(string Text) : InputEvent;

public sealed record CompositionEvent(string Text, int Caret) : InputEvent;

public sealed record MouseMoveEvent(Vector2 Position) : InputEvent;

public sealed record MouseButtonEvent(MouseButton Button, bool Down) : InputEvent;

/// <summary>In notches of a wheel; y is positive away from the user.</summary>
public sealed record WheelEvent(Vector2 Notches) : InputEvent;

/// <summary><paramref name="Source"/> is any number that tells this finger from the others while it is down.</summary>
public sealed record TouchEvent(long Source, TouchPhase Phase, Vector2 Position, bool IsPen = false, float Pressure = 1) : InputEvent;

/// <summary>The mouse left the window.</summary>
public sealed record MouseLeftEvent : InputEvent;

/// <summary>The window lost the keyboard: what is held now will never be reported as released.</summary>
public sealed record FocusLostEvent : InputEvent;
