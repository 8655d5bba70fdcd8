/*
 * Turns each storyboard into the entries of a film and ships its video, poster and subtitles. Read
 * hands the boards one by one to ReadFilm, which gives up on a board without finished cues before
 * it writes anything. Its local Ship writes each file and registers the asset that the film links
 * to, while the other entries are returned.
 */
using System.Globalization;
using Authoring.Lessons;

namespace Authoring.Films;

/// <summary>The finished films with their subtitles, which are the lines of their storyboards.</summary>
public sealed class FilmEntries() : LessonEntries(Storyboard.Source)
{
    private const string Shipped = "Contentful/animations", TitleForm = "title | search words?";

    protected override int Rank => 30;

    /// <summary>
    /// With no step to wait for, this one can start at once and receives no other step's files.
    /// </summary>
    public override bool Needs(IBuildStep other) => false;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons) =>
        Storyboard.From(blocks).SelectMany(board => ReadFilm(board, lessons));

    private static IEnumerable<Entry> ReadFilm(Storyboard board, LessonContext lessons)
    {
        (Block head, BuildContext build) = (board.Head, lessons.Build);
        Entry film = lessons.EntryOf(head, "animation", "film_" + board.Key);
        Entry[] listings = lessons.Buckets.Listings(head, film);
        if (board.FinishedCues(build) is not { } cues)
        {
            // A missing file, or an English line that differs from the spoken one, skips the film
            // without failing the build.
            build.Say($"The film {board.Key} is left out until \"tools/film {board.Key}\" has made it from its present lines.");
            return [];
        }

        // The link is taken from the end of the list, so it must be read right after the asset is
        // added.
        Json Ship(string folder, string fileName, byte[] bytes)
        {
            build.Write($"{Shipped}/{folder}/{fileName}", bytes);
            lessons.Assets.Add(Entries.Asset(fileName));
            return lessons.Assets[^1].Link;
        }

        Entry title = Entries.UiText(film.Id).With("id", film.Id).WithEach("text", language => head.Parts(language, TitleForm)[0]);
        film.With("nameLink", title.Link)
            .WithEach("name", language => head.Parts(language, TitleForm)[0])
            .With("category", lessons.Buckets.CategoryOf(head))
            .WithEach("associatedWords", language => SearchWords(head.Parts(language, TitleForm)[1]))
            .With("video", Ship("videos", film.Id + ".mp4", File.ReadAllBytes(build.Content(board.Video))))
            .With("thumbnail", Ship("thumbnails", film.Id + ".jpg", File.ReadAllBytes(build.Content(board.Poster))))
            .WithEach("subtitleData", language =>
                Ship($"subtitles/{language.Code}", $"{film.Id}_{language.Code}.json", Subtitles(board, cues, language)));
        return [film, title, Entries.UiTextList([title]), .. listings];
    }

    private static byte[] Subtitles(Storyboard board, Cue[] cues, Language language)
    {
        // Rounds first because the format cuts off fractions of a millisecond: 62.5 becomes
        // 00:01:02,500.
        static string Time(float seconds) =>
            TimeSpan.FromMilliseconds(Math.Round(seconds * 1000)).ToString(@"hh\:mm\:ss\,fff", CultureInfo.InvariantCulture);

        // Cues and lines pair by position, which holds because FinishedCues has matched their
        // English in order. Other languages are not compared, and share the English times.
        var content = Json.Array(cues.Select((cue, i) => Json.Object(
            ("index", i + 1), ("timestamp", $"{Time(cue.Start)} --> {Time(cue.End)}"),
                ("text", Storyboard.Words(board.Lines[i], language)))));
        return System.Text.Encoding.UTF8.GetBytes(Json.Object(("subtitleData", Json.Object(("content", content)))).ToString());
    }
}
