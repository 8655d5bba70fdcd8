/*
 * Checks that a film's translated subtitles ship only while the English storyboard line equals the
 * words recorded as spoken in the film's table. When they differ, the German file is not written
 * and the German unit does not mention it.
 */
using Authoring.Films;
using Authoring.Lessons;

namespace Tests.Authoring;

public sealed class FilmTests : RoadTest
{
    [Theory, InlineData("The heart fills.", true), InlineData("The heart empties.", false)]
    public void A_film_ships_with_its_present_subtitles_but_only_while_it_speaks_its_storyboard(string english, bool ships)
    {
        Write("texts/ui.tsv", "id;en;de;es;fr;it;ja;zh-Hans\nexplore;a;a;a;a;a;a;a");
        Write("films/beat.txt", $"[film beat]\nin: cardiovascular/explore\nen: A beat\n[line fill]\nen: {english}\nde: Es füllt sich.");
        // Times are in seconds: 0.70 becomes 00:00:00,700 and 62.5 becomes 00:01:02,500 in the
        // shipped subtitle.
        Write("films/beat.tsv", "line;start;end;spoken\nfill;0.70;62.5;The heart fills.");
        Write("films/beat.mp4", "video");
        Write("films/beat.jpg", "poster");
        BuildWith(new FilmEntries(), new UnitEntries(), new global::Authoring.Texts.UiTextEntries());

        string subtitles = Path.Combine(ShippedFolder, "Contentful/animations/subtitles/de/film_beat_de.json");
        Assert.Equal(ships, Shipped("units/unit_cardiovascular_de").ToString().Contains("film_beat_de.json"));
        Assert.Equal(ships ? Media.SubtitleTests.Document((1, "00:00:00,700 --> 00:01:02,500", "Es füllt sich.")) : null,
            File.Exists(subtitles) ? File.ReadAllText(subtitles) : null);
    }
}
