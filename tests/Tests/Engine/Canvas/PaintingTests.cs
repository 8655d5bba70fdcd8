/*
 * Checks how little work a frame of the canvas does. Painting makes an element's picture and is
 * counted by PaintCount; drawing puts pictures on the screen and is measured by the damaged area.
 * The tests change something, call Draw and look at the damage, the quads and the counts.
 */
namespace Tests.Engine.Canvas;

public class PaintingTests : CanvasTest
{
    private readonly CanvasFrame frame = new();

    /// <summary>
    /// Clears the damage first, so the result covers this one step.
    /// </summary>
    private Rect Draw()
    {
        frame.Damage = default;
        World.Step();
        frame.Refresh();
        return frame.Damage;
    }

    [Fact]
    public void Moving_fading_and_tinting_paint_nothing_and_stay_on_whole_pixels()
    {
        // The odd scale and steps of 3.3 give broken positions, which must still end up as a plain
        // shift by whole pixels.
        Canvas.ScaleFactor = 0.52f;
        var panel = Canvas.AddChild("Panel");
        var ring = panel.AddChild<Ring>("Ring").Sized(77);
        for (int i = 0; i < 10; i++)
        {
            panel.Faded(1 - i / 20f).X += 3.3f;
            ring.Color = new(i / 10f, 0, 0);
            Assert.False(Draw().IsEmpty);
            var placed = frame.Quads.Single().ToScreen;
            Assert.Equal(Matrix3x2.CreateTranslation(Vector2.Round(placed.Translation)), placed);
        }
        Assert.Equal(1, ring.PaintCount);
    }

    [Fact]
    public void An_animated_scale_is_painted_once_it_rests()
    {
        var ring = Canvas.AddChild<Ring>("Ring");
        for (int i = 0; i <= 10; i++)
        {
            ring.Rect.LocalScale = new(1 + i / 10f);
            Draw();
        }
        // While the scale changes, the first painting is reused; the next frame finds it at rest
        // and paints anew at double size.
        Assert.Equal(1, ring.PaintCount);
        Draw();
        Assert.Equal((2, new Vector2(200)), (ring.PaintCount, frame.Quads.Single().Size));
    }

    [Fact]
    public void Only_what_is_in_view_is_painted_and_only_what_changed_is_drawn_again()
    {
        var list = Canvas.AddScrollView("List").At(Align.TopLeft).Sized(100, 250);
        var rings = Enumerable.Range(0, 50).Select(_ => list.Content!.AddChild<Ring>("Ring").Sized(100)).ToArray();
        Draw();
        // A list 250 high shows two rings and half of a third. That half is all the change to ring
        // 2 may damage, from 550 to 600.
        Assert.Equal(3, rings.Sum(ring => ring.PaintCount));
        rings[2].Amount = 0.5f;
        Assert.Equal(new Rect(0, 550, 100, 50), Draw());
        rings[1].Enabled = false;
        Assert.Equal(new Rect(0, 600, 100, 100), Draw());

        Canvas.Draws = false;
        Draw();
        Assert.Empty(frame.Quads);
    }

    [Fact]
    public void An_idle_frame_lays_out_draws_and_allocates_nothing()
    {
        var list = Canvas.AddScrollView("List").Stretch(13.7f);
        for (int i = 0; i < 40; i++) list.Content!.AddLabel("Row", $"Row {i}", 28, Color.Black).OnClick(() => { });
        MoveTo(300, 700);
        // The first frames lay out, paint and allocate; measuring starts once that has settled.
        for (int i = 0; i < 5; i++) Draw();

        int version = DisplayList.Version;
        AllocatesNothing(() =>
        {
            for (int i = 0; i < 20; i++) Draw();
        });
        Assert.Equal(version, DisplayList.Version);
    }

    [Fact]
    public void The_tiles_laid_over_the_scene_cover_the_UI_once_and_little_else()
    {
        Block("bar", 0, 0, 1280, 60);
        Block("panel", 1000, 30, 200, 500);
        Draw();
        var cover = new TileCover();
        cover.Find(frame.Quads, 1280, 800);
        // Edges move out to multiples of 16: 60 to 64, 1000 to 992 and 530 to 544. The panel
        // starts at 64, since the bar covers what lies below.
        Assert.Equal([new(0, 0, 1280, 64), new(992, 64, 208, 480)], cover.Boxes);
    }

    /// <summary>
    /// Bad path data, no viewBox, and a text that breaks off.
    /// </summary>
    [Theory]
    [InlineData("<svg viewBox='0 0 4 4'><path d='M0 0 x'/></svg>")]
    [InlineData("<svg><circle r='2'/></svg>")]
    [InlineData("<svg viewBox='0 0 4")]
    public void A_damaged_drawing_is_a_warning(string svg)
    {
        File.WriteAllText(Path.Combine(Scratch, "broken.svg"), svg);
        Resources.Open(Scratch);
        var sprite = Sprite.Load("broken");
        Assert.Null(sprite);
        Assert.Single(Complaints);
    }
}
