namespace Engine.Rendering;

/// <summary>
/// What an eye sees of a subject, and what lies in the way. It is worked out on a small grid by the processor, so it needs no
/// graphics and several can be taken at once.
/// </summary>
public sealed class Sight
{
    private const int Side = 64;
    private const float Nearest = 0.01f;

    /// <summary>Against the line of sight: what falls away faster is an edge.</summary>
    private const float SteepestSlope = 2.5f;

    private readonly Matrix4x4 view;
    private readonly Dictionary<Renderer, float> covers = [];
    private readonly Renderer?[] coveredBy = new Renderer?[Side * Side];

    /// <summary>For each cell, 1 / depth of the subject; 0 beside it.</summary>
    private readonly float[] nearness = new float[Side * Side];

    /// <summary>The part of the picture that the subject lies in, as slopes from the view axis.</summary>
    private readonly Vector2 corner, span;

    /// <summary>The eye looks along its own +z.</summary>
    /// <param name="isGlass">What lies behind the subject covers it too, since it shines through.</param>
    public Sight(Vector3 eye, Quaternion rotation, IReadOnlyList<Placed> subject, IReadOnlyList<Placed> others, bool isGlass = false)
    {
        view = Matrix4x4.CreateTranslation(-eye) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
        Bounds seen = subject.Aggregate(Bounds.Empty, (box, part) => box.Including(Projected(part)));
        (corner, span) = (seen.Min.AsVector2(), seen.Size.AsVector2());
        foreach (Placed part in subject)
            Draw(part, (cell, near) => nearness[cell] = MathF.Max(nearness[cell], near));

        int cells = nearness.Count(near => near > 0);
        Area = span.X * span.Y * cells / nearness.Length;
        var wanted = new Bounds(seen.Min with { Z = 0 }, seen.Max with { Z = isGlass ? float.MaxValue : seen.Max.Z });
        foreach (Placed other in others.Where(other => cells > 0 && Projected(other).Overlaps(wanted)))
        {
            int covered = 0;
            Draw(other, (cell, near) =>
            {
                if (nearness[cell] == 0 || (near <= nearness[cell] && !isGlass) || coveredBy[cell] == other.Renderer)
                    return;
                coveredBy[cell] = other.Renderer;
                covered++;
            });
            if (covered > 0)
                covers[other.Renderer] = (float)covered / cells;
        }
        Uncovered = cells == 0 ? 0 : 1 - (float)coveredBy.Count(cover => cover != null) / cells;
    }

    /// <summary>How large the subject's outline is, in slopes squared.</summary>
    public float Area { get; }

    /// <summary>The share of that outline which each of the others covers.</summary>
    public IReadOnlyDictionary<Renderer, float> Covers => covers;

    /// <summary>The share of that outline which none of them covers.</summary>
    public float Uncovered { get; }

    /// <summary>The middle of the whole outline, as slopes from the view axis. A ring has it in its opening. Null if there is none.</summary>
    public Vector2? Middle()
    {
        int[] cells = [.. Enumerable.Range(0, nearness.Length).Where(cell => nearness[cell] > 0)];
        return cells.Length == 0 ? null : cells.Aggregate(Vector2.Zero, (sum, cell) => sum + SlopesOf(cell)) / cells.Length;
    }

    /// <summary>
    /// The middle of the widest uncovered part of the outline, as slopes from the view axis. Null if there is none within
    /// <paramref name="reach"/> of the axis.
    /// </summary>
    public Vector2? ClearestPoint(Vector2 reach)
    {
        bool IsInReach(Vector2 slopes) => MathF.Abs(slopes.X) < reach.X && MathF.Abs(slopes.Y) < reach.Y;
        HashSet<int> left = [.. Enumerable.Range(0, nearness.Length)
            .Where(cell => nearness[cell] > 0 && coveredBy[cell] == null && IsInReach(SlopesOf(cell)))];
        if (left.Count == 0)
            return null;

        // It ends where it is cut off, and where one part of the subject stands before another.
        float step = MathF.Max(span.X, span.Y) / Side;
        bool GoesOn(int cell, int next) =>
            left.Contains(next) && MathF.Abs(nearness[cell] / nearness[next] - 1) < SteepestSlope * step;

        // It is peeled layer by layer. What goes last lies deepest.
        HashSet<int> inner = left;
        while (inner.Count > 0)
        {
            left = inner;
            inner = [.. left.Where(cell => cell % Side is > 0 and < Side - 1
                && GoesOn(cell, cell - 1) && GoesOn(cell, cell + 1) && GoesOn(cell, cell - Side) && GoesOn(cell, cell + Side))];
        }
        Vector2 middle = left.Aggregate(Vector2.Zero, (sum, cell) => sum + SlopesOf(cell)) / left.Count;
        return SlopesOf(left.MinBy(cell => Vector2.DistanceSquared(SlopesOf(cell), middle)));
    }

    private Vector2 SlopesOf(int cell) => corner + new Vector2(cell % Side, cell / Side) * span / Side;

    /// <summary>A box of slopes in x and y, and of depth in z.</summary>
    private Bounds Projected(Placed part)
    {
        Bounds box = part.Mesh.Bounds.Transformed(part.World * view);
        float near = MathF.Max(box.Min.Z, Nearest), far = MathF.Max(box.Max.Z, Nearest);
        Vector2 low = box.Min.AsVector2(), high = box.Max.AsVector2();
        return new Bounds(new(Vector2.Min(low / near, low / far), near), new(Vector2.Max(high / near, high / far), far));
    }

    private void Draw(Placed part, Action<int, float> hit)
    {
        Matrix4x4 toEye = part.World * view;
        var points = new Vector3[part.Mesh.Vertices.Length];
        for (int i = 0; i < points.Length; i++)
            points[i] = Vector3.Transform(part.Mesh.Vertices[i].Position, toEye);

        // A mirror turns the triangles inside out.
        (int second, int third) = part.World.GetDeterminant() < 0 ? (2, 1) : (1, 2);
        ReadOnlySpan<int> triangles = part.Mesh.Triangles;
        Span<Vector3> ahead = stackalloc Vector3[4];
        for (int i = 0; i < triangles.Length; i += 3)
        {
            int corners = Clip([points[triangles[i]], points[triangles[i + second]], points[triangles[i + third]]], ahead);
            for (int last = 2; last < corners; last++)
                Fill(ahead[0], ahead[last - 1], ahead[last], part.Renderer.TwoSided, hit);
        }
    }

    /// <summary>
    /// The part of a triangle that lies ahead of the eye, on the grid (Sutherland-Hodgman). Answers its number of corners.
    /// </summary>
    private int Clip(ReadOnlySpan<Vector3> triangle, Span<Vector3> ahead)
    {
        int count = 0;
        Vector3 from = triangle[^1];
        foreach (Vector3 to in triangle)
        {
            if (from.Z < Nearest != to.Z < Nearest)
                ahead[count++] = OnGrid(Vector3.Lerp(from, to, (Nearest - from.Z) / (to.Z - from.Z)));
            if (to.Z >= Nearest)
                ahead[count++] = OnGrid(to);
            from = to;
        }
        return count;
    }

    private Vector3 OnGrid(Vector3 point) => new((point.AsVector2() / point.Z - corner) / span * Side, 1 / point.Z);

    private static void Fill(Vector3 a, Vector3 b, Vector3 c, bool twoSided, Action<int, float> hit)
    {
        // Seen from outside a triangle runs clockwise.
        float area = Vector2.Cross((b - a).AsVector2(), (c - a).AsVector2());
        if (!(area < 0 || (twoSided && area > 0)))
            return;
        Vector3 low = Vector3.Min(a, Vector3.Min(b, c)), high = Vector3.Max(a, Vector3.Max(b, c));
        for (int y = (int)MathF.Ceiling(MathF.Max(low.Y, 0)); y <= MathF.Min(high.Y, Side - 1); y++)
            for (int x = (int)MathF.Ceiling(MathF.Max(low.X, 0)); x <= MathF.Min(high.X, Side - 1); x++)
            {
                Vector2 offset = new Vector2(x, y) - a.AsVector2();
                float toB = Vector2.Cross(offset, (c - a).AsVector2()) / area, toC = Vector2.Cross((b - a).AsVector2(), offset) / area;
                if (toB >= 0 && toC >= 0 && toB + toC <= 1)
                    hit(y * Side + x, a.Z + (b.Z - a.Z) * toB + (c.Z - a.Z) * toC);
            }
    }

    /// <summary>A renderer as it stands now. Taken beforehand, since scene objects may only be asked on their own thread.</summary>
    public readonly record struct Placed(Renderer Renderer, Mesh Mesh, Matrix4x4 World)
    {
        public static Placed Of(Renderer renderer) =>
            new(renderer, renderer.Deformation?.Of(renderer.Pose) ?? renderer.Mesh!, renderer.Object.WorldMatrix);
    }
}
