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

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Fronts(renderer, frame))
        {
            float toA = Vector2.Cross(b.AsVector2(), c.AsVector2()), toB = Vector2.Cross(c.AsVector2(), a.AsVector2());
            float toC = Vector2.Cross(a.AsVector2(), b.AsVector2()), all = toA + toB + toC;
            if (all == 0 || toA * all < 0 || toB * all < 0 || toC * all < 0)
                continue;
            float met = (a.Z * toA + b.Z * toB + c.Z * toC) / all;
            if (met >= near)
                depth = MathF.Min(depth, met);
        }
        return depth;
    }

    /// <summary>The depth at which a renderer's front reaches into a tube along the line, or else the depth that is known, if that is nearer.</summary>
    /// <param name="tube">How far its sides are from the line.</param>
    public float DepthWithin(Rect tube, Renderer renderer, float depth)
    {
        if (!BoxOf(renderer).Overlaps(new(new(tube.Min, near), new(tube.Max, depth))))
            return depth;

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Fronts(renderer, frame))
        {
            Bounds triangle = new(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
            if (!triangle.Overlaps(new(new(tube.Min, near), new(tube.Max, depth))))
                continue;
            float met = StartWithin(tube, [a, b, c]);
            if (met >= near)
                depth = MathF.Min(depth, met);
        }
        return depth;
    }

    /// <summary>The place on a renderer's front that the picture shows nearest to the line, if it is nearer than the one that is known.</summary>
    /// <param name="nearest">Slopes from the line, and depth.</param>
    public void Approach(Renderer renderer, ref Vector3 nearest)
    {
        if (OffsetOf(renderer) >= nearest.AsVector2().Length())
            return;

        foreach ((Vector3 a, Vector3 b, Vector3 c) in new Fronts(renderer, frame))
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

    /// <summary>The least depth of a shape's part within a tube along the line, which is cut out side by side (Sutherland-Hodgman).</summary>
    private static float StartWithin(Rect tube, List<Vector3> shape)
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
        return shape.Select(corner => corner.Z).DefaultIfEmpty(float.PositiveInfinity).Min();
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

    /// <summary>The triangles of a renderer that show the eye their front, as corners in its frame.</summary>
    private ref struct Fronts(Renderer renderer, Matrix4x4 frame)
    {
        private readonly Matrix4x4 toEye = renderer.Object.WorldMatrix * frame;
        private readonly ReadOnlySpan<PackedVertex> vertices = renderer.Mesh!.Vertices;
        private readonly ReadOnlySpan<int> triangles = renderer.Mesh.Triangles;
        private readonly bool twoSided = renderer.TwoSided;
        private int next;

        public (Vector3 A, Vector3 B, Vector3 C) Current { get; private set; }

        public readonly Fronts GetEnumerator() => this;

        public bool MoveNext()
        {
            while (next < triangles.Length)
            {
                Vector3 a = Corner(next), b = Corner(next + 1), c = Corner(next + 2);
                next += 3;
                Current = (a, b, c);
                if (twoSided || Vector3.Dot(Vector3.Cross(b - a, c - a), a) < 0)
                    return true;
            }
            return false;
        }

        private readonly Vector3 Corner(int number) => Vector3.Transform(vertices[triangles[number]].Position, toEye);
    }
}
