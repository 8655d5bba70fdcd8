using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>Turns a sculpture into a surface.</summary>
public sealed class Casting(Sculpture work, float cell, Magnifier magnifier) : Field
{
    private const int Block = 32;

    /// <summary>Distances are estimates, and may overstate the room around a point by this much.</summary>
    private const float Caution = 1.6f;

    /// <summary>As the exponent of a field's value. Farther from the surface all is alike.</summary>
    private const float HighestLevel = 4;

    /// <summary>As a share of the whole surface.</summary>
    private const float LargestCrumb = 0.005f;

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

    /// <summary>Meshes a structure without the crumbs that cuts leave beside it. It has no normals yet.</summary>
    public Surface CastRough(Bounds box, int triangles)
    {
        Surface fine = SurfaceNets.Extract(this, box, cell);
        Surface solid = Surface.Join(fine.Pieces().Where(piece => piece.Triangles.Count > fine.Triangles.Count * LargestCrumb));
        if (!work.IsSmooth)
            new EdgeSnap(solid, work, cell).Apply();

        // Whoever comes near also sees what is seldom seen.
        return Simplifier.Reduce(solid, triangles, point => MathF.Sqrt(work.Importance(point)));
    }

    /// <summary>Reduces a rough cast and gives it its sharp edges.</summary>
    public Surface Finish(Surface rough, int triangles)
    {
        Surface solid = Simplifier.Reduce(rough, triangles, work.Importance);
        if (!work.IsSmooth)
            return Creases.Sharpen(solid, work, cell);
        SetNormals(solid, point => work.Slope(point).Unit());
        return solid;
    }

    /// <summary>Lays the points of a smooth cast on the form, from which those of a coarse grid stray. What was cut off by the leaf's limits stays.</summary>
    public void Settle(Surface surface)
    {
        foreach (ref SurfacePoint point in surface.PointSpan)
        {
            float height = work.Distance(point.Position);
            Vector3 slope = work.Slope(point.Position);
            if (MathF.Abs(height) < cell / 2 && slope.Length() > 0.5f)
                point.Position -= slope * (height / slope.LengthSquared());
        }
    }

    public override void Sample(Slice slice) => Parallel.For(0, slice.Height / Block + 1, row =>
    {
        for (int x = 1; x < slice.Width - 1; x += Block)
            Sample(slice, x, 1 + row * Block, Block, DistanceWithin(Middle(slice, x, 1 + row * Block, Block), FarthestAsked(Block)));
    });

    private float DistanceWithin(Vector3 point, float farthest)
    {
        float shrinkage = magnifier.Shrinkage(point);
        return work.DistanceWithin(magnifier.ToTrue(point), farthest * shrinkage) / shrinkage;
    }

    private Vector128<float> DistancesWithin(in Quartet points, float farthest)
    {
        (Vector3 a, Vector3 b, Vector3 c, Vector3 d) = (points[0], points[1], points[2], points[3]);
        Vector128<float> shrinkage = Vector128.Create(
            magnifier.Shrinkage(a), magnifier.Shrinkage(b), magnifier.Shrinkage(c), magnifier.Shrinkage(d));
        var places = new Quartet(magnifier.ToTrue(a), magnifier.ToTrue(b), magnifier.ToTrue(c), magnifier.ToTrue(d));
        return work.DistancesWithin(places, farthest * shrinkage) / shrinkage;
    }

    /// <summary>How near the surface must be to the middle of a square to cross it.</summary>
    private float Room(int side) => (side - 1) * cell * 0.71f * Caution + cell;

    private float FarthestAsked(int side) => MathF.Max(Room(side), 2 * cell * HighestLevel);

    private static Vector3 Middle(Slice slice, int x, int y, int side) =>
        (slice.Place(x, y) + slice.Place(Math.Min(x + side, slice.Width - 1) - 1, Math.Min(y + side, slice.Height - 1) - 1)) / 2;

    private float Level(float distance) => MathF.Exp(Math.Clamp(-distance / (2 * cell), -HighestLevel, HighestLevel));

    /// <summary>A square that the surface cannot cross is filled from its middle; any other is quartered.</summary>
    private void Sample(Slice slice, int x, int y, int side, float distance)
    {
        int right = Math.Min(x + side, slice.Width - 1), top = Math.Min(y + side, slice.Height - 1), half = side / 2;
        if (x >= right || y >= top)
            return;
        if (side == 1 || MathF.Abs(distance) > Room(side))
        {
            for (int row = y; row < top; row++)
                slice.PaddedRow(row)[x..right].Fill(Level(distance));
            return;
        }
        Vector128<float> distances = DistancesWithin(new(Middle(slice, x, y, half), Middle(slice, x + half, y, half),
            Middle(slice, x, y + half, half), Middle(slice, x + half, y + half, half)), FarthestAsked(half));
        for (int quarter = 0; quarter < 4; quarter++)
            Sample(slice, x + quarter % 2 * half, y + quarter / 2 * half, half, distances[quarter]);
    }
}
