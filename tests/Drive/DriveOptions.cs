/*
 * Turns the command line into one immutable record of settings, together with the lines of the
 * journey to follow. Parse reads the words once to learn which journey or gallery run is meant,
 * and then again with the options that the journey itself names. StartOptions.Parse goes first
 * each time, and ParseWords handles the words it leaves in Others. An unknown option or a missing
 * journey ends in a FormatException.
 */
namespace Drive;

internal sealed record DriveOptions(StartOptions Start)
{
    public const string Usage = $"""
        ./drive FILE [options]              follow a journey (tests/Journeys/README.md); "-" reads it from standard input
        ./drive --gallery [PART_OF_NAME]    photograph the gallery's examples and compare them with tests/Pictures

          --shots DIR           where pictures go (default: shots)
          --accept              with --gallery: these pictures are right, keep them in tests/Pictures
          --as-user             leave the first start and the menu to the journey, which otherwise begins on the skeleton
          --draw                draw every frame, not only those that are photographed
          --fresh               empty the data folder first (without --data it is always a new one)
        {StartOptions.Usage}
        """;

    /// <summary>A journey may name its own options in a line that starts like this; the command line overrides them.</summary>
    private const string OptionsLine = "# options:";

    /// <summary>The journey's file, or the part of a name that chooses examples.</summary>
    public string Subject { get; private init; } = "";

    /// <summary>
    /// Holds the whole journey, its options lines included, and stays empty for a gallery run.
    /// </summary>
    public string[] Lines { get; private init; } = [];
    public string Shots { get; private init; } = "shots";
    public bool AsUser { get; private init; }
    public bool Fresh { get; private init; }
    public bool DrawsEveryFrame { get; private init; }
    public bool Gallery { get; private init; }
    public bool Accept { get; private init; }
    public bool Window { get; private init; }

    public static DriveOptions Parse(string[] arguments)
    {
        var options = ParseWords(arguments);
        // A gallery run has no journey to read, and its subject is part of a name, so it must
        // leave before the file is looked for.
        if (options.Gallery) return options;
        if (options.Subject != "-" && !File.Exists(options.Subject))
            throw new FormatException($"There is no journey \"{options.Subject}\".");
        string[] lines = options.Subject == "-" ? Console.In.ReadToEnd().Split('\n') : File.ReadAllLines(options.Subject);
        var own = lines.Where(line => line.StartsWith(OptionsLine, StringComparison.Ordinal))
            .SelectMany(line => line[OptionsLine.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries));
        // The journey's words stand first because a later word replaces an earlier one: with
        // "--shots a" in the file and "--shots b" on the command line, b remains. A switch can
        // only be turned on, so the command line cannot take back one that the journey sets.
        return ParseWords([.. own, .. arguments]) with { Lines = lines };
    }

    public void SaveShot(string name, Picture picture) => SafeFile.Write(Path.Combine(Shots, name + ".png"), picture.EncodePng());

    private static DriveOptions ParseWords(string[] arguments)
    {
        var options = new DriveOptions(StartOptions.Parse(arguments));
        var rest = new Queue<string>(options.Start.Others);
        while (rest.TryDequeue(out string? word))
        {
            // The order of the cases matters: two dashes that match no option are refused, while a
            // single "-" falls through to the subject and means standard input. Of several
            // subjects the last one counts.
            options = word switch
            {
                "--shots" => options with { Shots = rest.TryDequeue(out string? folder) ? folder : throw new FormatException("--shots needs a folder.") },
                "--as-user" => options with { AsUser = true },
                "--fresh" => options with { Fresh = true },
                "--draw" => options with { DrawsEveryFrame = true },
                "--gallery" => options with { Gallery = true },
                "--accept" => options with { Accept = true },
                "--window" => options with { Gallery = true, Window = true },
                ['-', '-', ..] => throw new FormatException($"{word} is no option."),
                _ => options with { Subject = word },
            };
        }
        // The leftover words are all used up by now, so they are not handed on with the start
        // options.
        return options with { Start = options.Start with { Others = [] } };
    }
}
