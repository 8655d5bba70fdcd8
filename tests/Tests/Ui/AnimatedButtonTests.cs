/*
 * Tests a toggling icon button through simulated mouse input. The constructor lays the button in
 * the bottom left corner of a stretched parent, where the point (40, 40) hits it, and runs a frame
 * so that it is ready. Tests then press, move or switch it and compare the name of its current
 * state, its colours and the clicks it reported. Each click is stored as the value of IsOn() at
 * that moment, so the list shows both how often listeners ran and what they saw.
 */
namespace Tests.Ui;

public class AnimatedButtonTests : CanvasTest
{
    private readonly UiRect parent;
    private readonly AnimatedButton button;
    private readonly List<bool> onAtClick = [];

    public AnimatedButtonTests()
    {
        parent = Canvas.AddChild("Parent").Stretch();
        button = parent.AddIconButton("close", () => onAtClick.Add(button!.IsOn()), ButtonStyle.Secondary).Toggling().At(Align.BottomLeft);
        Frames();
    }

    /// <summary>
    /// Cuts the fixed ends off the state's type name, so AnimatedUpPressedState reads as
    /// "UpPressed". A state type named in another pattern would break the cut.
    /// </summary>
    private string Look => button.CurrentState!.GetType().Name["Animated".Length..^"State".Length];

    /// <summary>
    /// Each looks string holds the state while the mouse is down, then the state two frames after
    /// release. "waits" presses like a toggle but is still up afterwards, while "stays" shows no
    /// pressed look unless pressing is allowed too.
    /// </summary>
    [Theory]
    [InlineData("toggle", false, "UpPressed DownNormal")]
    [InlineData("toggle", true, "DownPressed UpNormal")]
    [InlineData("push", false, "UpPressed UpNormal")]
    [InlineData("waits", false, "UpPressed UpNormal")]
    [InlineData("stays", true, "DownNormal DownNormal")]
    [InlineData("stays and presses", true, "DownPressed DownNormal")]
    [InlineData("dragged", false, "UpPressed UpNormal")]
    [InlineData("suspended", false, "UpNormal UpNormal")]
    public void A_tap_goes_through_the_looks_of_its_kind(string kind, bool on, string looks)
    {
        (button.usesDownState, button.waitToGoToDownState) = (kind != "push", kind == "waits");
        (button.onceOnStaysOn, button.allowedToPressWhileStayingOn) = (kind.StartsWith("stays"), kind.EndsWith("presses"));
        if (kind == "dragged") parent.Object.Add<Dragged>();
        if (kind == "suspended") button.StopInteracting();
        if (on) button.TurnOn();
        PressAt(40, 40);
        string pressed = Look;
        Release();
        Frames(2);
        Assert.Equal(looks, $"{pressed} {Look}");
    }

    [Fact]
    public void Listeners_find_the_toggle_switched_and_the_colours_follow_in_time()
    {
        Click(button);
        // The stored true proves that the toggle had switched before the listener ran.
        Assert.Equal([true], onAtClick);
        Assert.True(button.CurrentState!.transitioning);
        Seconds(0.3f);
        Assert.False(button.CurrentState.transitioning);
        Assert.Equal((ColorManager.GetColor("accent_fill"), Vector2.One), (button.background!.Color, button.image!.Rect.LocalScale));
    }

    [Fact]
    public void A_press_that_ends_without_a_click_changes_nothing()
    {
        PressAt(40, 40);
        MoveTo(400, 40);
        Assert.Equal("UpNormal", Look);
        MoveTo(40, 40);
        Assert.Equal("UpPressed", Look);
        parent.Hidden();
        Release();
        Assert.Equal("UpNormal", Look);

        // Second way to lose a click: the press travels 60 units inside a scroll view. The button
        // was turned on first, so a click would have switched it off and left an entry in the
        // list.
        parent.Object.SetActive(true);
        parent.Object.Add<ScrollView>();
        button.TurnOn();
        PressAndMove(new(40, 10), new(40, 70));
        Release();
        Assert.Equal("DownNormal", Look);
        Assert.Empty(onAtClick);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_disabled_button_fades_takes_no_clicks_and_works_again_under_a_resting_mouse(bool force)
    {
        button.imageDisabledID = "";
        button.Disable(force);
        Click(button);
        Seconds(0.3f);
        Assert.Equal(ColorManager.GetColor("ink").WithAlpha(0.25f), button.image!.Color);
        button.TurnOff(force);
        Click(button);
        // One entry for two clicks: the first hit the disabled button, the second came after
        // TurnOff had made it usable again.
        Assert.Equal([true], onAtClick);
    }

    [Fact]
    public void Below_a_hidden_parent_a_change_shows_at_once()
    {
        parent.Hidden();
        button.TurnOn();
        // No frame runs between TurnOn and this check, so the colour must be set without a
        // transition.
        Assert.Equal(ColorManager.GetColor("accent_fill"), button.background!.Color);
    }

    [Fact]
    public void A_state_asked_for_while_the_screen_is_built_is_the_first()
    {
        var built = World.Build(() => Canvas.AddIconButton("close", () => { }).Toggling().Set(it => it.TurnOn()));
        Assert.True(built.IsOn());
    }

    [Fact]
    public void A_pulse_swings_until_the_button_is_switched_off()
    {
        button.pulsesWhileOn = true;
        button.TurnOn();
        // The fade to the on look comes first, then one pulseSpeed to reach pulse_blue; another
        // pulseSpeed leads back to accent_fill.
        Seconds(button.animationSpeed + button.pulseSpeed);
        Assert.Equal(ColorManager.GetColor("pulse_blue").ToString(), button.background!.Color.ToString());
        Seconds(button.pulseSpeed);
        Assert.Equal(ColorManager.GetColor("accent_fill").ToString(), button.background.Color.ToString());
        button.TurnOff();
        Seconds(1);
        Assert.False(button.animation.IsPlaying);
    }

    /// <summary>
    /// Sits on the parent and reports a drag at all times, so the release in the "dragged" case
    /// does not switch the toggle.
    /// </summary>
    private sealed class Dragged : Component, IDragOwner
    {
        public bool IsDragging() => true;
    }
}
