/*
 * Lays out rectangles, rows, columns, grids and fitters on a canvas and compares the results with
 * areas worked out by hand. AssertArea takes x, y, width and height in screen pixels, counted from
 * the bottom left, and the window is 1280 by 800 until Screen.Set changes it. Groups settle when
 * Frames or RebuildLayout runs; plain anchors follow at once.
 */
namespace Tests.Engine.Canvas;

public class LayoutTests : CanvasTest
{
    [Fact]
    public void Rectangles_follow_anchors_scale_factor_and_window()
    {
        Canvas.ScaleFactor = 0.5f;
        var corner = Canvas.AddChild("Corner").At(Align.TopRight, -20, -40).Sized(200, 100);
        var bar = Canvas.AddChild("Bar").Dock(Align.Bottom, 120, new Edges(10, 0, 30, 8));
        // At half scale the corner is 100 by 50 and 10 and 20 pixels from the edges: 1280 - 10 -
        // 100 = 1170 and 800 - 20 - 50 = 730.
        AssertArea(1170, 730, 100, 50, corner);
        AssertArea(5, 4, 1260, 60, bar);

        Screen.Set(1000, 600);
        AssertArea(890, 530, 100, 50, corner);
        bar.OffsetMax = new(-500, 200);
        AssertArea(5, 4, 745, 96, bar);
    }

    [Fact]
    public void Screen_points_map_into_a_turned_and_scaled_rectangle()
    {
        var rect = Canvas.AddChild("Turned").Sized(200, 100);
        (rect.Rotation, rect.LocalScale) = (90, new(2));
        // Turned by 90 degrees and doubled, it covers 200 by 400 pixels around (640, 400), which
        // puts its lower left corner at the lower right. Local points count from that corner in
        // unscaled units.
        Assert.Equal(new Vector2(740, 200), Vector2.Round(rect.ScreenCorners()[0]));
        Assert.Equal(new Vector2(150, 50), Vector2.Round(rect.ScreenToLocal(new(640, 500))));
        Assert.True(rect.ContainsScreenPoint(new(640, 590)));
        Assert.False(rect.ContainsScreenPoint(new(760, 400)));
    }

    /// <summary>
    /// Spacing takes 10. Of 210, 200 remain: 90 for the minimums, and the other 110 are half of the
    /// 220 still missing to the preferred widths, so each gets half of its own gap. At 520 the 200
    /// left over go to B, the flexible one.
    /// </summary>
    [Theory]
    [InlineData(100, 50, 40)]
    [InlineData(210, 100, 100)]
    [InlineData(320, 150, 160)]
    [InlineData(520, 150, 360)]
    public void A_row_gives_minimum_then_preferred_then_flexible(float width, float first, float second)
    {
        var row = Canvas.AddChild("Row").Sized(width, 50).Row(spacing: 10);
        var a = row.AddChild("A").AtLeast(50).Prefer(150);
        var b = row.AddChild("B").AtLeast(40).Prefer(160).With((LayoutElement element) => element.FlexibleWidth = 1);
        Frames();
        Assert.Equal((first, second), (a.Width, b.Width));
    }

    [Fact]
    public void A_column_fits_its_active_members_and_follows_their_order()
    {
        var column = Canvas.AddChild("Column").At(Align.TopLeft).Wide(300).Column(10, 20).FitHeight();
        var first = column.AddChild("First").Tall(50);
        var narrow = column.AddChild("Narrow").Sized(100, 30);
        var hidden = column.AddChild("Hidden").Tall(500).Hidden();
        column.AddChild("Floating").Floating().Tall(500);
        column.RebuildLayout();
        // 20 + 50 + 10 + 30 + 20 = 130; the hidden and the floating child take no room.
        AssertArea(0, 670, 300, 130, column);
        AssertArea(20, 730, 260, 50, first);
        AssertArea(20, 690, 100, 30, narrow);

        hidden.Object.SetActive(true);
        first.Object.SiblingIndex = int.MaxValue;
        narrow.Object.DestroyNow();
        Frames();
        // First is now last: 800 - 20 - 500 - 10 - 50 = 220.
        AssertArea(20, 220, 260, 50, first);
    }

    [Fact]
    public void Heights_that_depend_on_widths_settle_in_the_frame_of_a_resize()
    {
        var column = Canvas.AddChild("Column").Dock(Align.Top, 0).Column().FitHeight();
        var grid = column.AddChild("Grid").Grid(300, 100, spacing: 20);
        var cells = Enumerable.Range(0, 5).Select(i => grid.AddChild($"Cell {i}")).ToArray();
        column.AddChild("Picture").KeepAspect(4, AspectMode.HeightFromWidth);
        Frames();
        // Four cells of 300 fit beside each other, so five need two rows, 220 high; the picture
        // takes 1280 / 4 = 320. At 640 wide, two fit, giving three rows and 340.
        Assert.Equal(220 + 320, column.Height);
        AssertArea(0, 580, 300, 100, cells[4]);

        Screen.Set(640, 800);
        Frames();
        Assert.Equal(340 + 160, column.Height);
        AssertArea(320, 580, 300, 100, cells[3]);
    }

    [Fact]
    public void A_group_waits_for_children_that_size_themselves()
    {
        // Outer does not set the height of inner, so it must wait for inner's own fitter before
        // measuring.
        var outer = Canvas.AddChild("Outer").Column().FitHeight().With((LinearGroup group) => group.ControlHeight = false);
        var inner = outer.AddChild("Inner").Column().FitHeight();
        var row = inner.AddChild("Row").Tall(70);
        Frames();
        row.Tall(250);
        Frames();
        Assert.Equal(250, outer.Height);
    }

    [Fact]
    public void A_preferred_height_folds_a_group_below_what_its_content_needs()
    {
        var column = Canvas.AddChild("Column").Column().FitHeight();
        column.AddChild("Section").Column().Prefer(height: 30).AddChild("Row").Tall(200);
        Frames();
        Assert.Equal(30, column.Height);
    }

    [Theory]
    [InlineData(AspectMode.FitInParent, 240, 0, 800, 800)]
    [InlineData(AspectMode.CoverParent, 0, -240, 1280, 1280)]
    public void An_aspect_fitter_follows_its_parent(AspectMode mode, float x, float y, float width, float height)
    {
        // In a square window both modes give the same area, so only the second size tells them
        // apart: a square of 800 or of 1280, centred.
        Screen.Set(500, 500);
        var picture = Canvas.AddChild("Picture").KeepAspect(1, mode);
        Frames();
        Screen.Set(1280, 800);
        Frames();
        AssertArea(x, y, width, height, picture);
    }
}
