/*
 * Adds an icon among the AR button's marks and moves it clockwise round a circle of radius 100,
 * one turn every 2 seconds. Wake places it at the top, so it is not drawn at the centre before the
 * first Step.
 */
namespace Veltis.Ar;

/// <summary>A device that circles, as the user should move theirs until a surface is found.</summary>
public sealed class ARScanningImage : Singleton<ARScanningImage>
{
    private const float targetDistance = 100, totalTime = 2;

    private float currentTime;

    public static void Show()
    {
        // While an instance is set, another call adds nothing.
        if (instance != null) return;
        ARButton.Required.Marks.AddChild("Scanning Animation").Stretch()
            .AddIcon("universal_assets/sprites/alerts/alert_AR", "accent", 2 * Metrics.LargeIcon).Object.Add<ARScanningImage>();
    }

    protected override void Wake() => Place();

    protected override void Step()
    {
        // Needs no wrapping, since the sine repeats: 0.5 and 2.5 both give (100, 0).
        currentTime += Clock.Delta;
        Place();
    }

    private void Place()
    {
        (float sin, float cos) = MathF.SinCos(MathF.Tau * currentTime / totalTime);
        Object.AsUi().AnchoredPosition = new Vector2(sin, cos) * targetDistance;
    }
}
