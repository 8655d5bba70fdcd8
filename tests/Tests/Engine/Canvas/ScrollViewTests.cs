/*
 * Drives a vertical scroll view, with a sideways one nested at its top, through simulated pointer,
 * wheel and code input. The constructor builds the scene anew for each test and runs frames, so
 * that layout has settled before a pointer goes down. Content.Y grows from 0 at the top to the
 * content height less 400 at the end, 2000 here, while VerticalPosition runs the other way, from 1
 * to 0.
 */
namespace Tests.Engine.Canvas;

public class ScrollViewTests : CanvasTest
{
    private readonly ScrollView list, row;
    private int clicks;

    /// <summary>A list of 400 by 400 with 2400 of content, whose first 200 are a row that scrolls sideways.</summary>
    public ScrollViewTests()
    {
        list = Canvas.AddScrollView("List").At(Align.BottomLeft).Sized(400, 400);
        row = list.Content!.AddScrollView("Row", horizontal: true).Tall(200);
        row.Content!.AddBox("Wide", Color.White).Sized(1400, 200);
        list.Content!.AddBox("Tall", Color.White).Tall(2200).OnClick(() => clicks++);
        Frames();
    }

    [Fact]
    public void A_drag_moves_the_content_instead_of_clicking_and_coasts_to_rest()
    {
        PressAndMove(new(200, 50), new(200, 250));
        Assert.Equal(200, list.Content!.Y, 0.01);
        Release();
        Until(() => list.Velocity == default);
        Assert.InRange(list.Content.Y, 500, 1200);
        Assert.Equal(0, clicks);

        Click(new Vector2(200, 50));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_click_that_stops_a_coasting_list_chooses_nothing()
    {
        PressAndMove(new(200, 50), new(200, 250));
        Release();
        // The release has left the list coasting, so this press only halts it and the click
        // counter stays 0.
        Click(new Vector2(200, 50));
        Assert.Equal((Vector2.Zero, 0), (list.Velocity, clicks));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_an_elastic_view_gives_at_its_end_and_it_springs_back(bool elastic)
    {
        list.Elastic = elastic;
        // The list already stands at its top, so this drag of 140 pulls past the end; an elastic
        // view gives by less than the pointer moves.
        PressAndMove(new(200, 150), new(200, 10));
        Assert.InRange(list.Content!.Y, elastic ? -100 : 0, elastic ? -30 : 0);
        Release();
        Seconds(1.5f);
        Assert.Equal(0, list.Content.Y, 0.001);
    }

    /// <summary>
    /// The larger component of the drag picks the view: -100 against 40 moves the row, -40 against
    /// 90 the list.
    /// </summary>
    [Theory]
    [InlineData(-100, 40, -100, 0)]
    [InlineData(-40, 90, 0, 90)]
    public void A_drag_across_the_inner_view_goes_to_the_outer(float dx, float dy, float rowMoves, float listMoves)
    {
        PressAndMove(new(300, 250), new(300 + dx, 250 + dy));
        Assert.Equal((rowMoves, listMoves), (MathF.Round(row.Content!.X), MathF.Round(list.Content!.Y)));
    }

    [Fact]
    public void The_wheel_turns_the_view_that_runs_its_way_and_stops_at_the_end()
    {
        MoveTo(200, 300);
        Send(new WheelEvent(new(1, 0)));
        Assert.Equal((-150, 0), (row.Content!.X, list.Content!.Y));
        Send(new WheelEvent(new(0, -100)));
        Assert.Equal((-150, 0), (row.Content.X, list.VerticalPosition));
    }

    [Fact]
    public void Code_sets_the_position_after_pending_layout_with_or_without_notice()
    {
        List<float> heard = [];
        list.ValueChanged.Add(position => heard.Add(position.Y));
        var last = list.Content!.AddChild("More").Tall(2000);
        list.VerticalPosition = 0.25f;
        // The content is now 2400 + 2000 = 4400 high, so the range is 4000 and position 0.25 gives
        // (1 - 0.25) * 4000 = 3000, with no frame run in between.
        Assert.Equal(3000, list.Content!.Y);
        Frames(3);
        list.ScrollTo(1, 1, notify: false);
        Frames(3);
        Assert.Equal([0.25f], heard);

        list.Reveal(last.Tall(100));
        AssertArea(0, 0, 400, 100, last);
    }

    [Fact]
    public void A_scroll_bar_shows_and_sets_the_position_and_goes_when_all_fits()
    {
        var track = list.AddBox("Bar", Color.White).Dock(Align.Right, 20);
        var bar = track.Object.Add(new ScrollBar { View = list, Handle = track.AddChild("Handle").Stretch() });
        Frames();
        // The handle takes 400 / 2400 of the track, 66.67, and starts at 400 - 66.67 = 333.33; the
        // drag of 370 below exceeds that travel.
        AssertArea(380, 333.33f, 20, 66.67f, bar.Handle!);
        PressAndMove(new(390, 380), new(390, 10));
        Release();
        Assert.Equal(0, list.VerticalPosition);

        list.Content!.Children[1].Hidden();
        Frames();
        Assert.NotEqual(track.Rect, UiPointers.HitTest(new(390, 100)));
    }
}
