namespace Authoring.Models;

/// <summary>
/// Lets the streaks of a nerve run on where it goes on as another, since each leaf lays out its own pattern and a ring would show between them.
/// At their border both read it in the same place and turned the same way.
/// </summary>
public sealed class Streaks
{
    private readonly Line[] lines;

    public Streaks(IEnumerable<TubePath> nerve) => lines = [.. nerve.Select(tube => new Line(tube))];

    /// <summary>Null for what is no nerve or goes on as none.</summary>
    public static Streaks? Of(BodyTables tables, BodyPart part)
    {
        if (part.Tissue != "nerve")
            return null;
        TubePath[] tubes = [.. TubePath.Of(tables, part)];
        return tubes.Any(tube => tube.Seams.Length > 0) ? new Streaks(tubes) : null;
    }

    /// <summary>Where the pattern is read at a place.</summary>
    public Vector3 At(Vector3 place) => lines.MinBy(line => line.HeightOf(place))!.At(place);

    private sealed class Line
    {
        private readonly AxisLine axis;
        private readonly Vector3[] headings, sideways;
        private readonly float[] stations;

        public Line(TubePath tube)
        {
            axis = AxisLine.Of(tube.Knots);
            Knot[] steps = axis.Steps;
            headings = [.. steps.Select((_, i) => axis.Heading(i))];
            (Vector3? first, Vector3? last) = (CourseAt(steps[0]) is { } inward ? -inward : null, CourseAt(steps[^1]));
            headings[0] = first ?? headings[0];
            headings[^1] = last ?? headings[^1];

            // Turned as little as can be from step to step, and what is left over evenly along the way.
            sideways = new Vector3[steps.Length];
            stations = new float[steps.Length];
            for (int i = 0; i < steps.Length; i++)
            {
                sideways[i] = i == 0 ? headings[0].AnyPerpendicular() : sideways[i - 1].Across(headings[i]).Unit();
                stations[i] = i == 0 ? 0 : stations[i - 1] + Vector3.Distance(steps[i - 1].Place, steps[i].Place);
            }
            Vector3 aim = last?.AnyPerpendicular() ?? sideways[^1];
            float twist = MathF.Atan2(Vector3.Dot(Vector3.Cross(sideways[^1], aim), headings[^1]), Vector3.Dot(sideways[^1], aim)), length = stations[^1];
            for (int i = 0; i < steps.Length; i++)
            {
                float share = stations[i] / length;
                sideways[i] = Vector3.Transform(sideways[i], Quaternion.CreateFromAxisAngle(headings[i], twist * share));
                stations[i] = (first, last) switch
                {
                    // A border is at 0, and the streaks cross it as long as elsewhere.
                    (not null, not null) => length * share * (1 - share) * (1 - 2 * share),
                    (null, not null) => stations[i] - length,
                    _ => stations[i],
                };
            }

            Vector3? CourseAt(Knot end) => tube.Seams.Where(seam => Vector3.Distance(seam.Place, end.Place) < 2 * seam.Radius).Select(seam => (Vector3?)seam.Way).FirstOrDefault();
        }

        public float HeightOf(Vector3 place) => axis.Steps[axis.NearestTo(place)] is var step ? Vector3.Distance(step.Place, place) - step.HalfSize.X : 0;

        public Vector3 At(Vector3 place)
        {
            int i = axis.NearestTo(place);
            Vector3 arm = place - axis.Steps[i].Place, outward = arm.Across(headings[i]).Unit() * axis.Steps[i].HalfSize.X;

            // Over a ganglion the streaks spread, and at a round end they come together.
            return new(Vector3.Dot(outward, sideways[i]), Vector3.Dot(outward, Vector3.Cross(headings[i], sideways[i])), GrainChart.Squash * (stations[i] + Vector3.Dot(arm, headings[i])));
        }
    }
}
