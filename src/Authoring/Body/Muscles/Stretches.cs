namespace Authoring.Body.Muscles;

/// <summary>How flesh and tendon take turns along a muscle.</summary>
public sealed class Stretches
{
    private readonly float[] borders;
    private readonly bool startsAsTendon;

    /// <summary>Tendons are from,to as shares of the length.</summary>
    public Stretches(string tendons)
    {
        float[] shares = [.. Numbers.Parts(tendons, ' ').SelectMany(range => Numbers.Group(range, 2))];
        startsAsTendon = shares is [0, ..];
        borders = [0, .. shares.Where(share => share is > 0 and < 1), 1];
        if (!borders.SequenceEqual(borders.Order()))
            throw new FormatException($"The tendons \"{tendons}\" are out of order.");
    }

    public int Count => borders.Length - 1;

    /// <summary>A tendon without length is a fold: it only lines up the mesh.</summary>
    public bool IsTendon(int stretch) =>
        stretch >= 0 && stretch < Count && stretch % 2 == 0 == startsAsTendon && borders[stretch] < borders[stretch + 1];

    public bool IsLike(Stretches other) => Count == other.Count && startsAsTendon == other.startsAsTendon;

    /// <summary>The share of the whole length at a share of one stretch.</summary>
    public float ShareAt(int stretch, float share) => float.Lerp(borders[stretch], borders[stretch + 1], share);
}
