/*
 * Holds one text and the layout by which it is drawn over a slide. The constructors keep the raw
 * layout in Data, and ParseData spreads it over the typed properties, with Number, Pair and Triple
 * filling the gaps. GenerateJSON writes Text and the raw Data, so a change to a typed property
 * alone is lost on saving.
 */
namespace Veltis.Media;

/// <summary>A text laid over a slide's picture. Its layout is read once from <see cref="Data"/>, and never written back.</summary>
public sealed class IllustrationSlideLabel : ContentfulContent
{
    public const string Type = "illustrationLabel";

    private const string DefaultFontName = "MyriadWebPro";
    private const int DefaultFontSize = 42;

    public IllustrationSlideLabel(Json illustrationSlideLabelJSON) : base(illustrationSlideLabelJSON)
    {
        var fields = illustrationSlideLabelJSON["fields"];
        Text = fields["text"].TextOrNull ?? Absent;
        HasData = fields["data"].Exists;
        Data = HasData ? fields["data"] : Json.Object();
        ParseData(Data);
    }

    public IllustrationSlideLabel(string? sysId, string? id, string text, Json data) : base(Type, sysId, id, "", "", "", null)
    {
        (Text, Data, HasData) = (text, data, data.Count > 0);
        // An empty layout is not parsed, so the numbers stay at zero here, Scale included, instead
        // of taking the defaults of ParseData.
        if (HasData) ParseData(data);
    }

    public string Text { get; set; }
    /// <summary>
    /// Setting this does not parse it again: call ParseData with the new value to renew the layout,
    /// and set HasData to match.
    /// </summary>
    public Json Data { get; set; }

    /// <summary>A label without a layout is not shown.</summary>
    public bool HasData { get; set; }

    public Vector2 AnchoredPosition { get; set; }

    /// <summary>As fractions of the picture, from its lower left corner.</summary>
    public Vector2 AnchorMin { get; set; }

    public Vector2 AnchorMax { get; set; }
    public Vector2 Pivot { get; set; }

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 Rotation { get; set; }

    public Vector3 Scale { get; set; }

    /// <summary>Only the ending "-Bold" matters.</summary>
    public string FontName { get; set; } = "";

    /// <summary>0 normal, 1 bold, 2 italic, 3 both.</summary>
    public int FontStyle { get; set; }

    public int FontSize { get; set; }
    public bool BestFitFontSize { get; set; }
    public int MinFontSize { get; set; }
    public int MaxFontSize { get; set; }
    public float LineSpacing { get; set; }

    /// <summary>The number of a <see cref="TextAnchor"/>.</summary>
    public int Alignment { get; set; }

    /// <summary>0 wraps, 1 runs over.</summary>
    public int HorizontalOverflow { get; set; }

    /// <summary>0 cuts off, 1 runs over.</summary>
    public int VerticalOverflow { get; set; }

    public Color Color { get; set; }

    /// <summary>Each value that the layout lacks takes its default.</summary>
    public void ParseData(Json? labelJSON)
    {
        if (labelJSON == null) return;
        var layout = labelJSON["fields"];
        AnchoredPosition = Pair(layout["position"], 0);
        AnchorMin = Pair(layout["anchors"]["min"], 0);
        AnchorMax = Pair(layout["anchors"]["max"], 0);
        Pivot = Pair(layout["pivot"], 0.5f);
        Rotation = Triple(layout["rotation"], 0);
        Scale = Triple(layout["scale"], 1);
        FontName = layout["font"]["name"].TextOrNull ?? DefaultFontName;
        FontStyle = layout["font"]["style"].Int;
        // The cast drops fractions, so 41.9 becomes 41.
        FontSize = (int)Number(layout["font"]["size"], DefaultFontSize);
        BestFitFontSize = layout["bestFit"].Bool;
        MinFontSize = (int)Number(layout["minFontSize"], 1);
        // FontSize must be set before this line, as it is the default here: size 30 without a
        // maximum gives 30.
        MaxFontSize = (int)Number(layout["maxFontSize"], FontSize);
        LineSpacing = Number(layout["lineSpacing"], 1);
        Alignment = (int)Number(layout["alignment"], (int)TextAnchor.MiddleCenter);
        HorizontalOverflow = layout["overflow"]["horizontal"].Int;
        VerticalOverflow = (int)Number(layout["overflow"]["vertical"], 1);
        var color = layout["color"];
        Color = new Color(color["r"].Float, color["g"].Float, color["b"].Float, Number(color["a"], 1));
    }

    public override Json GenerateJSON()
    {
        var entry = base.GenerateJSON();
        entry["fields"]["text"] = Text;
        entry["fields"]["data"] = Data;
        return entry;
    }

    /// <summary>
    /// Only a missing value takes the default. A stored 0 stays 0, so an alpha of 0 keeps the text
    /// transparent.
    /// </summary>
    private static float Number(Json value, float whenAbsent) => value.Exists ? value.Float : whenAbsent;

    /// <summary>
    /// Each axis falls back by itself: a pivot with only x = 0 becomes (0, 0.5).
    /// </summary>
    private static Vector2 Pair(Json value, float whenAbsent) => new(Number(value["x"], whenAbsent), Number(value["y"], whenAbsent));

    /// <summary>
    /// A scale with only x = 2 becomes (2, 1, 1).
    /// </summary>
    private static Vector3 Triple(Json value, float whenAbsent) => new(Pair(value, whenAbsent), Number(value["z"], whenAbsent));
}
