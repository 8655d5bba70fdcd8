namespace Authoring.Body.Geometry;

/// <summary>A triangle as one corner and the two edges that leave it.</summary>
public readonly record struct Facet(Vector3 Corner, Vector3 U, Vector3 V)
{
    public Facet(Surface surface, Triangle triangle)
        : this(surface.At(triangle.A), surface.At(triangle.B) - surface.At(triangle.A), surface.At(triangle.C) - surface.At(triangle.A)) => Corners = triangle;

    public Triangle Corners { get; }

    public Vector3 At(Vector2 shares) => Corner + U * shares.X + V * shares.Y;

    /// <summary>The place on the triangle that is nearest to a point, in shares of the two edges.</summary>
    public Vector2 SharesNearest(Vector3 point)
    {
        Vector3 offset = point - Corner, normal = Vector3.Cross(U, V);
        float area = normal.LengthSquared(), u = Vector3.Dot(Vector3.Cross(offset, V), normal), v = Vector3.Dot(Vector3.Cross(U, offset), normal);
        if (u >= 0 && v >= 0 && u + v < area)
            return new Vector2(u, v) / area;
        float across = Along(offset - U, V - U);
        return Nearer(point, Nearer(point, new(Along(offset, U), 0), new(0, Along(offset, V))), new(1 - across, across));
    }

    /// <summary>The distance at which a ray meets the triangle, or <paramref name="limit"/> when it does not before that.</summary>
    public float Cast(Vector3 origin, Vector3 direction, float limit)
    {
        Vector3 p = Vector3.Cross(direction, V), offset = origin - Corner;
        float scale = 1 / Vector3.Dot(U, p), u = Vector3.Dot(offset, p) * scale;
        if (!(u >= 0 && u <= 1))
            return limit;
        Vector3 q = Vector3.Cross(offset, U);
        float v = Vector3.Dot(direction, q) * scale, distance = Vector3.Dot(V, q) * scale;
        return v >= 0 && u + v <= 1 && distance > 0 && distance < limit ? distance : limit;
    }

    private static float Along(Vector3 way, Vector3 edge) => Math.Clamp(Vector3.Dot(way, edge) / (edge.LengthSquared() + 1e-12f), 0, 1);

    private Vector2 Nearer(Vector3 point, Vector2 a, Vector2 b) => Vector3.DistanceSquared(At(a), point) < Vector3.DistanceSquared(At(b), point) ? a : b;
}
