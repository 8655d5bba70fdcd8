namespace Authoring.Myology;

/// <summary>
/// The state of a lattice, brought to rest in one posture after another by as-rigid-as-possible rounds: each node chooses its turn and
/// stretch, then all places are solved at once. Flesh takes whatever length leaves it just taut and swells by what it has shortened,
/// tendon keeps its length, and both slide over the bones.
/// </summary>
internal sealed class Sinew
{
    private const int Rounds = 7, SolvesInRound = 4;

    /// <summary>How much shorter than it is a working fibre wants to be, and how far fibres even out their stretch.</summary>
    private const float Tension = 0.12f, Evenness = 0.6f;

    /// <summary>How much flesh swells by effort alone, and how far a tendon is drawn out of its sheath.</summary>
    private const float Firming = 0.12f, Excursion = 0.16f;

    /// <summary>How much a node turns with its neighbours, which keeps tendons from kinking.</summary>
    private const float Stiffness = 0.35f;

    /// <summary>In millimetres: the room that a node keeps over a bone, and how far it looks for one.</summary>
    private const float Clearance = 2.5f, Lookout = 9;

    /// <summary>
    /// Deeper muscles are not shown, but still hold flesh off its bone: by this share of its height, up to so many millimetres.
    /// </summary>
    private const float Padding = 0.75f, ThickestPadding = 16;

    private const float OnBone = 2;

    private readonly Course? course;
    private readonly Node[] nodes;
    private readonly Link[][] links;
    private readonly Moorings moorings;
    private readonly Obstacles obstacles;
    private readonly Springs springs;
    private readonly Vector3[] places, stretches, wishes, forces;
    private readonly Matrix4x4[] shapes;
    private readonly Quaternion[] turns;
    private readonly Plane?[] floors;
    private readonly float[] ties;

    /// <summary>For each node and frame.</summary>
    private readonly float[][] clearances;

    private Placement[] skinned;

    public Sinew(Course? course, Lattice lattice, Moorings moorings, Obstacles obstacles)
    {
        (this.course, nodes, links, this.moorings, this.obstacles) = (course, lattice.Nodes, lattice.Links, moorings, obstacles);
        springs = new Springs(links);
        T[] Each<T>(Func<Node, T> of) => [.. nodes.Select(of)];
        (places, stretches, wishes, forces) =
            (Each(node => node.Place), Each(_ => Vector3.One), Each(_ => Vector3.One), new Vector3[nodes.Length]);
        (shapes, turns, skinned) = (Each(_ => Matrix4x4.Identity), Each(_ => Quaternion.Identity), Each(_ => Placement.Still));
        clearances = [.. nodes.Select((node, i) => ClearancesOf(node, moorings.SinkingOf(i)))];
        (floors, ties) = (new Plane?[nodes.Length], new float[nodes.Length]);
    }

    public void Settle(Posture posture)
    {
        // Going along with the bones is the first guess, and keeps every node on its side of them.
        Placement[] next = moorings.In(posture);
        for (int i = 0; i < nodes.Length; i++)
        {
            Placement step = next[i].After(skinned[i].Inverse);
            (places[i], turns[i]) = (step.Of(places[i]), step.Turn * turns[i]);
        }
        skinned = next;
        for (int round = 0; round < Rounds; round++)
        {
            FindFloors();
            for (int solve = 0; solve < SolvesInRound; solve++)
            {
                Fit(posture);
                Balance();
            }
        }
    }

    /// <summary>What carries the surface round a node from where it was modelled to where it is.</summary>
    public Matrix4x4 Carrier(int i)
    {
        Vector3 stretch = stretches[i] with { Z = wishes[i].Z };
        Matrix4x4 shape = ShapeOf(nodes[i], stretch, turns[i]);
        return shape with { Translation = places[i] - Vector3.TransformNormal(nodes[i].Place, shape) };
    }

    private static Matrix4x4 ShapeOf(Node node, Vector3 stretch, Quaternion turn)
    {
        var axes = Matrix4x4.Create(new Vector4(node.Fibre, 0), new Vector4(node.Across, 0), new Vector4(node.Through, 0), Vector4.UnitW);
        return Matrix4x4.Transpose(axes) * Matrix4x4.CreateScale(stretch) * axes * Matrix4x4.CreateFromQuaternion(turn);
    }

    private float[] ClearancesOf(Node node, float sinking)
    {
        float[] heights = [.. Enumerable.Range(0, obstacles.Count).Select(frame =>
            obstacles.Under(frame, node.Place, 3 * ThickestPadding)?.Height ?? float.PositiveInfinity)];
        float lowest = heights.Min(), pad = course == Course.Free && float.IsFinite(lowest) ? MathF.Min(lowest * Padding, lowest - sinking) * (1 - node.Tendon) : 0;
        return Array.ConvertAll(heights, height =>
            MathF.Min(height, height == lowest ? Math.Clamp(pad, Clearance, ThickestPadding) : Clearance));
    }

    private void FindFloors()
    {
        for (int i = 0; i < nodes.Length; i++)
        {
            (floors[i], float room) = (null, float.PositiveInfinity);
            for (int frame = 0; frame < obstacles.Count && moorings.Ties[i] < Moorings.Attached; frame++)
            {
                float clearance = clearances[i][frame];
                if (obstacles.Under(frame, places[i], MathF.Max(Lookout, clearance + Clearance)) is var (height, up)
                    && height - clearance < room)
                    (floors[i], room) = (new Plane(up, height - clearance - Vector3.Dot(up, places[i])), height - clearance);
            }
            ties[i] = moorings.Ties[i] + (room < 0.1f ? OnBone : 0);
        }
        springs.Factor(ties);
    }

    private Vector3 Lift(int i) => floors[i] is { } floor ? floor.Normal * MathF.Max(0, -Plane.DotCoordinate(floor, places[i])) : default;

    private void Fit(Posture posture)
    {
        (float sum, float flesh) = (0.001f, 0.001f);
        for (int i = 0; i < nodes.Length; i++)
        {
            FitTurn(i);
            stretches[i] = Stretch(i);
            float weight = moorings.Ties[i] < Moorings.Attached ? 1 - nodes[i].Tendon : 0;
            (sum, flesh) = (sum + stretches[i].X * weight, flesh + weight);
        }
        for (int i = 0; i < nodes.Length; i++)
        {
            wishes[i] = Wish(nodes[i].Tendon, moorings.Grips[i] == 0, stretches[i], sum / flesh, posture);
            shapes[i] = ShapeOf(nodes[i], wishes[i], turns[i]);
        }
    }

    private void FitTurn(int i)
    {
        Matrix4x4 shape = ShapeOf(nodes[i], wishes[i], turns[i]);
        (Vector3 torque, float inertia, Quaternion around) = (default, 1e-3f, default);
        foreach (Link link in links[i])
        {
            Vector3 wanted = Vector3.TransformNormal(link.Rest, shape), actual = places[link.To] - places[i];
            torque += Vector3.Cross(wanted, actual) * link.Stiffness;
            inertia += wanted.Length() * actual.Length() * link.Stiffness;
            around += turns[link.To] * (1f / links[i].Length);
        }
        Quaternion fitted = new Quaternion(torque / inertia * 0.6f, 1) * turns[i];
        float guided = moorings.Ties[i] < Moorings.Attached ? MathF.Min(moorings.Ties[i] * 0.1f, 0.25f) : 0;
        turns[i] = Quaternion.Normalize(fitted + around * Stiffness + skinned[i].Turn * guided);
    }

    /// <summary>Along the fibres and across them, by least squares over the node's links.</summary>
    private Vector3 Stretch(int i)
    {
        Node node = nodes[i];
        Vector3 fibre = Vector3.Transform(node.Fibre, turns[i]), across = Vector3.Transform(node.Across, turns[i]);
        Vector2 now = new(node.Size * node.Size * 0.1f), once = now;
        foreach (Link link in links[i])
        {
            Vector3 actual = places[link.To] - places[i];
            var rest = new Vector2(Vector3.Dot(link.Rest, node.Fibre), Vector3.Dot(link.Rest, node.Across));
            now += new Vector2(Vector3.Dot(actual, fibre), Vector3.Dot(actual, across)) * rest * link.Stiffness;
            once += rest * rest * link.Stiffness;
        }
        return new Vector3(Vector2.Clamp(now / once, new(0.3f), new(2.2f)), 1);
    }

    private Vector3 Wish(float tendon, bool slides, Vector3 stretch, float meanLength, Posture posture)
    {
        if (course is null)
            return Vector3.Lerp(Vector3.One, stretch, 0.8f);
        // The strips of a wall lie side by side, and each takes the length that its own ends leave it.
        float length = float.Lerp(stretch.X, meanLength, course == Course.Sheet ? 0 : Evenness) - Tension * meanLength * MathF.Min(1, 2.5f * posture.Departure);
        float girth = Math.Clamp((1 + Firming * posture.Effort) / MathF.Pow(float.Lerp(meanLength, stretch.X, 0.25f), 0.6f), 0.8f, 1.55f);
        float width = float.Lerp(stretch.Y, girth, course == Course.Sheet ? 0.05f : 0.35f);
        Vector3 cord = course switch
        {
            Course.Sheathed => new(slides ? 1 + Excursion * posture.Effort : stretch.X, 1, 1),
            Course.Sheet => Vector3.Lerp(Vector3.One, stretch, 0.9f),
            _ => Vector3.One,
        };
        return Vector3.Lerp(new Vector3(length, width, girth), cord, tendon);
    }

    private void Balance()
    {
        for (int i = 0; i < nodes.Length; i++)
        {
            Vector3 home = moorings.HomeOf(i, skinned[i], turns[i]) - places[i];
            Vector3 fibre = Vector3.Transform(nodes[i].Fibre, skinned[i].Turn);
            home -= fibre * (Vector3.Dot(home, fibre) * (1 - moorings.Grips[i]));
            Vector3 force = home * moorings.Ties[i] + Lift(i) * (ties[i] - moorings.Ties[i]);
            foreach (Link link in links[i])
            {
                Vector3 wanted = Vector3.TransformNormal(link.Rest, shapes[i]) + Vector3.TransformNormal(link.Rest, shapes[link.To]);
                force += (places[link.To] - places[i] - wanted / 2) * link.Stiffness;
            }
            forces[i] = force;
        }
        springs.Solve(forces);
        for (int i = 0; i < nodes.Length; i++)
        {
            places[i] += forces[i];
            places[i] += Lift(i);
        }
    }
}
