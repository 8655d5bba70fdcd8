/*
 * This base class holds what tests need to run the program as a user would, quit it and start it
 * again. Restart resets the world, starts with the given arguments and waits until the greeting is
 * gone and the last state is loaded or a window is up. ResumablePlaces opens one sample of each
 * kind of content, and Place sums up where the program is as text, so that two moments can be
 * compared. Place writes -1 for the frame of a beating heart that plays, since a running frame
 * number would differ between two readings. Rest belongs after each step that sets something
 * moving.
 */
namespace Tests.Startup;

/// <summary>Runs the program as a user meets it, more than once.</summary>
public abstract class UserSessionTest() : ProgramTest(start: false)
{
    /// <summary>One place in each kind of content that shows a model or a slide.</summary>
    protected static readonly Dictionary<string, Action> ResumablePlaces = new()
    {
        ["view"] = () => Open("view_female_pelvis", then: () => Selecting.selectObjectByID(FemurFemale)),
        ["close-up"] = () => Open("view_eye_cut_open"),
        ["paused close-up"] = () => Open("qv_disarticulated_skull", then: () => AnimatedSceneController.instance!.Pause()),
        ["lab table"] = () => Open("view_cadaver_back"),
        ["tour"] = () => Tours.OpenTour("tour_atherosclerosis", 2),
        ["beating heart"] = OpenHeartAndSetIt,
        ["slideshow"] = () => Slideshow.Required.OpenByID("slides_cirrhosis", 2),
        ["slice"] = () => VeltisCrossSectionManager.Required.OpenSlice("xs_neck"),
        ["cross section"] = () => QueryParameters.CalledID("xs_thorax_4"),
        ["muscle action"] = () => MuscleActionsControl.Required.Open(MuscleActionsControl.Required.GetActionByName("action_jaw_closing")!),
        ["muscle"] = () =>
            Open("view_spleen", then: () => MuscleDetailsManager.EnterMuscleView("bloodsupply", "400863", false, fromMuscleActions: false)),
        ["landmark of a bone"] = () => LandmarkManager.Required.Launch(TibiaLeft, 2),
        ["landmark of a tooth"] = () => DentalDetailsManager.Required.Launch("400030", 12),
        ["tour of saved views"] = () => Tours.LoadModelTour(ModelTourLibraryEntry.FromViews("Mine", [.. SavedViews]).CreateModelTour(), 1),
        ["tour of plain views"] = () => new TourLibraryEntry("")
        {
            timelineList = [.. SavedViews.Select(view => view.timeline)],
            sceneList = [.. SavedViews.Select(view => view.scene)],
        }.ActivateTourStep(1),
    };

    /// <summary>
    /// The views are looked up anew on each access, which happens when one of the actions above
    /// runs and not when the table is built. ViewLoader must have them by then, or the lookup by id
    /// throws.
    /// </summary>
    private static IEnumerable<ViewLibraryEntry> SavedViews => ((string[])["view_skeleton", "view_ear_cut_open", "view_spleen"])
        .Select(id => ViewLoader.Required.viewsByID[id]).Select(view => new ViewLibraryEntry(view.id, view.timeline, "male", view.scene));

    /// <summary>
    /// Fetched on each access and not kept, because Restart resets the world.
    /// </summary>
    protected static MainMenuScreen Menu => MainMenuScreen.Required;
    protected static ModelTourManager Tours => ModelTourManager.Required;

    /// <summary>All that tells one place in the program from another. From the third line on it is in no language.</summary>
    protected static string Place => string.Join('\n',
        Menu.IsMainMenuOpen ? "menu" : "model",
        string.Join(' ', ContentModes.Active.Select(mode => $"{mode.GetType().Name} {(mode as IInfoBoxSource)?.Title}"))
            + AnimatedSceneController.instance?.Place,
        Gender.getGender(), guiMenu.Required.currExtraScene,
        Slideshow.Required.CurrentSlide?.Id ?? TimelineLinkFunctions.Capture().Without(TimelineCommand.ArConfig).ToString(),
        BeatingHeartController.instance is { IsActive: true } heart
            ? $"{heart.BPM} {heart.BloodOn} {heart.EKGOn} {(heart.IsPlaying ? -1 : heart.CurrentFrame)}"
            : "");

    /// <summary>As after a kill: only the preferences and the files are left.</summary>
    protected static void Restart(params string[] arguments)
    {
        // The reset comes first and the options are set before Start, which has to find them in
        // place.
        World.Reset();
        Host.Options = StartOptions.Parse(arguments);
        Start(asUser: true);
        // The greeting is closed again on each poll until it is gone. After that either a loaded
        // state or an open window ends the wait, as a start may stop at a question to the user.
        Until(() => PassGreeting() && (SaveStateManager.Required.IsLoaded() || PopupManager.Required.HasActiveWindow()));
        Rest();
    }

    protected static void Rest()
    {
        // Movement may begin a little after the call that causes it, so waiting for its end at
        // once could succeed before it has begun.
        Seconds(0.7f);
        Until(() => !CameraFunctions.Required.animating && !SlidingScreens.AnyMoves && !CrossSectionManager.Required.IsAnimating());
        Seconds(0.5f);
    }

    protected static void Open(string view, Action? then = null)
    {
        // An id that cannot be opened fails here, and the follow-up action runs once the view has
        // come to rest.
        Assert.True(guiMenu.Required.OpenQuickview(view));
        Rest();
        then?.Invoke();
    }

    /// <summary>A change that no opening of the same content would bring back by itself.</summary>
    protected static void LookAround()
    {
        var orbit = ObjectInspectionCamera.Required;
        orbit.UpdateCamera(orbit.Pose with { X = orbit.Pose.X + 7 });
        Rest();
    }

    protected static void OpenHeartAndSetIt()
    {
        Tours.OpenTour("tour_heartbeat", 1);
        Rest();
        var heart = BeatingHeartController.Required;
        // Both toggles turn the state that the tour stop has set into its opposite, so opening the
        // stop again would not give the same result.
        heart.ToggleBloodFlow();
        heart.ToggleEKGWave();
        heart.UpdateCurrentBPM(88, animate: false, showHeartIcon: false);
        // Toggling a heart that is already paused would start it. It must stand still before the
        // frames are advanced, so that the frame reached stays and can be compared.
        if (heart.IsPlaying) heart.TogglePlayState();
        heart.GoFowardCertainNumberOfFrames(3);
    }

    /// <summary>Cuts, doubles, drops or overwrites some of it.</summary>
    protected static string Mutated(string text, Random random)
    {
        string[] poison =
            ["", "/", "../../", "-1", "99999999999", "NaN", "\0", "\ud83d", "{", "}", "|", "\"", "UW", "YU", "%", "<b>", "e", "."];
        // The position may lie just past the end, and the length is cut to what is left: at 8 in a
        // text of 10, a draw of 5 becomes 2. An empty text gives 0 for both, which the calls below
        // accept.
        int at = random.Next(text.Length + 1), length = Math.Min(random.Next(6), text.Length - at);
        // Of eight equally likely draws, 0 cuts the text, 1 repeats its tail, and the other six
        // replace a piece. For "view_eye" at 5 these give "view_", "view_eyeeye" and, with length
        // 2 and "/", "view_/e". An empty replacement just deletes, and a length of 0 just inserts.
        return random.Next(8) switch
        {
            0 => text[..at],
            1 => text + text[at..],
            _ => text.Remove(at, length).Insert(at, poison[random.Next(poison.Length)]),
        };
    }

    private static bool PassGreeting()
    {
        // Restart calls this repeatedly, so it closes the screen each time and reports whether the
        // greeting is over.
        OnboardingScreenController.Required.Close();
        return !Arrival.IsGreeting;
    }
}
