/*
 * Fills one grid with samples of boxes, pictures, lines, masks and groups, then checks that
 * partial redrawing matches a full one. Sheet calls the four helpers in turn, and each adds its
 * cells to the same grid. It then turns every cell and sets it back, one per frame, and throws if
 * the patched picture differs from a fresh one.
 */
namespace Gallery.Canvas;

internal static class GraphicExamples
{
    private static readonly Color Ink = Color.Parse("#18212B"), Teal = Color.Parse("#0B7484"), Amber = Color.Parse("#F0A030");

    [Example("canvas-graphics", Height = 610)]
    private static IEnumerator<Wait> Sheet()
    {
        var canvas = new SceneObject("Canvas").Add(new UiCanvas { ScaleFactor = 0.83f });
        var sheet = canvas.AddBox("Sheet", Color.Parse("#EEF1F4")).Stretch().Grid(210, 190, spacing: 40, padding: 40).Rect;
        Boxes(sheet);
        Pictures(sheet);
        Lines(sheet);
        MasksAndGroups(sheet);

        // Only what changed is drawn again, which must leave no trace of where things stood before.
        foreach (var cell in sheet.Children)
        {
            cell.Rotation = 7;
            // Draws the cell while it is turned, so that setting it back leaves an old place that
            // has to be redrawn.
            Graphics.Capture();
            cell.Rotation = 0;
            yield return Wait.NextFrame;
        }
        var patched = Graphics.Capture();
        // A capture without the canvas comes between the two pictures, so the last one has to draw
        // everything anew instead of patching.
        canvas.Draws = false;
        Graphics.Capture();
        canvas.Draws = true;
        if (!patched.Pixels.SequenceEqual(Graphics.Capture().Pixels))
            throw new InvalidOperationException("Redrawing in parts left traces.");
    }

    private static void Boxes(UiRect sheet)
    {
        sheet.AddBox("Plain", Teal);
        sheet.AddBox("Corners", Color.White).Rounded(new Corners(0, 24, 90, 48)).Bordered(Ink, 3);
        sheet.AddBox("Shadow", Color.White.WithAlpha(0.7f)).Rounded(24).Shadowed(Ink.WithAlpha(0.5f), 28, 10);
        sheet.AddBox("Down", Teal).Rounded(Corners.Full).GradientEnd = Amber;
        sheet.AddBox("Across", Ink).Set(box => (box.GradientEnd, box.GradientAcross) = (Color.Clear, true));
        // The turned box sits one level below the grid, because Sheet sets the rotation of the
        // sheet's direct children to 0 and would undo the 20 degrees.
        var turned = sheet.AddChild("Cell").AddBox("Turned", Amber).Sized(170, 110).Rounded(12);
        turned.AddLabel("Text", "Turned", 34, Ink).Stretch().Centered();
        turned.Rect.Rotation = 20;
    }

    private static void Pictures(UiRect sheet)
    {
        // Amber marks the top left; the lower half fades out.
        var picture = new Picture(600, 300);
        // Alpha is 1 down to row 150, then falls evenly to about 0.007 in row 299. The squares are
        // 50 pixels wide, and the amber patch covers 250 by 100.
        for (int y = 0; y < picture.Height; y++)
        {
            for (int x = 0; x < picture.Width; x++)
                picture[x, y] = (x < 250 && y < 100 ? Amber : (x / 50 + y / 50) % 2 == 0 ? Teal : Color.White)
                    .WithAlpha(Math.Min(1, 2 - y / 150f));
        }
        // Each fit gets its own cell with the same 2:1 picture, so the cells differ only in how it
        // is fitted.
        foreach (var fit in Enum.GetValues<ImageFit>())
            sheet.AddImage("Picture").Rounded(20).Bordered(Ink).Set(image => (image.Picture, image.Fit) = (picture, fit));
        sheet.AddImage("Sprite", Icons.Get("settings")).Colored(Teal);
        sheet.AddChild("Cell").AddImage("Enlarged", Icons.Get("search")).Colored(Ink).Sized(30).Rect.LocalScale = new(6);

        var camera = new SceneObject("Camera").Add(new Camera { Target = new RenderTexture(300, 300), Background = Ink });
        new SceneObject("Ball") { LocalPosition = new(0, 0.6f, 4) }.Add(new Renderer { Mesh = Shapes.Sphere(1) });
        sheet.AddImage("Live").Rounded(20).Texture = camera.Target;
    }

    private static void Lines(UiRect sheet)
    {
        // The swing grows with i up to 88.5 around the middle height of 95, and x ends at 206.5,
        // so the wave stays within its cell of 210 by 190.
        var wave = Enumerable.Range(0, 60).Select(i => new Vector2(i * 3.5f, 95 + MathF.Sin(i / 4f) * i * 1.5f)).ToArray();
        sheet.AddChild<Polyline>("Wave").Colored(Teal).Set(line => line.Thickness = 8).SetPoints(wave);
        var fan = sheet.AddChild("Fan");
        // The rays end at heights 0 to 190 on the cell's far edge, with thickness 1 to 6.
        for (int i = 0; i < 6; i++)
            fan.AddChild<Polyline>("Ray").Stretch().Colored(Ink).Set(line => line.Thickness = 1 + i)
                .SetPoints(new Vector2(0, 0), new Vector2(210, i * 38));
        sheet.AddChild<Ring>("Ring").Colored(Amber).Set(ring => (ring.Amount, ring.Thickness) = (0.7f, 16));
    }

    private static void MasksAndGroups(UiRect sheet)
    {
        var round = sheet.AddBox("Round mask", Color.White).Rounded(60).Masked();
        round.AddBox("Band", Teal).Dock(Align.Top, 70);
        round.AddLabel("Text", "Cut off at the edge", 36, Ink).At(Align.BottomLeft, -8, -6).Sized(400, 50);

        var faded = sheet.AddBox("Faded", Teal).Faded(0.4f).Row(10, 20, Align.Center);
        for (int i = 0; i < 3; i++) faded.AddBox("Dot", Ink).Sized(40).Rounded(Corners.Full);

        var list = sheet.AddScrollView("List", spacing: 6);
        // Twelve rows of 48 with gaps of 6 need 642 units, far more than the cell's 190, so there
        // is something to scroll.
        for (int i = 0; i < 12; i++)
            list.Content!.AddBox("Row", Color.White).Tall(48).AddLabel("Text", $"Row {i}", 26, Ink).Stretch().Centered();
        list.VerticalPosition = 0.5f;
    }
}
