namespace Authoring.Body.Geometry;

/// <summary>The space in front of all of some planes.</summary>
public sealed class Zone(Plane[] planes)
{
    /// <summary>Points nearer to a plane than this, in millimetres, lie on it.</summary>
    private const float OnPlane = 0.002f;

    /// <summary>Reads "nx,ny,nz,d" groups parted by ";", each meaning n·p ≥ d.</summary>
    public static Zone Parse(string text) =>
        new([.. Numbers.Parts(text, ';').Select(part => Numbers.Group(part, 4)).Select(n => new Plane(n.VectorAt(0), -n[3]))]);

    /// <summary>How far inside a point lies; negative outside.</summary>
    public float Depth(Vector3 point)
    {
        float depth = float.MaxValue;
        foreach (Plane plane in planes)
            depth = MathF.Min(depth, Plane.DotCoordinate(plane, point));
        return depth;
    }

    /// <summary>Splits triangles at the zone's border, so that each lies wholly inside or outside, but not within zones that are already taken.</summary>
    public void CutInto(Surface surface, params Zone[] taken)
    {
        foreach (Plane plane in planes)
        {
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles.Where(triangle => MayTouch(surface, triangle)))
            {
                if (taken.Any(zone => zone.Depth(surface.Centre(triangle)) >= 0))
                    continue;
                for (int corner = 0; corner < 3; corner++)
                {
                    int from = triangle[corner], to = triangle[(corner + 1) % 3];
                    float near = Plane.DotCoordinate(plane, surface.At(from)), far = Plane.DotCoordinate(plane, surface.At(to));
                    if (near * far < 0 && MathF.Min(MathF.Abs(near), MathF.Abs(far)) > OnPlane)
                        splitter.Mark(from, to, near / (near - far));
                }
            }
            splitter.Split();
        }
    }

    private bool MayTouch(Surface surface, Triangle triangle)
    {
        Vector3 a = surface.At(triangle.A), b = surface.At(triangle.B), c = surface.At(triangle.C);
        foreach (Plane plane in planes)
            if (MathF.Max(Plane.DotCoordinate(plane, a), MathF.Max(Plane.DotCoordinate(plane, b), Plane.DotCoordinate(plane, c))) <= OnPlane)
                return false;
        return true;
    }
}
