/*
 * Checks how the screen size turns into the canvas scale and what follows from it: announcements,
 * notch bounds, the movie player's own factor and the width limit of a fitted alert. Expected
 * numbers are in canvas units, which are pixels divided by the scale.
 */
namespace Tests.Ui;

public class ScalingTests : CanvasTest
{
    /// <summary>
    /// The tablet rows are the short side over 1536, at most 1: 1200 / 1536 = 0.78125, while 1600
    /// gives 1. The phone rows fit the short side over 640 up to 1, stay at 1 for 720 and 750, and
    /// then go by 750: 1080 / 750 = 1.44.
    /// </summary>
    [Theory]
    [InlineData(1200, 1920, false, 0.78125)]
    [InlineData(1280, 800, false, 0.5208)]
    [InlineData(1535, 2047, false, 0.9993)]
    [InlineData(1440, 2560, false, 0.9375)]
    [InlineData(2047, 1080, false, 0.7031)]
    [InlineData(2560, 1080, false, 0.7031)]
    [InlineData(2560, 1600, false, 1)]
    [InlineData(480, 800, true, 0.75)]
    [InlineData(600, 1200, true, 0.9375)]
    [InlineData(720, 1280, true, 1)]
    [InlineData(750, 1334, true, 1)]
    [InlineData(1920, 1080, true, 1.44)]
    public void The_factor_depends_on_screen_and_layout(int width, int height, bool phone, double factor) =>
        Assert.Equal(factor, ScalingManager.FactorFor(width, height, phone), 0.0001);

    [Fact]
    public void Every_resize_rescales_and_is_announced_and_a_moved_notch_once_more()
    {
        List<bool> heard = [];
        Canvas.Object.Add<ScalingManager>();
        Canvas.Object.Add<OrientationManager>().onOrientationChange.Add(heard.Add);
        var bounds = Canvas.Object.Add<SetCanvasBounds>();
        Frames(2);
        Assert.Empty(heard);

        Canvas.Object.Add(new CanvasInitializer(Canvas.Object, []));
        Frames(2);
        Screen.Set(1920, 1152);
        Frames(2);
        Assert.Equal(0.75f, Canvas.ScaleFactor);
        // The scale is 768 / 1536 = 0.5, so a notch of 40 pixels takes 80 units off the top. Size
        // and insets change together here, yet two portrait announcements are expected.
        Screen.Set(768, 1024, insets: new(0, 0, 0, 40));
        Frames(2);
        Assert.Equal([true, true, false, false], heard);
        Assert.Equal((80, 0), (bounds.Top(), bounds.Bottom()));
    }

    [Fact]
    public void The_movie_player_has_a_scale_of_its_own()
    {
        Canvas.Object.Add<ScalingManager>().MoviePlayerIsOpen = true;
        Screen.Set(1024, 384);
        // 1024 / 2048 = 0.5 is the player's factor, 384 / 1536 = 0.25 the usual one.
        Assert.Equal((0.5f, 0.25f), (ScalingManager.GetModifiedScaleFactor(), ScalingManager.ScaleFactor()));
        ScalingManager.ResetScaleFactor();
        Assert.Equal(0.25f, Canvas.ScaleFactor);
    }

    [Fact]
    public void The_fitter_keeps_its_margin_to_the_screen()
    {
        Screen.Set(2048, 1536);
        var alert = Canvas.AddChild<PemrodContentSizeFitter>("Alert").Row().FitWidth();
        alert.AddChild("Words").Prefer(2500);
        Frames();
        // The words ask for 2500, but 2048 less a margin of 40 leaves 2008. On the wider screen
        // 2960 would be free, so the wish is met.
        Assert.Equal(2008, alert.Rect.Width);
        Screen.Set(3000, 1536);
        Frames();
        Assert.Equal(2500, alert.Rect.Width);
    }
}
