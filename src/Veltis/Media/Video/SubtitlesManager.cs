using System.Globalization;

namespace Veltis.Media;

/// <summary>One cue. It shows from <paramref name="Start"/> to <paramref name="End"/>, both included, in seconds.</summary>
public sealed record SubtitleObject(string Text, float Start, float End);

/// <summary>Holds the cues of the video that plays.</summary>
public sealed class SubtitlesManager : Singleton<SubtitlesManager>
{
    // A damaged index must not be able to ask for all the memory there is.
    private const int MostCues = 100_000;

    public static SubtitlesManager? Instance => instance;

    /// <summary>The cue of index n stands in slot n - 1; slots may be empty. Null while no file is loaded.</summary>
    public List<SubtitleObject?>? SubtitleData { get; set; }

    /// <summary>From "hh:mm:ss,mmm" to seconds. The parts before the last count from the start: the first is always the hours.</summary>
    /// <exception cref="FormatException">It has another form.</exception>
    public static float CalculateTime(string timeString)
    {
        string[] parts = timeString.Split(':');
        if (parts[^1].Split(',') is not [var seconds, var milliseconds, ..]) throw new FormatException($"\"{timeString}\" is no time.");
        float hours = parts.Length > 1 ? Whole(parts[0]) : 0, minutes = parts.Length > 2 ? Whole(parts[1]) : 0;
        return hours * 3600 + minutes * 60 + Whole(seconds) + Whole(milliseconds) / 1000f;
    }

    /// <summary>A fault ends the reading; the cues before it stay.</summary>
    public void ReadSubtitles(string json) => Read("JSON", () =>
    {
        foreach (var cue in (Json.Parse(json) ?? throw new FormatException("The text is no JSON."))["subtitleData"]["content"].Items)
            Place(cue["index"].Int, cue["timestamp"].Text, cue["text"].Text);
    });

    /// <summary>Reads the bytes of an SRT file; a cue has one line.</summary>
    public void ReadSubtitles(byte[]? subtitlesAsset) => Read("SRT", () =>
    {
        if (subtitlesAsset == null)
        {
            Log.Message("Subtitles Asset is Null!");
            return;
        }
        string[] lines = System.Text.Encoding.UTF8.GetString(subtitlesAsset).TrimStart('\uFEFF').ReplaceLineEndings("\n").Split('\n');
        for (int i = 0; i + 2 < lines.Length; i++)
        {
            if (!int.TryParse(lines[i], CultureInfo.InvariantCulture, out int index)) continue;
            Log.Message($"{Place(index, lines[i + 1], lines[i + 2])}");
            i += 2;
        }
    });

    public string GetCurrentSubtitle(float time) => GetCurrentSubtitleObj(time)?.Text ?? "";

    /// <summary>Of cues that overlap, the one in the lower slot.</summary>
    public SubtitleObject? GetCurrentSubtitleObj(float time)
    {
        for (int slot = 0; slot < SubtitleData?.Count; slot++)
        {
            if (SubtitleData[slot] is { } cue && cue.Start <= time && time <= cue.End) return cue;
        }
        return null;
    }

    public void ClearData() => SubtitleData = null;

    private static int Whole(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : throw new FormatException($"\"{text}\" is no number.");

    private void Read(string form, Action read)
    {
        SubtitleData = [];
        try
        {
            read();
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"Something went wrong when parsing {form} subtitle data.\n{fault.Message}\n{fault.StackTrace}");
        }
    }

    private SubtitleObject Place(int index, string timestamp, string text)
    {
        if (timestamp.Split(' ') is not [var start, _, var end, ..]) throw new FormatException($"\"{timestamp}\" is no span of time.");
        if (index is < 1 or > MostCues) throw new FormatException($"{index} is no index of a cue.");
        var cue = new SubtitleObject(text, CalculateTime(start), CalculateTime(end));
        while (SubtitleData!.Count < index) SubtitleData.Add(null);
        return SubtitleData[index - 1] = cue;
    }
}
