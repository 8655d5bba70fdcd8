using SkiaSharp;

namespace Engine.Canvas.Text;

/// <summary>Text on the canvas. It asks its layout group for the room that it needs, and lets the pointer through.</summary>
public class Label : PaintedGraphic, ILayoutSize, IShownText
{
    // Accents, descenders and slanted letters reach a little beyond their line.
    private const float InkMarginInEm = 0.25f;

    private static readonly Color NeutralInk = new(0.5f, 0.5f, 0.5f);

    private TextSettings style = new();
    private bool hasColorTags;

    public Label() => BlocksPointer = false;

    /// <summary>May hold the tags of <see cref="RichText"/>; text from outside is escaped there first.</summary>
    public string Text
    {
        get;
        set
        {
            if (!SetPainted(ref field, value ?? "")) return;
            hasColorTags = field.Contains("<color=");
            Remeasure();
        }
    } = "";

    public Font Font { get => style.Font; set => Restyle(style with { Font = value }); }
    public float FontSize { get => style.Size; set => Restyle(style with { Size = value }); }
    public float LineSpacing { get => style.LineSpacing; set => Restyle(style with { LineSpacing = value }); }
    public TextAnchor Anchor { get => style.Anchor; set => Restyle(style with { Anchor = value }); }
    public bool Wrap { get => style.Wrap; set => Restyle(style with { Wrap = value }); }
    public TextOverflow Overflow { get => style.Overflow; set => Restyle(style with { Overflow = value }); }
    public bool IsRichText { get => style.IsRichText; set => Restyle(style with { IsRichText = value }); }

    /// <summary>Best fit: above 0, text that does not fit at <see cref="FontSize"/> shrinks, down to this size.</summary>
    public float MinFontSize { get => style.MinSize; set => Restyle(style with { MinSize = value }); }

    /// <summary>The width that the text needs without wrapping.</summary>
    public float PreferredWidth => MathF.Ceiling(TextLayout.Of(Text, style).Width);

    public float PreferredHeight => PreferredHeightAt(Rect.Width);

    /// <summary>The text as it stands in the rectangle now.</summary>
    public TextLayout Layout => LayoutIn(Rect.Size);

    /// <summary>Whether text is left out, split inside a word, or outside the rectangle (unless that is a mere point).</summary>
    public bool IsCutOff => Text != "" && (Rect.Size == Vector2.Zero ? Layout.IsTruncated || Layout.SplitsWord : !Layout.Fits);

    public string ShownText => IsRichText ? RichText.Strip(Text) : Text;

    protected override bool PaintsOwnColor => hasColorTags && IsRichText;

    public float PreferredHeightAt(float width) => MathF.Ceiling(TextLayout.Of(Text, SettingsFor(width)).Height);

    /// <summary>What <see cref="TextLayout"/> needs to lay out any text as this label would.</summary>
    public TextSettings SettingsFor(float width, float height = float.PositiveInfinity) => style with { Width = width, Height = height };

    public LayoutSize Measure(int axis) => new(Min: 0, Preferred: axis == 0 ? PreferredWidth : PreferredHeight);

    protected override SKRect PaintBounds(Vector2 size, float scale)
    {
        var layout = LayoutIn(size);
        var bounds = SKRect.Empty;
        foreach (var line in layout.Lines.Where(line => line.Width > 0))
        {
            var origin = layout.OriginOf(line, size) * scale;
            var ink = SKRect.Create(origin.X, origin.Y, line.Width * scale, line.Height * scale);
            ink.Inflate(line.Size * scale * InkMarginInEm, line.Size * scale * InkMarginInEm);
            bounds = bounds.IsEmpty ? ink : SKRect.Union(bounds, ink);
        }
        return bounds;
    }

    protected override void Paint(SKCanvas canvas, Vector2 size, float scale)
    {
        // Skia thickens light letters and thins dark ones. Letters that are tinted later are therefore shaped as mid grey.
        var (red, green, blue, _) = (PaintsOwnColor ? Color : NeutralInk).ToBytes();
        TextPainter.Paint(canvas, LayoutIn(size), size, scale, new SKColor(red, green, blue));
        if (!PaintsOwnColor) canvas.DrawColor(SKColors.White, SKBlendMode.SrcIn);
    }

    private TextLayout LayoutIn(Vector2 size) => TextLayout.Of(Text, SettingsFor(size.X, size.Y));

    private void Restyle(TextSettings changed)
    {
        if (SetPainted(ref style, changed)) Remeasure();
    }

    // Before the wake there may be no object yet, and waking lays out anyway.
    private void Remeasure()
    {
        if (IsAwake) Rect.MarkLayoutDirty();
    }
}
