namespace Veltis.Ui;

/// <summary>
/// Fades a group. Its alpha follows the time alone, whatever the start value: to turn round half way, pass the start time
/// that matches the present alpha.
/// </summary>
public class FadeAnimation : NumberAnimation
{
    public FadeAnimation() => (end, inCurve, outCurve) = (1, Curve.Linear(0, 1, 1), Curve.Linear(0, 1, 1));

    public FadeGroup Group { get => field ??= Object.GetOrAdd<FadeGroup>(); set; }

    protected override bool CanBeInstant => true;

    protected override float Value { get => Group.Alpha; set => Group.Alpha = value; }

    protected override void ShowProgress(float progress) => Value = IsAnimatingIn ? progress : 1 - progress;
}
