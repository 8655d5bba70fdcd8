/*
 * Turns the command line into an immutable record that the rest of the viewer reads. Parse takes
 * the file and the choice first, then works through the remaining words as a queue, copying the
 * record with one change for each option. A word that is no option is read as a view. Bad input
 * throws a FormatException, which Main answers with the usage text.
 */
using System.Globalization;

namespace Viewer;

internal sealed record ViewerOptions(string File, string Subject)
{
    public const string Usage = """
        tools/look FILE.png "CHOICE" [VIEW ...] [options]

          CHOICE            ids or labels of groups and leaves, parted by "|"; "*" stands for any text
          VIEW              front, back, left, right, top, bottom, or yaw,pitch in degrees (default: front left back top)
          --model eye       a close-up in place of the body; only it is built
          --action          CHOICE is the key of a muscle action: a row of five poses for each view
          --landmarks       CHOICE are keys of landmark views: a row for each, with the terms where a tap finds them
          --sex female      whose body (default: male)
          --with CHOICE     also shown, but not framed
          --without CHOICE  left out
          --at x,y,z,span   frames so many millimetres around a place of the tables instead
          --size 500x700    of each view
        """;

    /// <summary>
    /// The values are text in the form a user would type, so named and numeric views go through the
    /// same parsing.
    /// </summary>
    private static readonly Dictionary<string, string> NamedViews = new()
    {
        ["front"] = "0,0",
        ["back"] = "180,0",
        ["left"] = "90,0",
        ["right"] = "-90,0",
        ["top"] = "0,89",
        ["bottom"] = "0,-89",
    };

    /// <summary>Yaw toward the body's left, and pitch upward.</summary>
    public float[][] Views { get; private init; } = [];

    public string Model { get; private init; } = BodyScene.Name;
    public bool IsAction { get; private init; }
    public bool IsLandmarks { get; private init; }
    public bool Female { get; private init; }
    public string With { get; private init; } = "";
    /// <summary>
    /// Unlike the other options, this can be replaced in a copy made outside the record.
    /// </summary>
    public string Without { get; init; } = "";
    /// <summary>
    /// Null frames the subject itself; otherwise it holds x, y, z and the span, in that order.
    /// </summary>
    public float[]? At { get; private init; }
    /// <summary>
    /// Width, then height; Main cuts both to whole pixels.
    /// </summary>
    public float[] Size { get; private init; } = [500, 700];

    public static ViewerOptions Parse(string[] arguments)
    {
        if (arguments is not [string file, string subject,
            .. string[] others]) throw new FormatException("A file and a choice are needed.");
        var options = new ViewerOptions(file, subject);
        var rest = new Queue<string>(others);
        while (rest.TryDequeue(out string? word))
        {
            // Takes the value off the same queue, so the loop does not meet it again as a view.
            string Value() => rest.TryDequeue(out string? value) ? value : throw new FormatException($"{word} needs a value.");
            // Views add up in the order given, while a repeated option replaces its earlier value.
            // A misspelt option falls to the last case and fails there as a view that is not two
            // numbers.
            options = word switch
            {
                "--model" => options with { Model = Value() },
                "--action" => options with { IsAction = true },
                "--landmarks" => options with { IsLandmarks = true },
                "--sex" => options with { Female = Value() == "female" },
                "--with" => options with { With = Value() },
                "--without" => options with { Without = Value() },
                "--at" => options with { At = Numbers(Value(), 4) },
                "--size" => options with { Size = Numbers(Value(), 2) },
                _ => options with { Views = [.. options.Views, Numbers(NamedViews.GetValueOrDefault(word, word), 2)] },
            };
        }
        // With no view named, everything is parsed again with four appended; that pass has views,
        // so it goes no deeper.
        return options.Views.Length > 0 ? options : Parse([.. arguments, "front", "left", "back", "top"]);
    }

    /// <summary>
    /// Either separator serves, so "500x700" and "0,89" both give two numbers. The invariant
    /// culture keeps the point as decimal sign on every machine.
    /// </summary>
    private static float[] Numbers(string text, int count) => text.Split(',', 'x') is { } parts && parts.Length == count
        ? Array.ConvertAll(parts, part => float.Parse(part, CultureInfo.InvariantCulture))
        : throw new FormatException($"\"{text}\" should be {count} numbers.");
}
