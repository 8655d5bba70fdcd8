using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine.Canvas.Text;

/// <summary>A glyph of a shaped run; lengths are in em, <paramref name="Cluster"/> is its first character in the run.</summary>
internal readonly record struct ShapedGlyph(ushort Id, int Cluster, float Advance, float OffsetX, float OffsetY);

/// <summary>One face of the system with its shaper. Runs are shaped once, without hinting, and serve every size.</summary>
internal sealed class FontFace
{
    private const int UnitsPerEm = 4096;
    private const int MaxCachedRuns = 20_000;

    private static readonly Dictionary<(string Family, int Weight, SKFontStyleSlant Slant, bool Embolden), FontFace> Faces = [];
    private static readonly HarfBuzzSharp.Buffer ShapingBuffer = new();

    // Without ligatures a caret or a line break can stand between any two letters.
    private static readonly Feature[] Features = [Feature.Parse("-liga"), Feature.Parse("-clig")];

    private readonly Dictionary<string, ShapedGlyph[]> runs = [];
    private readonly HarfBuzzSharp.Font shaper;
    private readonly SKFont font;

    private FontFace(SKTypeface typeface, bool embolden)
    {
        font = new SKFont(typeface)
        {
            Embolden = embolden,
            Subpixel = true,
            LinearMetrics = true,
            Hinting = SKFontHinting.None,
            Edging = SKFontEdging.Antialias,
        };

        using var blob = typeface.OpenStream(out int index)?.ToHarfBuzzBlob();
        using var face = new Face(blob ?? Blob.Empty, index);
        shaper = new HarfBuzzSharp.Font(face);
        shaper.SetScale(UnitsPerEm, UnitsPerEm);
        shaper.SetFunctionsOpenType();
    }

    public string Family => font.Typeface.FamilyName;

    public static FontFace Of(SKTypeface typeface, SKFontStyle wanted)
    {
        bool embolden = wanted.Weight >= (int)FontWeight.SemiBold && typeface.FontWeight <= (int)FontWeight.Regular;
        var key = (typeface.FamilyName, typeface.FontWeight, typeface.FontSlant, embolden);
        if (!Faces.TryGetValue(key, out var face))
            Faces[key] = face = new FontFace(typeface, embolden);
        return face;
    }

    public bool Has(int codePoint) => font.ContainsGlyph(codePoint);

    /// <summary>The face's one drawing font, set to a size; valid until the next call.</summary>
    public SKFont AtSize(float size)
    {
        font.Size = size;
        return font;
    }

    public ShapedGlyph[] Shape(ReadOnlySpan<char> run)
    {
        var cache = runs.GetAlternateLookup<ReadOnlySpan<char>>();
        if (cache.TryGetValue(run, out var glyphs)) return glyphs;
        if (runs.Count >= MaxCachedRuns)
            runs.Clear();

        ShapingBuffer.ClearContents();
        ShapingBuffer.AddUtf16(run);
        ShapingBuffer.GuessSegmentProperties();
        shaper.Shape(ShapingBuffer, Features);

        var infos = ShapingBuffer.GetGlyphInfoSpan();
        var positions = ShapingBuffer.GetGlyphPositionSpan();
        const float Em = 1f / UnitsPerEm;
        glyphs = new ShapedGlyph[infos.Length];
        for (int i = 0; i < glyphs.Length; i++)
        {
            glyphs[i] = new ShapedGlyph((ushort)infos[i].Codepoint, (int)infos[i].Cluster,
                positions[i].XAdvance * Em, positions[i].XOffset * Em, -positions[i].YOffset * Em);
        }

        return cache[run] = glyphs;
    }
}
