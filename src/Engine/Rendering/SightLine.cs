namespace Engine.Rendering;

/// <summary>The line from the eye through a point of the picture, which tells how far away a surface is on it, or how near to it.</summary>
/// <param name="view">From the world to the eye.</param>
/// <param name="slopes">How far the line leads to the right and up for each step ahead.</param>
internal readonly struct SightLine(Matrix4x4 view, Vector2 slopes, float near)
{
    /// <summary>The eye's frame, slanted until the line is its z axis. That leaves depths, and which side of a triangle shows, as they are.</summary>
    private readonly Matrix4x4 frame = view * (Matrix4x4.Identity with { M31 = -slopes.X, M32 = -slopes.Y });

    /// <summary>
    /// The depth at which the line meets the front of a renderer, or else the depth that is known, if that is nearer. A deforming mesh
    /// counts as it is at rest.
    /// </summary>
    public float DepthOf(Renderer renderer, float depth = float.PositiveInfinity)
    {
        if (StartOf(renderer) >= depth)
            return depth;

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Triangles(renderer, frame))
        {
            if (CrossingOf(a, b, c) is { } met && met.Depth >= near)
                depth = MathF.Min(depth, met.Depth);
        }
        return depth;
    }

    /// <summary>The depth at which a renderer's front reaches into a tube along the line, or else the depth that is known, if that is nearer.</summary>
    /// <param name="tube">How far its sides are from the line.</param>
    public float DepthWithin(Rect tube, Renderer renderer, float depth)
    {
        if (!BoxOf(renderer).Overlaps(new(new(tube.Min, near), new(tube.Max, depth))))
            return depth;

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Triangles(renderer, frame))
        {
            Bounds triangle = new(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
            if (!triangle.Overlaps(new(new(tube.Min, near), new(tube.Max, depth))))
                continue;
            float met = Within(tube, [a, b, c]).Select(corner => corner.Z).DefaultIfEmpty().Min();
            if (met >= near)
                depth = MathF.Min(depth, met);
        }
        return depth;
    }

    /// <summary>
    /// The stretches of the line, ahead and behind, on which one is within a renderer or has some of it in a tube around the line.
    /// </summary>
    /// <param name="tube">How far its sides are from the line.</param>
    /// <param name="end">No stretch that begins beyond this depth is answered.</param>
    public List<(float Start, float End)> StretchesWithin(Rect tube, float end, Renderer renderer)
    {
        List<(float Start, float End)> stretches = [];
        if (!BoxOf(renderer).Overlaps(new(new(tube.Min, float.NegativeInfinity), new(tube.Max, end))))
            return stretches;

        List<(float Depth, int Step)> crossings = [];
        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Triangles(renderer, frame, all: true))
        {
            Vector3 min = Vector3.Min(a, Vector3.Min(b, c)), max = Vector3.Max(a, Vector3.Max(b, c));
            if (min.X > tube.Max.X || min.Y > tube.Max.Y || max.X < tube.Min.X || max.Y < tube.Min.Y)
                continue;
            if (min.Z <= end && Within(tube, [a, b, c]) is { Count: > 0 } part)
                stretches.Add((part.Min(corner => corner.Z), part.Max(corner => corner.Z)));
            if (CrossingOf(a, b, c) is { } crossing)
                crossings.Add(crossing);
        }

        int layers = 0;
        float entry = 0;
        foreach ((float depth, int step) in crossings.OrderBy(crossing => crossing.Depth))
        {
            if (layers == 0)
                entry = depth;
            layers = Math.Max(0, layers + step);
            if (layers == 0 && entry <= end)
                stretches.Add((entry, depth));
        }
        return stretches;
    }

    /// <summary>The place on a renderer's front that the picture shows nearest to the line, if it is nearer than the one that is known.</summary>
    /// <param name="nearest">Slopes from the line, and depth.</param>
    public void Approach(Renderer renderer, ref Vector3 nearest)
    {
        if (OffsetOf(renderer) >= nearest.AsVector2().Length())
            return;

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Triangles(renderer, frame))
        {
            foreach ((Vector3 start, Vector3 end) in (ReadOnlySpan<(Vector3, Vector3)>)[(a, b), (b, c), (c, a)])
            {
                if (MathF.Max(start.Z, end.Z) < near)
                    continue;
                Vector3 place = SeenNearest(AheadOn(start, end), AheadOn(end, start));
                if (place.AsVector2().Length() < nearest.AsVector2().Length())
                    nearest = place;
            }
        }
    }

    /// <summary>The line meets no part of the renderer before this depth.</summary>
    public float StartOf(Renderer renderer)
    {
        Bounds box = BoxOf(renderer);
        return OffsetOf(box) > 0 ? float.PositiveInfinity : box.Min.Z;
    }

    /// <summary>No part of the renderer is seen closer to the line than this.</summary>
    public float OffsetOf(Renderer renderer) => OffsetOf(BoxOf(renderer));

    /// <summary>The part of a shape that lies within a tube along the line, cut out side by side (Sutherland-Hodgman).</summary>
    private static List<Vector3> Within(Rect tube, List<Vector3> shape)
    {
        ReadOnlySpan<Vector3> sides = [new(1, 0, -tube.Min.X), new(-1, 0, tube.Max.X), new(0, 1, -tube.Min.Y), new(0, -1, tube.Max.Y)];
        foreach (Vector3 side in sides)
        {
            List<Vector3> within = [];
            for (int i = 0; i < shape.Count; i++)
            {
                Vector3 corner = shape[i], next = shape[(i + 1) % shape.Count];
                float inside = Vector3.Dot(side, corner with { Z = 1 }), nextInside = Vector3.Dot(side, next with { Z = 1 });
                if (inside >= 0)
                    within.Add(corner);
                if (inside >= 0 != nextInside >= 0)
                    within.Add(Vector3.Lerp(corner, next, inside / (inside - nextInside)));
            }
            shape = within;
        }
        return shape;
    }

    /// <summary>Where the line meets a triangle, and whether it leads into (1) or out of (-1) what the triangle bounds.</summary>
    private static (float Depth, int Step)? CrossingOf(Vector3 a, Vector3 b, Vector3 c)
    {
        float toA = Vector2.Cross(b.AsVector2(), c.AsVector2()), toB = Vector2.Cross(c.AsVector2(), a.AsVector2());
        float toC = Vector2.Cross(a.AsVector2(), b.AsVector2()), all = toA + toB + toC;
        return all == 0 || toA * all < 0 || toB * all < 0 || toC * all < 0
            ? null
            : ((a.Z * toA + b.Z * toB + c.Z * toC) / all, all < 0 ? 1 : -1);
    }

    /// <summary>Where an edge that starts here begins to be ahead of the eye. Its end is.</summary>
    private Vector3 AheadOn(Vector3 start, Vector3 end) =>
        start.Z >= near ? start : Vector3.Lerp(start, end, (near - start.Z) / (end.Z - start.Z));

    /// <summary>The place on an edge that is seen nearest to the line: slopes and depth.</summary>
    private static Vector3 SeenNearest(Vector3 start, Vector3 end)
    {
        Vector2 from = start.AsVector2() / start.Z, along = end.AsVector2() / end.Z - from;
        float length = along.LengthSquared(), share = length == 0 ? 0 : Math.Clamp(-Vector2.Dot(from, along) / length, 0, 1);
        return new Vector3(from + share * along, 1 / float.Lerp(1 / start.Z, 1 / end.Z, share));
    }

    private float OffsetOf(in Bounds box)
    {
        Vector2 beside = Vector2.Max(Vector2.Zero, Vector2.Max(box.Min.AsVector2(), -box.Max.AsVector2()));
        return box.Max.Z < near ? float.PositiveInfinity : beside.Length() / box.Max.Z;
    }

    private Bounds BoxOf(Renderer renderer) => renderer.OwnBounds.Transformed(renderer.Object.WorldMatrix * frame);

    /// <summary>The triangles of a renderer that show the eye their front, or all of them, as corners in its frame.</summary>
    private ref struct Triangles(Renderer renderer, Matrix4x4 frame, bool all = false)
    {
        private readonly Matrix4x4 toEye = renderer.Object.WorldMatrix * frame;
        private readonly ReadOnlySpan<PackedVertex> vertices = renderer.Mesh!.Vertices;
        private readonly ReadOnlySpan<int> triangles = renderer.Mesh.Triangles;
        private readonly bool takesAll = all || renderer.TwoSided;
        private int next;

        public (Vector3 A, Vector3 B, Vector3 C) Current { get; private set; }

        public readonly Triangles GetEnumerator() => this;

        public bool MoveNext()
        {
            while (next < triangles.Length)
            {
                Vector3 a = Corner(next), b = Corner(next + 1), c = Corner(next + 2);
                next += 3;
                Current = (a, b, c);
                if (takesAll || Vector3.Dot(Vector3.Cross(b - a, c - a), a) < 0)
                    return true;
            }
            return false;
        }

        private readonly Vector3 Corner(int number) => Vector3.Transform(vertices[triangles[number]].Position, toEye);
    }
}
