/*
 * Has each storyboard line spoken by an outside program and strings the results together, with
 * silence between them, into one run of samples. The length of that run is the clock: the
 * constructor reads it before and after each line to get the line's times, from which cues and
 * moments are then worked out. Speech is kept in the work folder under a hash, so an unchanged
 * line is not spoken again. Thumps are added to the finished samples without changing their
 * number.
 */
using System.Diagnostics;
using Authoring.Records;
using Engine.Audio;

namespace Film;

/// <summary>The spoken lines of a storyboard, one after another. Their lengths time the whole film.</summary>
internal sealed class Narration
{
    private const int Rate = 32000;
    private const float LeadIn = 0.7f, Breath = 0.6f, LeadOut = 0.8f, Silence = 0.01f;

    /// <summary>For Festival. Left to itself the voice is too quick for those who are learning the language too.</summary>
    private const string Voice = """(voice_cmu_us_slt_arctic_hts) (set! hts_engine_params (append hts_engine_params '(("-r" 0.93))))""";

    private readonly List<float> samples = [.. new float[(int)(LeadIn * Rate)]];

    public Narration(Storyboard board, Table pronunciations, string work)
    {
        foreach (Block line in board.Lines)
        {
            string words = Storyboard.Words(line, Language.English);
            // With 2 seconds of speech and no pause given, the first line starts at 0.7, ends at
            // 2.7 and has its Next at 3.3, where the second line starts. Its subtitle then goes at
            // 3.2, the earlier of 4.2 and 3.2.
            float start = Seconds, pause = line.Line("pause") is { } given ? given.Numbers(1)[0] : 0;
            samples.AddRange(Speak(words, Voice + Lexicon(pronunciations, words), work));
            float end = Seconds;
            samples.AddRange(new float[(int)((Breath + pause) * Rate)]);
            Lines[line.Key] = new(words, start, end, Seconds);
        }
        samples.AddRange(new float[(int)(LeadOut * Rate)]);
    }

    public OrderedDictionary<string, SpokenLine> Lines { get; } = [];

    public float Seconds => (float)samples.Count / Rate;

    /// <summary>
    /// Copies the samples at each call, so thumps added later are missing from a sound that was
    /// taken before.
    /// </summary>
    public Sound Sound => new([.. samples], Rate, 1);

    /// <summary>A subtitle stays a little after its words, for slower readers and longer languages.</summary>
    public IEnumerable<Cue> Cues =>
        Lines.Select(line => new Cue(line.Key, line.Value.Start, Min(line.Value.End + 1.5f, line.Value.Next - 0.1f), line.Value.Words));

    /// <summary>The time of "line@share".</summary>
    public float Moment(string moment) =>
        moment.Split('@') is [var key, var text] && Lines.TryGetValue(key, out var line) && float.TryParse(text, out float share)
            ? float.Lerp(line.Start, line.Next, share)
            : throw new FormatException($"\"{moment}\" is no moment of this film, such as {Lines.GetAt(0).Key}@0.5.");

    /// <summary>Mixes in a sound like a heart's. Its overtones are what a small loudspeaker gives of it.</summary>
    public void AddThump(float time, float pitch)
    {
        // Lasts a quarter of a second at most and stops at the last sample, so the film's length
        // and its cues stay as they are.
        for (int i = 0, first = (int)(time * Rate); i < Rate / 4 && first + i < samples.Count; i++)
        {
            // The squared age makes the pitch sink as it sounds, to 60% of its start after a
            // quarter of a second.
            float age = (float)i / Rate, turn = Tau * pitch * age * (1 - 0.8f * age);
            // The rise over 12 milliseconds avoids a click. A higher pitch dies away sooner.
            float loudness = 0.2f * Ease(age, 0, 0.012f) * Exp(-age * pitch * 0.42f);
            samples[first + i] += loudness * (Sin(turn) + 0.5f * Sin(1.9f * turn) + 0.2f * Sin(3.1f * turn));
        }
    }

    /// <summary>
    /// Gives only the entries whose word occurs in the line, even inside a longer word, so a
    /// changed pronunciation alters the hash of just those lines. Sounds of "'aa r-t er" become
    /// ((aa r) 1)((t er) 0), where the apostrophe marks the stressed syllable.
    /// </summary>
    private static string Lexicon(Table pronunciations, string words) => string.Concat(
        from row in pronunciations.Rows
        where words.Contains(row["word"], StringComparison.OrdinalIgnoreCase)
        let syllables = row["sounds"].Split('-', StringSplitOptions.TrimEntries)
            .Select(sounds => $"(({sounds.TrimStart('\'')}) {(sounds.StartsWith('\'') ? 1 : 0)})")
        select $" (lex.add.entry '(\"{row["word"]}\" nil ({string.Concat(syllables)})))");

    private static float[] Speak(string words, string setUp, string work)
    {
        // The set-up is hashed with the words, so a new voice setting or pronunciation has the
        // line spoken afresh.
        string file = Path.Combine(work, BuildCache.Hash(setUp + words) + ".wav");
        if (!File.Exists(file))
        {
            string[] arguments = ["-F", $"{Rate}", "-eval", $"(begin {setUp})", "-o", file];
            using var voice = Process.Start(new ProcessStartInfo("text2wave", arguments) { RedirectStandardInput = true })!;
            voice.StandardInput.Write(words);
            voice.StandardInput.Close();
            voice.WaitForExit();
        }
        if (Sound.Decode(File.ReadAllBytes(file))?.Samples is not { } spoken)
        {
            // Otherwise the next build would find the unreadable file and not try to speak again.
            File.Delete(file);
            throw new IOException("Festival did not speak. Is festvox-us-slt-hts installed?");
        }
        // The voice's own silence is cut to 0.05 s before and 0.1 s after, so that the pauses come
        // from the constants and Start and End fit the words. If nothing is loud enough, both
        // indexes are -1 and about the first tenth of a second is kept.
        int first = Array.FindIndex(spoken, sample => Abs(sample) > Silence),
            last = Array.FindLastIndex(spoken, sample => Abs(sample) > Silence);
        return spoken[Math.Max(0, first - Rate / 20)..Math.Min(spoken.Length, last + Rate / 10)];
    }
}

/// <param name="Next">When the pause after it ends.</param>
internal sealed record SpokenLine(string Words, float Start, float End, float Next);

internal static class Settings
{
    /// <summary>
    /// Wants exactly this many items between commas, and tests them all before converting, so that
    /// a bad one is reported as a fault of its line.
    /// </summary>
    public static float[] Numbers(this BlockLine line, int count) =>
        line.Items(',') is var items && items.Length == count && items.All(item => float.TryParse(item, out _))
            ? Array.ConvertAll(items, float.Parse)
            : throw line.Fault($"needs {count} numbers");
}
