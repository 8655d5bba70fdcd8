/*
 * Measures how long tiles take to open and how much memory they hold. Run fills the library,
 * gathers tiles from the menu, the search and two made by hand, and picks a few of each kind. Open
 * then launches each one twice over, always from a settled menu: the first round gives the times,
 * both rounds the highest memory, and the growth between them shows what is not given back.
 */
namespace Bench;

/// <summary>
/// Opens some tiles of every kind from the menu, each up to its first picture; the slide of the menu and the camera's flight come on top.
/// A second round must leave the memory where the first left it.
/// </summary>
internal static class TileTrial
{
    private const int OfEachKind = 3;

    /// <summary>Between them they find the kinds that are on no page.</summary>
    private static readonly string[] Queries = ["femur", "cusp", "gyrus", "cochlea", "thorax"];

    /// <summary>These bring the largest scenes.</summary>
    private static readonly string[] Heavy = ["tour_heartbeat", "view_cadaver_back", "qv_disarticulated_skull", "view_ear_cut_open"];

    public static void Run(Session session)
    {
        // Comes before the tiles are gathered, so that the new view and card can be among them.
        FillLibrary(session);
        // The same tile can turn up on a page and in several searches; type, id and data together
        // tell whether it is the same.
        AssetContainerContent[] tiles = [.. AllTiles().DistinctBy(tile => (tile.GetType(), tile.id, tile.data))
            .GroupBy(tile => tile.GetType()).SelectMany(kind => Some([.. kind]))];

        // Each type marked as a tile kind, but for the one excepted here, must have a tile in the
        // selection, so a new kind that none of the sources yields stops the trial.
        var unmet = Parts.All<TileKindAttribute>().Select(part => part.Member).Except([typeof(TourCreationContent)])
            .Except(tiles.Select(tile => tile.GetType()));
        if (unmet.Any()) throw new InvalidOperationException($"There is no tile of these kinds: {string.Join(", ", unmet)}");

        // ToLookup runs at once, so the whole first round is over before the memory is read below.
        var first = tiles.ToLookup(tile => tile.GetType().Name.Replace("Content", ""), tile => Open(tile, session));
        foreach (var kind in first)
            Report.Line($"slowest tile: {kind.Key}", kind.Max(it => it.Milliseconds) / 1000, "s", most: 0.5);
        var memory = Memory.AfterCollecting();
        // Opens all tiles a second time, and so must stand between the two memory readings. The
        // maximum takes in the first round as well.
        long most = tiles.Select(tile => Open(tile, session)).Concat(first.SelectMany(kind => kind)).Max(it => it.Memory);
        Report.Line($"most memory with one of {tiles.Length} tiles open", most / 1e6, "MB", most: 600);
        Report.Line("the highest peak, from one to the next", Memory.Peak / 1e6, "MB");
        memory.ReportGrowth("the second time", Memory.AfterCollecting());
    }

    private static void FillLibrary(Session session)
    {
        var library = FavoritesManager.Required;
        MainMenuScreen.Required.SetToOutState();
        library.StartMakeNewView("A view");
        session.Rest();
        library.StartMakeNewNotecard("A card", "");
        session.Rest();
        MainMenuScreen.Required.AnimateIn();
        session.Rest();
    }

    private static IEnumerable<AssetContainerContent> AllTiles()
    {
        var found = Queries.SelectMany(query => AppSearchManager.Instance().PerformSearch(query).Values).SelectMany(hits => hits);
        return MenuStateManager.Instance.Tabs.SelectMany(GroupsOf).SelectMany(group => group.contents)
            .Concat(AssetFactory.MakeContentFromList(found))
            .Concat([new MuscleAttachmentsContent("", "400863"), new GenericLandmarksContent("1", "450000")]);
    }

    private static IEnumerable<AssetContainer> GroupsOf(MenuState tab) => (tab.HasSubstates ? tab.Substates : [tab]).SelectMany(page =>
    {
        // The containers are asked for by tab, so the page has to be switched to first. A tab
        // without substates serves as its own single page.
        MainMenuScreen.Required.SwitchToMenuBasedOnID(page.ID);
        return MainMenuScreen.GetContainersBasedOnMenuState(tab);
    });

    /// <summary>
    /// Takes tiles at even distances: of ten, numbers 0, 3 and 6. Of two it takes 0, 0 and 1, and
    /// Union drops the repeat. The heavy ones are added wherever they lie.
    /// </summary>
    private static IEnumerable<AssetContainerContent> Some(AssetContainerContent[] kind) =>
        Enumerable.Range(0, OfEachKind).Select(i => kind[i * kind.Length / OfEachKind])
            .Union(kind.Where(tile => Heavy.Contains(tile.data?.Id ?? tile.id)));

    private static (double Milliseconds, long Memory) Open(AssetContainerContent tile, Session session)
    {
        // Film and screens left by the previous tile are closed before the clock starts, so their
        // closing is not charged to this one.
        MoviePlayer.Required.Exit();
        SlidingScreens.CloseOthers(MainMenuScreen.Required);
        MainMenuScreen.Required.AnimateIn();
        session.Rest();

        // Noted before the click, because a tile shows that it has opened either by a new last
        // launch or by another screen in front.
        var (before, screen) = (ContentLauncher.Required.Last, SlidingScreens.Front);
        double opening = Trial.Time(() =>
        {
            tile.OnClick();
            session.Until(() => !ReferenceEquals(ContentLauncher.Required.Last, before) || SlidingScreens.Front != screen);
            session.Frame();
        });
        if (MoviePlayer.Required.IsActive) opening += AwaitFilm(session);
        session.Rest();
        // Read while the tile is still open; the next call closes it.
        return (opening, Environment.WorkingSet);
    }

    /// <summary>The player grows for a given time, which passes here in earnest and is not counted.</summary>
    private static double AwaitFilm(Session session)
    {
        // Real time has to pass here, outside the clock; the frame below then advances the program
        // by the same duration.
        Thread.Sleep(TimeSpan.FromSeconds(AnimationHelper.moviePlayerAnimationDuration));
        return Trial.Time(() =>
        {
            session.Frame(AnimationHelper.moviePlayerAnimationDuration);
            session.Until(() => MoviePlayer.Required.IsPlaying);
        });
    }
}
