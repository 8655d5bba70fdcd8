namespace Authoring.Sections;

/// <summary>A leaf of the body, as its tree has it. One that hands taps on to its group goes by the group's id and label.</summary>
public sealed record Leaf(string Id, string Label, string Tissue, Bounds Bounds)
{
    /// <summary>The label that goes with its id: a wall holds the lumen too, and is then called after its organ.</summary>
    public string Name { get; init; } = Label;
}

/// <param name="Sinew">How much of a tendon the surface is at its two ends.</param>
public readonly record struct Segment(Vector2 From, Vector2 To, Vector2 Sinew)
{
    private const float MostSlant = 8, Flesh = 0.5f, Sinewy = 0.8f;

    /// <summary>How many times wider than it is thick a layer below the surface appears: 1 where the plane meets it squarely.</summary>
    public float Slant { get; private init; } = 1;

    /// <param name="normal">The surface's, in the plane's own directions.</param>
    public Segment Facing(Vector3 normal) => this with { Slant = MathF.Min(MostSlant, normal.Length() / normal.AsVector2().Length()) };

    /// <summary>The pixels of the tendon beneath it, which thins out where the flesh begins.</summary>
    /// <param name="thickness">Of a layer that is all tendon.</param>
    public IEnumerable<int> Tendon(float thickness)
    {
        Vector2 way = To - From;
        float length = way.Length();
        if (length == 0 || MathF.Max(Sinew.X, Sinew.Y) <= Flesh) yield break;
        foreach (int pixel in Masks.Stroke(From, To, thickness * Slant))
        {
            // Seen aslant, a layer is wider but reaches no farther along the surface.
            Vector2 place = Masks.PlaceOf(pixel) - From;
            float along = Vector2.Dot(place, way) / length, across = (place.X * way.Y - place.Y * way.X) / length / Slant;
            float share = Math.Clamp(along / length, 0, 1), beyond = along - share * length;
            float layer = thickness * Numbers.Ease(Flesh, Sinewy, float.Lerp(Sinew.X, Sinew.Y, share));
            if (across * across + beyond * beyond <= layer * layer)
                yield return pixel;
        }
    }
}

/// <summary>Where a plane passes through the surface of a leaf, in pixels. All segments run the same way round what is inside.</summary>
public sealed record Cut(Leaf Leaf, Segment[] Segments)
{
    private const int Side = SectionPlane.Side;

    public static Cut Through(Leaf leaf, Mesh mesh, SectionPlane plane)
    {
        // The fourth number is how much of a tendon the surface is.
        var points = new Vector4[mesh.Vertices.Length];
        for (int i = 0; i < points.Length; i++)
            points[i] = new Vector4(plane.ToPixels(mesh.Vertices[i].Position), mesh.Vertices[i].Blend);

        var segments = new List<Segment>();
        ReadOnlySpan<int> corners = mesh.Triangles;
        for (int first = 0; first < corners.Length; first += 3)
        {
            Vector4? entry = null, exit = null;
            for (int corner = 0; corner < 3; corner++)
            {
                Vector4 a = points[corners[first + corner]], b = points[corners[first + (corner + 1) % 3]];
                if (a.Z < 0 && b.Z >= 0) entry = Crossing(a, b);
                else if (b.Z < 0 && a.Z >= 0) exit = Crossing(b, a);
            }
            if (entry is not { } from || exit is not { } to)
                continue;
            Vector3 start = points[corners[first]].AsVector3(), one = points[corners[first + 1]].AsVector3() - start,
                other = points[corners[first + 2]].AsVector3() - start;
            segments.Add(new Segment(from.AsVector2(), to.AsVector2(), leaf.Tissue == "muscle" ? new Vector2(from.W, to.W) : default)
                .Facing(Vector3.Cross(one, other)));
        }
        return new Cut(leaf, [.. segments]);
    }

    /// <summary>
    /// The pixels inside, by the winding rule: pieces may overlap and a lumen stays free. A row that slips through a gap of an open
    /// surface is filled only as far as its last crossing.
    /// </summary>
    public static List<int> Fill(IEnumerable<Segment> segments)
    {
        var crossings = new List<(int Row, float X, int Turn)>();
        foreach ((Vector2 from, Vector2 to, _) in segments)
        {
            int last = Math.Min(Side, (int)MathF.Ceiling(MathF.Max(from.Y, to.Y) - 0.5f));
            for (int row = Math.Max(0, (int)MathF.Ceiling(MathF.Min(from.Y, to.Y) - 0.5f)); row < last; row++)
                crossings.Add((row, float.Lerp(from.X, to.X, (row + 0.5f - from.Y) / (to.Y - from.Y)), to.Y > from.Y ? -1 : 1));
        }
        crossings.Sort();

        var pixels = new List<int>();
        int winding = 0;
        for (int i = 0; i + 1 < crossings.Count; i++)
        {
            (int row, float x, int turn) = crossings[i];
            winding = crossings[i + 1].Row == row ? winding + turn : 0;
            int end = winding > 0 ? Math.Min(Side, (int)MathF.Round(crossings[i + 1].X)) : 0;
            for (int column = Math.Max(0, (int)MathF.Round(x)); column < end; column++)
                pixels.Add(row * Side + column);
        }
        return pixels;
    }

    /// <summary>The pixels that the surface itself passes, so that what is thinner than a pixel is not lost.</summary>
    public IEnumerable<int> Rim()
    {
        foreach ((Vector2 from, Vector2 to, _) in Segments)
        {
            int steps = 1 + (int)(2 * Vector2.Distance(from, to));
            for (int step = 0; step <= steps; step++)
                if (Vector2.Lerp(from, to, (float)step / steps) is { X: >= 0 and < Side, Y: >= 0 and < Side } point)
                    yield return (int)point.Y * Side + (int)point.X;
        }
    }

    // Always from the near end, so that the two triangles at an edge find the very same point.
    private static Vector4 Crossing(Vector4 near, Vector4 far) => Vector4.Lerp(near, far, near.Z / (near.Z - far.Z));
}
