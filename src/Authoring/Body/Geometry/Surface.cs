using System.Runtime.InteropServices;

namespace Authoring.Body.Geometry;

public record struct Triangle(int A, int B, int C)
{
    public readonly int this[int corner] => corner == 0 ? A : corner == 1 ? B : C;

    public readonly bool Has(int vertex) => A == vertex || B == vertex || C == vertex;
}

/// <summary>A triangle mesh in table millimetres, counter-clockwise seen from outside.</summary>
public sealed class Surface
{
    public List<SurfacePoint> Points { get; } = [];
    public List<Triangle> Triangles { get; } = [];

    public Span<SurfacePoint> PointSpan => CollectionsMarshal.AsSpan(Points);

    /// <summary>A new surface that holds copies of all these.</summary>
    public static Surface Join(IEnumerable<Surface> parts)
    {
        var whole = new Surface();
        foreach (Surface part in parts)
            whole.Append(part);
        return whole;
    }

    public int Add(SurfacePoint point)
    {
        Points.Add(point);
        return Points.Count - 1;
    }

    /// <summary>Adds two triangles, parted along the shorter diagonal.</summary>
    public void AddQuad(int a, int b, int c, int d)
    {
        if (Vector3.DistanceSquared(At(a), At(c)) > Vector3.DistanceSquared(At(b), At(d)))
            (a, b, c, d) = (b, c, d, a);
        Triangles.Add(new Triangle(a, b, c));
        Triangles.Add(new Triangle(a, c, d));
    }

    /// <summary>Covers rows of points with quads. Seen from outside with the first row on top, the columns run from left to right.</summary>
    public void AddGrid(int[][] points, IReadOnlyList<int> columns)
    {
        for (int row = 1; row < points.Length; row++)
            foreach ((int left, int right) in columns.Zip(columns.Skip(1)))
                AddQuad(points[row - 1][left], points[row][left], points[row][right], points[row - 1][right]);
    }

    public Vector3 At(int vertex) => PointSpan[vertex].Position;

    /// <summary>The normal and the shadow of a facet where that is nearest to a place.</summary>
    public (Vector3 Normal, float Shadow) FaceAt(Facet facet, Vector3 place)
    {
        Vector2 shares = facet.SharesNearest(place);
        (SurfacePoint a, SurfacePoint b, SurfacePoint c) = (Points[facet.Corners.A], Points[facet.Corners.B], Points[facet.Corners.C]);
        float rest = 1 - shares.X - shares.Y;
        return ((a.Normal * rest + b.Normal * shares.X + c.Normal * shares.Y).Unit(), a.Shadow * rest + b.Shadow * shares.X + c.Shadow * shares.Y);
    }

    public Vector3 Centre(Triangle triangle) => (At(triangle.A) + At(triangle.B) + At(triangle.C)) / 3;

    /// <summary>The outward normal of a triangle, as long as the triangle is large.</summary>
    public Vector3 AreaNormal(Triangle triangle) =>
        Vector3.Cross(At(triangle.B) - At(triangle.A), At(triangle.C) - At(triangle.A)) / 2;

    /// <summary>What a closed surface holds; negative when it faces inward.</summary>
    public float Volume() => Triangles.Sum(triangle => Vector3.Dot(Centre(triangle) - At(0), AreaNormal(triangle))) / 3;

    public Bounds Extent() => Points.Aggregate(Bounds.Empty, (box, point) => box.Including(point.Position));

    public void Append(Surface other)
    {
        int offset = Points.Count;
        Points.AddRange(other.Points);
        Triangles.AddRange(other.Triangles.Select(t => new Triangle(t.A + offset, t.B + offset, t.C + offset)));
    }

    /// <summary>The mirror image in which x becomes <paramref name="sum"/> - x.</summary>
    public Surface Mirror(float sum)
    {
        var image = new Surface();
        image.Points.AddRange(Points.Select(p =>
            p with { Position = p.Position with { X = sum - p.Position.X }, Normal = p.Normal.Mirrored(), Fibre = p.Fibre.Mirrored() }));
        image.Triangles.AddRange(Triangles.Select(t => new Triangle(t.A, t.C, t.B)));
        return image;
    }

    /// <summary>A surface of some of these triangles, with only the points that they use.</summary>
    public Surface Subset(IEnumerable<Triangle> triangles)
    {
        var subset = new Surface();
        var renamed = new Dictionary<int, int>();
        int Take(int vertex) => renamed.TryGetValue(vertex, out int known) ? known : renamed[vertex] = subset.Add(Points[vertex]);
        subset.Triangles.AddRange(triangles.Select(t => new Triangle(Take(t.A), Take(t.B), Take(t.C))));
        return subset;
    }

    /// <summary>For each point the first one in its place. Points are doubled along a crease.</summary>
    public int[] Sites()
    {
        var first = new Dictionary<Vector3, int>();
        return [.. Points.Select((point, i) => first.TryAdd(point.Position, i) ? i : first[point.Position])];
    }

    /// <summary>The pieces that hang together.</summary>
    public List<Surface> Pieces()
    {
        Links links = LinksOf(Triangles);
        return [.. Triangles.GroupBy(triangle => links.PieceOf(triangle.A)).Select(Subset)];
    }

    /// <summary>Which points hang together by some of the triangles.</summary>
    public Links LinksOf(IEnumerable<Triangle> triangles)
    {
        var links = new Links(Points.Count);
        foreach (Triangle triangle in triangles)
        {
            links.Join(triangle.A, triangle.B);
            links.Join(triangle.A, triangle.C);
        }
        return links;
    }

    /// <summary>For each point the mean normal of the triangles around it.</summary>
    public Vector3[] FacetNormals()
    {
        var sums = new Vector3[Points.Count];
        foreach (Triangle triangle in Triangles)
        {
            Vector3 normal = AreaNormal(triangle);
            sums[triangle.A] += normal;
            sums[triangle.B] += normal;
            sums[triangle.C] += normal;
        }
        return Array.ConvertAll(sums, Numbers.Unit);
    }

    /// <summary>For each point whether triangles around it may lie on two sides of an edge: whether the cosine of one with their mean is below <paramref name="flat"/>.</summary>
    public bool[] Bends(float flat)
    {
        Vector3[] means = FacetNormals();
        bool[] isBent = new bool[means.Length];
        foreach (Triangle triangle in Triangles)
        {
            Vector3 normal = AreaNormal(triangle).Unit();
            for (int corner = 0; corner < 3; corner++)
                isBent[triangle[corner]] |= Vector3.Dot(means[triangle[corner]], normal) < flat;
        }
        return isBent;
    }

    public byte[] ToBytes() =>
    [
        .. BitConverter.GetBytes(Points.Count),
        .. MemoryMarshal.AsBytes(PointSpan),
        .. MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(Triangles)),
    ];

    public static Surface FromBytes(ReadOnlySpan<byte> bytes)
    {
        var surface = new Surface();
        ReadOnlySpan<byte> body = bytes[sizeof(int)..];
        surface.Points.AddRange(MemoryMarshal.Cast<byte, SurfacePoint>(body)[..BitConverter.ToInt32(bytes)]);
        surface.Triangles.AddRange(MemoryMarshal.Cast<byte, Triangle>(body[MemoryMarshal.AsBytes(surface.PointSpan).Length..]));
        return surface;
    }
}
