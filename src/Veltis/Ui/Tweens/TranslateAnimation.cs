/*
 * Tweens a rectangle's position, by giving the base class the Value that it reads and writes. The
 * overloads with useAnchors choose the coordinate space, which also holds for later runs begun by
 * inherited methods.
 */
namespace Veltis.Ui;

public enum Axis { X, Y, Z }

/// <summary>Moves a rectangle by its anchored position, or by its position on the screen.</summary>
public class TranslateAnimation : VectorAnimation
{
    private bool anchored = true;

    protected override bool CanBeInstant => true;

    protected override Vector2 Value
    {
        get => anchored ? Rect.AnchoredPosition : Rect.ScreenPosition;
        set
        {
            if (anchored) Rect.AnchoredPosition = value;
            else Rect.ScreenPosition = value;
        }
    }

    public override void PlayForward(float duration) => Show(Rect.AnchoredPosition, end, duration, 0, useAnchors: true);

    /// <summary>Unlike the other tweens, this one counts its way back as animating in.</summary>
    public override void PlayReverse(float duration) => Show(Rect.AnchoredPosition, start, duration, 0, useAnchors: true);

    /// <summary>
    /// Axis.Z adds no offset, so that run ends where it began. From (10, 20), an amount of 50 along
    /// X ends at (60, 20).
    /// </summary>
    public void Play(Vector2 from, float amount, float duration, float startTime, Axis axis, bool useAnchors) =>
        Show(from, from + new Vector2(axis == Axis.X ? amount : 0, axis == Axis.Y ? amount : 0), duration, startTime, useAnchors);

    public void Show(Vector2 from, Vector2 to, float duration, float startTime, bool useAnchors)
    {
        // Must come before the run: with a duration of 0 the base writes the end value at once,
        // through Value.
        anchored = useAnchors;
        Show(from, to, duration, startTime);
    }

    public void Hide(Vector2 from, Vector2 to, float duration, float startTime, bool useAnchors)
    {
        anchored = useAnchors;
        Hide(from, to, duration, startTime);
    }
}
