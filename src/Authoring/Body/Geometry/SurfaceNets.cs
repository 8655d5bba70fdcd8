/*
 * Turns a sampled field into a triangle mesh, counting a grid point as inside where its value is
 * above 1. Extract moves up through the grid in z, and MeshLevel visits the cells between the
 * slices lower and upper. MeshCell gives a mixed cell its points, then joins them to those of
 * cells behind and below it. That works only because levels, rows and columns run upward, so those
 * neighbours are already meshed. Normals are left at their default.
 */
namespace Authoring.Body.Geometry;

/// <summary>
/// Finds the surface of a field on a grid: a point for each sheet of surface in a cell, a quad for each grid edge that is crossed.
/// Only two slices are held at a time, so a fine grid costs little memory.
/// </summary>
public sealed class SurfaceNets
{
    private readonly Surface surface = new();
    private Slice lower, upper;
    private Cell[] cells, cellsBelow;

    private SurfaceNets(int width, int height, float cell)
    {
        lower = new Slice(width, height, cell);
        upper = new Slice(width, height, cell);
        cells = new Cell[width * height];
        cellsBelow = new Cell[width * height];
    }

    public static Surface Extract(Field field, Bounds box, float cell)
    {
        // The grid starts one cell before the box and ends more than one beyond it: 10 cells of
        // box give 14 points, from -1 to 12.
        Vector3 origin = box.Min - new Vector3(cell), counts = box.Size / cell + new Vector3(4);
        var nets = new SurfaceNets((int)counts.X, (int)counts.Y, cell);
        int depth = (int)counts.Z;
        nets.upper.Reset(origin);
        for (int z = 1; z < depth; z++)
        {
            (nets.lower, nets.upper) = (nets.upper, nets.lower);
            (nets.cells, nets.cellsBelow) = (nets.cellsBelow, nets.cells);
            nets.upper.Reset(origin + new Vector3(0, 0, z * cell));
            // The first and last slices are reset but not sampled.
            if (z < depth - 1)
                field.Sample(nets.upper);
            nets.MeshLevel();
        }
        return nets.surface;
    }

    private void MeshLevel()
    {
        (int First, int Last) near = InsideRun(0);
        for (int y = 0; y < lower.Height - 1; y++)
        {
            (int First, int Last) far = InsideRun(y + 1);
            int corners = 0, last = Math.Max(near.Last, far.Last);
            // Starts one cell early, since a cell's right corners are at x + 1; its left corners
            // are then outside, which is why corners may begin at 0.
            for (int x = Math.Min(near.First, far.First) - 1; x <= last; x++)
            {
                // The four far corners of one cell are the near corners of the next.
                corners = corners >> 1 & 0b01010101
                    | (lower[x + 1, y] > 1 ? 2 : 0) | (lower[x + 1, y + 1] > 1 ? 8 : 0)
                    | (upper[x + 1, y] > 1 ? 32 : 0) | (upper[x + 1, y + 1] > 1 ? 128 : 0);
                if (corners is not (0 or 255))
                    MeshCell(x, y, corners);
            }
            near = far;
        }
    }

    private (int First, int Last) InsideRun(int y)
    {
        (int First, int Last) below = lower.InsideRun(y), above = upper.InsideRun(y);
        return (Math.Min(below.First, above.First), Math.Max(below.Last, above.Last));
    }

    private void MeshCell(int x, int y, int corners)
    {
        int here = y * lower.Width + x, left = here - 1, front = here - lower.Width;
        cells[here] = new Cell(surface.Points.Count, corners);
        AddPoints(x, y, corners);

        // Only the three edges that leave corner 0 are tested, so no grid edge gets two quads.
        bool inside = (corners & 1) != 0;
        if (inside != ((corners & 2) != 0))
            AddQuad(0, inside, cellsBelow[front], cellsBelow[here], cells[here], cells[front]);
        if (inside != ((corners & 4) != 0))
            AddQuad(1, inside, cellsBelow[left], cells[left], cells[here], cellsBelow[here]);
        if (inside != ((corners & 16) != 0))
            AddQuad(2, inside, cells[front - 1], cells[front], cells[here], cells[left]);
    }

    private void AddPoints(int x, int y, int corners)
    {
        // Lumps fall off exponentially, so the logarithm is what runs nearly straight along an edge.
        Span<float> levels = stackalloc float[8];
        // The floor of 0.01 keeps the logarithm of zero, minus infinity, out of the division
        // below.
        for (int i = 0; i < 8; i++)
            levels[i] = MathF.Log(MathF.Max((i < 4 ? lower : upper)[x + (i & 1), y + (i >> 1 & 1)], 0.01f));

        foreach (int[] sheet in CubeSheets.Of(corners))
        {
            Vector3 sum = default;
            foreach (int edge in sheet)
            {
                (int from, int to) = CubeSheets.Ends[edge];
                // The threshold 1 has logarithm 0, so values 4 and 0.25 cross at share 0.5.
                sum += Vector3.Lerp(CubeSheets.Corners[from], CubeSheets.Corners[to], levels[from] / (levels[from] - levels[to]));
            }
            surface.Add(new SurfacePoint(lower.Place(x, y) + sum * (lower.Cell / sheet.Length), default));
        }
    }

    private void AddQuad(int axis, bool facesUpAxis, Cell a, Cell b, Cell c, Cell d)
    {
        int edge = axis * 4;
        // Swapping b and d reverses the winding, so the quad faces from inside to outside.
        if (facesUpAxis)
            surface.AddQuad(a.Point(edge + 3), b.Point(edge + 2), c.Point(edge), d.Point(edge + 1));
        else
            surface.AddQuad(a.Point(edge + 3), d.Point(edge + 1), c.Point(edge), b.Point(edge + 2));
    }

    private readonly record struct Cell(int FirstPoint, int Corners)
    {
        /// <summary>
        /// Holds only while AddPoints adds sheets in the order that SheetOf numbers them.
        /// </summary>
        public int Point(int edge) => FirstPoint + CubeSheets.SheetOf(Corners, edge);
    }
}
