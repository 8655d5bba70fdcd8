namespace Authoring.Myology;

/// <summary>Takes a rig through its postures, and notes the shape of its meshes in each.</summary>
internal sealed class Rehearsal
{
    /// <summary>In millimetres: the room that the surface keeps over a bone, and the deepest that it is fetched from.</summary>
    private const float Clearance = 0.4f, Lookout = 7;

    private const int LiftRounds = 2;

    /// <summary>An edge may grow by this factor, and by so many millimetres more.</summary>
    private const float MostStretch = 2.2f, Slack = 2;

    /// <summary>The share of a point's lift that its neighbours take, so that a bone shows as a bulge and not as a spike.</summary>
    private const float Drape = 0.75f;

    private readonly Hide hide;
    private readonly Lattice lattice;
    private readonly Obstacles obstacles;
    private readonly Sinew sinew;
    private readonly float[] clearances;

    private Rehearsal(Rig rig)
    {
        (hide, obstacles) = (new Hide(rig.Meshes), new Obstacles(rig.Frames));
        lattice = new Lattice(hide, rig.Course);
        sinew = new Sinew(rig.Course, lattice, new Moorings(rig, hide, lattice, obstacles), obstacles);
        clearances = [.. hide.Surface.Points.Select(point =>
            MathF.Min(Clearance, obstacles.Under(point.Position, Lookout)?.Height ?? Clearance))];
    }

    /// <summary>The meshes' entries of a <see cref="PointCache"/>.</summary>
    public static byte[] Run(Rig rig, BuildCache cache) => cache.Get(rig.Key, () => Run(rig));

    private static byte[] Run(Rig rig)
    {
        var rehearsal = new Rehearsal(rig);
        var poses = new SortedDictionary<int, Vertex[][]>();
        foreach (Posture posture in rig.Way)
        {
            rehearsal.obstacles.Take(posture);
            rehearsal.sinew.Settle(posture);
            if (posture.Pose is { } pose)
                poses[pose] = rehearsal.Shapes(rig.Meshes);
        }
        return [.. rig.Meshes.SelectMany((mesh, i) => PointCache.Entry(mesh.Name, [.. poses.Values.Select(pose => pose[i])]))];
    }

    private Vertex[][] Shapes(Mesh[] meshes)
    {
        Matrix4x4[] ofNodes = [.. lattice.Nodes.Select((_, node) => sinew.Carrier(node))];
        Matrix4x4[] carriers = Array.ConvertAll(lattice.Shares, shares =>
            shares.Aggregate(default(Matrix4x4), (sum, each) => sum + ofNodes[each.Node] * each.Share));
        Vector3[] places = [.. carriers.Select((carrier, point) => Vector3.Transform(hide.Surface.At(point), carrier))];
        for (int round = 0; round < LiftRounds; round++)
        {
            LiftOffBones(places);
            Mend(places);
        }

        return [.. meshes.Select((mesh, m) => hide.PointsOf[m].Select((point, vertex) =>
        {
            Vector3 normal = WorldFrame.Turn(mesh.Vertices[vertex].Normal), u = normal.AnyPerpendicular(), v = Vector3.Cross(normal, u);
            normal = Vector3.Cross(Vector3.TransformNormal(u, carriers[point]), Vector3.TransformNormal(v, carriers[point]));
            return new Vertex(WorldFrame.ToWorld(places[point]), WorldFrame.Turn(normal.Unit()));
        }).ToArray())];
    }

    /// <summary>Neighbours that have been lifted to two sides of a thin bone are drawn together again.</summary>
    private void Mend(Vector3[] places)
    {
        for (int point = 0; point < places.Length; point++)
            foreach (int next in hide.Neighbours[point])
            {
                Vector3 edge = places[next] - places[point];
                float excess = edge.Length() - Vector3.Distance(hide.Surface.At(point), hide.Surface.At(next)) * MostStretch - Slack;
                if (excess <= 0)
                    continue;
                places[point] += edge.Unit() * (excess / 2);
                places[next] -= edge.Unit() * (excess / 2);
            }
    }

    private void LiftOffBones(Vector3[] places)
    {
        Vector3[] lifts = [.. places.Select((place, point) =>
            obstacles.Under(place, Lookout) is var (height, up) && height < clearances[point]
                ? up * (clearances[point] - height)
                : default)];
        for (int point = 0; point < places.Length; point++)
        {
            Vector3 around = default;
            foreach (int next in hide.Neighbours[point])
                around += lifts[next] * (Drape / hide.Neighbours[point].Length);
            places[point] += lifts[point].LengthSquared() > around.LengthSquared() ? lifts[point] : around;
        }
    }
}
