namespace Engine.Input;

/// <summary>
/// One thing typed into the focused text field: an editing <see cref="Key"/> (also each repeat of it), finished
/// <see cref="Text"/>, or the whole unfinished <see cref="Composition"/> of an input method ("" when it ends).
/// </summary>
public readonly record struct Typing(
    Key Key = Key.None, KeyModifiers Modifiers = KeyModifiers.None, string? Text = null, string? Composition = null, int Caret = 0);
