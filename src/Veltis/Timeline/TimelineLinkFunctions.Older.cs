namespace Veltis.Timeline;

// The older form of link, which the program no longer makes: a version character, a scene letter, an action code, and a packed script
// with a letter for the sex in front.
public static partial class TimelineLinkFunctions
{
    public const string NoAction = "normal_quickview";

    private const string ActionEnd = "An";
    private const char TheBody = 'G';

    private static readonly (string Word, string Code)[] ActionCodes =
    [
        ("action_shoulder", "AcSH"), ("action_thorax", "AcTH"), ("action_hip", "AcHI"), ("action_leg", "AcLE"), ("action_neck", "AcNE"),
        ("action_head", "AcHE"), ("action_spine", "AcSP"), ("action_forearm", "AcFR"), ("action_foot", "AcFO"),
    ];

    public static char encodeCurrentScene(string scene) => CloseUp.Of(scene).Letter ?? TheBody;

    public static string decodeCurrentScene(char letter) => CloseUp.All.FirstOrDefault(closeUp => closeUp.Value.Letter == letter).Key ?? "";

    public static string encodeCurrentViewAction(string id) =>
        (Array.Find(ActionCodes, pair => id.Contains(pair.Word)) is ({ } word, var code) ? code + id.Replace(word, "") : "AcQ") + ActionEnd;

    public static string decodeCurrentViewAction(string text) =>
        Array.Find(ActionCodes, pair => text.Contains(pair.Code)) is ({ } word, var code)
            ? text.Replace(code, word).Replace(ActionEnd, "")
            : NoAction;

    /// <summary>Logs the runs of three characters that are so frequent in a text that a shorter code would pay.</summary>
    public static void analyze(string text) => Log.Message(string.Concat(
        Enumerable.Range(0, Math.Max(0, text.Length - 2)).CountBy(at => text.Substring(at, 3))
            .Where(run => run.Value > 100).Select(run => $"\n{run.Key} has value {run.Value}")));

    public static bool checkValidity(string link) => ReadOlderLink(link) != null;

    /// <summary>Null for a link that is damaged or of another form.</summary>
    public static OlderLink? ReadOlderLink(string link)
    {
        if (link.Split('/') is not [_, _, [var version, >= 'A' and <= 'Y' and var scene, .. var rest], ..]) return null;
        int packedFrom = rest.IndexOf(ActionEnd, StringComparison.Ordinal) is >= 0 and var at ? at + ActionEnd.Length : 0;
        return decode(rest[packedFrom..]) is ['X' or 'Y', .. var script] text && TimelineScript.StillOf(script) is { } view
            ? new($"{version}", decodeCurrentScene(scene), decodeCurrentViewAction(rest[..packedFrom]),
                text[0] == 'Y' ? GenderController.Male : GenderController.Female, view)
            : null;
    }
}

public sealed record OlderLink(string Version, string Scene, string Action, string Gender, TimelineScript View);
