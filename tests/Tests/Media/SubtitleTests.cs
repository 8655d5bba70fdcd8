/*
 * Feeds SubtitlesManager small documents, as JSON built by Document or as SRT bytes, and checks
 * the cues it keeps and the text it gives for a moment.
 */
namespace Tests.Media;

public sealed class SubtitleTests : WorldTest
{
    private readonly SubtitlesManager subtitles;

    public SubtitleTests() => subtitles = new SceneObject("Subtitles").Add<SubtitlesManager>();

    /// <summary>
    /// Hours may be missing, and a lone part is seconds. With two parts the first counts as hours,
    /// so "1:02,000" is 3600 + 2.
    /// </summary>
    [Theory, InlineData("00:01:02,500", 62.5f), InlineData("01:00:00,000", 3600), InlineData("1,250", 1.25f), InlineData("1:02,000", 3602)]
    public void Times_are_read(string text, float seconds) => Assert.Equal(seconds, SubtitlesManager.CalculateTime(text));

    [Theory, InlineData(0.5f, ""), InlineData(1, "first"), InlineData(4, "first"), InlineData(4.1f, "third"), InlineData(6.1f, "")]
    public void A_cue_shows_to_its_very_end_and_the_lower_index_wins(float time, string text)
    {
        // The cues are handed over out of order and both cover the moment 4, where index 1 beats
        // index 3.
        subtitles.ReadSubtitles(Document((3, "4,000 --> 6,000", "third"), (1, "1,000 --> 4,000", "first")));
        Assert.Equal(text, subtitles.GetCurrentSubtitle(time));
    }

    [Theory, InlineData(0, "4,000 --> 6,000"), InlineData(int.MaxValue, "4,000 --> 6,000"), InlineData(2, "4 --> 6"), InlineData(2, "")]
    public void A_bad_cue_ends_the_reading_and_those_before_it_stay(int index, string timestamp)
    {
        subtitles.ReadSubtitles(Document((1, "1,000 --> 4,000", "first"), (index, timestamp, "bad"), (3, "7,000 --> 8,000", "late")));
        Assert.Equal("first", Assert.Single(subtitles.SubtitleData!)!.Text);
        Assert.StartsWith("Something went wrong when parsing JSON subtitle data.\n", Assert.Single(Complaints));
    }

    [Fact]
    public void An_SRT_file_is_read()
    {
        // The text "12" looks like an index but follows a time line, so it stays text. The second
        // cue has no text and yields no entry.
        subtitles.ReadSubtitles("1\r\n00:00:01,000 --> 00:00:02,000\r\n12\r\n\r\n2\r\n00:00:03,000 --> 00:00:04,000"u8.ToArray());
        Assert.Equal([new("12", 1, 2)], subtitles.SubtitleData);
    }

    internal static string Document(params (int Index, string Timestamp, string Text)[] cues) => Json.Object(("subtitleData", Json.Object(
        ("content", Json.Array(cues.Select(cue => Json.Object(("index", cue.Index), ("timestamp", cue.Timestamp), ("text", cue.Text))))))))
        .ToString();
}
