namespace Authoring.Myology;

/// <summary>The surface of some meshes with its doubled points made one, and what their pattern tells of the fibres.</summary>
internal sealed class Hide
{
    public Hide(Mesh[] meshes)
    {
        var known = new Dictionary<(int Mesh, Vector3 Place), int>();
        var chart = new List<Vector3>();
        PointsOf = new int[meshes.Length][];
        foreach ((int m, Mesh mesh) in meshes.Index())
        {
            Surface own = Specimen.ToSurface(mesh);
            int[] points = PointsOf[m] = new int[own.Points.Count];
            foreach ((int v, SurfacePoint point) in own.Points.Index())
            {
                if (!known.TryGetValue((m, point.Position), out points[v]))
                {
                    points[v] = known[(m, point.Position)] = Surface.Add(point);
                    chart.Add(mesh.Vertices[v].Detail);
                }
            }
            Surface.Triangles.AddRange(own.Triangles.Select(t => new Triangle(points[t.A], points[t.B], points[t.C])));
        }

        (Areas, Grains) = (new float[Count], new Matrix4x4[Count]);
        HashSet<int>[] around = [.. Surface.Points.Select(_ => new HashSet<int>())];
        foreach (Triangle triangle in Surface.Triangles)
        {
            float area = Surface.AreaNormal(triangle).Length() / 3;
            Matrix4x4 grain = area > 1e-4f ? Outer(FibreOf(triangle, chart)) * area : default;
            for (int corner = 0; corner < 3; corner++)
            {
                Areas[triangle[corner]] += area + 1e-4f;
                Grains[triangle[corner]] += grain;
                around[triangle[corner]].UnionWith([triangle[(corner + 1) % 3], triangle[(corner + 2) % 3]]);
            }
        }
        Neighbours = Array.ConvertAll(around, set => set.ToArray());
    }

    public Surface Surface { get; } = new();
    public int Count => Surface.Points.Count;

    /// <summary>For each mesh, the point of each of its vertices.</summary>
    public int[][] PointsOf { get; }

    public int[][] Neighbours { get; }
    public float[] Areas { get; }

    /// <summary>Fibres have no sign, so they are summed as outer products.</summary>
    public Matrix4x4[] Grains { get; }

    private static Matrix4x4 Outer(Vector3 v) => Matrix4x4.Create(
        new Vector4(v * v.X, 0), new Vector4(v * v.Y, 0), new Vector4(v * v.Z, 0), Vector4.Zero);

    /// <summary>A mesh keeps no fibres, but its pattern is drawn out along them: they run where its chart changes least.</summary>
    private Vector3 FibreOf(Triangle triangle, List<Vector3> chart)
    {
        var facet = new Facet(Surface, triangle);
        Vector3 x = facet.U.Unit(), y = facet.V.Across(x).Unit();
        Vector3 alongX = (chart[triangle.B] - chart[triangle.A]) / facet.U.Length();
        Vector3 alongY = (chart[triangle.C] - chart[triangle.A] - alongX * Vector3.Dot(facet.V, x)) / Vector3.Dot(facet.V, y);
        float steepest = MathF.Atan2(2 * Vector3.Dot(alongX, alongY), alongX.LengthSquared() - alongY.LengthSquared()) / 2;
        return y * MathF.Cos(steepest) - x * MathF.Sin(steepest);
    }
}
