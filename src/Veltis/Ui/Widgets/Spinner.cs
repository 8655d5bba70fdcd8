/*
 * Adds a ring on waking, then turns its own rectangle by the time elapsed, so the speed does not
 * hang on the frame rate.
 */
namespace Veltis.Ui;

/// <summary>An open ring that turns while something is under way.</summary>
public sealed class Spinner : UiComponent, IThemed
{
    private const float DegreesPerSecond = 320;

    private Ring? ring;

    public void ApplyTheme() => ring?.Color = ColorManager.GetColor("accent");

    protected override void Wake()
    {
        ring = Object.Add(new Ring { Amount = 0.72f, BlocksPointer = false });
        ApplyTheme();
    }

    /// <summary>
    /// A full turn takes 360 / 320 = 1.125 seconds.
    /// </summary>
    protected override void Step() => Rect.Rotation = (Rect.Rotation - DegreesPerSecond * Clock.Delta) % 360;
}
