namespace Authoring.Heart;

/// <summary>A row of arrows.tsv: an arrow that grows, runs along its way with the blood, and shrinks away.</summary>
public sealed class FlowArrow
{
    /// <summary>In millimetres.</summary>
    private const float Length = 24, Head = 7.5f;

    private const float HeadWidth = 2.1f, GrowingFrames = 4;
    private const int ShaftKnots = 8;

    private readonly MeasuredLine way;
    private readonly Func<int, float> flowed;
    private readonly int first, last;

    public FlowArrow(TableRow row, Heartbeat beat)
    {
        way = new MeasuredLine(Spindle.Line(row["way"], 8));
        (first, last, flowed) = row["with"] switch
        {
            "inflow" => (beat.InflowValves.Opens, beat.InflowValves.Shuts + Heartbeat.Frames, beat.Received),
            "outflow" => (beat.OutflowValves.Opens, beat.OutflowValves.Shuts, beat.Ejected),

            // The veins are shown while they fill the atria behind shut valves.
            "veins" => (beat.InflowValves.Shuts, beat.InflowValves.Opens, (Func<int, float>)(frame => (float)frame / Heartbeat.Frames)),
            _ => throw new FormatException($"{row.Where}: an arrow goes with \"inflow\", \"outflow\" or \"veins\"."),
        };
    }

    /// <summary>The frames in which it is not to be seen; the second may lie in the next beat.</summary>
    public (int From, int To) Hidden => last > Heartbeat.Frames ? (last - Heartbeat.Frames, first) : (last, first + Heartbeat.Frames);

    public Surface At(int frame, Func<Vector3, Vector3> carried)
    {
        float Flowed(int at) => at / Heartbeat.Frames + flowed(at % Heartbeat.Frames);

        // While it cannot be seen it slips back to its start.
        int now = frame < first ? frame + Heartbeat.Frames : frame;
        float progress = now <= last
            ? (Flowed(now) - Flowed(first)) / (Flowed(last) - Flowed(first))
            : 1 - (float)(now - last) / (first + Heartbeat.Frames - last);
        float size = MathF.Max(0.002f, Numbers.Ease(0, GrowingFrames, MathF.Min(now - first, last - now)));
        float tip = float.Lerp(Length * 0.7f, way.Measure, progress), length = MathF.Min(Length, tip);

        Vector4 Knot(float behindTip, float width) =>
            way[(tip - behindTip) / way.Measure] is var knot ? new(carried(knot.AsVector3()), knot.W * width * size) : default;
        IEnumerable<Vector4> shaft = Enumerable.Range(0, ShaftKnots + 1).Select(i => (float)i / ShaftKnots)
            .Select(share => Knot(float.Lerp(length, Head + 0.3f, share), float.Lerp(0.3f, 1, MathF.Sqrt(share))));
        var surface = new Surface();
        surface.AddSpindle(
            [.. shaft, Knot(Head + 0.1f, 1), Knot(Head, HeadWidth), Knot(Head - 0.4f, HeadWidth), Knot(1, 0.35f), Knot(0, 0)],
                12, Vector3.UnitY);
        return surface;
    }
}
