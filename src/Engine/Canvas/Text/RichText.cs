/*
 * Recognises one tag at a given index of a markup string and turns it into a kind, a length and a
 * value. TaggedText and ShapedText walk the markup with TryReadTag, skip the tag's length on
 * success and otherwise take one character as text. Pairing is not checked here; StyleStack
 * matches closing tags to open ones.
 */
using System.Globalization;
using SkiaSharp;

namespace Engine.Canvas.Text;

public enum RichTagKind { Nothing, Bold, Italic, Size, Color }

public readonly record struct RichTag(RichTagKind Kind, int Length, bool Closes, float Size = 0, SKColor Color = default);

/// <summary>
/// The markup of labels: &lt;b&gt;, &lt;i&gt;, &lt;size=N&gt; and &lt;color=#RRGGBB&gt; with their closing tags.
/// Anything else in angle brackets is ordinary text.
/// </summary>
public static class RichText
{
    /// <summary>
    /// Escape puts this after each '&lt;'. That bracket then begins no known tag and shows as text,
    /// while this is consumed as a tag.
    /// </summary>
    private const string EmptyTag = "<nop>";
    private const int LongestTag = 24;
    private const float LargestSize = 1000;

    /// <summary>Makes text from outside, such as a name the user typed, safe to put into markup.</summary>
    public static string Escape(string text) => text.Replace("<", "<" + EmptyTag);

    /// <summary>The characters that a label shows for this markup.</summary>
    public static string Strip(string markup) => markup.Contains('<') ? new TaggedText(markup).Plain : markup;

    public static bool TryReadTag(string markup, int index, out RichTag tag)
    {
        tag = default;
        if (markup[index] != '<') return false;

        var window = markup.AsSpan(index, Math.Min(LongestTag, markup.Length - index));
        // Without a '>' in the window the length is 0, and the empty slice matches no tag, so the
        // '<' stays text.
        int length = window.IndexOf('>') + 1;
        RichTag? found = window[..length] switch
        {
            EmptyTag => new(RichTagKind.Nothing, length, false),
            "<b>" => new(RichTagKind.Bold, length, false),
            "<i>" => new(RichTagKind.Italic, length, false),
            "</b>" => new(RichTagKind.Bold, length, true),
            "</i>" => new(RichTagKind.Italic, length, true),
            "</size>" => new(RichTagKind.Size, length, true),
            "</color>" => new(RichTagKind.Color, length, true),
            var other => ReadValueTag(other),
        };
        tag = found.GetValueOrDefault();
        return found.HasValue;
    }

    private static RichTag? ReadValueTag(ReadOnlySpan<char> tag)
    {
        const string SizeStart = "<size=", ColorStart = "<color=#";
        // AllowDecimalPoint alone refuses signs, spaces and exponents.
        if (tag.StartsWith(SizeStart)
            && float.TryParse(tag[SizeStart.Length..^1], NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out float size)
            && size is > 0 and <= LargestSize)
            return new RichTag(RichTagKind.Size, tag.Length, false, size);

        if (!tag.StartsWith(ColorStart)) return null;
        var digits = tag[ColorStart.Length..^1];
        if (digits.Length is not (6 or 8)
            || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint value))
            return null;
        // Eight digits are RRGGBBAA but SKColor takes AARRGGBB, so the last byte rotates to the
        // front: FF000080 becomes 80FF0000. Six digits get full alpha.
        uint argb = digits.Length == 6 ? 0xFF000000 | value : uint.RotateRight(value, 8);
        return new RichTag(RichTagKind.Color, tag.Length, false, Color: new SKColor(argb));
    }
}
