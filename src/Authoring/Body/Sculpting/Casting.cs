namespace Authoring.Body.Sculpting;

/// <summary>Turns a sculpture into a coloured surface.</summary>
public sealed class Casting(Sculpture work, float cell, Magnifier magnifier) : Field
{
    private const int Block = 32;

    /// <summary>Distances are estimates, and may overstate the room around a point by this much.</summary>
    private const float Caution = 1.6f;

    /// <summary>As a share of the whole surface.</summary>
    private const float LargestCrumb = 0.005f;

    private const float FinestColourEdge = 0.45f, ColourTolerance = 0.045f;
    private const int ColourRounds = 12;

    private static readonly float[] ColourProbes = [0.5f, 0.25f, 0.75f];

    /// <summary>Meshes what lies in a box of the magnified space; <paramref name="importance"/> is asked at true places.</summary>
    public Surface Cast(Bounds box, int triangles, Func<Vector3, float>? importance = null)
    {
        Surface surface = Simplifier.Reduce(SurfaceNets.Extract(this, box, cell), triangles, importance is null ? null : point => importance(magnifier.ToTrue(point)));
        foreach (ref SurfacePoint point in surface.PointSpan)
        {
            // On a nearly straight stretch the simplifier may leave a point standing off the surface.
            point.Position = magnifier.ToTrue(point.Position);
            if (work.Distance(point.Position) is var height && height > cell / 4)
                point.Position -= work.Slope(point.Position).Unit() * height;
        }
        SetNormals(surface, point => work.Slope(point).Unit());
        return surface;
    }

    /// <summary>Meshes a structure with its sharp edges, and without the crumbs that cuts leave beside it.</summary>
    public Surface CastSolid(Bounds box, int triangles)
    {
        Surface fine = SurfaceNets.Extract(this, box, cell);
        Surface solid = Surface.Join(fine.Pieces().Where(piece => piece.Triangles.Count > fine.Triangles.Count * LargestCrumb));
        solid = Simplifier.Reduce(solid, triangles, work.Importance);
        if (!work.IsSmooth)
            return Creases.Sharpen(solid, work, cell);
        SetNormals(solid, point => work.Slope(point).Unit());
        return solid;
    }

    public override float Value(Vector3 point, out Vector3 gradient)
    {
        float value = Level(Distance(point));
        gradient = work.Slope(magnifier.ToTrue(point)) * (-value / (2 * cell));
        return value;
    }

    public override void Sample(Slice slice) => Parallel.For(0, slice.Height / Block + 1, row =>
    {
        for (int x = 1; x < slice.Width - 1; x += Block)
            Sample(slice, x, 1 + row * Block, Block);
    });

    /// <summary>Colours a surface, halving its triangles where they are too large to show what is painted.</summary>
    public static void Colour(Surface surface, Sculpture work)
    {
        var settled = new HashSet<Triangle>();
        for (int round = 0, done = 0; done < surface.Points.Count; round++)
        {
            for (; done < surface.Points.Count; done++)
                surface.Points[done] = work.Coloured(surface.Points[done] with { Paint = default, Tendon = 0 });
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles.Where(triangle => round < ColourRounds && settled.Add(triangle)))
            {
                (int From, int To)[] edges = [(triangle.A, triangle.B), (triangle.B, triangle.C), (triangle.C, triangle.A)];
                (int from, int to) = edges.MaxBy(edge => Vector3.Distance(surface.At(edge.From), surface.At(edge.To)));
                if (Vector3.Distance(surface.At(from), surface.At(to)) > 2 * FinestColourEdge && edges.Any(edge => Misses(work, surface.Points[edge.From], surface.Points[edge.To])))
                    splitter.Mark(from, to, 0.5f);
            }
            splitter.Split();
        }
    }

    private static bool Misses(Sculpture work, SurfacePoint a, SurfacePoint b) => ColourProbes.Any(share =>
        Difference(work.Coloured(new(Vector3.Lerp(a.Position, b.Position, share), default)), a, b, share) > ColourTolerance);

    private static float Difference(SurfacePoint wanted, SurfacePoint a, SurfacePoint b, float share)
    {
        // How a paint changes a light ground.
        static Vector4 Seen(SurfacePoint point) => ((point.Paint - new Vector4(0.8f)) * point.Paint.W / 2) with { W = point.Tendon / 4 };
        return (Seen(wanted) - Vector4.Lerp(Seen(a), Seen(b), share)).Length();
    }

    private float Distance(Vector3 point) => work.Distance(magnifier.ToTrue(point)) / magnifier.Shrinkage(point);

    private float Level(float distance) => MathF.Exp(Math.Clamp(-distance / (2 * cell), -4, 4));

    /// <summary>A square that the surface cannot cross is filled from its middle; any other is quartered.</summary>
    private void Sample(Slice slice, int x, int y, int side)
    {
        int right = Math.Min(x + side, slice.Width - 1), top = Math.Min(y + side, slice.Height - 1), half = side / 2;
        if (x >= right || y >= top)
            return;
        float distance = Distance((slice.Place(x, y) + slice.Place(right - 1, top - 1)) / 2);
        if (side == 1 || MathF.Abs(distance) > (side - 1) * cell * 0.71f * Caution + cell)
        {
            for (int row = y; row < top; row++)
                slice.PaddedRow(row)[x..right].Fill(Level(distance));
            return;
        }
        for (int quarter = 0; quarter < 4; quarter++)
            Sample(slice, x + quarter % 2 * half, y + quarter / 2 * half, half);
    }
}
