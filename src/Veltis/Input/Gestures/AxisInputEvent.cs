namespace Veltis.Input.Gestures;

/// <summary>True in every frame in which its axis has a value.</summary>
public sealed class AxisInputEvent(string axisName, Func<float> value) : InputEventBase(InputState.None, 0)
{
    public string AxisName { get; } = axisName;

    public override bool Evaluate() => value() != 0;

    public override bool IsFree() => !Evaluate();

    public override bool ConflictsWith(InputEventBase other) => other is AxisInputEvent axis && axis.AxisName == AxisName;
}
