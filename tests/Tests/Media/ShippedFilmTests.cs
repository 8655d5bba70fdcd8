/*
 * Checks the films in the program against the storyboards they are made from. The one test reads
 * the text blocks in content/films and first requires wording in each supported language. Then it
 * finds the film of each storyboard by its key and measures the clip, its loudness and its
 * subtitle cues.
 */
using Authoring.Texts;
using Engine.Video;

namespace Tests.Media;

public sealed class ShippedFilmTests : ProgramTest
{
    [Fact]
    public void Every_storyboard_has_its_film_of_the_right_length_and_size_with_subtitles_in_every_language()
    {
        var blocks = Block.Read(Directory.GetFiles(Path.Combine(ProjectRoot, "content/films"), "*.txt"));
        foreach (var block in blocks)
            Assert.All(LocalizationManager.supportedLanguages, language =>
                Assert.True(block[language] != "", $"{block.Where}: {language}"));

        var subtitles = SubtitlesManager.Required;
        foreach (var (head, lines) in Block.Grouped(blocks, "film", "line"))
        {
            var film = AnimationLoader.instance!.GetContentWithID("film_" + head.Key);
            Assert.True(film?.Thumbnail?.Picture != null, $"tools/film {head.Key} has not been run since its lines changed.");
            var clip = VideoClip.Find("Contentful/animations/videos/" + film.Id)!;
            var format = VideoFormat.Read(clip);
            Assert.True(format is { Size: { X: 1280, Y: 720 }, FrameRate: >= 24, Seconds: >= 45 and <= 75, HasSound: true },
                $"{film.Id} {format}");
            Assert.InRange(new FileInfo(clip.File).Length, 1, 3_000_000);
            Assert.True(LoudestPeak(clip.File) < 0, $"{film.Id} is louder than a loudspeaker can play.");
            foreach (string language in LocalizationManager.supportedLanguages)
            {
                subtitles.ReadSubtitles(Resources.LoadText($"Contentful/animations/subtitles/{language}/{film.Id}_{language}")!);
                // A cue counts up to its very end and the lower index wins, so this also demands a
                // gap between cues: if one ended at 4 and the next began at 4, the lookup at 4
                // would give the earlier text.
                Assert.Equal(lines.Select(line => line[language]),
                    subtitles.SubtitleData!.Select(cue => subtitles.GetCurrentSubtitle(cue!.Start)));
                // The last cue has to end within the final five seconds, for a film of 60 seconds
                // between 55 and 60.
                Assert.InRange(subtitles.SubtitleData![^1]!.End, format.Seconds - 5, format.Seconds);
            }
        }
        Assert.Empty(Complaints);
    }

    /// <summary>In decibels below full scale.</summary>
    private static float LoudestPeak(string film)
    {
        const string key = "lavfi.astats.Overall.Peak_level";
        using var reader = Ffmpeg.Start("ffmpeg",
            [.. Ffmpeg.Input(film), "-vn", "-af", $"astats=metadata=1,ametadata=print:key={key}:file=-", "-f", "null", "-"]);
        // Each frame tells the loudest so far.
        string last = reader.StandardOutput.ReadToEnd().Split('\n').Last(line => line.StartsWith(key, StringComparison.Ordinal));
        // Skips the key and the equals sign after it, so a line ending in "=-3.5" gives -3.5.
        return float.Parse(last[(key.Length + 1)..]);
    }
}
