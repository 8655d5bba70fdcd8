namespace Engine.Canvas.Text;

/// <summary>One line of a layout. Places are UI units from the top left of the text, y downwards.</summary>
/// <param name="StartIndex">The line's first character in the source string, markup included.</param>
/// <param name="Start">The line's first character among the visible ones.</param>
/// <param name="End">The end of its visible characters; a closing line break or space is one of them.</param>
/// <param name="Width">Without the spaces at its end, where the line was wrapped.</param>
/// <param name="Size">The largest font size on the line.</param>
public readonly record struct TextLine(int StartIndex, int Start, int End, float Top, float Width, float Size, bool HasEllipsis = false)
{
    // The same for every face, so that a layout is as high in Japanese as in English, and on every system.
    // They put capitals and ideographs in the middle of the line.
    private const float AscentInEm = 1.01f;
    public const float HeightInEm = 1.3f;

    public float Height => Size * HeightInEm;
    public float Baseline => Top + Size * AscentInEm;
    public float Bottom => Top + Height;
}
