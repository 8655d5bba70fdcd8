namespace Engine.Input;

public enum TouchPhase { Began, Moved, Stationary, Ended, Canceled }

/// <summary>A finger or the pen. <see cref="Id"/> is the lowest number that was free when it came down.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta, bool IsPen = false, float Pressure = 1)
{
    public bool IsLifted => Phase is TouchPhase.Ended or TouchPhase.Canceled;
}
