namespace Authoring.Body.Geometry;

/// <summary>
/// What leads from one lymph node to the next: not one tube, but a pair of fine vessels that part between the nodes, wind, and are drawn in at
/// their valves.
/// </summary>
/// <param name="lumps">The nodes, as in figures.tsv.</param>
public sealed class NodeVessels(string lumps)
{
    private readonly (Vector3 Centre, float Radius)[] nodes = [.. Numbers.Groups(Numbers.Parts(lumps, ';'), 10)
        .Where(n => n[9] > 0).Select(n => (n.VectorAt(0), (n[3] + n[4] + n[5]) / 3))];

    /// <summary>As shares of the radius of the tube that stands for them: their own, and how far from its middle they enter a node.</summary>
    private const float Radius = 0.6f, Entry = 0.75f;

    /// <summary>In millimetres: how far they part at most, and how fast with the way out of a node.</summary>
    private const float Widest = 1.5f, Parting = 0.4f;

    /// <summary>In millimetres: the way from valve to valve, and how much of it one draws in. And by which share.</summary>
    private const float BetweenValves = 4.6f, Valve = 0.55f, Narrowing = 0.3f;

    /// <summary>In millimetres for each radian: how the first and the second of a pair wind.</summary>
    private static readonly float[] Windings = [2.3f, 1.7f];

    /// <param name="tube">From node to node, through any that lie on its way.</param>
    public IEnumerable<Knot[]> Along(Knot[] tube)
    {
        Knot[] steps = [.. AxisLine.Of(tube).Steps.Where((_, i) => i % 2 == 0)];
        return Windings.Select((winding, i) => Strand(steps, winding, i == 0 ? 1 : -1));
    }

    private Knot[] Strand(Knot[] steps, float winding, int side)
    {
        var strand = new Knot[steps.Length];
        Vector3 across = default;
        float along = 0;
        for (int i = 0; i < steps.Length; i++)
        {
            (Vector3 place, float radius) = (steps[i].Place, steps[i].HalfSize.X);
            Vector3 heading = (steps[Math.Min(i + 1, steps.Length - 1)].Place - steps[Math.Max(i - 1, 0)].Place).Unit();
            across = i == 0 ? Vector3.Cross(heading, Vector3.UnitY) : across.Across(heading);
            across = across.Length() > 0.1f ? across.Unit() : heading.AnyPerpendicular();
            along += i == 0 ? 0 : Vector3.Distance(steps[i - 1].Place, place);

            float room = MathF.Min(Widest, Parting * nodes.Min(node => MathF.Max(0, Vector3.Distance(node.Centre, place) - node.Radius))), turn = along / winding;
            Vector3 away = across * (side * (Entry * radius + room * (0.7f + 0.3f * MathF.Sin(turn)))) + Vector3.Cross(heading, across) * (0.35f * room * MathF.Cos(turn));
            float toValve = (along + side * BetweenValves / 4) / BetweenValves, fromValve = (toValve - MathF.Round(toValve)) * BetweenValves / Valve;
            strand[i] = new Knot(place + away, new Vector2(Radius * radius * (1 - Narrowing * MathF.Exp(-fromValve * fromValve))));
        }
        return strand;
    }
}
