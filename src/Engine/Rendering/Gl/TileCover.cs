/*
 * Find marks the tiles of a coarse grid that the quads touch, then takes rectangles of marked
 * tiles out of it until none is left.
 */
namespace Engine.Rendering.Gl;

/// <summary>A few boxes, none overlapping another, that together cover every quad of the UI.</summary>
internal sealed class TileCover
{
    private const int Side = 16;

    /// <summary>
    /// All false between calls, since Find unmarks each tile it takes; that is why it never clears
    /// the grid.
    /// </summary>
    private bool[] used = [];

    public List<PixelBox> Boxes { get; } = [];

    public void Find(List<Quad> quads, int width, int height)
    {
        // The extra tile holds the remainder: a width of 100 gives 7 columns, which reach to 112.
        int columns = width / Side + 1, rows = height / Side + 1;
        if (used.Length != columns * rows) used = new bool[columns * rows];
        foreach (var quad in quads)
        {
            var tiles = QuadPainter.Enclosing(quad.Bounds.Intersect(new(0, 0, width, height)), Side);
            if (!tiles.IsEmpty) Mark(tiles, columns, true);
        }

        Boxes.Clear();
        for (int start; (start = Array.IndexOf(used, true)) >= 0;)
        {
            // Grows right first, stopping at the row's end, then up while the full width is
            // marked.
            int x = start % columns, y = start / columns, across = 1, up = 1;
            while (x + across < columns && used[start + across]) across++;
            while (y + up < rows && !used.AsSpan(start + up * columns, across).Contains(false)) up++;
            PixelBox tiles = new(x, y, across, up);
            Mark(tiles, columns, false);
            Boxes.Add(tiles.Scaled(Side));
        }
    }

    private void Mark(PixelBox tiles, int columns, bool value)
    {
        for (int row = tiles.Y; row < tiles.Y + tiles.Height; row++) used.AsSpan(row * columns + tiles.X, tiles.Width).Fill(value);
    }
}
