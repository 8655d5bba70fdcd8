namespace Authoring.Myology;

/// <summary>
/// Ties each node to the place that skinning gives it, which is a mix of the frames that it lies near: firmly where the muscle is
/// attached, less where a sheath or a wall holds it, and hardly at all elsewhere.
/// </summary>
internal sealed class Moorings
{
    public const float Attached = 60;

    private const float Fleshy = 8, InSheath = 8, InWall = 0.6f, GoesAlong = 3, UnderFascia = 4, InFascia = 0.004f;

    /// <summary>In millimetres: a footprint that lies farther from the muscle is reached by way of a ligament.</summary>
    private const float WidestGap = 16;

    /// <summary>In millimetres: how far above its footprint flesh is still fast, or fascia holds it.</summary>
    private const float FastDepth = 3, FasciaDepth = 20;

    /// <summary>By what share of its height flesh sinks where nothing is shown below it, and the most in millimetres.</summary>
    private const float Sinking = 0.75f, DeepestSinking = 36;

    /// <summary>In millimetres: an origin that reaches no farther from its middle swivels about it, as a cord does on a ring.</summary>
    private const float SmallEnd = 11;

    /// <summary>In millimetres: how far a bone's pull is felt.</summary>
    private const float PullReach = 50;

    /// <summary>
    /// In millimetres: a fleshy attachment is fast where it is farthest from the muscle's other end, and so much nearer it gives way
    /// along its fibres e times more easily. So a muscle that arises from the whole of a bone shortens in all its length.
    /// </summary>
    private const float Yielding = 10;

    /// <summary>In millimetres: what lies farther beside a fibre belongs to others, which have their own farthest point.</summary>
    private const float Strand = 15;

    private readonly Rig rig;
    private readonly Lattice lattice;
    private readonly float[][] weights;
    private readonly Vector3[] sinkings;
    private readonly Vector3?[] pivots;

    public Moorings(Rig rig, Hide hide, Lattice lattice, Obstacles obstacles)
    {
        (this.rig, this.lattice) = (rig, lattice);
        var (fastTo, isSlung) = (new int?[lattice.Nodes.Length], new bool[lattice.Nodes.Length]);
        var (slides, sinks) = (new bool[lattice.Nodes.Length], new bool[lattice.Nodes.Length]);
        foreach (Hold hold in rig.Holds)
            foreach (int node in NodesOn(hold, hide))
                (fastTo[node], isSlung[node], slides[node], sinks[node]) = (hold.Frame ?? fastTo[node], true, hold.Slides, hold.Sinks);
        sinkings = [.. lattice.Nodes.Select((node, i) => sinks[i] && obstacles.Under(node.Place, PullReach) is var (height, up)
            ? -up * Math.Clamp(height * Sinking, 0, DeepestSinking)
            : default)];
        weights = Weights(fastTo, obstacles);
        bool IsFleshy(int i) => fastTo[i] != null && rig.Course == Course.Free && lattice.Nodes[i].Tendon < 0.5f;
        Ties = [.. lattice.Nodes.Select((node, i) => slides[i] ? UnderFascia
            : IsFleshy(i) ? Fleshy
            : fastTo[i] != null ? Attached
            : isSlung[i] ? InSheath
            : TieOf(node, weights[i]))];
        pivots = new Vector3?[lattice.Nodes.Length];
        foreach (Hold hold in rig.Holds.Where(hold => hold.Frame != null && hold.Swivels && rig.Course == Course.Free))
        {
            int[] end = [.. NodesOn(hold, hide)];
            Vector3 middle = hold.Dabs.Aggregate(Vector3.Zero, (sum, dab) => sum + dab.Place) / hold.Dabs.Length;
            if (end.All(node => Vector3.Distance(lattice.Nodes[node].Place, middle) < SmallEnd))
                foreach (int node in end)
                    pivots[node] = middle;
        }
        float[] nearness = NearnessToOtherEnd(fastTo);
        Grips = [.. Ties.Select((tie, i) =>
            slides[i] || tie < InWall / 2 ? 0 : IsFleshy(i) ? MathF.Exp(-nearness[i] / Yielding) : 1)];
    }

    public float[] Ties { get; }

    /// <summary>The share of each tie that also holds along the fibres. Fascia lets flesh slide along them.</summary>
    public float[] Grips { get; }

    public Placement[] In(Posture posture) =>
    [
        .. weights.Select((own, i) => Placement.Mix(posture.Frames, own)
            .After(new Placement(Quaternion.Identity, sinkings[i] * MathF.Min(1, 2.5f * posture.Departure)))),
    ];

    /// <summary>Where a node is tied to, when its bones are at <paramref name="carried"/> and it has turned itself.</summary>
    public Vector3 HomeOf(int node, Placement carried, Quaternion turn) => pivots[node] is { } pivot
        ? carried.Of(pivot) + Vector3.Transform(lattice.Nodes[node].Place - pivot, turn)
        : carried.Of(lattice.Nodes[node].Place);

    /// <summary>In millimetres: how far a node comes nearer to its bone than it was modelled.</summary>
    public float SinkingOf(int node) => sinkings[node].Length();

    private float TieOf(Node node, float[] own) => rig.Course switch
    {
        null => GoesAlong,
        Course.Sheet => InWall,

        // The sheath begins where the first joint that moves is felt; until there the tendon is drawn along.
        Course.Sheathed => node.Tendon > 0.5f && own[rig.Holds[0].Frame ?? 0] < 0.99f ? InSheath : 6 * InFascia,

        // Across a joint, where frames mix, a muscle stands off like a bowstring.
        _ => InFascia * (0.02f + Numbers.Ease(0.8f, 1, own.Max())),
    };

    /// <summary>For each node that is fast, how much nearer it lies to the muscle's other end than the farthest beside it.</summary>
    private float[] NearnessToOtherEnd(int?[] fastTo)
    {
        int[] fast = [.. Enumerable.Range(0, fastTo.Length).Where(node => fastTo[node] != null)];
        var (spans, nearness) = (new float[fastTo.Length], new float[fastTo.Length]);
        foreach (int node in fast)
            spans[node] = fast.Where(other => fastTo[other] != fastTo[node])
                .Select(other => Vector3.Distance(lattice.Nodes[other].Place, lattice.Nodes[node].Place)).DefaultIfEmpty().Min();
        foreach (var end in fast.GroupBy(node => fastTo[node]))
            foreach (int node in end)
                nearness[node] = end.Where(other => IsInLine(node, other)).Max(other => spans[other]) - spans[node];
        return nearness;
    }

    private bool IsInLine(int node, int other) =>
        (lattice.Nodes[other].Place - lattice.Nodes[node].Place).Across(lattice.Nodes[node].Fibre).Length() < Strand;

    private IEnumerable<int> NodesOn(Hold hold, Hide hide)
    {
        float Gap(int point) => hold.Dabs.Min(dab =>
        {
            Vector3 offset = hide.Surface.At(point) - dab.Place;
            return new Vector2(MathF.Max(0, offset.Across(dab.Normal).Length() - dab.Radius), Vector3.Dot(offset, dab.Normal)).Length();
        });
        float[] gaps = Array.ConvertAll(lattice.Nodes, node => node.Points.Min(Gap));
        float least = gaps.Min();
        float depth = hold.Slides ? FasciaDepth : FastDepth;
        return Enumerable.Range(0, gaps.Length).Where(node => least < WidestGap && gaps[node] < least + depth);
    }

    /// <summary>Each frame's pull spreads through the lattice like heat, so the weights are smooth far from the bones too.</summary>
    private float[][] Weights(int?[] fastTo, Obstacles obstacles)
    {
        float[][] pulls = [.. lattice.Nodes.Select((node, i) => rig.Frames.Select((frame, f) =>
            fastTo[i] is { } own ? (own == f ? Attached : 0) : frame.Guides ? Pull(frame, f, node.Place, obstacles) : 0).ToArray())];

        // What runs in sheaths keeps to the nearest bones, however far from them it lies.
        if (rig.Course == Course.Sheathed)
            pulls = Array.ConvertAll(pulls, own => Array.ConvertAll(own, pull => pull * Attached / own.Sum()));
        var springs = new Springs(lattice.Links);
        springs.Factor(Array.ConvertAll(pulls, own => own.Sum()));
        float[][] spread = Array.ConvertAll(pulls, own => new float[own.Length]);
        for (int frame = 0; frame < rig.Frames.Length; frame++)
        {
            Vector3[] heat = Array.ConvertAll(pulls, own => new Vector3(own[frame]));
            springs.Solve(heat);
            for (int node = 0; node < heat.Length; node++)
                spread[node][frame] = fastTo[node] is { } own ? (own == frame ? 1 : 0) : heat[node].X;
        }
        return spread;
    }

    private static float Pull(Frame frame, int number, Vector3 place, Obstacles obstacles)
    {
        float distance = frame.Grip is { } ball
            ? Vector3.Distance(place, ball.AsVector3()) - ball.W
            : obstacles.Under(number, place, PullReach)?.Height ?? 3 * PullReach;
        return MathF.Pow(8 / (MathF.Max(distance, 0) + 2.5f), 4);
    }
}
