namespace Authoring.Body.Geometry;

/// <summary>The end of a tube, which another may hide.</summary>
public static class TubeEnd
{
    /// <summary>In radii: how far a loose end goes on beyond its last knot.</summary>
    public const float Overhang = 0.34f;

    private const int PlacesAround = 8;

    /// <summary>Places around its rim: all of them are hidden if it doesn't show. <paramref name="way"/> leads out of the tube.</summary>
    public static IEnumerable<Vector3> Rim(Vector3 place, Vector3 way, float radius)
    {
        Vector3 across = way.AnyPerpendicular(), up = Vector3.Cross(way, across);
        return Enumerable.Range(0, PlacesAround).Select(i => MathF.SinCos(i * MathF.Tau / PlacesAround))
            .Select(turn => place + (way * Overhang + across * turn.Cos + up * turn.Sin) * radius);
    }
}
