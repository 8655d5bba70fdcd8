using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Engine.Canvas.Text;

/// <summary>The look that the markup gives a character. Without a colour of its own it takes the label's.</summary>
internal readonly record struct TextStyle(FontStack Fonts, float Size, SKColor? Color);

/// <summary>One visible UTF-16 character. A cluster (a letter with its accents) keeps width and glyphs in its first cell.</summary>
internal struct TextCell
{
    public int SourceIndex;
    public TextStyle Style;
    public bool StartsCluster;
    public float Advance;
    public FontFace? Face;
    public ArraySegment<ShapedGlyph> Glyphs;
}

/// <summary>A text with its markup resolved and its characters shaped, not yet broken into lines.</summary>
internal sealed class ShapedText
{
    private const float TabWidthInEm = 1;

    /// <param name="scale">Shrinks all sizes alike, those given by tags too.</param>
    public ShapedText(string source, TextSettings settings, float scale)
    {
        var cells = new TextCell[source.Length];
        var plain = new StringBuilder(source.Length);
        var styles = new StyleStack(settings, scale, HanScriptOf(source));
        BaseStyle = styles.Current;
        for (int index = 0; index < source.Length;)
        {
            if (settings.IsRichText && RichText.TryReadTag(source, index, out var tag))
            {
                styles.Apply(tag);
                index += tag.Length;
                continue;
            }
            cells[plain.Length] = new TextCell { SourceIndex = index, Style = styles.Current };
            plain.Append(source[index++]);
        }

        Plain = plain.ToString();
        Cells = cells.Length == Plain.Length ? cells : cells[..Plain.Length];
        for (int start = 0; start < Plain.Length;)
            start = ShapeRunAt(start);
    }

    public string Plain { get; }
    public TextCell[] Cells { get; }
    public TextStyle BaseStyle { get; }

    public float WidthOf(int start, int end)
    {
        float width = 0;
        for (int i = start; i < end; i++)
            width += Cells[i].Advance;
        return width;
    }

    /// <summary>Kana settle the question for the whole text, whatever language the program is in.</summary>
    private static FontScript HanScriptOf(string text) =>
        text.AsSpan().ContainsAnyInRange('\u3041', '\u30FA') ? FontScript.Japanese : TextLayout.HanScript;

    /// <summary>Shapes one word, or as much of it as shares a style and a face, and returns where it ends.</summary>
    private int ShapeRunAt(int start)
    {
        var style = Cells[start].Style;
        Cells[start].StartsCluster = true;
        if (char.IsControl(Plain[start]))
        {
            Cells[start].Advance = Plain[start] == '\t' ? TabWidthInEm * style.Size : 0;
            return start + 1;
        }

        var face = FaceAt(start);
        int end = ClusterEnd(start);
        while (end < Plain.Length && ContinuesWord(end) && Cells[end].Style == style && FaceAt(end) == face)
            end = ClusterEnd(end);

        var glyphs = face.Shape(Plain.AsSpan(start, end - start));
        for (int first = 0, next; first < glyphs.Length; first = next)
        {
            ref var cell = ref Cells[start + glyphs[first].Cluster];
            for (next = first; next < glyphs.Length && glyphs[next].Cluster == glyphs[first].Cluster; next++)
                cell.Advance += glyphs[next].Advance * style.Size;
            cell.StartsCluster = true;
            cell.Face = face;
            cell.Glyphs = new ArraySegment<ShapedGlyph>(glyphs, first, next - first);
        }
        return end;
    }

    // Ideographs are shaped one by one, so that they are found in the cache wherever a line was cut.
    private bool ContinuesWord(int index) =>
        Plain[index - 1] != ' ' && !char.IsControl(Plain[index]) && !LineBreaker.IsEastAsian(Plain[index]);

    private int ClusterEnd(int start) => start + StringInfo.GetNextTextElementLength(Plain.AsSpan(start));

    private FontFace FaceAt(int index)
    {
        Rune.DecodeFromUtf16(Plain.AsSpan(index), out var rune, out _);
        return Cells[index].Style.Fonts.FaceFor(rune.Value);
    }
}
