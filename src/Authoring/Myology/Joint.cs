namespace Authoring.Myology;

/// <summary>One way in which some bones can move against their parent's, on the left side: a row of joints.tsv.</summary>
internal sealed class Joint
{
    public const string Table = "actions/joints.tsv";

    private Joint(TableRow row, Joint? parent)
    {
        (Name, Parent, Bones) = (row["joint"], parent, new BlockLine("bones", row["bones"], row.Where));
        (About, Axis, Within) = (Warp.Triple(row, "about"), Warp.Triple(row, "axis").Unit(), row.Float("within"));
        (Slides, Floats) = (row["kind"] == "slides", row["kind"] == "floats");
        if (row["kind"] != "" && !Slides && !Floats)
            throw new FormatException($"{row.Where}: the kind must be empty, \"slides\" or \"floats\".");
    }

    public string Name { get; }
    public Joint? Parent { get; }
    public BlockLine Bones { get; }
    public Vector3 About { get; }
    public Vector3 Axis { get; }

    /// <summary>Its amounts are millimetres along the axis, not degrees about it.</summary>
    public bool Slides { get; }

    /// <summary>Its parent carries it about, but does not turn it.</summary>
    public bool Floats { get; }

    /// <summary>Above 0 it moves no bone, but the flesh of what it names, as far as that lies within this radius.</summary>
    public float Within { get; }

    public bool IsPaired => About.X != 0;

    public IEnumerable<Joint> Chain => Parent?.Chain.Prepend(this) ?? [this];

    public static List<Joint> ReadAll(BuildContext build)
    {
        var joints = new List<Joint>();
        foreach (TableRow row in build.ReadTable(Table).Rows)
            joints.Add(new Joint(row, row["parent"] == "" ? null : joints.Find(joint => joint.Name == row["parent"])
                ?? throw new FormatException($"{row.Where}: no joint {row["parent"]} stands above this one.")));
        return joints;
    }

    /// <summary>Where its bones are, when its parent's are at <paramref name="carried"/>.</summary>
    public Placement Place(Placement carried, float amount, bool isRight)
    {
        Vector3 about = isRight ? About.Mirrored() : About, axis = isRight ? Axis.Mirrored() : Axis;
        if (Floats)
            carried = new Placement(Quaternion.Identity, carried.Of(about) - about);
        if (Slides)
            return carried.After(new Placement(Quaternion.Identity, axis * amount));
        var turn = Quaternion.CreateFromAxisAngle(axis, float.DegreesToRadians(isRight ? -amount : amount));
        return carried.After(new Placement(turn, about - Vector3.Transform(about, turn)));
    }
}
