/*
 * Sends mouse and touch events to blocks on a canvas and checks who hears of them and in which
 * order. The listeners, both Ear components and click handlers, write into the one list heard, and
 * Heard reads and empties it, so an assertion covers what came since the one before. Other tests
 * ask for hits, focus, control values or the finder's results directly.
 */
namespace Tests.Engine.Canvas;

public class PointerTests : CanvasTest
{
    private readonly List<string> heard = [];

    private string Heard()
    {
        string all = string.Join(", ", heard);
        heard.Clear();
        return all;
    }

    /// <summary>
    /// Returns the component itself, so that it can be built, listened to and used as a parent in
    /// one expression.
    /// </summary>
    private T Listening<T>(T ui) where T : UiComponent => ui.Set(it => it.Object.Add(new Ear(heard)));

    [Fact]
    public void Exit_comes_before_enter_and_up_before_click()
    {
        var panel = Listening(Block("panel", 0, 0, 400, 100));
        Listening(Block("a", 0, 0, 100, 100, panel));
        // The icon has no ear, so what hits it is heard by b, its parent.
        Block("icon", 10, 10, 80, 80, Listening(Block("b", 100, 0, 100, 100, panel)));
        MoveTo(50, 50);
        Assert.Equal("enter a, enter panel", Heard());
        Click(new Vector2(150, 50));
        // The panel holds both a and b and is therefore neither left nor entered again.
        Assert.Equal("exit a, enter b, down b, up b, click b", Heard());

        PressAt(150, 50);
        MoveTo(150, 500);
        Assert.Equal((false, true), (UiPointers.IsOverUi(), UiPointers.IsHeldByUi()));
        Release();
        // The up goes to b, where the press began, though the pointer has left; there is no click
        // for it.
        Assert.Equal("down b, exit b, exit panel, up b", Heard());
    }

    [Fact]
    public void What_vanishes_under_a_resting_mouse_is_left()
    {
        var box = Listening(Block("a", 0, 0, 100, 100));
        MoveTo(50, 50);
        box.Hidden();
        // The mouse does not move, so the exit must come from the frame itself looking again at
        // what is under it.
        Frames();
        Assert.Equal("enter a, exit a", Heard());
        Assert.False(UiPointers.IsOverUi());
    }

    [Fact]
    public void Each_finger_has_its_own_press_and_a_cancelled_one_does_not_click()
    {
        Listening(Block("a", 0, 0, 100, 100));
        Listening(Block("b", 100, 0, 100, 100));
        Send(new TouchEvent(7, TouchPhase.Began, new(50, 50)), new TouchEvent(8, TouchPhase.Began, new(150, 50)));
        Assert.Equal("enter a, down a, enter b, down b", Heard());
        Send(new TouchEvent(7, TouchPhase.Canceled, new(50, 50)), new TouchEvent(8, TouchPhase.Ended, new(150, 50)));
        Assert.Equal("up a, exit a, up b, click b, exit b", Heard());
        // A finger that has ended still counts as over the UI until another frame has run.
        Assert.True(UiPointers.IsOverUi(1));
        Frames();
        Assert.False(UiPointers.IsOverUi(1));
    }

    [Fact]
    public void Layers_masks_and_groups_decide_what_is_hit()
    {
        var window = Block("window", 0, 0, 100, 100).Masked();
        var wide = Block("wide", 0, 0, 300, 50, window);
        var cover = Block("cover", 0, 0, 50, 50);
        // Wide reaches to 300, but the window's mask cuts it off at 100.
        Assert.Null(UiPointers.HitTest(new(200, 20)));
        Assert.Equal(cover.Rect, UiPointers.HitTest(new(20, 20)));

        cover.With((FadeGroup group) => group.BlocksPointer = false);
        Assert.Equal(wide.Rect, UiPointers.HitTest(new(20, 20)));

        Block("later", 0, 0, 400, 400);
        wide.InLayer(1);
        // Its own layer lifts wide above the later block and also out of the mask, as x = 200 lies
        // beyond the window.
        Assert.Equal(wide.Rect, UiPointers.HitTest(new(200, 20)));
    }

    [Fact]
    public void A_finger_may_miss_a_small_control_by_a_little_but_hits_no_neighbour_for_it()
    {
        var card = Block("card", 0, 0, 400, 100).OnClick(() => heard.Add("card"));
        Block("small", 300, 40, 20, 20, card).OnClick(() => heard.Add("small"));
        Block("left", 500, 40, 30, 30).OnClick(() => heard.Add("left"));
        Block("right", 530, 40, 30, 30).OnClick(() => heard.Add("right"));
        Block("hidden", 700, 40, 20, 20).OnClick(() => heard.Add("hidden"));
        Block("sheet", 690, 30, 200, 200);

        void Tap(float x, float y) =>
            Send(new TouchEvent(7, TouchPhase.Began, new(x, y)), new TouchEvent(7, TouchPhase.Ended, new(x, y)));
        // Small ends at y = 60: 10 above it still counts, 20 above falls to the card. At (532, 50)
        // right is hit itself, which beats its neighbour; (528, 75) and (566, 50) are near misses
        // of left and right. At (725, 50) the sheet covers the hidden control, so nothing is
        // clicked.
        foreach (var (x, y) in ((float, float)[])[(310, 70), (310, 80), (532, 50), (528, 75), (566, 50), (725, 50)]) Tap(x, y);
        Assert.Equal("small, card, right, left, right", Heard());
        // The mouse gets no such allowance: the same point hits the card.
        Click(new Vector2(310, 70));
        Assert.Equal("card", Heard());
    }

    [Fact]
    public void A_finger_that_slips_onto_the_next_control_means_the_one_it_came_down_on()
    {
        Block("left", 500, 40, 30, 30).OnClick(() => heard.Add("left"));
        Block("right", 530, 40, 30, 30).OnClick(() => heard.Add("right"));

        void Slip(float from, float to) => Send(
            new TouchEvent(7, TouchPhase.Began, new(from, 50)), new TouchEvent(7, TouchPhase.Moved, new(to, 50)), new TouchEvent(7, TouchPhase.Ended, new(to, 50)));
        // The fingers cross the border at 530 by a pixel or two, and the control they came down on
        // is clicked. The slip from 520 to 550 is too long and clicks neither.
        Slip(529, 532);
        Slip(531, 528);
        Assert.Equal("left, right", Heard());
        Slip(520, 550);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void A_button_obeys_the_groups_above_it_and_loses_the_focus_to_a_press_elsewhere()
    {
        int clicks = 0;
        var panel = Canvas.AddChild("Panel").Stretch();
        var button = Block("button", 0, 0, 100, 100, panel).OnClick(() => clicks++).Get<Button>()!;
        Click(button);
        Assert.Equal((1, true), (clicks, button.HasFocus));
        Click(new Vector2(500, 500));
        Assert.Null(UiFocus.Selected);

        // The group sits on the panel, yet it disables the button below it: the count stays at 1.
        panel.With((FadeGroup group) => group.Interactable = false);
        Click(button);
        Assert.Equal((1, ControlState.Disabled), (clicks, button.State));
    }

    [Fact]
    public void A_toggle_group_keeps_one_on()
    {
        var group = Canvas.Object.Add<ToggleGroup>();
        var toggles = Enumerable.Range(0, 2)
            .Select(i => Block($"{i}", i * 100, 0, 100, 100).Object.Add(new Toggle { Group = group })).ToArray();
        foreach (var toggle in toggles) toggle.ValueChanged.Add(on => heard.Add($"{toggle.Object.Name} {on}"));
        toggles[0].SetWithoutNotify(true);
        // The chosen toggle cannot be switched off by a click, so nothing is announced.
        Click(toggles[0]);
        Assert.Equal("", Heard());
        Click(toggles[1]);
        // The old one goes off before the new one comes on.
        Assert.Equal("0 False, 1 True", Heard());
        Assert.Equal(toggles[1], group.Chosen);
    }

    [Fact]
    public void A_slider_jumps_to_a_press_on_its_track_but_not_on_its_handle()
    {
        var track = Block("track", 100, 0, 200, 40);
        var slider = track.Object.Add(new Slider { Max = 100, WholeNumbers = true, Handle = track.AddChild("Handle").Sized(40) });
        slider.ValueChanged.Add(value => heard.Add($"{value}"));
        slider.SetWithoutNotify(10);
        // The middle of the track gives 50 and brings the handle there. The press at 210 then
        // lands on the handle and changes nothing; the 4 pixels to 214 make it 52. The pointer may
        // stray from the track while dragging, and values are held within 0 and 100.
        Click(new Vector2(200, 20));
        PressAt(210, 20);
        MoveTo(214, 300);
        MoveTo(900, 300);
        Release();
        slider.Value = -5;
        Assert.Equal("50, 52, 100, 0", Heard());
    }

    [Fact]
    public void The_finder_prefers_what_can_be_reached_and_skips_what_cannot_be_seen()
    {
        Block("front", 0, 0, 100, 100).InLayer(1).AddLabel("Text", "<b>OK</b>", 20, Color.Black).Stretch();
        Block("back", 200, 0, 100, 100).AddLabel("Text", "OK", 20, Color.Black).Stretch();
        Block("cover", 150, 0, 500, 500).InLayer(2);
        Block("faded", 0, 600, 100, 100).Faded(0);
        Block("away", -500, 0, 100, 100);
        // The text matches without its markup. Both blocks say OK, but the back one lies under the
        // cover, so the front one is chosen.
        Assert.Equal(new Vector2(50, 50), UiFinder.Find("OK")!.Value.Center, (a, b) => Vector2.Distance(a, b) < 1);
        // A path still finds the covered one, as covered is not unseen; fully faded or outside the
        // window is.
        Assert.Equal("back", UiFinder.Find("back/Text")!.Value.Rect.Parent!.Object.Name);
        Assert.Null(UiFinder.Find("faded"));
        Assert.Null(UiFinder.Find("away"));
    }

    /// <summary>
    /// Writes what reaches its object into the list it is given; sharing one list is what makes the
    /// order between objects visible.
    /// </summary>
    private sealed class Ear(List<string> heard)
        : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick
    {
        public void OnPointerEnter(PointerEvent pointer) => heard.Add($"enter {Object}");
        public void OnPointerExit(PointerEvent pointer) => heard.Add($"exit {Object}");
        public void OnPointerDown(PointerEvent pointer) => heard.Add($"down {Object}");
        public void OnPointerUp(PointerEvent pointer) => heard.Add($"up {Object}");
        public void OnPointerClick(PointerEvent pointer) => heard.Add($"click {Object}");
    }
}
