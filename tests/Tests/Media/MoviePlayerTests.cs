/*
 * Plays a real short film in the movie player and checks its controls, captions, alerts and
 * closing, then the catalogue that offers films. The constructor gathers icons, subtitles and
 * video in a scratch folder through Ship, which also points Resources there. Open loads the film
 * and waits for it to play; tests that expect a failure call Player.Load themselves, since that
 * wait would not end well. AssertClosed checks that the player has given back what it took from
 * the rest of the program.
 */
using Engine.Video;

namespace Tests.Media;

public sealed class MoviePlayerTests : ProgramTest
{
    private const string Video = "Contentful/animations/videos/heart.mp4",
        Subtitles = "Contentful/animations/subtitles/en/heart_sub_en.json";

    /// <summary>
    /// The decoder's search path is static and one test changes it, so the value found at the start
    /// is kept and Dispose puts it back.
    /// </summary>
    private readonly string searchPath = Ffmpeg.SearchPath;
    /// <summary>
    /// The names differ from the shipped files: "heart.final.mp4" has to lead to heart.mp4, cut at
    /// the first dot, and the German subtitles to the English file of the language in use.
    /// </summary>
    private readonly VeltisAnimation film = new("s", "heart", "cancel", "physiology", "", "heart.final.mp4", "heart_sub_de", null);
    private readonly List<string> hits = [];

    /// <summary>
    /// GetFiles returns its whole list before the first Ship moves Resources to the scratch folder,
    /// so the icons are still read from the program's own folder.
    /// </summary>
    public MoviePlayerTests()
    {
        AnalyticsClient.Logged.Add(Selecting, hit => hits.Add(hit.ToString()));

        // The player reads its icons as it goes.
        foreach (string file in Directory.GetFiles(Path.Combine(Resources.Folder, "universal_assets/ui")))
            Ship("universal_assets/ui/" + Path.GetFileName(file), File.ReadAllBytes(file));
        // One line of text covers the film's four seconds, so it can be looked for at any moment.
        Ship(Subtitles, SubtitleTests.Document((1, "0,000 --> 4,000", "The heart fills.")));
        Ship(Video, Videos.Counting.Value);
    }

    private static MoviePlayer Player => MoviePlayer.Required;
    private static VideoPlayer Decoder => Player.Get<VideoPlayer>()!;

    public override void Dispose()
    {
        Ffmpeg.SearchPath = searchPath;
        base.Dispose();
    }

    [Fact]
    public void The_controls_work_and_are_reported()
    {
        Open();
        Assert.Null(UiFinder.Find("The heart fills."));
        foreach (string button in new[] { "Captions", "Mute", "Play or Pause" }) Click(button);
        // Captions begin switched off, so one click shows the text; the other two clicks mute and
        // pause.
        Assert.Equal((true, true, false), (UiFinder.Find("The heart fills.") != null, Player.Muted, Player.IsPlaying));

        Click("Scrubber");
        Frames(2);
        // Clicking the scrubber hits its middle, 2 of 4 seconds. The film was paused by then, so
        // this also shows that seeking sets it going again.
        Assert.Equal((true, "0:02 / 0:04"), (Player.IsPlaying, Player.GetCurrentTimestamp()));
        Click("Restart");
        Assert.InRange(Decoder.Time, 0, 0.1);
        Click("Exit Film");
        AssertClosed();
        // The trailing blanks and bars are trimmed because some reports have an empty last field.
        Assert.Equal(["Closed Captioning | On", "Mute | On", "Play/Pause | Pause", "Scrubber", "Restart", "Exit"],
            hits.Where(hit => hit.StartsWith("Movie")).Select(hit => hit.Replace("Movie Player | Movie Player: ", "").TrimEnd(' ', '|')));
    }

    [Fact]
    public void A_tap_first_brings_back_the_controls_and_the_next_film_has_them_working()
    {
        Open();
        Seconds(1.7f);
        // By now the controls have faded. The tap in the middle may just bring them back and must
        // not pause the film.
        Click(Screen.Size / 2);
        Seconds(0.6f);
        Assert.True(Player is { IsPlaying: true, Interactable: true });

        // The film runs to its end and the player closes by itself. Opening it again shows that
        // nothing from that closing holds the controls back.
        Until(() => !Player.IsActive);
        AssertClosed();
        Open();
        Click("Exit Film");
        AssertClosed();
    }

    [Fact]
    public void The_picture_is_whole_between_the_controls_and_fills_the_screen_without_them()
    {
        Open();
        // Areas are looked up by name at each call, as the picture grows once the controls are
        // gone.
        Rect Area(string name) => Player.Object.SelfAndDescendants().First(part => part.Name == name).AsUi().ScreenArea;
        Assert.False(Area("Screen").Overlaps(Area("Top")) || Area("Screen").Overlaps(Area("Bottom")));
        Seconds(2);
        Assert.Equal(Screen.Height, Area("Screen").Height, 0.5f);
    }

    /// <summary>
    /// The controls are gone 2 seconds after opening if nobody touches anything, but are still
    /// there 3.5 seconds after a touch. While paused they stay for 12 seconds, three times the
    /// film's length.
    /// </summary>
    [Theory]
    [InlineData(true, false, 3.5f, true)]
    [InlineData(true, true, 12, true)]
    [InlineData(false, false, 2, false)]
    public void The_controls_stay_longer_after_a_touch_and_for_as_long_as_the_film_is_paused(bool byTouch, bool pauses, float seconds, bool stay)
    {
        Open();
        if (pauses) Click("Play or Pause");
        // This point lies 20 below the upper edge, on the title, so the touch sets off no button.
        Vector2 title = new(Screen.Width / 2, Screen.Height - 20);
        if (byTouch) Send(new TouchEvent(1, TouchPhase.Began, title), new TouchEvent(1, TouchPhase.Ended, title));
        Seconds(seconds);
        Assert.Equal(stay, Player.Interactable);
    }

    [Theory, InlineData("missing"), InlineData("foreign"), InlineData("cut off"), InlineData("no decoder")]
    public void What_cannot_be_played_gives_an_alert_and_closes_the_player(string fault)
    {
        // The name leads out of the folder and back to a film that exists, and must still count as
        // not playable.
        if (fault == "missing") film.Filename = "../videos/heart";
        if (fault == "foreign") Ship(Video, "This is no film.");
        if (fault == "cut off") Ship(Video, Videos.Counting.Value[..(Videos.Counting.Value.Length / 2)]);
        // The scratch folder holds no decoder. This case has its own alert, as the film itself is
        // sound.
        if (fault == "no decoder") Ffmpeg.SearchPath = Scratch;
        Player.Load(film);
        Until(() => !Player.IsActive, mostSeconds: 4);
        AssertClosed();
        Assert.NotNull(UiFinder.Find(LocalizationManager.Text(fault == "no decoder" ? "film_needs_ffmpeg" : "film_cannot_play")));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Bad_subtitles_leave_the_film_playing(bool missing)
    {
        Ship(Subtitles, "{\"subtitleData\": [");
        // With no subtitle file the Captions button is missing; with a damaged one it is there,
        // and the film plays on in both cases.
        if (missing) film.SubtitleFilename = "other";
        // Captions are wanted before the film opens, so the subtitles are asked for at once.
        LocalizationManager.ClosedCaptions = true;
        Open();
        Seconds(0.5f);
        Assert.Equal((true, missing), (Player.IsPlaying, UiFinder.Find("Captions") == null));
    }

    [Fact]
    public void The_catalogue_counts_its_films_by_pack_and_its_tile_plays_one()
    {
        static Json Fields(params (string, Json)[] fields) => Json.Object(("fields", Json.Object(fields)));
        int[] packs = [2, 1, 0, 1, 2];
        var films = packs.Select((pack, i) =>
            Fields(("id", $"id{i}"), ("name", $"Film[br]{i}"), ("pack", pack), ("fileName", $"f{i}.mp4")));
        Ship("Contentful/animations/animations_en.txt",
            Fields(("packs", Json.Array(Fields(("animations", Json.Array(films)))))).ToString());
        // Just this film has a file, so the player can start only if the tile picks the right one.
        Ship("moviePlayer/free_movies/f4.mp4", Videos.Counting.Value);
        AnimationsLoader.Required.LanguageChange();
        Until(() => AnimationsLoader.Required.doneLoading);
        // The first count belongs to pack 1, the second to pack 2. The film of pack 0 is counted
        // in neither.
        Assert.Equal([2, 2], AnimationsLoader.Required.packCounts);

        // Pack and place count from 0 here, so "1", "1" is the second film of pack 2, id4. The
        // report counts from 1.
        new AnimationContent("1", "1").OnClick();
        Until(() => Player.IsPlaying);
        Assert.Contains("Media via Menu | Pack: 2, ID: 2 | id4", hits);
    }

    [Fact]
    public void The_catalogue_is_also_read_from_its_older_form()
    {
        // In a raw string the \n is a backslash and a letter, which the reader has to turn into a
        // line break. The film without a short name and the one with pack 99999 are left out.
        Ship("old.xml", """
            <packs><film file="a.mp4" short="beat" full="The\nbeat" pack="2"/><film file="b.mp4" full="No id" pack="1"/>
            <film file="c.mp4" short="lung" full="Beat and breath" pack="2"><film file="d.mp4" short="far" full="Far" pack="99999"/></film></packs>
            """);
        Ship("bad.xml", "<packs><film short='x' full='Beat' pack='1'/><film");
        var catalogue = AnimationsLoader.Required;
        catalogue.readAnimations("bad", catalogue.animationsList);
        // Emptying the list keeps whatever the damaged file gave out of the results for the
        // second.
        catalogue.animationsList.Clear();
        catalogue.readAnimations("old", catalogue.animationsList);

        // Packs are stored counting from 0, so pack 2 becomes 1, and the index runs within the
        // pack, not within the file.
        Assert.Equal([("a.mp4", "The\nbeat", 1, 0), ("c.mp4", "Beat and breath", 1, 1)],
            catalogue.animationsList.Select(found => (found.file, found.fullName, found.pack, found.index)));
        Assert.Equal([0, 2], catalogue.packCounts);
        Assert.Equal([("0", AppSearchPriority.AssetNameMatching), ("1", AppSearchPriority.AssetNameSomewhere)],
            catalogue.Search("BEAT").Select(hit => (hit.id!, hit.priority)));
        Assert.Equal((2, 0), (catalogue.GetAssetsForPack("1").Count, catalogue.GetAssetsForPack("0").Count));
        Assert.Equal(2, Complaints.Length);
    }

    private static void AssertClosed()
    {
        // Closing takes time to fade, so the checks wait for it.
        Seconds(0.7f);
        Assert.False(Player.IsRunning);
        // A reason left in the gate, an entry left for the back button or a changed scale would
        // disturb the program after the film.
        Assert.DoesNotContain(nameof(MoviePlayer), InputGate.Reasons);
        Assert.DoesNotContain("movie_player", AndroidBackButtonStack.Instance.IDs);
        Assert.Equal(ScalingManager.ScaleFactor(), ScalingManager.GetModifiedScaleFactor());
    }

    private void Open()
    {
        Player.Load(film);
        Until(() => Player.IsPlaying);
        Frames();
    }

    private void Ship(string path, string text) => Ship(path, System.Text.Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Paths are relative to the scratch folder. Writing to the same path again replaces the file,
    /// which is how tests swap in damaged ones.
    /// </summary>
    private void Ship(string path, byte[] bytes)
    {
        SafeFile.Write(Path.Combine(Scratch, path), bytes);
        Resources.Open(Scratch);
    }
}
