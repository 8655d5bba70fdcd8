/*
 * Turns the open tags into the style for the next character: ShapedText applies each tag as it
 * meets it and reads Current for the characters after it.
 */
using SkiaSharp;

namespace Engine.Canvas.Text;

/// <summary>The tags that are open at a place in a text. A closing tag that closes nothing is ignored.</summary>
internal sealed class StyleStack
{
    private readonly List<RichTag> open = [];
    private readonly TextSettings settings;
    private readonly float scale;
    private readonly FontScript hanScript;

    public StyleStack(TextSettings settings, float scale, FontScript hanScript)
    {
        this.settings = settings;
        this.scale = scale;
        this.hanScript = hanScript;
        // Comes last, since Resolve reads the fields set above.
        Current = Resolve();
    }

    public TextStyle Current { get; private set; }

    public void Apply(RichTag tag)
    {
        if (!tag.Closes)
            open.Add(tag);
        else if (open.FindLastIndex(other => other.Kind == tag.Kind) is >= 0 and int index)
            open.RemoveAt(index);
        Current = Resolve();
    }

    private TextStyle Resolve()
    {
        var font = settings.Font;
        float size = settings.Size;
        SKColor? color = null;
        // Runs from outermost to innermost, so the last size or colour wins.
        foreach (var tag in open)
        {
            switch (tag.Kind)
            {
                case RichTagKind.Bold: font = font with { Weight = FontWeight.Bold }; break;
                case RichTagKind.Italic: font = font with { IsItalic = true }; break;
                case RichTagKind.Size: size = tag.Size; break;
                case RichTagKind.Color: color = tag.Color; break;
            }
        }
        // Scaling comes last to shrink tag sizes too: 20 at scale 0.5 gives 10.
        return new TextStyle(FontStack.For(font, hanScript), size * scale, color);
    }
}
