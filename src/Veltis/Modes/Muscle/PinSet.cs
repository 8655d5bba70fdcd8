namespace Veltis.Modes;

/// <summary>The pins and footprints of one muscle, as they stand on the body of the present sex.</summary>
internal sealed class PinSet
{
    public const string Path = "muscle_features/pin_prefabs/PinsFor_", Origin = "PinOrigin", Insertion = "PinInsertion";

    /// <summary>As a share of the head's radius.</summary>
    private const float Shaft = 0.24f;

    private static readonly Color Red = Color.Parse("#D0101E"), Blue = Color.Parse("#1550DC"), Yellow = Color.Parse("#FFC61A");

    /// <summary>Lighter than the pins, which are seen against them.</summary>
    private static readonly Color RedPaint = Color.Parse("#FF5048"), BluePaint = Color.Parse("#4A94FF");

    private static readonly Look OriginLook = Glossy("origin pin", Red), InsertionLook = Glossy("insertion pin", Blue);
    private static readonly Look SelectedLook = Glossy("selected pin", Yellow);

    private readonly TableRow[] pins;

    private PinSet(TableRow[] rows)
    {
        pins = Array.FindAll(rows, row => row["what"] == "pin");
        Footprints = rows.Where(row => row["what"] == "dab").ToLookup(row => row["id"], SpotOf);

        // A damaged pin must throw here, where Read catches it, and not while the pins are built.
        Array.ForEach(pins, row => SpotOf(row));
    }

    /// <summary>By the id of what they lie on.</summary>
    public ILookup<string, Spot> Footprints { get; }

    /// <summary>Null for a muscle without pins, and after a warning for a damaged set.</summary>
    public static PinSet? Read(string muscleID)
    {
        string path = Path + muscleID, sex = GenderController.Required.getGender();
        if (!Resources.Exists(path)
            || Resources.LoadTable(path, "sex", "what", "kind", "id", "place", "direction", "radius", "length") is not { } table)
            return null;
        try
        {
            return new([.. table.Rows.Where(row => row["sex"] == "" || row["sex"] == sex)]);
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The pins of {muscleID} are damaged: {fault.Message}");
            return null;
        }
    }

    public static bool IsInsertion(SceneObject pin) => pin.Name.Contains("Insertion");

    /// <summary>The id of the structure that a pin stands on; "" for none.</summary>
    public static string StructureOf(SceneObject pin) => pin.Name.Split('_', 2) is [_, var id] ? id : "";

    public static Look LookOf(SceneObject pin, bool isSelected) =>
        isSelected ? SelectedLook : IsInsertion(pin) ? InsertionLook : OriginLook;

    /// <summary>Each pin stands with its head at its object's place, and its own +z points out of the bone.</summary>
    public SceneObject Build(string muscleID, SceneObject? parent)
    {
        var root = new SceneObject("PinsFor_" + muscleID, parent);
        foreach (var (index, row) in pins.Index())
        {
            var (foot, way, head, _) = SpotOf(row);
            var bone = XMLFunctions.Required.objectIDHash.GetValueOrDefault(row["id"])?.Get<Renderer>();
            var pin = new SceneObject($"{(row["kind"] == "insertion" ? Insertion : Origin)} {index + 1}_{row["id"]}", root)
            {
                LocalPosition = (bone?.Warp?.Of(foot) ?? foot) + way * row.Float("length"),
                LocalEuler = Angles.Towards(way),
            };
            pin.Add(new Renderer { Mesh = MeshOf(head, row.Float("length")), Look = LookOf(pin, isSelected: false) });
        }
        return root;
    }

    private static Look Glossy(string name, Color color) => new(name) { Color = color, Shine = 0.55f, Gloss = 0.7f, Softness = 0.5f };

    private static Spot SpotOf(TableRow row) =>
        new(new(ActionModel.Numbers(row["place"], 3)), new(ActionModel.Numbers(row["direction"], 3)),
        row.Float("radius") is > 0 and var radius && row.Float("length") >= 0
            ? radius
            : throw new FormatException($"{row.Where}: no size."),
        row["kind"] == "insertion" ? BluePaint : RedPaint);

    /// <summary>A ball whose lowest ring is drawn out into a needle, which ends a little within the bone.</summary>
    private static Mesh MeshOf(float head, float length) => Shapes.Grid("Pin", 20, 14, (turn, rise) =>
    {
        const float Tip = 1 / 14f, Neck = 2 / 14f;
        Vector3 around = Shapes.Around(turn), onBall = Shapes.OnBall(turn, MathF.Max(0, rise - Neck) / (1 - Neck) * 0.92f + 0.08f);
        var (place, normal) = rise < Tip / 2 ? (around * (head * Shaft / 2) - Vector3.UnitY * (length + head / 2), around)
            : rise < (Tip + Neck) / 2 ? (around * (head * Shaft) - Vector3.UnitY * head, around)
            : (onBall * head, onBall);
        static Vector3 Laid(Vector3 upright) => new(upright.X, -upright.Z, upright.Y);
        return new Vertex(Laid(place), Laid(normal));
    });
}
