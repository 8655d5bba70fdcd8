namespace Engine.Canvas.Text;

/// <summary>Where text sits in its box. Stored content uses the numbers.</summary>
public enum TextAnchor
{
    UpperLeft, UpperCenter, UpperRight,
    MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight,
}

/// <summary>What becomes of text that does not fit its box.</summary>
public enum TextOverflow
{
    /// <summary>It is drawn beyond the box.</summary>
    Spill,

    /// <summary>What does not fit is left out.</summary>
    Truncate,

    /// <summary>What does not fit is left out, and "…" says so.</summary>
    Ellipsis,
}

/// <summary>Everything but the text that decides a layout. Lengths are UI units, so a layout holds at every scale.</summary>
public sealed record TextSettings
{
    public Font Font { get; init; } = Font.Regular;
    public float Size { get; init; } = 28;

    /// <summary>The distance between lines as a multiple of the normal one.</summary>
    public float LineSpacing { get; init; } = 1;

    public bool IsRichText { get; init; } = true;
    public bool Wrap { get; init; } = true;
    public TextAnchor Anchor { get; init; }
    public TextOverflow Overflow { get; init; }
    public float Width { get; init; } = float.PositiveInfinity;
    public float Height { get; init; } = float.PositiveInfinity;

    /// <summary>Above 0, text that does not fit at <see cref="Size"/> shrinks, down to this size.</summary>
    public float MinSize { get; init; }

    /// <summary>Keeps East Asian closing marks from starting a line and opening marks from ending one.</summary>
    public bool KeepsMarksAttached { get; init; } = true;
}
