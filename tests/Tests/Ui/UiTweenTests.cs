/*
 * Checks the timing and the events of the tween components. Add makes a tween on the canvas and
 * writes its start and complete events to `heard`, so the tests can compare both the value reached
 * and the exact order of events.
 */
namespace Tests.Ui;

public class UiTweenTests : CanvasTest
{
    private readonly List<string> heard = [];

    private T Add<T>() where T : CustomAnimation, new()
    {
        var tween = Canvas.AddChild<T>("Tween");
        tween.onAnimationStart.Add(animatingIn => heard.Add($"start {animatingIn}"));
        tween.onAnimationComplete.Add(animatingIn => heard.Add($"end {animatingIn}"));
        return tween;
    }

    [Fact]
    public void A_tween_pauses_resumes_and_turns_round_from_where_it_stands()
    {
        var tween = Add<LayoutHeightAnimation>().Prefer(height: 0);
        tween.end = 200;
        tween.PlayForward(1);
        Seconds(0.5f);
        tween.Pause();
        Seconds(1);
        Assert.Equal(100, tween.element.PreferredHeight, 0.01);
        // The way back starts at 100 and takes a full second, so half a second later it stands at
        // 50. The broken-off forward run leaves no "end True", and neither the pause nor the turn
        // adds an entry.
        tween.PlayReverse(1);
        Seconds(0.5f);
        Assert.Equal(50, tween.element.PreferredHeight, 0.01);
        Seconds(0.6f);
        Assert.Equal(0, tween.element.PreferredHeight);
        Assert.Equal(["start True", "start False", "end False"], heard);
    }

    [Fact]
    public void No_duration_is_silent_for_a_slide_and_takes_a_frame_for_a_scale()
    {
        var slide = Add<TranslateAnimation>();
        // Lands at once, at 20 + 30 = 50 on the Y axis, and raises no event. The scale below needs
        // a frame and raises both.
        slide.Play(new(10, 20), 30, 0, 0, Axis.Y, useAnchors: false);
        Assert.Equal(new Vector2(10, 50), slide.Rect.ScreenPosition);
        Assert.Empty(heard);

        var scale = Add<ScaleAnimation>();
        scale.Show(1, 2, 0);
        Frames();
        Assert.Equal(new Vector2(2), scale.Rect.LocalScale);
        Assert.Equal(["start True", "end True"], heard);
    }

    [Fact]
    public void A_fade_goes_by_the_time_alone_and_a_stop_raises_nothing()
    {
        var fade = Add<FadeAnimation>();
        // 0.25 of start time and 0.25 seconds of frames make 0.5, and the alpha is 1 - 0.5. The
        // first argument, 0.2, does not limit it.
        fade.Hide(0.2f, 0, 1, startTime: 0.25f);
        Seconds(0.25f);
        fade.Stop();
        Seconds(1);
        Assert.Equal(0.5, fade.Group.Alpha, 0.001);
        Assert.Equal(["start False"], heard);
    }
}
