/*
 * Turns the command line into an immutable record of settings. Parse takes the arguments from a
 * queue one by one, and an option that needs a value takes the next one too. Each option replaces
 * the record with a changed copy, so the last of two equal options wins. Values go through Numbers
 * or ParseDevice, which throw FormatException, while the language and folder are kept unchecked.
 */
using System.Globalization;

namespace Engine.Platform;

/// <summary>What the command line asks for.</summary>
public sealed record StartOptions
{
    public const string Usage = """
          --size 1280x800       the window's size in pixels
          --dpi 110             the display's density, in place of the measured one
          --device IPAD|IPHONE  the tablet or the phone layout, in place of the one that fits the window
          --insets 0,40,0,80    pixels to keep free at the left, bottom, right and top
          --lang de             the language, in place of the one used last or the system's
          --data DIR            the folder for preferences and saved work
          --developer           turns on the aids for developers
        """;

    /// <summary>
    /// Null, here and in the other nullable properties, means that the option was not given.
    /// </summary>
    public (int Width, int Height)? Size { get; init; }
    public float? Dpi { get; init; }
    public string? Device { get; init; }
    /// <summary>
    /// X, Y, Z and W are left, bottom, right and top, in the order typed; all zero without the
    /// option.
    /// </summary>
    public Vector4 Insets { get; init; }
    public string? Language { get; init; }
    public string? DataFolder { get; init; }
    public bool Developer { get; init; }

    /// <summary>The arguments that are none of the above, in order.</summary>
    public IReadOnlyList<string> Others { get; init; } = [];

    /// <exception cref="FormatException">An option's value is missing or makes no sense.</exception>
    public static StartOptions Parse(IEnumerable<string> arguments)
    {
        var options = new StartOptions();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out string? name))
        {
            // Takes whatever comes next, even another option: "--lang --developer" sets the
            // language to "--developer" and leaves Developer false.
            string Value() => rest.TryDequeue(out string? value) ? value : throw new FormatException($"{name} needs a value.");
            options = name switch
            {
                "--size" => options with { Size = ParseSize(Value()) },
                "--dpi" => options with { Dpi = Numbers(Value(), ',', 1, least: 1)[0] },
                "--device" => options with { Device = ParseDevice(Value()) },
                "--insets" => options with { Insets = new Vector4(Numbers(Value(), ',', 4, least: 0)) },
                "--lang" => options with { Language = Value() },
                "--data" => options with { DataFolder = Value() },
                "--developer" => options with { Developer = true },
                _ => options with { Others = [.. options.Others, name] },
            };
        }
        return options;
    }

    public static (int Width, int Height) ParseSize(string text)
    {
        float[] sides = Numbers(text, 'x', 2, least: 1);
        // The casts drop fractions, so "1280.9x800" gives 1280 by 800; the least of 1 keeps both
        // sides from becoming 0.
        return ((int)sides[0], (int)sides[1]);
    }

    private static string ParseDevice(string text) =>
        text is "IPAD" or "IPHONE" ? text : throw new FormatException($"\"{text}\" is neither IPAD nor IPHONE.");

    private static float[] Numbers(string text, char separator, int count, float least)
    {
        const float most = 16384;
        // A part that is no number becomes -1, which lies below either least in use (0 or 1), so
        // the range check rejects it. The invariant culture keeps the point as decimal sign in any
        // system language.
        float[] numbers = [.. text.Split(separator).Select(part => float.TryParse(part, CultureInfo.InvariantCulture, out float n) ? n : -1)];
        return numbers.Length == count && numbers.All(n => n >= least && n <= most)
            ? numbers
            : throw new FormatException($"\"{text}\" must be {count} number(s) from {least} to {most}.");
    }
}
