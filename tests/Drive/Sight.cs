namespace Drive;

/// <summary>What is seen of a structure from one side, on a coarse picture of its own, and what would have to go.</summary>
internal sealed class Sight
{
    private const int Cells = 140;

    // From so many times as far the double click flies to the structure, and from this far at least.
    private const float Flight = 1.6f, LeastFlight = 2;

    // A neighbour that hides less of the structure than this may stay once half of it is seen, any once enough of it is.
    private const float Trifle = 0.04f, Half = 0.5f, Enough = 0.9f;

    // What it is fixed to stays as long as that leaves this much of it to be seen.
    private const float LeastSeen = 0.3f;

    // What lies deep, as the roots in the spine, must lose much from any side: then that side is best that shows most.
    private const float MostLost = 0.4f;

    // How much worse a side is from which all of it is hidden at first.
    private const float Buried = 0.3f;

    private readonly float[] depths = new float[Cells * Cells];
    private readonly Vector3 origin;
    private readonly Quaternion turn;
    private readonly Vector2 low;
    private readonly float step;

    private Sight(CameraPose pose, float distance, List<Renderer> parts)
    {
        Pose = pose;
        CameraFunctions.Required.AnimateTo(pose with { Distance = distance }, 0);
        var eye = ObjectInspectionCamera.Required.MainCamera;
        (origin, turn) = (eye.Object.Position, eye.Object.Rotation);
        var box = parts.SelectMany(Slopes).Aggregate(Bounds.Empty, (box, slope) => box.Including(new Vector3(slope, 0)));
        step = MathF.Max(box.Size.X, box.Size.Y) / Cells;
        low = box.Center.AsVector2() - new Vector2(step * Cells / 2);

        Array.Fill(depths, float.PositiveInfinity);
        foreach (var part in parts) Draw(part, (cell, depth) => depths[cell] = MathF.Min(depths[cell], depth));

        IEnumerable<Vector2> Slopes(Renderer part) => InEye(part).Select(at => at.AsVector2() / at.Z);
    }

    public CameraPose Pose { get; }

    /// <summary>Where the double click is made.</summary>
    public CameraPose Start => StartOf(Pose);

    public List<Renderer> Hidden { get; } = [];

    /// <summary>More for a side that shows much of the structure, upright and with little taken away.</summary>
    public float Worth { get; private set; }

    /// <summary>How large it is from this side, seen or not.</summary>
    public float Area { get; private set; }

    /// <summary>Places on the structure that can be seen, those with most of it around them first.</summary>
    public IEnumerable<Vector3> Places =>
        from cell in Enumerable.Range(0, depths.Length)
        where float.IsFinite(depths[cell])
        orderby RoomAround(cell) descending
        select origin + Vector3.Transform(new Vector3(low + step * new Vector2(cell % Cells + 0.5f, cell / Cells + 0.5f), 1) * depths[cell], turn);

    /// <summary>With what hides the structure where the double click is made taken away.</summary>
    public static Sight From(CameraPose pose, List<Renderer> parts, Renderer[] others, Func<Renderer, bool> stays, Func<Renderer, bool> touches)
    {
        var sight = new Sight(pose, StartOf(pose).Distance, parts);
        sight.TakeAway(parts, others, stays, touches);
        return sight;
    }

    /// <summary>Takes away what stood beside the way but hides the structure from near.</summary>
    public void ClearFromNear(List<Renderer> parts, Renderer[] others, Func<Renderer, bool> stays, Func<Renderer, bool> touches)
    {
        var near = new Sight(Pose, Pose.Distance, parts);
        near.TakeAway(parts, [.. others.Except(Hidden)], stays, touches);
        Hidden.AddRange(near.Hidden);
    }

    private static CameraPose StartOf(CameraPose pose) => pose with { Distance = MathF.Max(pose.Distance * Flight, LeastFlight) };

    private void TakeAway(List<Renderer> parts, Renderer[] others, Func<Renderer, bool> stays, Func<Renderer, bool> touches)
    {
        int whole = depths.Count(float.IsFinite);
        var around = parts.Aggregate(Bounds.Empty, (box, part) => box.Including(part.Bounds));
        var covers = others.Select(other => (Renderer: other, Cells: CellsBehind(other))).Where(cover => cover.Cells.Count > 0)
            .Select(cover => (cover.Renderer, cover.Cells, Taken: TakenWith(cover.Renderer, parts)))
            .GroupBy(cover => cover.Taken ?? cover.Renderer.Object.Name)
            .Select(group => (Members: group.Select(cover => cover.Renderer).ToArray(), Cells: group.SelectMany(cover => cover.Cells).ToHashSet(),
                IsOwn: group.Any(cover => cover.Taken == null), IsFixed: group.Any(cover => touches(cover.Renderer)), IsBeside: group.Any(cover => cover.Renderer.Bounds.Overlaps(around))))
            .OrderBy(cover => cover.IsOwn).ThenBy(cover => cover.IsFixed).ThenByDescending(cover => cover.Cells.Count)
            .ToList();
        // A side from which little lies before it is the one it faces: nobody looks at the lips from within the mouth.
        float buried = covers.SelectMany(cover => cover.Cells).Distinct().Count() / MathF.Max(whole, 1);
        var (lost, goesAlong) = (0f, false);
        foreach (var cover in covers.ToArray())
        {
            float seen = 1 - covers.SelectMany(other => other.Cells).Distinct().Count() / MathF.Max(whole, 1);
            if (seen > (cover.IsOwn || cover.IsFixed ? LeastSeen : Enough) || seen > Half && cover.Cells.Count < Trifle * whole || cover.Members.Any(stays)) continue;
            covers.Remove(cover);
            Hidden.AddRange(cover.Members);
            goesAlong |= cover.IsOwn;
            lost += cover.IsFixed ? 0.5f : cover.IsBeside ? 0.05f : 0.02f;
        }
        foreach (int cell in covers.SelectMany(cover => cover.Cells)) depths[cell] = float.PositiveInfinity;
        float share = depths.Count(float.IsFinite) / MathF.Max(whole, 1);
        // Of two sides that show as much, front and back are the more familiar.
        Worth = share - (goesAlong ? 1 : MathF.Min(lost, MostLost)) - Buried * buried - MathF.Abs(Pose.Y) / 400 - (MathF.Abs(Pose.X) > 90 ? 0.08f : 0) - 0.12f * MathF.Abs(MathF.Sin(float.DegreesToRadians(Pose.X)));
        Area = whole * step * step * Vector3.DistanceSquared(origin, around.Center);
    }

    /// <summary>What the button Hide takes along; null if that would be the structure itself, as one gyrus goes with all.</summary>
    private static string? TakenWith(Renderer cover, List<Renderer> parts)
    {
        var taken = VisibilityFunctions.Reach(ClickSweep.WholeOf(cover.Object)).ToArray();
        return parts.Exists(part => taken.Any(part.Object.IsWithin)) ? null : taken.Select(obj => obj.Name).Min()!;
    }

    private HashSet<int> CellsBehind(Renderer cover)
    {
        // Surfaces that touch may lie in either order: by some tenths of a millimetre.
        const float touching = 0.0015f;
        var cells = new HashSet<int>();
        Draw(cover, (cell, depth) => { if (float.IsFinite(depths[cell]) && depth < depths[cell] - touching) cells.Add(cell); });
        return cells;
    }

    private int RoomAround(int cell)
    {
        const int most = 12;
        int room = 0;
        while (room < most && new[] { -1, 1, -Cells, Cells }.All(way => IsSeen(cell + way * (room + 1)))) room++;
        return room;
    }

    private bool IsSeen(int cell) => cell >= 0 && cell < depths.Length && float.IsFinite(depths[cell]);

    private Vector3[] InEye(Renderer renderer)
    {
        var matrix = renderer.Object.WorldMatrix * Matrix4x4.CreateTranslation(-origin) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(turn));
        return Array.ConvertAll(renderer.Mesh!.Vertices.ToArray(), vertex => Vector3.Transform(vertex.Position, matrix));
    }

    private void Draw(Renderer renderer, Action<int, float> dot)
    {
        var (mesh, places, corners) = (renderer.Mesh!, InEye(renderer), new List<Vector3>());
        for (int i = 0; i < mesh.TriangleCount * 3; i += 3)
        {
            corners.Clear();
            for (int side = 0; side < 3; side++) AddBeforeEye(places[mesh.Triangles[i + side]], places[mesh.Triangles[i + (side + 1) % 3]], corners);
            for (int corner = 2; corner < corners.Count; corner++) Fill(corners[0], corners[corner - 1], corners[corner], dot);
        }
    }

    /// <summary>Where the triangle's side begins on the picture, and where it passes the eye.</summary>
    private void AddBeforeEye(Vector3 from, Vector3 to, List<Vector3> corners)
    {
        const float nearest = 0.01f;
        if (from.Z >= nearest) corners.Add(OnPicture(from));
        if (from.Z >= nearest != to.Z >= nearest) corners.Add(OnPicture(Vector3.Lerp(from, to, (nearest - from.Z) / (to.Z - from.Z))));

        Vector3 OnPicture(Vector3 at) => new((at.AsVector2() / at.Z - low) / step, at.Z);
    }

    private static void Fill(Vector3 a, Vector3 b, Vector3 c, Action<int, float> dot)
    {
        var (least, most) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        if (most.X < 0 || most.Y < 0 || least.X >= Cells || least.Y >= Cells) return;
        float area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
        bool isThin = true;
        for (int y = Math.Max(0, (int)least.Y); y <= Math.Min(Cells - 1, (int)most.Y) && area != 0; y++)
        {
            for (int x = Math.Max(0, (int)least.X); x <= Math.Min(Cells - 1, (int)most.X); x++)
            {
                var (dx, dy) = (x + 0.5f - a.X, y + 0.5f - a.Y);
                float u = (dx * (c.Y - a.Y) - (c.X - a.X) * dy) / area, v = ((b.X - a.X) * dy - dx * (b.Y - a.Y)) / area;
                if (u < 0 || v < 0 || u + v > 1) continue;
                isThin = false;
                dot(y * Cells + x, a.Z + u * (b.Z - a.Z) + v * (c.Z - a.Z));
            }
        }
        // A thread between the middles of two cells counts where it lies.
        var middle = (a + b + c) / 3;
        if (isThin && middle is { X: >= 0 and < Cells, Y: >= 0 and < Cells }) dot((int)middle.Y * Cells + (int)middle.X, middle.Z);
    }
}
