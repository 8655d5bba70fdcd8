namespace Veltis.Ui;

/// <summary>Drives one property: forward to <see cref="end"/> and back to <see cref="start"/>, or between any two values.</summary>
public abstract class ValueAnimation<T> : CustomAnimation where T : struct
{
    public T start, end;

    /// <summary>The two ends of the current run.</summary>
    public T StartValue { get; set; }
    public T EndValue { get; set; }

    protected abstract T Value { get; set; }

    /// <summary>Whether a run of no duration is done at once and without events, instead of in the next frame.</summary>
    protected virtual bool CanBeInstant => false;

    public override void PlayForward(float duration) => Show(Value, end, duration);

    public override void PlayReverse(float duration) => Hide(Value, start, duration);

    /// <summary>Runs the last run backwards, from its end.</summary>
    public void PlayReverse()
    {
        (StartValue, EndValue, ElapsedTime) = (EndValue, StartValue, 0);
        Start(animatingIn: false);
    }

    public void Show(T from, T to, float duration, float startTime = 0) => Run(from, to, duration, startTime, animatingIn: true);

    public void Hide(T from, T to, float duration, float startTime = 0) => Run(from, to, duration, startTime, animatingIn: false);

    protected abstract T Between(T from, T to, float progress);

    protected override void ShowProgress(float progress) => Value = Between(StartValue, EndValue, progress);

    protected override void ShowEnd() => Value = EndValue;

    private void Run(T from, T to, float duration, float startTime, bool animatingIn)
    {
        (StartValue, EndValue, Duration, ElapsedTime) = (from, to, duration, startTime);
        if (CanBeInstant && duration <= 0) ShowEnd();
        else Start(animatingIn);
    }
}

public abstract class NumberAnimation : ValueAnimation<float>
{
    protected override float Between(float from, float to, float progress) => float.Lerp(from, to, progress);
}

public abstract class VectorAnimation : ValueAnimation<Vector2>
{
    protected override Vector2 Between(Vector2 from, Vector2 to, float progress) => Vector2.Lerp(from, to, progress);
}

/// <summary>Turns by plain numbers: from 350 to 10 degrees is the long way round.</summary>
public class RotationAnimation : NumberAnimation
{
    protected override float Value { get => Rect.Rotation; set => Rect.Rotation = value; }
}

public class SizeDeltaAnimation : VectorAnimation
{
    protected override Vector2 Value { get => Rect.SizeDelta; set => Rect.SizeDelta = value; }
}

public class LayoutHeightAnimation : NumberAnimation
{
    /// <summary>The one on the same object, unless another is set.</summary>
    public LayoutElement element { get => field ??= this.Element(); set; }

    protected override float Value { get => element.PreferredHeight; set => element.PreferredHeight = value; }
}
