using SkiaSharp;

namespace Engine.Canvas.Text;

/// <summary>The system's faces for one font, in the order in which they are asked for a character.</summary>
internal sealed class FontStack
{
    private static readonly string[] LatinFamilies =
        ["Noto Sans", "Segoe UI", "Helvetica Neue", "Open Sans", "DejaVu Sans", "Arial"];
    private static readonly string[] JapaneseFamilies =
        ["Noto Sans CJK JP", "Noto Sans JP", "Yu Gothic UI", "Hiragino Sans", "MS UI Gothic"];
    private static readonly string[] ChineseFamilies =
        ["Noto Sans CJK SC", "Noto Sans SC", "Microsoft YaHei UI", "PingFang SC", "Hiragino Sans GB"];

    private static readonly Dictionary<(Font, FontScript), FontStack> Stacks = [];
    private static readonly HashSet<FontScript> ReportedMissing = [];

    private readonly Dictionary<int, FontFace> faceByCodePoint = [];
    private readonly SKFontStyle style;
    private readonly FontScript hanScript;
    private readonly Lazy<FontFace?>[] preferred;

    private FontStack(Font font, FontScript hanScript)
    {
        this.hanScript = hanScript;
        style = new SKFontStyle((int)font.Weight, (int)SKFontStyleWidth.Normal,
            font.IsItalic ? SKFontStyleSlant.Italic : SKFontStyleSlant.Upright);

        // The East Asian faces are large, so they are opened only when a character asks for them.
        var latin = new Lazy<FontFace?>(() => FindFamily(FontScript.Latin, LatinFamilies));
        var han = new Lazy<FontFace?>(() => FindFamily(hanScript, hanScript == FontScript.Japanese ? JapaneseFamilies : ChineseFamilies));

        // They have no italics either, so slanted Latin letters come from the Latin face in every language.
        preferred = font.Script == FontScript.Latin || font.IsItalic ? [latin, han] : [han, latin];
    }

    /// <param name="hanScript">Whose glyph forms a Latin font borrows for Japanese and Chinese characters.</param>
    public static FontStack For(Font font, FontScript hanScript)
    {
        var key = (font, font.Script == FontScript.Latin ? hanScript : font.Script);
        if (!Stacks.TryGetValue(key, out var stack))
            Stacks[key] = stack = new FontStack(font, key.Item2);
        return stack;
    }

    public FontFace FaceFor(int codePoint)
    {
        if (!faceByCodePoint.TryGetValue(codePoint, out var face))
            faceByCodePoint[codePoint] = face = Search(codePoint);
        return face;
    }

    private FontFace Search(int codePoint)
    {
        foreach (var candidate in preferred)
        {
            if (candidate.Value is { } face && face.Has(codePoint)) return face;
        }

        string[] languages = [hanScript == FontScript.Japanese ? "ja" : "zh-Hans"];
        var fallback = SKFontManager.Default.MatchCharacter(null, style, languages, codePoint);
        return fallback is not null
            ? FontFace.Of(fallback, style)
            : preferred[0].Value ?? FontFace.Of(SKTypeface.Default, style);
    }

    private FontFace? FindFamily(FontScript script, string[] families)
    {
        foreach (string family in families)
        {
            if (SKFontManager.Default.MatchFamily(family, style) is { } typeface) return FontFace.Of(typeface, style);
        }

        if (ReportedMissing.Add(script))
            Log.Warning($"No font for {script} text is installed (\"{families[0]}\" would serve); other fonts stand in where they can.");
        return null;
    }
}
