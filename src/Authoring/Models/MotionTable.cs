namespace Authoring.Models;

/// <summary>Reads motion.tsv: where a group or leaf is at which second, and by which work a leaf is bent then.</summary>
public sealed class MotionTable(BodyTables tables)
{
    public const string Columns = "id\tseconds\tmove\tturn\tpivot\tpose\teased";

    /// <summary>In millimetres: the step over which a bend's effect on the normals is measured.</summary>
    private const float Step = 0.2f;

    private readonly IReadOnlyList<TableRow> rows = tables.Rows("motion");

    public bool IsEmpty => rows.Count == 0;

    /// <summary>The table as it ships, in the world's frame.</summary>
    public string Shipped() => string.Join('\n', rows.Select(Key).Prepend(Columns));

    /// <summary>Those that a leaf has besides its own shape.</summary>
    public IEnumerable<Vertex[]> PosesOf(Shape shape) =>
        BendsOf(shape.Part.Id).Select(work => WorldFrame.ToPose(Bent(shape.Surface, tables.Works[work])));

    public List<string> BendsOf(string id) =>
        [.. rows.Where(row => row["id"] == id).Select(row => row.Optional("bend")).Where(work => work != "").Distinct()];

    private string Key(TableRow row)
    {
        if (tables.ById.GetValueOrDefault(row["id"]) is not { ParentId: not "" })
            throw new FormatException($"{row.Where}: {row["id"]} is no object below the model's root.");
        Vector3 Read(string column) => row.Optional(column) == "" ? default : Numbers.Triple(row[column]);
        static string Text(Vector3 vector) => $"{vector.X},{vector.Y},{vector.Z}";

        // The world is a mirror image of the tables' frame, so a turn runs the other way in it.
        Vector3 move = WorldFrame.Turn(Read("move")) * WorldFrame.UnitsPerMillimetre, turn = -WorldFrame.Turn(Read("turn"));
        int pose = BendsOf(row["id"]).IndexOf(row.Optional("bend")) + 1;
        return string.Join('\t', row["id"], row.Float("seconds"), Text(move), Text(turn), Text(WorldFrame.ToWorld(Read("about"))), pose,
            row.Optional("pace") == "even" ? 0 : 1);
    }

    private static Surface Bent(Surface rest, Sculpture work)
    {
        Surface bent = Surface.Join([rest]);
        foreach (ref SurfacePoint point in bent.PointSpan)
        {
            Vector3 place = work.Carried(point.Position), u = point.Normal.AnyPerpendicular(), v = Vector3.Cross(point.Normal, u);
            Vector3 normal =
                Vector3.Cross(work.Carried(point.Position + u * Step) - place, work.Carried(point.Position + v * Step) - place);
            point = new SurfacePoint(place, normal.Unit());
        }
        return bent;
    }
}
