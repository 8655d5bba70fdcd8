namespace Authoring.Body.Geometry;

/// <summary>The space within all of some borders, each of which tells how deep inside it a point lies.</summary>
public sealed class Zone(Func<Vector3, float>[] borders)
{
    /// <summary>Points nearer to a plane than this, in millimetres, lie on it.</summary>
    private const float OnPlane = 0.002f;

    /// <summary>Reads "nx,ny,nz,d" groups parted by ";", each meaning n·p ≥ d, and the names of solids whose distance <paramref name="solids"/> knows.</summary>
    public static Zone Parse(string text, Func<string, Func<Vector3, float>>? solids = null) =>
        new([.. Numbers.Parts(text, ';').Select(part => solids is null || part.Contains(',') ? Before(Numbers.Group(part, 4)) : Inside(solids(part)))]);

    /// <summary>How far inside a point lies; negative outside.</summary>
    public float Depth(Vector3 point)
    {
        float depth = float.MaxValue;
        foreach (Func<Vector3, float> border in borders)
            depth = MathF.Min(depth, border(point));
        return depth;
    }

    /// <summary>Splits triangles at the zone's border, so that each lies wholly inside or outside, but not within zones that are already taken.</summary>
    public void CutInto(Surface surface, params Zone[] taken)
    {
        foreach (Func<Vector3, float> border in borders)
        {
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles.Where(triangle => MayTouch(surface, triangle)))
            {
                if (taken.Any(zone => zone.Depth(surface.Centre(triangle)) >= 0))
                    continue;
                for (int corner = 0; corner < 3; corner++)
                {
                    int from = triangle[corner], to = triangle[(corner + 1) % 3];
                    float near = border(surface.At(from)), far = border(surface.At(to));
                    if (near * far < 0 && MathF.Min(MathF.Abs(near), MathF.Abs(far)) > OnPlane)
                        splitter.Mark(from, to, near / (near - far));
                }
            }
            splitter.Split();
        }
    }

    private static Func<Vector3, float> Before(float[] plane) => point => Vector3.Dot(plane.VectorAt(0), point) - plane[3];

    private static Func<Vector3, float> Inside(Func<Vector3, float> distance) => point => -distance(point);

    private bool MayTouch(Surface surface, Triangle triangle)
    {
        Vector3 a = surface.At(triangle.A), b = surface.At(triangle.B), c = surface.At(triangle.C);
        foreach (Func<Vector3, float> border in borders)
            if (MathF.Max(border(a), MathF.Max(border(b), border(c))) <= OnPlane)
                return false;
        return true;
    }
}
