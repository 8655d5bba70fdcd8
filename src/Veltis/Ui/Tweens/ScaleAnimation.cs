namespace Veltis.Ui;

public class ScaleAnimation : VectorAnimation
{
    protected override Vector2 Value { get => Rect.LocalScale; set => Rect.LocalScale = value; }

    public void Show(float from, float to, float duration, float startTime = 0) => Show(new Vector2(from), new(to), duration, startTime);

    public override void Hide() => PlayReverse();

    /// <summary>Goes to <c>start</c> at once. A running tween goes on from there.</summary>
    public void Reset() => (StartValue, EndValue, Value, ElapsedTime) = (start, end, start, 0);
}
