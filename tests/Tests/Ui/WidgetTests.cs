/*
 * Drives buttons, toggles, a press handler, an input detector and a slider with posted mouse
 * input. Most tests share `ground`, a block from 100 to 300 on both axes, and press it at (150,
 * 150). The results are read from colours, from slider values or from the events collected in
 * `heard`.
 */
namespace Tests.Ui;

public class WidgetTests : CanvasTest
{
    private static readonly Color Half = new(0.5f, 0.5f, 0.5f), Faint = new(1, 1, 1, 0.25f);
    /// <summary>
    /// A tint multiplies the colour, so a wrongly chosen black entry would blacken the label. Half
    /// darkens it, and Faint leaves the hue and a quarter of the alpha.
    /// </summary>
    private static readonly StateTints Tints = new(Color.White, Color.Black, Pressed: Half, Color.Black, Disabled: Faint);

    private readonly List<string> heard = [];
    private readonly Box ground;

    public WidgetTests() => ground = Block("Control", 100, 100, 200, 200);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALabelTakesThePressedAndTheDisabledTintOfItsButtonOrToggle(bool isToggle)
    {
        var label = ground.AddWords("Text");
        var text = label.Get<UITextCS>()!;
        Selectable control = isToggle ? new PemrodToggleCS { uiText2 = text } : new PemrodButtonCS { texts = { text } };
        ground.Object.Add(control).Tints = Tints;

        PressAt(150, 150);
        Assert.Equal(ColorManager.GetColor("ink") * Half, label.Color);
        Release();
        // Changed between press and rest: the expected colours are looked up afterwards, so the
        // label must have taken the new theme's ink and not kept a stored one.
        Theme.Current = Theme.Black;
        MoveTo(900, 150);
        Assert.Equal(ColorManager.GetColor("ink"), label.Color);
        control.Interactable = false;
        Assert.Equal(ColorManager.GetColor("ink") * Faint, label.Color);
    }

    [Fact]
    public void OnlyTheThumbnailOfAButtonTakesANewColourAndKeepsItUnderTheTint()
    {
        PemrodImageCS frame = ground.AddFill("Frame", "line"), thumbnail = ground.AddFill("Thumbnail", "ink");
        var button = ground.Object.Add(new PemrodButtonCS { images = { frame, thumbnail }, Tints = Tints });

        // Changes the second image only. Colour and tint are kept apart, so the press still tints
        // both images and the new colour lasts beneath it.
        button.ChangeThumbColorID("accent");
        PressAt(150, 150);

        Assert.Equal((ColorManager.GetColor("line"), Half), (frame.Color, frame.Tint));
        Assert.Equal((ColorManager.GetColor("accent"), Half), (thumbnail.Color, thumbnail.Tint));
    }

    [Fact]
    public void APressIsHeardOnceAndBeforeItsRelease()
    {
        ground.Object.Add<PressHandler>().OnPress.Add(() => heard.Add("press"));

        // Checked before the release as well as after, which shows that the event comes with the
        // button going down.
        PressAt(150, 150);
        Assert.Equal(["press"], heard);
        Release();
        Assert.Equal(["press"], heard);
    }

    [Fact]
    public void ADetectorHearsAClickAndTheDragOfItsScrollView()
    {
        var view = ground.AddScrollView("List").Stretch();
        view.Content!.AddChild("Long").Tall(1000);
        var detector = view.Object.Add<InputDetector>();
        detector.OnPointerDownEvent += _ => heard.Add("down");
        detector.OnPointerUpEvent += _ => heard.Add("up");
        detector.OnPointerClickEvent += _ => heard.Add("click");
        detector.OnBeginDragEvent += _ => heard.Add("begin");
        detector.OnEndDragEvent += _ => heard.Add("end");

        Click(view);
        // Moves up 250 pixels and out of the view, and the drag goes on. A press that turned into
        // a drag ends with "up" and "end" but without a click.
        PressAndMove(new(150, 150), new(150, 400));
        Release();

        Assert.Equal(["down", "up", "click", "down", "begin", "up", "end"], heard);
        Assert.True(view.Content!.Y > 200);
    }

    [Fact]
    public void AnUprightSliderRunsFromTheBottomAndStandsStillWhileDisabled()
    {
        var slider = Block("Holder", 500, 100, 88, 442).Row().AddSlider("Zoom", vertical: true);

        // The pointer strays to x = 600, but the handle stays on the middle of the holder, 500 +
        // 44. A value of 0.75 at y = 421 fits a run of 400 pixels from 121 to 521, leaving 21 free
        // at each end of the 442.
        PressAndMove(new(544, 200), new(600, 421));
        Release();
        Assert.Equal(0.75f, slider.Value, 0.01f);
        Assert.Equal(new Vector2(544, 421), slider.Handle!.ScreenArea.Center, (a, b) => Vector2.Distance(a, b) < 1);

        slider.Interactable = false;
        // On an enabled slider this point would give about 0.07.
        Click(new Vector2(544, 150));
        Assert.Equal(0.75f, slider.Value, 0.01f);
    }
}
