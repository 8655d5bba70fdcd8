namespace Authoring.Body.Geometry;

/// <summary>A point of a strand: half its width and thickness there, and for a band the way its flat side faces.</summary>
public readonly record struct Knot(Vector3 Place, Vector2 HalfSize, Vector3 Facing = default)
{
    /// <summary>How many times as wide as drawn a branch is where it leaves its stem, and in how many of its own radii it becomes slim.</summary>
    private const float WidenedRoot = 1.4f, Flare = 3;

    /// <summary>A branch is widest where it leaves its stem, as in life, and no sharp edge shows around it.</summary>
    /// <param name="away">How far it has come out of that.</param>
    /// <param name="widest">No root is made wider, but what is drawn so stays.</param>
    public Knot Widened(float away, float widest = float.MaxValue)
    {
        float width = float.Lerp(WidenedRoot, 1, Math.Clamp(away / (Flare * HalfSize.X), 0, 1));
        return this with { HalfSize = Vector2.Max(HalfSize, Vector2.Min(HalfSize * width, new(widest))) };
    }

    /// <summary>What is nearest to a place on the straight way to the next knot.</summary>
    public Knot NearestTo(Vector3 place, Knot next)
    {
        Vector3 course = next.Place - Place;
        float share = Math.Clamp(Vector3.Dot(place - Place, course) / MathF.Max(course.LengthSquared(), 1e-9f), 0, 1);
        return new Knot(Place + course * share, Vector2.Lerp(HalfSize, next.HalfSize, share));
    }
}

/// <summary>How closely a tube is looked at: in the whole body, in a part of it, or with nothing else in view.</summary>
public enum Nearness { Far, Near, Close }

/// <summary>A round tube or a flat band, swept along a smooth curve through knots. Ending where it began, it is a ring.</summary>
public sealed class Strand(Knot[] knots, bool flat, Nearness nearness)
{
    /// <summary>Places that are found on the curve between two knots.</summary>
    private const int LeastSteps = 6, MostSteps = 48;

    /// <summary>In radii: so far around a sharp turn a close tube is eased into a bend.</summary>
    private const float Bend = 2.5f;

    /// <summary>In degrees: the rings that round the end of a close strand.</summary>
    private static readonly float[] Cap = [25, 50, 72];

    /// <summary>How boxy the section of a close band is: an ellipse has 2.</summary>
    private const float Boxiness = 4;

    private const int SidesOfBand = 20;

    /// <summary>How far a close strand may stray from its curve, as a share of its length: a short one is looked at from nearer.</summary>
    private const float FaultByLength = 1 / 500f;

    private readonly bool fine = nearness > Nearness.Far, close = nearness == Nearness.Close;

    private readonly bool closed = knots.Length > 3 && Vector3.Distance(knots[0].Place, knots[^1].Place) < 1e-3f;
    private readonly float length = Numbers.Length(Array.ConvertAll(knots, knot => knot.Place)), thickest = knots.Max(knot => knot.HalfSize.X);
    private readonly Surface surface = new();

    /// <summary>The first point and the number of sides of each ring.</summary>
    private readonly List<(int First, int Sides)> rings = [];

    /// <summary>The nearer a tube is looked at, the rounder it is and the more closely it follows its curve.</summary>
    public static Surface Sweep(Knot[] knots, bool flat, Nearness nearness = Nearness.Far) =>
        knots.Length > 1 ? new Strand(knots, flat, nearness).Sweep() : throw new FormatException("A tube or band needs two points at least.");

    /// <summary>The places that a close tube runs through, with its true half width there: few sides stand out a little.</summary>
    public static Knot[] CourseOf(Knot[] knots)
    {
        var strand = new Strand(knots, flat: false, Nearness.Close);
        return [.. strand.Course().Select(knot => knot with { HalfSize = knot.HalfSize * Fullness(strand.SidesAt(knot)) })];
    }

    private List<Knot> Course() => close && !closed && !flat ? Eased(FineCurve()) : FineCurve();

    private Surface Sweep()
    {
        List<Knot> stations = KeepBends(Course());
        Vector3[] across = Across(stations);
        for (int i = 0; i < stations.Count; i++)
        {
            Knot knot = stations[i];
            (Vector3 heading, Vector3 sideways) = (Heading(stations, i), across[i]);
            if (i == 0 && !closed)
                AddShoulder(knot, heading, sideways, -1);
            AddRing(knot, SidesAt(knot), heading, sideways, close && !flat && !closed ? Narrowing(stations, i) : 0);
            if (i == stations.Count - 1 && !closed)
                AddShoulder(knot, heading, sideways, 1);
        }
        if (!closed)
        {
            AddTip(rings[0], stations[0], Heading(stations, 0), -1);
            AddTip(rings[^1], stations[^1], Heading(stations, stations.Count - 1), 1);
        }
        return surface;
    }

    /// <summary>For each station the way to the first side of its ring, turned as little as can be. A ring comes back to where it began.</summary>
    private Vector3[] Across(List<Knot> stations)
    {
        var across = new Vector3[stations.Count];
        for (int i = 0; i < across.Length; i++)
        {
            Vector3 heading = Heading(stations, i), sideways = (flat ? Vector3.Cross(stations[i].Facing, heading) : i > 0 ? across[i - 1] : default).Across(heading);
            across[i] = sideways.Length() > 1e-3f ? sideways.Unit() : heading.AnyPerpendicular();
        }
        if (closed && !flat)
        {
            Vector3 axis = Heading(stations, 0);
            float twist = MathF.Atan2(Vector3.Dot(Vector3.Cross(across[^1], across[0]), axis), Vector3.Dot(across[^1], across[0]));
            for (int i = 0; i < across.Length; i++)
                across[i] = Vector3.Transform(across[i], Quaternion.CreateFromAxisAngle(Heading(stations, i), twist * i / (across.Length - 1)));
        }
        return across;
    }

    /// <summary>How steeply the tube tapers at a station, by which its side leans forward.</summary>
    private static float Narrowing(List<Knot> stations, int i)
    {
        (Knot before, Knot after) = (stations[Math.Max(i - 1, 0)], stations[Math.Min(i + 1, stations.Count - 1)]);
        return Math.Clamp((before.HalfSize.X - after.HalfSize.X) / MathF.Max(Vector3.Distance(before.Place, after.Place), 1e-6f), -1, 1);
    }

    private List<Knot> FineCurve()
    {
        var curve = new List<Knot>();
        for (int i = 0; i + 1 < knots.Length; i++)
        {
            Knot from = knots[i], to = knots[i + 1];
            Vector3 before = i > 0 ? knots[i - 1].Place : closed ? knots[^2].Place : 2 * from.Place - to.Place;
            Vector3 after = i + 2 < knots.Length ? knots[i + 2].Place : closed ? knots[1].Place : 2 * to.Place - from.Place;
            int steps = close ? Math.Clamp((int)(3 * Vector3.Distance(from.Place, to.Place) / from.HalfSize.X), LeastSteps, MostSteps) : LeastSteps;
            for (int step = 0; step < steps; step++)
            {
                float t = (float)step / steps;
                curve.Add(new Knot(
                    Numbers.CatmullRom(before, from.Place, to.Place, after, t),
                    close ? HalfSizeBetween(i, t) : Vector2.Lerp(from.HalfSize, to.HalfSize, t),
                    Vector3.Lerp(from.Facing, to.Facing, t).Unit()));
            }
        }
        curve.Add(knots[^1] with { Facing = knots[^1].Facing.Unit() });
        return curve;
    }

    /// <summary>It swells and tapers evenly, and between two knots is never thicker or thinner than both.</summary>
    private Vector2 HalfSizeBetween(int knot, float share)
    {
        Knot from = knots[knot], to = knots[knot + 1], before = knots[Math.Max(knot - 1, 0)], after = knots[Math.Min(knot + 2, knots.Length - 1)];
        float length = Vector3.Distance(from.Place, to.Place);
        Vector3 curve = Numbers.CatmullRom(
            new(before.HalfSize, -Vector3.Distance(before.Place, from.Place)), new(from.HalfSize, 0),
            new(to.HalfSize, length), new(after.HalfSize, length + Vector3.Distance(to.Place, after.Place)), share);
        return Vector2.Clamp(new(curve.X, curve.Y), Vector2.Min(from.HalfSize, to.HalfSize), Vector2.Max(from.HalfSize, to.HalfSize));
    }

    /// <summary>Each place becomes the middle of the stretch around it, so that no turn is sharper than the tube is thick.</summary>
    private static List<Knot> Eased(List<Knot> curve)
    {
        float[] stations = new float[curve.Count];
        for (int i = 1; i < stations.Length; i++)
            stations[i] = stations[i - 1] + Vector3.Distance(curve[i - 1].Place, curve[i].Place);
        return [.. curve.Select((knot, i) =>
        {
            float half = MathF.Min(Bend * knot.HalfSize.X, MathF.Min(stations[i], stations[^1] - stations[i]));
            (Vector3 sum, float weight) = (knot.Place, 1);
            for (int side = -1; side <= 1; side += 2)
            {
                for (int j = i + side; j >= 0 && j < stations.Length && MathF.Abs(stations[j] - stations[i]) <= half + 1e-4f; j += side)
                {
                    float say = 1 - MathF.Abs(stations[j] - stations[i]) / (half + 1e-3f);
                    sum += curve[j].Place * say;
                    weight += say;
                }
            }
            return knot with { Place = sum / weight };
        })];
    }

    private List<Knot> KeepBends(List<Knot> curve)
    {
        int longest = closed ? curve.Count / 8 : close ? curve.Count : 40;
        var kept = new List<Knot> { curve[0] };
        for (int from = 0; from < curve.Count - 1;)
        {
            int to = from + 1;
            while (to + 1 < curve.Count && to - from < longest && IsStraight(curve, from, to + 1))
                to++;
            kept.Add(curve[to]);
            from = to;
        }
        return kept;
    }

    private bool IsStraight(List<Knot> curve, int from, int to)
    {
        Knot start = curve[from], end = curve[to];
        Vector3 chord = end.Place - start.Place;
        float tolerance = close ? MathF.Min(0.04f * start.HalfSize.Y + 0.02f, FaultByLength * length)
            : flat ? 0.1f * start.HalfSize.X + 0.4f
            : MathF.Min(0.06f * start.HalfSize.X + 0.5f, 1) * (fine ? 0.45f : 1);
        for (int i = from + 1; i < to; i++)
        {
            Knot knot = curve[i];
            float t = Math.Clamp(Vector3.Dot(knot.Place - start.Place, chord) / MathF.Max(chord.LengthSquared(), 1e-9f), 0, 1);
            if (Vector3.Distance(knot.Place, start.Place + chord * t) > tolerance
                || MathF.Abs(knot.HalfSize.X - float.Lerp(start.HalfSize.X, end.HalfSize.X, t)) > tolerance
                || Vector3.Dot(knot.Facing, start.Facing) < 0.85f)
                return false;
        }
        return true;
    }

    /// <summary>The nearer neighbour has the larger say, as on a round bend; else rings would stand askew where stations are uneven.</summary>
    private Vector3 Heading(List<Knot> stations, int i)
    {
        static Vector3 Weighed(Vector3 step) => step / MathF.Max(step.LengthSquared(), 1e-9f);
        Vector3 here = stations[i].Place;
        Vector3 arriving = i > 0 ? here - stations[i - 1].Place : closed ? here - stations[^2].Place : default;
        Vector3 leaving = i + 1 < stations.Count ? stations[i + 1].Place - here : closed ? stations[1].Place - here : default;
        return (Weighed(arriving) + Weighed(leaving)).Unit();
    }

    /// <summary>A tube loses sides as it tapers. Only one that is a thread all along makes do with three, and a ring must meet itself.</summary>
    private int SidesAt(Knot knot)
    {
        int Sides(float radius) => Math.Clamp((int)MathF.Round((close ? 6 : fine ? 2.8f : 1.3f) + 2.5f * MathF.Sqrt(radius)), 3, 18);
        int most = Sides(thickest);
        return flat ? close ? SidesOfBand : 4 : closed || fine ? most : Math.Min(most, Math.Max(4, Sides(knot.HalfSize.X)));
    }

    private static bool HasShoulder(Knot knot) => knot.HalfSize.Y > 2.2f;

    /// <summary>Narrower rings that round an end off: a close strand's always, any other's where it is thick enough for one to show.</summary>
    private void AddShoulder(Knot knot, Vector3 heading, Vector3 sideways, int outward)
    {
        float depth = knot.HalfSize.Y;
        if (close)
        {
            foreach (float angle in outward < 0 ? Cap.Reverse() : Cap)
            {
                (float sin, float cos) = MathF.SinCos(float.DegreesToRadians(angle));
                var ring = new Knot(knot.Place + heading * (outward * sin * depth), knot.HalfSize - new Vector2((1 - cos) * depth));
                AddRing(ring, SidesAt(knot), heading, sideways, outward * sin / cos);
            }
        }
        else if (HasShoulder(knot))
        {
            var shoulder = new Knot(knot.Place + heading * (outward * 0.7f * depth), knot.HalfSize - new Vector2(0.3f * depth));
            AddRing(shoulder, SidesAt(knot), heading, sideways, outward);
        }
    }

    /// <summary>Few sides would make a tube look thinner than it is.</summary>
    private static float Fullness(int sides) => 2 / (1 + MathF.Cos(MathF.PI / sides));

    private void AddRing(Knot knot, int sides, Vector3 heading, Vector3 sideways, float lean)
    {
        Vector3 upward = Vector3.Cross(heading, sideways);

        // A band's four corners lie on its outline.
        Vector2 size = knot.HalfSize * (flat ? MathF.Sqrt(2) : Fullness(sides));
        rings.Add((surface.Points.Count, sides));
        for (int side = 0; side < sides; side++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * (side + 0.5f) / sides);
            (Vector2 place, Vector2 facing) = flat && close ? OnBand(knot.HalfSize, cos, sin) : (new Vector2(cos, sin) * size, new Vector2(flat ? cos * 0.55f : cos, sin));
            Vector3 normal = sideways * facing.X + upward * facing.Y + heading * lean;
            surface.Add(new SurfacePoint(knot.Place + sideways * place.X + upward * place.Y, normal.Unit(), heading));
        }
        if (rings.Count > 1)
            Join(rings[^2], rings[^1]);
    }

    /// <summary>A place on the outline of a close band, a rectangle with round edges (a superellipse), and the way it faces there.</summary>
    private static (Vector2 Place, Vector2 Facing) OnBand(Vector2 half, float cos, float sin)
    {
        static float Bent(float value, float power) => MathF.CopySign(MathF.Pow(MathF.Abs(value), power), value);
        Vector2 share = new(Bent(cos, 2 / Boxiness), Bent(sin, 2 / Boxiness));
        var facing = new Vector2(Bent(share.X, Boxiness - 1) / half.X, Bent(share.Y, Boxiness - 1) / half.Y);
        return (share * half, Vector2.Normalize(facing));
    }

    /// <summary>Walks round two rings at once. Where one has more sides, some steps take a triangle in place of a quad.</summary>
    private void Join((int First, int Sides) near, (int First, int Sides) far)
    {
        int steps = Math.Max(near.Sides, far.Sides);
        int At((int First, int Sides) ring, int step) => ring.First + (int)((step + 0.5f) * ring.Sides / steps) % ring.Sides;
        for (int step = 0; step < steps; step++)
        {
            int a = At(near, step), b = At(near, step + 1), c = At(far, step + 1), d = At(far, step);
            if (a == b || c == d)
                surface.Triangles.Add(new Triangle(a, a == b ? c : b, d));
            else
                surface.AddQuad(a, b, c, d);
        }
    }

    private void AddTip((int First, int Sides) ring, Knot knot, Vector3 heading, int outward)
    {
        float length = knot.HalfSize.Y * (close ? 1 : HasShoulder(knot) ? 0.95f : 0.7f);
        int tip = surface.Add(new SurfacePoint(knot.Place + heading * (outward * length), heading * outward, heading));
        for (int side = 0; side < ring.Sides; side++)
        {
            int a = ring.First + side, b = ring.First + (side + 1) % ring.Sides;
            surface.Triangles.Add(outward > 0 ? new Triangle(tip, a, b) : new Triangle(tip, b, a));
        }
    }
}
