/*
 * Sorts numbered items into kinds in a cycle of eight and draws water and waste as balls, salt and
 * sugar as crystals with corners. The same number gives the same kind again, so a caller need not
 * store it.
 */
namespace Film.Drawings;

internal enum Solute { Water, Salt, Sugar, Waste }

/// <summary>What the kidney filters, in the colours that the narration names.</summary>
internal static class Solutes
{
    public static readonly Tissue Filtrate = Tissue.Of(0xFFFAE4, 0xC8A878, 0.1f);

    private static readonly Tissue Salt = Tissue.Of(0xFF9830, 0xB04C08, 0.7f), Sugar = Tissue.Of(0x5CC868, 0x1C7434, 0.7f);
    private static readonly Tissue Waste = Tissue.Of(0x94642C, 0x482808, 0.6f);

    /// <summary>Half of them are water.</summary>
    public static Solute Of(int item) =>
        (item % 8) switch { 1 or 5 => Solute.Salt, 3 => Solute.Sugar, 7 => Solute.Waste, _ => Solute.Water };

    public static void Draw(Brush brush, Solute kind, Vector2 place, float size, float alpha)
    {
        // The turn depends on the place, so a crystal rolls one radian for every 60 it moves
        // sideways.
        Vector2[] Corners(int count) => Sampled(count, u => place + 1.2f * size * Toward(u * Tau + place.X / 60));
        if (kind is Solute.Water or Solute.Waste) brush.Ball(place, size, kind == Solute.Water ? Gases.Fresh : Waste, alpha);
        else brush.Fill(Corners(kind == Solute.Salt ? 4 : 6), kind == Solute.Salt ? Salt : Sugar, 0.5f * size, alpha);
    }
}
