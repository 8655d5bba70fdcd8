namespace Authoring.Body.Muscles;

/// <summary>A muscle drawn by its middle line and oval sections. It gives way to its bed, so neighbours meet in flat faces.</summary>
public sealed class Belly
{
    private const int StepsInSpan = 10, Spokes = 40, Roundings = 3;

    /// <summary>In millimetres: the least flesh around the middle line, and how far that line is moved out of the bed at most.</summary>
    private const float Core = 0.6f, Reach = 14;

    /// <summary>How steeply fibres turn toward a tendon that runs along one face.</summary>
    private const float Pennation = 0.3f;

    /// <summary>Counted in half the width and half the thickness: how long flesh takes to reach its full girth from an end.</summary>
    private const float Broadening = 0.9f, Slope = 2.4f;

    /// <summary>In millimetres: the corners of a broad muscle are rounded no farther.</summary>
    private const float WidestCorner = 6;

    /// <summary>The shares of the width and the thickness that are left where flesh ends.</summary>
    private const float LeastWidth = 0.5f, LeastThickness = 0.25f;

    private readonly Vector3 wide;
    private readonly Vector2[] sizes;
    private readonly float[] lengths;
    private readonly Stretches stretches;
    private readonly (Vector3 Toward, Stretches Stretches)[] faces;
    private Vector3[] line;

    /// <summary>An end that is drawn with less than this share of the girth beside it is thin already.</summary>
    private const float Blunt = 0.35f;

    /// <summary>What the first and the last end thin out toward: the bone beside them, seen from the middle line.</summary>
    private (Vector3 Foot, float Head)[] ends = [];

    /// <summary>
    /// <paramref name="sections"/> is the way in which the width lies, then points x,y,z with half the width and half the thickness.
    /// On each of the <paramref name="faces"/> the tendons reach as far as is given there.
    /// </summary>
    public Belly(string[] sections, string tendons, IEnumerable<(Vector3 Toward, string Tendons)> faces)
    {
        if (sections.Length < 3)
            throw new FormatException("A belly needs a direction and two points.");
        wide = Numbers.Triple(sections[0]);
        float[][] knots = Numbers.Groups(sections[1..], 5);
        line = Numbers.Curve(Array.ConvertAll(knots, knot => knot.VectorAt(0)), StepsInSpan, closed: false);
        sizes = Array.ConvertAll(
            Numbers.Curve(Array.ConvertAll(knots, knot => new Vector3(knot[3], knot[4], 0)), StepsInSpan, closed: false),
            size => Vector2.Max(new Vector2(size.X, size.Y), new Vector2(Core)));
        lengths = new float[line.Length];
        for (int i = 1; i < line.Length; i++)
            lengths[i] = lengths[i - 1] + Vector3.Distance(line[i - 1], line[i]) + 1e-4f;
        stretches = new Stretches(tendons);
        this.faces = [.. faces.Select(face => (face.Toward.Unit(), new Stretches(face.Tendons)))];
        if (this.faces.Any(face => !face.Stretches.IsLike(stretches)))
            throw new FormatException("The faces of a belly need tendons in the same order.");
    }

    public Surface LayOn(RayTree[] bed, Vector2 spacing)
    {
        LiftOutOf(new Bed(bed));
        ends = [End(new Bed(bed), 0), End(new Bed(bed), line.Length - 1)];
        Vector3[][] hull = Hull(bed);
        int columns = Math.Max(6, (int)(MathF.PI * sizes.Max(size => size.X + size.Y) / spacing.X));
        var surface = new Surface();
        int[][] rings = [.. Rows(spacing.Y).Select(row => Enumerable.Range(0, columns)
            .Select(column => surface.Add(Point(hull, row.Stretch, row.Share, (float)column / columns * Spokes))).ToArray())];
        surface.AddGrid(rings, [.. Enumerable.Range(0, columns), 0]);
        Cap(surface, rings[0], -Along(0));
        Cap(surface, [.. rings[^1].Reverse()], Along(line.Length - 1));
        foreach ((int i, Vector3 normal) in surface.FacetNormals().Index())
        {
            Vector3 fibre = surface.Points[i].Fibre;
            surface.Points[i] = surface.Points[i] with { Normal = normal, Fibre = (fibre.Across(normal) + fibre * 0.05f).Unit() };
        }
        return surface;
    }

    /// <summary>Where the muscle lies along its bone the end slopes down to it; where it stands on the bone the end stays broad.</summary>
    private (Vector3, float) End(Bed bed, int station)
    {
        if (bed.Under(line[station], sizes[station].Y * 1.5f + 1) is not { } footing)
            return default;
        float head = MathF.Abs(Vector3.Dot(footing.Outward, Along(station)));
        return (-footing.Outward.Across(Along(station)) * MathF.Max(0, footing.Height), head * head);
    }

    /// <summary>How far from the first or the last end its corners reach.</summary>
    private float Corner(int end) => MathF.Min(Broadening * sizes[Math.Abs(end * (line.Length - 1) - StepsInSpan / 2)].X, WidestCorner);

    /// <summary>Tendons run out into their bone as they are drawn.</summary>
    private bool IsRounded(int end)
    {
        (Vector2 last, Vector2 inner) = (sizes[end * (line.Length - 1)], sizes[Math.Abs(end * (line.Length - 1) - StepsInSpan / 2)]);
        return !stretches.IsTendon(end * (stretches.Count - 1)) && last.X * last.Y > Blunt * inner.X * inner.Y;
    }

    /// <summary>A place on the hull, drawn in where flesh comes to its end.</summary>
    private Vector3 Rounded(Vector3 place, Vector3 middle, float length)
    {
        for (int end = 0; end < 2; end++)
        {
            int station = end * (line.Length - 1), inner = Math.Abs(station - StepsInSpan / 2);
            if (!IsRounded(end))
                continue;
            float distance = end == 0 ? length : lengths[^1] - length;
            float Left(float least, float reach)
            {
                float share = Math.Clamp(distance / MathF.Min(reach, lengths[^1] * 0.3f), 0, 1);
                return float.Lerp(float.Lerp(least, 1, ends[end].Head * 0.7f), 1, MathF.Sqrt(share * (2 - share)));
            }

            float corner = Corner(end), narrowest = float.Lerp(1, LeastWidth, corner / (Broadening * sizes[inner].X));
            Vector3 across = wide.Across(Along(station)).Unit(), offset = place - middle - ends[end].Foot;
            Vector3 sideways = across * Vector3.Dot(offset, across);
            place = middle + ends[end].Foot + sideways * Left(narrowest, corner)
                + (offset - sideways) * Left(LeastThickness, Slope * sizes[inner].Y);
        }
        return place;
    }

    private Vector3 Along(int station) => (line[Math.Min(station + 3, line.Length - 1)] - line[Math.Max(station - 3, 0)]).Unit();

    private Vector3 Spoke(int station, float spoke)
    {
        Vector3 along = Along(station), across = wide.Across(along).Unit();
        (float sine, float cosine) = MathF.SinCos(spoke * MathF.Tau / Spokes);
        return across * (cosine * sizes[station].X) + Vector3.Cross(across, along) * (sine * sizes[station].Y);
    }

    /// <summary>The line is eased out of the bed a little at a time, so that it stays smooth and settles between two neighbours.</summary>
    private void LiftOutOf(Bed bed)
    {
        var lifts = new Vector3[line.Length];
        for (int round = 0; round < 12; round++)
        {
            Vector3[] pushed = [.. lifts.Select((lift, i) => lift + Push(line[i] + lift, MathF.Min(sizes[i].X, sizes[i].Y) * 0.6f))];
            lifts = [.. pushed.Select((_, i) => Enumerable.Range(i - 2, 5).Aggregate(Vector3.Zero, (sum, j) => sum + pushed[Math.Clamp(j, 0, line.Length - 1)]) / 5)];
        }
        line = [.. line.Zip(lifts, Vector3.Add)];

        Vector3 Push(Vector3 place, float room) =>
            bed.Under(place, Reach) is { } footing && footing.Height < room ? footing.Outward * MathF.Min(room - footing.Height, 2) : default;
    }

    /// <summary>For each station a ring of points: each spoke ends at the bed, and the edges that this leaves are rounded off.</summary>
    private Vector3[][] Hull(RayTree[] bed)
    {
        float[][] shares = Map((station, spoke) =>
        {
            Vector3 way = Spoke(station, spoke);
            float free = bed.Aggregate(way.Length(), (limit, solid) => solid.Cast(line[station], way.Unit(), limit));
            return MathF.Max(free, Core) / way.Length();
        });
        for (int round = 0; round < 2 * Roundings; round++)
        {
            float[][] before = shares;
            bool mayGrow = round >= 2 * Roundings - 1;
            shares = Map((station, spoke) => MathF.Min(mayGrow ? 1 : before[station][spoke], (before[station][(spoke + 1) % Spokes]
                + before[station][(spoke + Spokes - 1) % Spokes] + before[Math.Max(station - 1, 0)][spoke] + before[Math.Min(station + 1, line.Length - 1)][spoke]) / 4));
        }
        return Map((station, spoke) => line[station] + Spoke(station, spoke) * shares[station][spoke]);
    }

    private T[][] Map<T>(Func<int, int, T> value) =>
        [.. Enumerable.Range(0, line.Length).Select(station => Enumerable.Range(0, Spokes).Select(spoke => value(station, spoke)).ToArray())];

    /// <summary>Rows follow the borders of the tendons, and one of flesh lies close beside each, which keeps them crisp.</summary>
    private IEnumerable<(int Stretch, float Share)> Rows(float spacing)
    {
        for (int stretch = 0; stretch < stretches.Count; stretch++)
        {
            float length = faces.Select(face => face.Stretches).Append(stretches).Max(each => each.ShareAt(stretch, 1) - each.ShareAt(stretch, 0)) * lengths[^1];
            int count = (int)MathF.Ceiling(length / spacing) + 1;
            float beside = MathF.Min(5 / length, 0.4f / count);
            for (int i = 0; i < count; i++)
            {
                yield return (stretch, (float)i / count);
                if (i == 0 && stretch == 0 && IsRounded(0))
                    yield return (stretch, Shoulder(0));
                if (i == 0 && stretches.IsTendon(stretch - 1))
                    yield return (stretch, beside);
            }
            if (stretch == stretches.Count - 1 && IsRounded(1))
                yield return (stretch, 1 - Shoulder(1));
            if (stretches.IsTendon(stretch + 1))
                yield return (stretch, 1 - beside);

            float Shoulder(int end) => MathF.Min(Corner(end) / length, 0.9f / count) * 0.3f;
        }
        yield return (stretches.Count - 1, 1);
    }

    private SurfacePoint Point(Vector3[][] hull, int stretch, float share, float spoke)
    {
        int middle = line.Length / 2;
        Vector3 outward = Spoke(middle, spoke).Unit(), slant = default;
        float usual = stretches.ShareAt(stretch, share), reached = usual;
        bool isTendon = stretches.IsTendon(stretch) || share == 0 && stretches.IsTendon(stretch - 1);
        foreach ((Vector3 toward, Stretches own) in faces)
        {
            Vector3 face = toward.Across(Along(middle)).Unit();
            float angle = MathF.Acos(Math.Clamp(Vector3.Dot(outward, face), -1, 1));
            reached += (own.ShareAt(stretch, share) - usual) * Numbers.Ease(1.7f, -0.1f, angle);
            slant += face.Across(outward) * (isTendon ? 0 : Pennation * MathF.Sign(stretches.ShareAt(stretch, 0.5f) - own.ShareAt(stretch, 0.5f)));
        }

        float length = Math.Clamp(reached, 0, 1) * lengths[^1];
        int station = Math.Max(1, Array.FindIndex(lengths, at => at >= MathF.Min(length, lengths[^1])));
        Vector3 OnRing(int ring) => Vector3.Lerp(hull[ring][(int)spoke], hull[ring][((int)spoke + 1) % Spokes], spoke % 1);
        float between = (length - lengths[station - 1]) / (lengths[station] - lengths[station - 1]);
        Vector3 place = Rounded(
            Vector3.Lerp(OnRing(station - 1), OnRing(station), between), Vector3.Lerp(line[station - 1], line[station], between), MathF.Min(length, lengths[^1]));
        return new SurfacePoint(place, default, Along(station) + slant, isTendon ? 1 : 0);
    }

    private static void Cap(Surface surface, int[] ring, Vector3 outward)
    {
        Vector3 middle = ring.Aggregate(Vector3.Zero, (sum, point) => sum + surface.At(point)) / ring.Length;
        float height = ring.Min(point => Vector3.Distance(surface.At(point), middle)) / 2;
        int tip = surface.Add(surface.Points[ring[0]] with { Position = middle + outward * height });
        for (int i = 0; i < ring.Length; i++)
            surface.Triangles.Add(new Triangle(tip, ring[i], ring[(i + 1) % ring.Length]));
    }
}
