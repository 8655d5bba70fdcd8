namespace Engine.Canvas.Text;

/// <summary>A text broken into lines and measured, in UI units. Layouts are immutable and shared through a cache.</summary>
public sealed class TextLayout
{
    internal const string Ellipsis = "…";
    private const int MaxCachedLayouts = 1024;

    // The top and bottom of a line are air, which may stand outside the box unnoticed.
    private const float AirInEm = 0.2f;

    private static readonly Dictionary<(string, TextSettings, FontScript), TextLayout> Cache = [];

    private readonly List<TextLine> lines = [];

    static TextLayout() => World.OnReset(() => HanScript = FontScript.Chinese);

    private TextLayout(string text, TextSettings settings, float size)
    {
        Settings = settings;
        FontSize = size;
        Shaped = new ShapedText(text, settings, settings.Size > 0 ? size / settings.Size : 1);
        BreakIntoLines();
        if (settings.Overflow != TextOverflow.Spill)
            LeaveOutWhatDoesNotFit();
        Width = lines.Max(line => line.Width);
        Height = lines[^1].Bottom;
    }

    /// <summary>Whose glyph forms are used for ideographs in a Latin font, unless kana show the text to be Japanese.</summary>
    public static FontScript HanScript { get; set; } = FontScript.Chinese;

    public TextSettings Settings { get; }

    /// <summary>Never empty: an empty text, like the place after a final line break, is a line.</summary>
    public IReadOnlyList<TextLine> Lines => lines;

    public float Width { get; }
    public float Height { get; }

    /// <summary>The size in use, which is below the settings' when the text had to shrink.</summary>
    public float FontSize { get; }

    public bool IsTruncated { get; private set; }
    public bool SplitsWord { get; private set; }

    /// <summary>Whether all of the text stands inside the box, with every word in one piece.</summary>
    public bool Fits => !IsTruncated && !SplitsWord && Width <= Settings.Width + LineBreaker.Tolerance && FitsHeight(lines[^1]);

    internal ShapedText Shaped { get; }

    public static TextLayout Of(string text, TextSettings settings)
    {
        var key = (text, settings, HanScript);
        if (Cache.TryGetValue(key, out var layout)) return layout;
        if (Cache.Count >= MaxCachedLayouts)
            Cache.Clear();

        layout = new TextLayout(text, settings, settings.Size);
        if (!layout.Fits && settings.MinSize > 0 && settings.MinSize < settings.Size)
            layout = LargestThatFits(text, settings);
        return Cache[key] = layout;
    }

    /// <summary>The top left of a line in a box of the given size, by the anchor.</summary>
    public Vector2 OriginOf(TextLine line, Vector2 box)
    {
        int anchor = (int)Settings.Anchor;
        return new Vector2((box.X - line.Width) * (anchor % 3) / 2, (box.Y - Height) * (anchor / 3) / 2 + line.Top);
    }

    /// <summary>The number of the line that a visible character stands on.</summary>
    public int LineOf(int character) => Math.Max(0, lines.FindLastIndex(line => line.Start <= character));

    /// <summary>How far from the start of a line a visible character begins.</summary>
    public float OffsetIn(TextLine line, int character) => Shaped.WidthOf(line.Start, Math.Clamp(character, line.Start, line.End));

    /// <summary>The last place where a caret counts as being on a line: before the character that ends it.</summary>
    public int LastCaretPlace(int lineNumber)
    {
        var line = lines[lineNumber];
        return lineNumber == lines.Count - 1 ? line.End : ClusterStart(line.End - 1, line.Start);
    }

    /// <summary>The place between two characters of a line that is nearest to a distance from its start.</summary>
    public int CaretPlaceAt(int lineNumber, float offset)
    {
        int last = LastCaretPlace(lineNumber);
        for (int i = lines[lineNumber].Start; i < last; i++)
        {
            ref readonly var cell = ref Shaped.Cells[i];
            if (cell.StartsCluster && offset < cell.Advance / 2) return i;
            offset -= cell.Advance;
        }
        return last;
    }

    private static TextLayout LargestThatFits(string text, TextSettings settings)
    {
        var best = new TextLayout(text, settings, settings.MinSize);
        int low = (int)settings.MinSize + 1, high = (int)MathF.Ceiling(settings.Size) - 1;
        while (low <= high)
        {
            int size = (low + high) / 2;
            var candidate = new TextLayout(text, settings, size);
            if (candidate.Fits)
                (best, low) = (candidate, size + 1);
            else
                high = size - 1;
        }
        return best;
    }

    private void BreakIntoLines()
    {
        string plain = Shaped.Plain;
        float width = Settings.Wrap ? Settings.Width : float.PositiveInfinity;
        int start = 0;
        do
        {
            int end = LineBreaker.LineEnd(Shaped, start, width, Settings.KeepsMarksAttached, out bool splitsWord);
            SplitsWord |= splitsWord;
            AddLine(start, end);
            start = end;
        }
        while (start < plain.Length);

        if (plain.EndsWith('\n'))
            AddLine(start, start);
    }

    private void AddLine(int start, int end)
    {
        var cells = Shaped.Cells;
        float size = start == end ? Shaped.BaseStyle.Size : 0;
        for (int i = start; i < end; i++)
        {
            // A line break counts only on an empty line; it would else undo the small size of the text before it.
            if (i == start || Shaped.Plain[i] != '\n')
                size = Math.Max(size, cells[i].Style.Size);
        }

        int startIndex = start == 0 ? 0 : Shaped.Plain[start - 1] == '\n' ? cells[start - 1].SourceIndex + 1 : cells[start].SourceIndex;
        float top = start == 0 ? 0 : lines[^1].Top + lines[^1].Height * Settings.LineSpacing;
        float width = Shaped.WidthOf(start, end);
        if (end < cells.Length || width > Settings.Width)
            width = Shaped.WidthOf(start, WithoutTrailingSpace(start, end));
        lines.Add(new TextLine(startIndex, start, end, top, width, size));
    }

    private void LeaveOutWhatDoesNotFit()
    {
        int kept = Math.Max(1, lines.FindLastIndex(FitsHeight) + 1);
        bool losesText = WithoutTrailingSpace(0, Shaped.Plain.Length) > lines[kept - 1].End;
        lines.RemoveRange(kept, lines.Count - kept);
        for (int i = 0; i < kept; i++)
        {
            if (lines[i].Width > Settings.Width + LineBreaker.Tolerance || (losesText && i == kept - 1))
            {
                lines[i] = Shorten(lines[i]);
                IsTruncated = true;
            }
        }
    }

    private TextLine Shorten(TextLine line)
    {
        bool hasEllipsis = Settings.Overflow == TextOverflow.Ellipsis;
        float reserved = hasEllipsis ? EllipsisOf(line).Advance : 0;
        int end = line.Start;
        for (float used = reserved; end < line.End; end++)
        {
            used += Shaped.Cells[end].Advance;
            if (used > Settings.Width + LineBreaker.Tolerance) break;
        }
        end = WithoutTrailingSpace(line.Start, end);
        return line with { End = end, Width = Shaped.WidthOf(line.Start, end) + reserved, HasEllipsis = hasEllipsis };
    }

    internal TextCell EllipsisOf(TextLine line)
    {
        var style = line.Start < Shaped.Cells.Length ? Shaped.Cells[line.Start].Style : Shaped.BaseStyle;
        var face = style.Fonts.FaceFor(Ellipsis[0]);
        var glyphs = face.Shape(Ellipsis);
        return new TextCell { Style = style, Face = face, Glyphs = glyphs, Advance = glyphs.Sum(glyph => glyph.Advance) * style.Size };
    }

    private bool FitsHeight(TextLine line) => line.Bottom - line.Size * AirInEm <= Settings.Height;

    private int WithoutTrailingSpace(int start, int end) => start + Shaped.Plain.AsSpan(start, end - start).TrimEnd(" \r\n").Length;

    private int ClusterStart(int character, int limit)
    {
        while (character > limit && !Shaped.Cells[character].StartsCluster)
            character--;
        return Math.Max(character, limit);
    }
}
