namespace Veltis.Modes;

/// <summary>The pin of a structure.</summary>
/// <param name="ObjectID">The id of its piece in this slice: a stack holds the same structure many times.</param>
/// <param name="Place">From 0 to 1, from the picture's bottom left.</param>
/// <param name="IsMain">The others show only while they are selected.</param>
public sealed record SlicePin(string StructureID, string ObjectID, string Label, Vector2 Place, bool IsMain)
{
    /// <summary>Of its button, and of the piece of the slab that it points at.</summary>
    public string ObjectName => $"{Label}#~{ObjectID}";
}

/// <summary>The two looks of a slice, and its pins.</summary>
public sealed record SliceImage(string Name, Sprite? Scan, Sprite? Cadaver, SlicePin[] Pins)
{
    public const string Folder = "xsection/slices/";

    private const string Pelvis = "xs_pelvis";
    private const int PelvisLevels = 4;

    /// <summary>The pelvis has pictures for each sex, and its slices 5 to 8 share those of the first four.</summary>
    public static string NameFor(string sliceID, string sex)
    {
        if (!sliceID.Contains(Pelvis)) return sliceID;
        string name = $"{sliceID}_{sex}";
        char level = name.Replace(Pelvis + "_", "")[0];
        return char.IsAsciiDigit(level) && level > '0' + PelvisLevels ? name.Replace(level, (char)(level - PelvisLevels)) : name;
    }

    /// <summary>The id of the text that says what kind of scan it is.</summary>
    public static string ScanLabelFor(string sliceID) => sliceID.Contains("sagittal") || sliceID.Contains("axial") ? "mri_scan" : "ct_scan";

    /// <summary>Null, with a warning, when it is missing or damaged.</summary>
    public static SliceImage? Load(string name)
    {
        if (Resources.LoadTable(Folder + name, "id", "label", "x", "y", "shown") is not { } table) return null;
        try
        {
            return new(name, Sprite.Find($"{Folder}{name}_scan"), Sprite.Find($"{Folder}{name}_cadaver"), [.. table.Rows.Select(row =>
                new SlicePin(row["id"], $"{row["id"]}-{name}", row["label"], new(row.Float("x"), row.Float("y")), row["shown"] == "1"))]);
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The slice \"{name}\" is damaged: {fault.Message}");
            return null;
        }
    }
}
