namespace Authoring.Myology;

/// <summary>
/// Ties each node to the place that skinning gives it, which is a mix of the frames that it lies near: firmly where the muscle is
/// attached, less where a sheath or a wall holds it, and hardly at all elsewhere.
/// </summary>
internal sealed class Moorings
{
    public const float Attached = 60;

    private const float InSheath = 8, InWall = 0.6f, GoesAlong = 3, UnderFascia = 0.25f, InFascia = 0.004f;

    /// <summary>In millimetres: a footprint that lies farther from the muscle is reached by way of a ligament.</summary>
    private const float WidestGap = 16;

    /// <summary>In millimetres: how far above its footprint flesh is still fast, and how far a bone's pull is felt.</summary>
    private const float FastDepth = 3, PullReach = 50;

    private readonly Rig rig;
    private readonly Lattice lattice;
    private readonly float[][] weights;

    public Moorings(Rig rig, Hide hide, Lattice lattice, Obstacles obstacles)
    {
        (this.rig, this.lattice) = (rig, lattice);
        var (fastTo, isSlung) = (new int?[lattice.Nodes.Length], new bool[lattice.Nodes.Length]);
        var slides = new bool[lattice.Nodes.Length];
        foreach (Hold hold in rig.Holds)
            foreach (int node in NodesOn(hold, hide))
                (fastTo[node], isSlung[node], slides[node]) = (hold.Frame ?? fastTo[node], true, hold.Slides);
        weights = Weights(fastTo, obstacles);
        Ties = [.. lattice.Nodes.Select((node, i) =>
            slides[i] ? UnderFascia : fastTo[i] != null ? Attached : isSlung[i] ? InSheath : TieOf(node, weights[i]))];
    }

    public float[] Ties { get; }

    /// <summary>Fascia lets flesh slide along its fibres.</summary>
    public bool Slides(int node) => Ties[node] < InWall / 2;

    public Placement[] In(Posture posture) => Array.ConvertAll(weights, own => Placement.Mix(posture.Frames, own));

    private float TieOf(Node node, float[] own) => rig.Course switch
    {
        null => GoesAlong,
        Course.Sheet => InWall,

        // The sheath begins where the first joint that moves is felt; until there the tendon is drawn along.
        Course.Sheathed => node.Tendon > 0.5f && own[rig.Holds[0].Frame ?? 0] < 0.99f ? InSheath : 6 * InFascia,

        // Across a joint, where frames mix, a muscle stands off like a bowstring.
        _ => InFascia * (0.02f + Numbers.Ease(0.8f, 1, own.Max())),
    };

    private IEnumerable<int> NodesOn(Hold hold, Hide hide)
    {
        float Gap(int point) => hold.Dabs.Min(dab =>
        {
            Vector3 offset = hide.Surface.At(point) - dab.Place;
            return new Vector2(MathF.Max(0, offset.Across(dab.Normal).Length() - dab.Radius), Vector3.Dot(offset, dab.Normal)).Length();
        });
        float[] gaps = Array.ConvertAll(lattice.Nodes, node => node.Points.Min(Gap));
        float least = gaps.Min();
        return Enumerable.Range(0, gaps.Length).Where(node => least < WidestGap && gaps[node] < least + FastDepth);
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
