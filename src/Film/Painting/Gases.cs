/*
 * Draws gas molecules as short rows of shaded balls, turned to the given angle.
 */
namespace Film.Painting;

/// <summary>Air, in all films: blue on its way in, grey on its way out.</summary>
internal static class Gases
{
    public static readonly Tissue Fresh = Tissue.Of(0x48B8F4, 0x1464AC, 0.8f), Stale = Tissue.Of(0x8C94A4, 0x3C4454, 0.7f);
    public static readonly Tissue Space = Tissue.Of(0xF4FAFF, 0x98AECC, 0.1f);

    public static void Oxygen(this Brush brush, Vector2 centre, float angle, float alpha, float size = 7)
    {
        foreach (float side in new[] { -0.65f, 0.65f }) brush.Ball(centre + side * size * Toward(angle), size, Fresh, alpha);
    }

    public static void CarbonDioxide(this Brush brush, Vector2 centre, float angle, float alpha, float size = 7)
    {
        // The outer balls come first, so that the darker middle one lies over both; at size 7 they
        // sit 8.75 to either side of the centre.
        foreach (float side in new[] { -1.25f, 1.25f })
            brush.Ball(centre + side * size * Toward(angle), 0.85f * size, Stale.Paler(0.3f), alpha);
        brush.Ball(centre, size, Stale.Darker(0.4f), alpha);
    }
}
