namespace Engine.Canvas.Text;

/// <summary>Japanese and Chinese share code points but draw many of them differently, so each has its own fonts.</summary>
public enum FontScript { Latin, Japanese, Chinese }

public enum FontWeight { Regular = 400, SemiBold = 600, Bold = 700 }

/// <summary>
/// A look of text. It names no file: each character is drawn with the best face the system has for it.
/// </summary>
public sealed record Font(FontScript Script, FontWeight Weight = FontWeight.Regular, bool IsItalic = false)
{
    public static readonly Font Regular = new(FontScript.Latin);
    public static readonly Font SemiBold = new(FontScript.Latin, FontWeight.SemiBold);
    public static readonly Font Bold = new(FontScript.Latin, FontWeight.Bold);
    public static readonly Font Italic = new(FontScript.Latin, IsItalic: true);
    public static readonly Font Japanese = new(FontScript.Japanese);
    public static readonly Font Chinese = new(FontScript.Chinese);
}
