/*
 * Opens the screens of the table in turn, lets each come to rest, and then runs frames without
 * input. Run first times the turning skeleton once, and that one figure is the measure for all the
 * screens. Measure reports three things for a screen: the time of a frame, the frames painted
 * again and the bytes allocated. A new screen needs no more than a row in the table, with an
 * action that opens it.
 */
namespace Bench;

/// <summary>Leaves every kind of screen alone, and holds its frames against one of the turning skeleton.</summary>
internal static class IdleTrial
{
    private const int Frames = 300;

    /// <summary>
    /// Keys are the names in the report, and the screens are opened in the order written here.
    /// </summary>
    private static readonly OrderedDictionary<string, Action<Session>> Screens = new()
    {
        ["menu"] = _ => MainMenuScreen.Required.AnimateIn(),
        ["settings"] = _ => SettingsScreen.Required.Open(),
        ["selected structure"] = _ => guiMenu.Required.DoStructureViewStuff("000923"),
        ["paused film"] = PauseFilm,
        ["slideshow"] = _ => Slideshow.Required.OpenByID("slides_cirrhosis", 2),
        ["tour"] = _ => ModelTourManager.Required.OpenTour("tour_atherosclerosis", 2),
        ["paused heart"] = PauseHeart,
        ["structure quiz"] = _ => QuizManager.Required.DoQuizStuff(QuizManager.Required.quizViews["skeletal"][0]),
        ["multiple choice"] = _ => MultipleChoiceQuizPresenter.Required.Open(MultipleChoiceQuizLoader.Required.GetAllContent()[0]),
        ["slice"] = _ => VeltisCrossSectionManager.Required.OpenSlice("xs_neck"),
        ["cross section"] = _ => QueryParameters.CalledID("xs_thorax_4"),
        ["landmark"] = _ => LandmarkManager.Required.Launch("000923", 2),
        ["muscle pins"] = _ => new MuscleAttachmentsContent("", "400863").OnClick(),
        ["lab table"] = _ => guiMenu.Required.OpenQuickview("view_cadaver_back"),
    };

    public static void Run(Session session)
    {
        guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, "", ""));
        session.Rest();
        // Taken before any screen is opened, while the view from the line above is still the one
        // shown.
        double turning = Trial.Median(31, i => Trial.TurnSkeleton(session, i));
        foreach (var (name, open) in Screens)
        {
            SlidingScreens.CloseOthers(MainMenuScreen.Required);
            open(session);
            session.Rest();
            session.Rest();
            Measure(name, session, turning);
        }
    }

    /// <summary>
    /// Expects a screen that has come to rest, since whatever still moves would count as painting.
    /// The bytes are those of the calling thread alone.
    /// </summary>
    private static void Measure(string screen, Session session, double turning)
    {
        (int drawn, long bytes) = (Graphics.FramesDrawn, GC.GetAllocatedBytesForCurrentThread());
        // Counted in a loop of its own, before the timed one, so that what the timing itself
        // allocates does not weigh on the screen.
        for (int frame = 0; frame < Frames; frame++) session.Frame();
        (drawn, bytes) = (Graphics.FramesDrawn - drawn, GC.GetAllocatedBytesForCurrentThread() - bytes);

        double idle = Trial.Median(Frames, _ => Trial.Time(() => session.Frame()));
        // With 10 ms for a turning frame, an idle frame of 0.2 ms gives 2 %.
        Report.Line($"idle: {screen}", 100 * idle / turning, "% of a frame", most: 5);
        Report.Line("  frames painted again", drawn, "", most: 0);
        Report.Line("  allocated in a frame", (double)bytes / Frames, "bytes", most: 0);
    }

    private static void PauseFilm(Session session)
    {
        new VeltisAnimationContent(data: AnimationLoader.instance!.GetAllContent()[0]).OnClick();
        // Opening does not mean playing yet. The key is pressed once the film runs and the screen
        // has settled, so that it meets a playing film.
        session.Until(() => MoviePlayer.Required.IsPlaying);
        session.Rest();
        session.Press(Key.Space);
    }

    private static void PauseHeart(Session session)
    {
        ModelTourManager.Required.OpenTour("tour_heartbeat", 1);
        session.Rest();
        // The call toggles, so on a heart that already stands still it would start the beat.
        if (BeatingHeartController.Required.IsPlaying) BeatingHeartController.Required.TogglePlayState();
    }
}
