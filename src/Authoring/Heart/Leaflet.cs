namespace Authoring.Heart;

/// <summary>A row of valves.tsv: one leaflet with its share of the ring and its cords, at any opening from 0 (shut) to 1.</summary>
public sealed class Leaflet
{
    private const int Columns = 21, Rows = 9;

    /// <summary>In millimetres.</summary>
    private const float HalfThickness = 0.28f, RingRadius = 0.95f, CordRadius = 0.27f;

    /// <summary>Of a semilunar cusp, from the ring's plane: the bottom of its pocket, its corners, and where the three meet.</summary>
    private const float PocketBottom = -6, Corners = 6, Meeting = 2.2f;

    private static readonly int[] CordColumns = [2, 5, 8, 12, 15, 18];

    /// <summary>Of an open leaflet's length: how deep its folds are, and how much it is drawn up between its cords.</summary>
    private const float Fold = 0.07f, Scallop = 0.11f;

    private readonly Vector3 centre, axis, zero, meeting;
    private readonly float radius, from, to, roundness;
    private readonly Vector3[] papillaryTips;

    public Leaflet(TableRow row)
    {
        float[] ring = Numbers.Group(row["ring"], 4);
        (centre, radius, axis) = (ring.VectorAt(0), ring[3], Numbers.Triple(row["flow"]).Unit());
        zero = (Numbers.Triple(row["toward"]) - centre).Across(axis).Unit();
        (from, to) = (float.DegreesToRadians(row.Float("from")), float.DegreesToRadians(row.Float("to")));
        meeting = centre + zero * row.Float("meet");

        // Three leaflets meet in a star, two in a smile.
        roundness = row["meet"] == "" ? 1.05f : 2;
        papillaryTips = Array.ConvertAll(row.List("cords", ' '), Numbers.Triple);
    }

    /// <summary>Between atrium and ventricle. The others are the cusps of the arteries.</summary>
    public bool IsInflow => papillaryTips.Length > 0;

    public Surface At(float open)
    {
        Vector3[][] lines = [.. Enumerable.Range(0, Columns).Select(column => Line(column, open))];
        Surface surface = Thickened(lines);
        surface.AddSpindle([.. Enumerable.Range(-1, Columns + 2).Select(i => new Vector4(Hinge(i / (Columns - 1f)), RingRadius))], 7, axis);
        foreach (int column in IsInflow ? CordColumns : [])
        {
            Vector3 tip = papillaryTips.MinBy(tip => Vector3.Distance(tip, Hinge(column / (Columns - 1f)))), edge = lines[column][^1];
            Vector4 Knot(float share) => new(Vector3.Lerp(tip, edge, share), CordRadius);
            surface.AddSpindle([Knot(-0.08f), Knot(0), Knot(1), Knot(1.04f)], 4, zero);
        }
        return surface;
    }

    private static Surface Thickened(Vector3[][] lines)
    {
        // The two faces share their rim, so the leaflet is closed.
        Vector3 At(int column, int row) => lines[Math.Clamp(column, 0, Columns - 1)][Math.Clamp(row, 0, Rows - 1)];
        var surface = new Surface();
        foreach (int face in (int[])[1, -1])
            for (int column = 0; column < Columns; column++)
                for (int row = 0; row < Rows; row++)
                {
                    Vector3 normal =
                        Vector3.Cross(At(column + 1, row) - At(column - 1, row), At(column, row + 1) - At(column, row - 1)).Unit();
                    bool isRim = column is 0 or Columns - 1 || row is 0 or Rows - 1;
                    int here = surface.Add(new SurfacePoint(At(column, row) + normal * (isRim ? 0 : face * HalfThickness), normal * face));
                    if (column == 0 || row == 0)
                        continue;
                    (int left, int right) = face > 0 ? (here - 1, here - Rows) : (here - Rows, here - 1);
                    surface.Triangles.AddRange([new(here - Rows - 1, left, here), new(here - Rows - 1, here, right)]);
                }
        return surface;
    }

    private Vector3 Radial(float u)
    {
        (float sin, float cos) = MathF.SinCos(float.Lerp(from, to, u));
        return zero * cos + Vector3.Cross(axis, zero) * sin;
    }

    /// <summary>A cusp's line of attachment is a U, so that the three make a crown.</summary>
    private Vector3 Hinge(float u) =>
        centre + Radial(u) * radius
            + axis * (IsInflow ? 0 : float.Lerp(PocketBottom, Corners, MathF.Pow(MathF.Min(MathF.Abs(2 * u - 1), 1.02f), 2.6f)));

    /// <summary>From the hinge to the free edge: a Bézier curve whose two free points swing about the hinge.</summary>
    private Vector3[] Line(int column, float open)
    {
        float u = column / (Columns - 1f), middle = 1 - MathF.Pow(MathF.Abs(2 * u - 1), roundness);
        Vector3 hinge = Hinge(u), corner = centre + Radial(u < 0.5f ? 0 : 1) * radius;
        Vector3 between = centre + Vector3.Lerp(Radial(0), Radial(1), u) * radius,
            chordMiddle = centre + (Radial(0) + Radial(1)) * (radius / 2);
        Vector3 seam = between + (meeting - chordMiddle) * middle;
        (Vector3 belly, Vector3 edge) = IsInflow
            ? Sail((seam - hinge).Across(axis), Radial(u), column, open)
            : Pocket(hinge, seam, u, Vector3.Distance(seam, corner) / radius, open);
        return [.. Enumerable.Range(0, Rows).Select(row => row / (Rows - 1f))
            .Select(t => hinge + belly * (2 * t * (1 - t)) + edge * (t * t))];
    }

    /// <summary>Shut, it billows toward the atrium and its edge lies against its neighbour's; open, it hangs into the ventricle.</summary>
    private (Vector3 Belly, Vector3 Edge) Sail(Vector3 toSeam, Vector3 radial, int column, float open)
    {
        static Vector3 Swung(Vector3 from, Vector3 to, float share) =>
            Vector3.Lerp(from.Unit(), to.Unit(), share).Unit() * float.Lerp(from.Length(), to.Length(), share);

        float span = toSeam.Length(), length = 3 + 0.92f * span;
        Vector3 shutBelly = toSeam * 0.92f + axis * (0.6f - 0.17f * span), shutEdge = toSeam * 0.99f + axis * (3 + 0.2f * span);
        float free = Math.Min(CordColumns.Min(cord => Math.Abs(cord - column)), 2) / 2f;
        Vector3 openBelly = (axis * 0.5f - radial * 0.17f) * length;
        Vector3 openEdge = (axis * (1 - Scallop * free) - radial * (0.16f + Fold * free)) * length;
        return (Swung(shutBelly, openBelly, open), Swung(shutEdge, openEdge, open));
    }

    /// <summary>Shut, it is a pocket filled with blood; open, it is pressed against the wall.</summary>
    private (Vector3 Belly, Vector3 Edge) Pocket(Vector3 hinge, Vector3 seam, float u, float inward, float open)
    {
        Vector3 shutEdge = seam + axis * float.Lerp(Corners + 0.4f, Meeting, inward) - hinge;
        Vector3 openEdge =
            centre + Radial(u) * (radius * (1 - 0.15f * MathF.Sqrt(inward))) + axis * (Corners + 0.4f + 1.8f * inward) - hinge;
        Vector3 shutBelly = shutEdge.Across(axis) * 0.92f + axis * (Vector3.Dot(shutEdge, axis) * 0.04f);
        return (Vector3.Lerp(shutBelly, openEdge / 2 - Radial(u) * inward, open), Vector3.Lerp(shutEdge * 0.99f, openEdge, open));
    }
}
