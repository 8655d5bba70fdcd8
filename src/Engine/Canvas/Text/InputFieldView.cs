/*
 * Shows the parts of an input field and converts between places in the text and points on the
 * screen. The content moves behind the masked window to scroll, and carries text, marks and caret
 * with it. After a change the field calls SetText, and once the layout is updated, Highlight or
 * Underline and then PlaceCaret. PlaceCaret also sets the limits within which ScrollDown can move.
 */
namespace Engine.Canvas.Text;

/// <summary>What an input field shows: text, placeholder, caret and marks, scrolled behind a mask. Places are units, y downwards.</summary>
internal sealed class InputFieldView
{
    private const float CaretWidthInEm = 0.07f, LineBreakWidthInEm = 0.25f;

    // Room inside the mask for a caret at the very edge and for letters that overhang.
    private const float Margin = 3;

    private readonly UiRect window, content, marks;
    private readonly Box caret;
    private readonly List<Box> markPool = [];
    private (Vector2 Size, Font Font, float FontSize) shownWith;
    private Vector2 scroll, scrollMin, scrollMax;

    private InputFieldView(UiRect field, Func<UiRect, string, Label> addLabel)
    {
        window = field.AddChild("Text Area").Floating().Masked();
        content = window.AddChild("Content").Stretch(Margin);
        marks = content.AddChild("Marks").Stretch();
        Placeholder = addLabel(content, "Placeholder").Stretch().OneLine();
        Text = addLabel(content, "Text").Stretch().Verbatim();
        caret = content.AddBox("Caret", Color.Clear).Passive().At(Align.TopLeft);
    }

    public Label Text { get; }
    public Label Placeholder { get; }
    public Edges Padding { get; private set; }
    /// <summary>
    /// Compares with what PlaceCaret last recorded, so a resize or a new font makes the field place
    /// marks and caret anew.
    /// </summary>
    public bool IsOutdated => shownWith != (content.Size, Text.Font, Text.FontSize);
    public bool ScrollsVertically => scrollMax.Y > 0;
    public Rect CaretOnScreen => caret.Rect.ScreenArea;
    public int LinesInView => Math.Max(1, (int)(content.Height / (Text.FontSize * TextLine.HeightInEm)));

    /// <summary>
    /// Whole pixels, and at least one: size 20 at 1.5 pixels per unit gives 2.1, so 2 pixels or
    /// 1.33 units.
    /// </summary>
    private float CaretWidth => Math.Max(1, MathF.Round(Text.FontSize * CaretWidthInEm * Text.PixelsPerUnit)) / Text.PixelsPerUnit;

    public static InputFieldView Create<TLabel>(UiRect field, float size) where TLabel : Label, new()
    {
        var view = new InputFieldView(field, (parent, name) => parent.AddChild<TLabel>(name).Set(label => label.FontSize = size));
        view.Arrange(isMultiLine: false, (MathF.Round(size * 0.6f), MathF.Round(size * 0.4f)));
        return view;
    }

    public void Arrange(bool isMultiLine, Edges padding)
    {
        // One line stands in the middle of whatever height the field has.
        var (top, bottom) = isMultiLine ? (padding.Top, padding.Bottom) : (0, 0);
        // The content is inset by the same Margin, so with a left padding of 8 the mask starts at
        // 5 and the text at 8.
        window.Stretch(new Edges(padding.Left - Margin, top - Margin, padding.Right - Margin, bottom - Margin));
        Padding = padding;
        Text.Wrap = Placeholder.Wrap = isMultiLine;
        // The remainder by 3 is the horizontal part of the anchor, which thus survives a switch
        // between one line and many.
        Text.Anchor = Placeholder.Anchor = (isMultiLine ? TextAnchor.UpperLeft : TextAnchor.MiddleLeft) + (int)Text.Anchor % 3;
    }

    public void SetText(string text)
    {
        Text.Text = text;
        Placeholder.Object.SetActive(text == "");
    }

    public void ShowCaret(bool shown) => caret.Color = shown ? Text.Color : Color.Clear;

    /// <summary>The place in the text that is nearest to a screen point.</summary>
    public int PlaceAt(Vector2 screenPoint)
    {
        var layout = Text.Layout;
        var local = content.ScreenToLocal(screenPoint);
        float y = content.Height - local.Y - layout.OriginOf(layout.Lines[0], content.Size).Y;
        int line = Math.Max(0, layout.Lines.Count(line => line.Top <= y) - 1);
        return layout.CaretPlaceAt(line, local.X - layout.OriginOf(layout.Lines[line], content.Size).X);
    }

    /// <summary>Moves the caret, and scrolls no more than is needed to have it in view.</summary>
    public void PlaceCaret(int place)
    {
        shownWith = (content.Size, Text.Font, Text.FontSize);
        var layout = Text.Layout;
        var line = layout.Lines[layout.LineOf(place)];
        var area = Span(layout, line, place, place) with { Width = CaretWidth };
        // Wrapped text does not scroll sideways, so a caret beyond the right edge is pulled back
        // to it.
        if (Text.Wrap) area = area with { X = Math.Min(area.X, content.Width) };
        Put(caret, area);

        // A centred line can overflow to the left too, hence a minimum below 0: 260 units centred
        // in 200 scroll from -30 to 30.
        var whole = Span(layout, line, line.Start, line.End);
        (scrollMin, scrollMax) = Text.Wrap
            ? (Vector2.Zero, new Vector2(0, Math.Max(0, layout.Height - content.Height)))
            : (new Vector2(Math.Min(0, whole.X), 0), new Vector2(Math.Max(0, whole.Max.X - content.Width), 0));
        // With a height of 100, no scroll yet and a caret from 110 to 130, this asks for 30. The
        // caret's top left is applied last, so it wins where the caret does not fit.
        ScrollTo(Vector2.Min(Vector2.Max(scroll, area.Max - content.Size), area.Min));
    }

    public void ScrollDown(float distance) => ScrollTo(scroll + new Vector2(0, distance));

    public void Highlight(int start, int end, Color color) => Mark(start, end, color, area => area);

    public void Underline(int start, int end) =>
        Mark(start, end, Text.Color, area => area with { Y = area.Max.Y - CaretWidth, Height = CaretWidth });

    /// <summary>
    /// Highlight and Underline share the pool, so each call replaces the earlier marks. An empty
    /// range matches no line and hides them all.
    /// </summary>
    private void Mark(int start, int end, Color color, Func<Rect, Rect> shape)
    {
        var layout = Text.Layout;
        int used = 0;
        foreach (var line in layout.Lines.Where(line => Math.Max(line.Start, start) < Math.Min(line.End, end)))
        {
            var area = Span(layout, line, start, end);
            // The extra width makes a selected blank line visible. The filter passes no empty
            // line, so End - 1 is a valid index.
            if (line.End <= end && Text.Text[line.End - 1] == '\n')
                area = area with { Width = area.Width + line.Size * LineBreakWidthInEm };
            if (used == markPool.Count) markPool.Add(marks.AddBox("Mark", color).Passive().At(Align.TopLeft));
            Put(markPool[used++].Colored(color), shape(area));
        }
        for (int i = 0; i < markPool.Count; i++) markPool[i].Object.SetActive(i < used);
    }

    private Rect Span(TextLayout layout, TextLine line, int start, int end)
    {
        var origin = layout.OriginOf(line, content.Size);
        float left = layout.OffsetIn(line, start);
        return new Rect(origin.X + left, origin.Y, layout.OffsetIn(line, end) - left, line.Height);
    }

    private void ScrollTo(Vector2 wanted)
    {
        scroll = Vector2.Clamp(wanted, scrollMin, scrollMax);
        content.AnchoredPosition = new(-scroll.X, scroll.Y);
    }

    /// <summary>
    /// Areas count y downwards but anchored positions count it upwards, hence the sign; the box
    /// must be anchored at the top left.
    /// </summary>
    private static void Put(Box box, Rect area) => (box.Rect.AnchoredPosition, box.Rect.SizeDelta) = (new(area.X, -area.Y), area.Size);
}
