using System.Globalization;
using Authoring.Lessons;
using Authoring.Views;

namespace Authoring.Films;

/// <summary>When a line is spoken, in seconds from the start of its film.</summary>
public sealed record Cue(string Line, float Start, float End, string English);

/// <summary>A film's head and its lines. The finished film lies beside it: the video, its poster and the times of its lines.</summary>
public sealed record Storyboard(Block Head, List<Block> Lines)
{
    public const string Source = "films";

    public string Key => Head.Key;
    public string Video => $"{Source}/{Key}.mp4";
    public string Poster => $"{Source}/{Key}.jpg";
    public string Times => $"{Source}/{Key}.tsv";

    public static List<Storyboard> Read(BuildContext build) => From(Block.Read(build.Files(Source, "*.txt")));

    public static List<Storyboard> From(List<Block> blocks)
    {
        List<Storyboard> boards =
            [.. Block.Grouped(blocks, "film", "line").Select(film => new Storyboard(film.Head, Block.Unique(film.Members)))];
        foreach (Storyboard board in boards)
        {
            board.Head.Expect("film", ["poster", .. Buckets.Settings]);
            board.Lines.ForEach(line => line.Expect("line", ["pause", "drawing", "lens", "fly", "moves", .. ViewReader.Settings]));
        }
        return boards;
    }

    public static string Words(Block line, Language language) => line.Parts(language, "words")[0];

    public static string ToTable(IEnumerable<Cue> cues) => string.Concat(cues
        .Select(cue => string.Create(CultureInfo.InvariantCulture, $"{cue.Line}\t{cue.Start:0.00}\t{cue.End:0.00}\t{cue.English}\n"))
        .Prepend("# Written by tools/film.\nline\tstart\tend\tspoken\n"));

    /// <summary>A cue for each line; null unless there is a finished film that speaks just these lines.</summary>
    public Cue[]? FinishedCues(BuildContext build)
    {
        if (new[] { Video, Poster, Times }.Any(file => build.Files(file) is [])) return null;
        Cue[] cues = [.. build.ReadTable(Times)
            .Rows.Select(row => new Cue(row["line"], row.Float("start"), row.Float("end"), row["spoken"]))];
        return cues.Select(cue => cue.English).SequenceEqual(Lines.Select(line => Words(line, Language.English))) ? cues : null;
    }
}
