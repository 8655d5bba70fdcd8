/*
 * Cuts, unquotes and parses the words of a journey's text. Number and Choice throw a
 * JourneyException that quotes a word they cannot read.
 */
using System.Globalization;

namespace Drive;

internal static class Words
{
    /// <summary>The first word and all that follows it.</summary>
    public static (string First, string Remainder) Cut(string text)
    {
        // Splits at the first blank only: "type a b" gives "type" and "a b". Empty text still
        // yields one empty part, so parts[0] exists.
        string[] parts = text.Trim().Split([' ', '\t'], 2, StringSplitOptions.TrimEntries);
        return (parts[0], parts.ElementAtOrDefault(1) ?? "");
    }

    public static string[] Split(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    public static string Unquote(string text) => text is ['"', .. var inner, '"'] ? inner : text;

    public static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number)
            ? number
            : throw new JourneyException($"\"{text}\" is no number.");

    public static T Choice<T>(string text) where T : struct, Enum =>
        Enum.TryParse(text, ignoreCase: true, out T value)
            ? value
            : throw new JourneyException($"\"{text}\" is none of {string.Join(", ", Enum.GetNames<T>())}.");
}
