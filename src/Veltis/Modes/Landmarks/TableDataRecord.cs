namespace Veltis.Modes;

/// <summary>One landmark, as a view matches and names it.</summary>
/// <param name="color">What its region has on the rainbow map.</param>
public class TableDataRecord(string name, string? text, string latin, string id, Color color)
{
    public string name { get; } = name;
    public string? text { get; } = text?.Replace(Constants.LINE_BREAK_CODE, "\n");
    public string latin { get; } = latin;
    public string ID { get; } = id;
    public Color color { get; } = color;

    public Wording Wording => field ??= Wording.OfName(name, latin);

    /// <summary>The name of its sound; "" for none.</summary>
    public string pronunciation { get; init; } = "";

    public ContentfulReferenceLinkJSON? definition { get; init; }

    /// <summary>The subview that it lies in.</summary>
    public string Subview { get; init; } = "";

    /// <summary>Without a subview of its own it lies in all.</summary>
    public virtual bool LiesIn(string subview) => Subview == "" || Subview == subview;
}

public sealed class DentalTableDataRecord : TableDataRecord
{
    public DentalTableDataRecord(string name, string? text, string latin, string id, Color color, string dentalType,
        string pronunciation, ContentfulReferenceLinkJSON? definition) : base(name, text, latin, id, color) =>
        (Subview, this.pronunciation, this.definition) = (dentalType, pronunciation, definition);

    public string dentalType => Subview;

    public override bool LiesIn(string subview) => ID != "" && dentalType == subview;
}
