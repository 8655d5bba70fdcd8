namespace Authoring.Sections;

/// <summary>How a second matter is mixed into the first.</summary>
public enum Pattern { None, Mottle, Septa, Bubbles }

/// <summary>What a place in a section is made of: a row of matter.tsv.</summary>
public sealed class Matter(TableRow row)
{
    public string Name { get; } = row["matter"];

    /// <summary>Its CT number, what contrast medium adds to that, and its signal in T1 and T2, from 0 to 1.</summary>
    public Vector4 Signals { get; } = new(row.Float("hu"), row.Float("contrast"), row.Float("t1"), row.Float("t2"));

    public Vector3 Color { get; } = Engine.Scene.Color.Parse(row["color"]).Rgb;

    /// <summary>The share of a lumen, from the front, in which gas has gathered over it.</summary>
    public float Gas { get; } = row.Float("gas");

    /// <summary>How many twigs of vessels, too fine to be modelled, cross a square centimetre.</summary>
    public float Twigs { get; } = row.Float("twigs");

    public Matter Second { get; internal set; } = null!;

    private Pattern Pattern { get; } = row["pattern"] == "" ? Pattern.None : TissueTable.Choice<Pattern>(row, "pattern");
    private float Size { get; } = row.Float("size_mm", 1);
    private float Amount { get; } = row.Float("amount");

    /// <summary>The share of the second matter at a place, which is given in millimetres.</summary>
    public float ShareAt(Vector2 place)
    {
        Vector2 at = place / Size;
        return Amount * Pattern switch
        {
            Pattern.Mottle => Math.Clamp(0.5f + 0.5f * Noise.Smooth(at) + 0.3f * Noise.Smooth(at / 3.1f), 0, 1),
            Pattern.Septa => Numbers.Ease(0.16f, 0, Noise.ToCellWall(at + 0.35f * Noise.Drift(at * 1.3f)))
                * Numbers.Ease(-0.45f, 0.75f, Noise.Smooth(at * 0.8f)),
            Pattern.Bubbles => Numbers.Ease(0.15f, 0.6f, Noise.Smooth(at) + 0.6f * Noise.Smooth(at / 2.7f)),
            _ => 0,
        };
    }
}
