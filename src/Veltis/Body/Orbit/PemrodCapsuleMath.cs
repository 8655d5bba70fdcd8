namespace Veltis.Body;

public readonly record struct PemrodRay(Vector3 m_Origin, Vector3 m_Direction)
{
    public Vector3 At(float t) => m_Origin + m_Direction * t;
}

public readonly record struct PemrodCapsule(Vector3 m_A, Vector3 m_B, float m_Radius);

public readonly record struct PemrodSphere(Vector3 m_Center, float m_Radius);

/// <summary>Where the camera's line of sight meets the room it may move in. A miss is the zero vector throughout.</summary>
public static class PemrodCapsuleMath
{
    /// <summary>Where a ray leaves the upright capsule around the origin whose end spheres sit at ±height.</summary>
    public static Vector3 FindIntersectionPointsInCapsule(Vector3 origin, Vector3 direction, float radius, float height) =>
        IntersectRayCapsule(new(origin, direction), new(Vector3.UnitY * height, Vector3.UnitY * -height, radius), out _, out _, out _,
            out _);

    /// <summary>Gives the entry and the exit with their normals. Returns the exit, or the entry for a ray along the axis.</summary>
    public static Vector3 IntersectRayCapsule(PemrodRay ray, PemrodCapsule capsule, out Vector3 p1, out Vector3 p2, out Vector3 n1,
        out Vector3 n2)
    {
        p1 = p2 = n1 = n2 = Vector3.Zero;
        Vector3 axis = capsule.m_B - capsule.m_A;
        Vector3 fromA = ray.m_Origin - capsule.m_A;
        float m = Vector3.Dot(axis, ray.m_Direction) / axis.LengthSquared();
        float n = Vector3.Dot(axis, fromA) / axis.LengthSquared();

        // Seen along the axis, the capsule's wall is a circle.
        var across = new PemrodRay(fromA - axis * n, ray.m_Direction - axis * m);
        bool alongAxis = across.m_Direction.LengthSquared() == 0;
        float entry, exit;
        bool hit = alongAxis
            ? IntersectEndSpheres(ray, capsule, out entry, out exit)
            : IntersectRaySphere(across, new(Vector3.Zero, capsule.m_Radius), out entry, out exit)
                && MoveOntoCap(ray, capsule, entry * m + n, ref entry, isExit: false)
                && MoveOntoCap(ray, capsule, exit * m + n, ref exit, isExit: true);
        if (!hit)
            return Vector3.Zero;

        (p1, p2) = (ray.At(entry), ray.At(exit));
        n1 = Vector3.Normalize(p1 - capsule.m_A - axis * Math.Clamp(entry * m + n, 0, 1));
        n2 = Vector3.Normalize(p2 - capsule.m_A - axis * Math.Clamp(exit * m + n, 0, 1));
        return alongAxis ? p1 : p2;
    }

    public static bool IntersectRaySphere(PemrodRay ray, PemrodSphere sphere, out float tmin, out float tmax)
    {
        Vector3 fromCenter = ray.m_Origin - sphere.m_Center;
        float a = ray.m_Direction.LengthSquared();
        float b = 2 * Vector3.Dot(fromCenter, ray.m_Direction);
        float c = fromCenter.LengthSquared() - sphere.m_Radius * sphere.m_Radius;
        float discriminant = b * b - 4 * a * c;
        tmin = tmax = 0;
        if (discriminant < 0)
            return false;

        float root = MathF.Sqrt(discriminant);
        tmin = (-b - root) / (2 * a);
        tmax = (root - b) / (2 * a);
        return true;
    }

    /// <summary>Where the line leaves the sphere, going from its first point towards its second.</summary>
    public static Vector3 GetIntersectionBetweenLineAndSphere(Vector3 lineP1, Vector3 lineP2, Vector3 sphereOrigin, float sphereRadius)
    {
        var ray = new PemrodRay(lineP1, Vector3.Normalize(lineP2 - lineP1));
        return IntersectRaySphere(ray, new(sphereOrigin, sphereRadius), out _, out float exit) ? ray.At(exit) : Vector3.Zero;
    }

    private static bool IntersectEndSpheres(PemrodRay ray, PemrodCapsule capsule, out float entry, out float exit)
    {
        bool hitsA = IntersectRaySphere(ray, new(capsule.m_A, capsule.m_Radius), out float entryA, out float exitA);
        bool hitsB = IntersectRaySphere(ray, new(capsule.m_B, capsule.m_Radius), out float entryB, out float exitB);
        (entry, exit) = (MathF.Min(entryA, entryB), MathF.Max(exitA, exitB));
        return hitsA && hitsB;
    }

    /// <summary>A hit on the endless wall beyond either end of the axis (0..1) really lies on that end's sphere.</summary>
    private static bool MoveOntoCap(PemrodRay ray, PemrodCapsule capsule, float placeOnAxis, ref float t, bool isExit)
    {
        if (placeOnAxis is >= 0 and <= 1)
            return true;

        bool hit = IntersectRaySphere(ray, new(placeOnAxis < 0 ? capsule.m_A : capsule.m_B, capsule.m_Radius), out float entry,
            out float exit);
        t = isExit ? exit : entry;
        return hit;
    }
}
