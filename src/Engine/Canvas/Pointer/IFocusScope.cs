namespace Engine.Canvas;

/// <summary>A part of the UI that decides for itself where Tab leads from a text field below it.</summary>
public interface IFocusScope
{
    /// <summary>1 for the next control, -1 for the one before.</summary>
    void MoveFocus(int direction);
}
