namespace Authoring.Body.Geometry;

/// <summary>The axis of a tube in short steps.</summary>
/// <param name="steps">With the tube's radius at each.</param>
/// <param name="girths">The radii by which it bends. After a fork they pass from that of the stem to its own.</param>
public sealed class AxisLine(Knot[] steps, float[] girths)
{
    /// <summary>In girths: a corner is spread over so much on either side.</summary>
    private const float Bend = 6;

    /// <summary>In girths: so far may a step move from where it was drawn. Thicker tubes, from this many millimetres on, move less.</summary>
    private const float Farthest = 3, FarthestThick = 0.8f, Thick = 0.55f;

    /// <summary>How much farther it may move for each millimetre from a joint.</summary>
    private const float Freedom = 0.35f;

    /// <summary>In the stem's radii: so far before the fork a branch begins within it.</summary>
    private const float Parting = 5;

    /// <summary>As a share of the stem's radius: the widest branch. And how much slimmer it begins, since it does not quite keep to the axis.</summary>
    private const float Widest = 0.9f, Slimmer = 0.35f;

    /// <summary>How much wider than that it may be for each millimetre from the fork, if it goes on into something: there it has its own width.</summary>
    private const float Widening = 0.05f;

    /// <summary>In girths: the distance that the knots of an eased tube keep.</summary>
    private const float KnotSpacing = 1.5f;

    private const int MostSteps = 600, Passes = 2;

    private readonly float[] girths = girths, along = Distances(steps);

    /// <summary>In millimetres: what of either end belongs to a stem alone. It only tells how the line bends.</summary>
    private float surplusBefore, surplusAfter;

    public Knot[] Steps => steps;

    /// <summary>1 or -1, or 0 if it is as thick at either end.</summary>
    public int WayToThickerEnd => MathF.Sign(girths[^1] - girths[0]);

    private float Length => along[^1];

    public static AxisLine Of(Knot[] tube)
    {
        Vector3[] places = Array.ConvertAll(tube, knot => knot.Place);
        float step = MathF.Max(Numbers.Length(places) / MostSteps, tube.Min(knot => knot.HalfSize.X) / 2);
        List<Knot> steps = [];
        for (int i = 0; i + 1 < tube.Length; i++)
        {
            int count = Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(places[i], places[i + 1]) / step));
            for (int j = 0; j < count; j++)
                steps.Add(new Knot(Numbers.OnCurve(places, i + (float)j / count), Vector2.Lerp(tube[i].HalfSize, tube[i + 1].HalfSize, (float)j / count)));
        }
        steps.Add(tube[^1]);
        return new AxisLine([.. steps], [.. steps.Select(knot => knot.HalfSize.X)]);
    }

    public int NearestTo(Vector3 place) => Enumerable.Range(0, steps.Length).MinBy(i => Vector3.DistanceSquared(steps[i].Place, place));

    public bool Touches(int step, Knot other) => Vector3.Distance(steps[step].Place, other.Place) < steps[step].HalfSize.X + other.HalfSize.X;

    /// <summary>Whether it goes on to both sides of a step.</summary>
    public bool HasRoomAround(int step) => MathF.Min(along[step], Length - along[step]) > steps[step].HalfSize.X;

    public Vector3 Heading(int step) => (steps[Math.Min(step + 1, steps.Length - 1)].Place - steps[Math.Max(step - 1, 0)].Place).Unit();

    /// <summary>Where it goes from the axis of its stem, once it is out of it.</summary>
    public Vector3 HeadingFrom(Knot stem) => (steps.FirstOrDefault(step => Vector3.Distance(step.Place, stem.Place) > 2 * stem.HalfSize.X, steps[^1]).Place - stem.Place).Unit();

    public AxisLine Reversed() => new([.. steps.Reverse()], [.. girths.Reverse()]) { surplusBefore = surplusAfter, surplusAfter = surplusBefore };

    /// <summary>Begins within a stem, as far back as the bend at the fork reaches.</summary>
    public AxisLine GrowingFrom(AxisLine stem, int fork, int back, bool goesOn)
    {
        float widening = goesOn ? Widening : 0;
        (Vector3 place, float radius) = (stem.Steps[fork].Place, stem.Steps[fork].HalfSize.X);
        int free = Array.FindIndex(steps, step => Vector3.Distance(step.Place, place) > radius);
        if (free < 0)
            return this;
        float width = steps[free].Widened(0).HalfSize.X, reach = (Parting + Passes * Bend) * radius, run = 0;
        List<(Knot Step, float Girth)> grown = [];
        for (int i = fork; i >= 0 && i < stem.Steps.Length && run < reach; i += back)
        {
            run = MathF.Abs(stem.along[i] - stem.along[fork]);
            float slim = 1 - Slimmer * MathF.Min(1, run / (Parting * radius));
            grown.Add((stem.Steps[i] with { HalfSize = new(slim * MathF.Min(Widest * stem.Steps[i].HalfSize.X, width)) }, stem.girths[i]));
        }
        grown.Reverse();
        for (int i = free; i < steps.Length; i++)
        {
            float away = along[i] - along[free] + radius, widest = Widest * radius + widening * away;
            grown.Add((steps[i] with { HalfSize = Vector2.Min(steps[i].Widened(away - radius).HalfSize, new(widest)) }, MathF.Max(girths[i], radius - away / (2 * Bend))));
        }
        return new AxisLine([.. grown.Select(step => step.Step)], [.. grown.Select(step => step.Girth)])
        {
            surplusBefore = MathF.Max(0, run - Parting * radius),
            surplusAfter = surplusAfter,
        };
    }

    /// <summary>
    /// Each step becomes the middle of the stretch around it, again and again, as far as it may move. What belongs to a stem alone is cut off.
    /// </summary>
    public AxisLine Eased(IReadOnlyList<Knot> joints)
    {
        float[] farthest = [.. steps.Select((step, i) => joints
            .Select(joint => joint.HalfSize.X + Freedom * Vector3.Distance(joint.Place, step.Place))
            .Append(MathF.Min(Farthest * girths[i], Farthest * Thick + FarthestThick * (girths[i] - Thick))).Min())];
        Vector3[] places = Array.ConvertAll(steps, step => step.Place);
        for (int pass = 0; pass < Passes; pass++)
        {
            Vector3[] before = places;
            places = [.. before.Select((_, i) =>
            {
                Vector3 shift = MiddleAround(before, i) - steps[i].Place;
                return steps[i].Place + shift * MathF.Min(1, farthest[i] / MathF.Max(shift.Length(), 1e-6f));
            })];
        }
        int from = Array.FindIndex(along, place => place >= surplusBefore), to = Array.FindLastIndex(along, place => place <= Length - surplusAfter);
        return new AxisLine([.. steps.Select((step, i) => step with { Place = places[i] }).Take(from..(to + 1))], girths[from..(to + 1)]);
    }

    private Vector3 MiddleAround(Vector3[] places, int i)
    {
        float half = MathF.Min(Bend * girths[i], MathF.Min(along[i], Length - along[i])) + 1e-4f;
        (Vector3 sum, float weight) = (default, 0);
        for (int side = -1; side <= 1; side += 2)
        {
            for (int j = i; j >= 0 && j < places.Length && MathF.Abs(along[j] - along[i]) < half; j += side)
            {
                float spacing = along[Math.Min(j + 1, places.Length - 1)] - along[Math.Max(j - 1, 0)];
                float say = spacing * (1 - MathF.Abs(along[j] - along[i]) / half);
                sum += places[j] * say;
                weight += say;
            }
        }
        return weight > 0 ? sum / weight : places[i];
    }

    /// <summary>So few of its steps that the curve through them is the same.</summary>
    public Knot[] Knots()
    {
        List<Knot> kept = [steps[0]];
        float last = 0;
        for (int i = 1; i + 1 < steps.Length; i++)
        {
            float spacing = KnotSpacing * girths[i];
            if (along[i] - last < spacing || Length - along[i] < spacing / 2)
                continue;
            kept.Add(steps[i]);
            last = along[i];
        }
        return [.. kept, steps[^1]];
    }

    public static float[] Distances(Knot[] steps)
    {
        float[] along = new float[steps.Length];
        for (int i = 1; i < along.Length; i++)
            along[i] = along[i - 1] + Vector3.Distance(steps[i - 1].Place, steps[i].Place);
        return along;
    }
}
