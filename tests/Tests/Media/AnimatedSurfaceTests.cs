/*
 * Checks that two components fed by one sequencer, a picture cycle and a detail offset, keep to
 * the same cycle, which lasts the clip length divided by the time scale, here 2 / 2 = 1 second.
 */
namespace Tests.Media;

public class AnimatedSurfaceTests : WorldTest
{
    [Theory]
    [InlineData(0.374, 2)]
    [InlineData(0.375, 3)]
    [InlineData(5.499, 3)]
    [InlineData(0.999, 7)]
    public void PictureAndPatternFollowTheCycleAtItsPresentSpeed(double seconds, int picture)
    {
        Picture[] pictures = [.. Enumerable.Range(0, 8).Select(_ => new Picture(1, 1))];
        var clock = new Sequencer(seconds, ClipLength: 2, TimeScale: 2);
        var renderer = new SceneObject("Wall").Add<Renderer>();
        renderer.Object.Add(new AnimatedMaterial(clock, renderer, pictures));
        renderer.Object.Add(new AnimatedOffset(clock, renderer, Curve.Linear(0, 1, 1), new(0, 0.5f), new(2, 0)));
        Frames();

        // At 5.499 seconds the cycle stands at 0.499, and 0.499 * 8 = 3.99 gives picture 3.
        Assert.Same(pictures[picture], renderer.Map);
        Assert.Equal(2 * (seconds % 1), renderer.DetailOffset.X, 0.001);
        Assert.Equal(0.5f, renderer.DetailOffset.Y);
    }

    private sealed record Sequencer(double Time, float ClipLength, float TimeScale) : ISequencer;
}
