/*
 * These tests open one kind of content after another and look for anything the earlier one leaves
 * behind, such as panels, texts, fading, scenes or a running decoder. Contents maps each kind to
 * the action that opens it, and Show runs that action and waits for rest. The largest test first
 * records the traces of each kind when opened from the whole body, then compares them with the
 * traces after another kind in which Meddle has turned, selected and pressed things. The later
 * tests each replay one short sequence of steps, often with the next step taken before the
 * previous one has settled.
 */
using Drive;
using Engine.Video;

namespace Tests.Startup;

/// <summary>Every kind of content against every other, and against a change of language.</summary>
public sealed class WholeTests : UserSessionTest
{
    private static readonly string[] Sexes = [GenderController.Female, GenderController.Male];

    /// <summary>
    /// The table starts as a copy of the inherited one, so the kinds added here do not appear in
    /// ResumablePlaces.
    /// </summary>
    private static readonly Dictionary<string, Action> Contents = new(ResumablePlaces)
    {
        ["whole body"] = () => guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, "", "")),
        ["structure"] = () => guiMenu.Required.DoStructureViewStuff(TibiaLeft),
        ["muscle pins"] = () => new MuscleAttachmentsContent("", "400863").OnClick(),
        ["areas of the brain"] = () => GenericLandmarkManager.Required.Launch("450000", 1),
        ["film"] = () => new VeltisAnimationContent(data: AnimationLoader.instance!.GetAllContent()[0]).OnClick(),
        ["multiple choice"] = () => MultipleChoiceQuizPresenter.Required.Open(MultipleChoiceQuizLoader.Required.GetAllContent()[0]),
        ["structure quiz"] = () => QuizManager.Required.DoQuizStuff(QuizManager.Required.quizViews["skeletal"][0]),
    };

    /// <summary>The layouts differ only in their panels, so on the phone each kind meets just its two neighbours.</summary>
    [Theory, InlineData("laptop", true), InlineData("small phone", false)]
    public void NothingIsLeftOfOneKindOfContentInAnother(string screen, bool allPairs)
    {
        StartOn(screen);
        // The sex is the user's choice, and stays.
        Dictionary<(string Kind, string Sex), string[]> alone = [];
        foreach (var (kind, sex) in from kind in Contents.Keys from sex in Sexes select (kind, sex))
        {
            // Each recording starts from the whole body in the wanted sex, so nothing of the kind
            // recorded before should be in it.
            guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, sex, ""));
            Rest();
            alone[(kind, sex)] = TracesOf(kind);
        }

        List<string> faults = [];
        string[] kinds = [.. Contents.Keys];
        // The loop above ended with the last kind, so that is what is on screen when the sequence
        // begins.
        string first = kinds[^1];
        // With 22 kinds, all ordered pairs take 462 openings. The short way goes through the list
        // and back in 43, skipping the last kind on the way back because it is already open.
        foreach (string second in allPairs ? EachAfterEveryOther(kinds) : [.. kinds, .. Enumerable.Reverse(kinds).Skip(1)])
        {
            // This acts on the content that is about to be left, so that there is something to
            // leave behind.
            Meddle("fade", "pronunciation");
            // The sex is read before the next kind is opened, since opening it may change the sex.
            string[] expected = alone[(second, Gender.getGender())];
            if (Traces.Difference(expected, TracesOf(second)) is { } left) faults.Add($"{second} after {first}: {left}");
            if (first == "film") Assert.True(Traces.ChildrenEnd(), $"The film's decoder goes on in {second}.");
            first = second;
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(Complaints);
    }

    [Theory, InlineData("laptop"), InlineData("small phone")]
    public void NoTextIsLeftInTheOldLanguage(string screen)
    {
        StartOn(screen, "--lang", "ja");
        List<string> faults = [];
        foreach (string kind in Contents.Keys)
        {
            // The round before ended in German, so each kind has to be opened in Japanese again.
            LocalizationManager.Required.ChangeLanguage("ja");
            Rest();
            Show(kind);
            // Unfolding these brings more text on screen that has to change its language.
            Meddle("definition", "related_content");
            // Without Asian text on screen before the change, finding none after it would prove
            // nothing.
            Assert.Contains(UiFinder.VisibleTexts(), Traces.IsAsian);
            LocalizationManager.Required.ChangeLanguage("de");
            Rest();
            faults.AddRange(UiFinder.VisibleTexts().Where(Traces.IsAsian).Select(text => $"{kind}: {text}"));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Theory, InlineData("view"), InlineData("slideshow")]
    public void ALinkThatEndsTheFullScreenGivesTheInfoBoxBack(string kind)
    {
        Restart();
        Show(kind);
        ToolBar.Current.SetFullScreen(true);
        Rest();
        AndroidShareLinkHandler.Required.handleSharedLinkReceived("qxpath://open?i=qv_skeleton");
        Rest();
        // The link has ended the full screen by now, so selecting a structure must bring the info
        // box into sight.
        Tap(TibiaLeft);
        Rest();
        Assert.True(InfoBoxPositioner.Required.IsInSight);
    }

    [Theory]
    [InlineData("slice", "landmark of a bone"), InlineData("cross section", "muscle pins"), InlineData("beating heart", "muscle pins")]
    public void ExitBringsBackNoSceneWithoutItsPanels(string first, string second)
    {
        Restart();
        Show(first);
        Show(second);
        // The first content brought a scene of its own and the second replaced it. Leaving the
        // second has to end at the plain body, not at the first scene.
        VisibilityButtonsControl.Required.ExitButton();
        Rest();
        Assert.Equal("", guiMenu.Required.currExtraScene);
        Assert.True(Looks.IsShown(Structure(TibiaLeft)));
    }

    [Fact]
    public void ARowOfATrailThatIsLeavingWithItsCloseUpDoesNothing()
    {
        Restart();
        Show("close-up");
        Meddle("Breadcrumb Button");
        // The row is fetched while it still exists. No frame runs between opening the whole body
        // and pressing it, so the press meets a trail that is on its way out.
        var row = InfoBox.Required.Object.GetInChildren<BreadcrumbObject>()!;
        Contents["whole body"]();
        row.ButtonPress();
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AMuscleThatStaysFadedLosesTheGlassOfItsOwnView()
    {
        Restart();
        Show("muscle pins");
        // The renderer is looked up while the muscle is still the chosen one, and kept to read its
        // tint after the mode has been left.
        var muscle = MuscleDetailsManager.GetChosenMuscle()!.GetInChildren<Renderer>()!;
        ContentModes.LeaveOthers();
        Rest();
        Assert.Equal(Looks.fadeValue, muscle.Tint.A);
    }

    [Fact]
    public void AModeThatIsLeftAtOnceBringsNoEmptyInfoBoxBack()
    {
        Restart();
        Show("close-up");
        Contents["muscle pins"]();
        // Three frames are too few for the opening to settle, so the mode is left while its panels
        // are still on the move.
        Frames(3);
        MuscleDetailsManager.Required.Leave(replay: true);
        Rest();
        Assert.False(InfoBoxPositioner.Required.IsInSight);
    }

    [Fact]
    public void ExitFindsAViewToReturnToAfterALinkedSlide()
    {
        Restart();
        Show("slideshow");
        // The link is made from the slide on screen and handed straight back, so the slide is now
        // open through a link and not through the program's own controls.
        AndroidShareLinkHandler.Required.handleSharedLinkReceived(guiMenu.Required.GenerateShareLink());
        Rest();
        Show("muscle pins");
        MuscleDetailsManager.Required.Leave(replay: true);
        Rest();
        Assert.True(Looks.IsShown(Structure(TibiaLeft)));
    }

    [Fact]
    public void AnIsolationThatBeginsInTheFlightToAStructureLeavesAHistory()
    {
        Restart();
        Contents["structure"]();
        Frames(3);
        // This makes sure the flight is still under way. If it had ended, the isolation would
        // begin at rest and the test would miss its case.
        Assert.True(CameraFunctions.Required.animating);
        HistoryManager.Required.TrackHistoryFromIsolate();
        Rest();
        HistoryManager.Required.StopTrackingIsolateHistory();
        Assert.NotNull(HistoryManager.Required.currentHistory);
    }

    [Fact]
    public void AFilmThatCannotBePlayedLeavesWhatWasOpen()
    {
        Restart();
        Show("tour");
        string place = Place, searchPath = Ffmpeg.SearchPath;
        // The decoder is now looked for in the scratch folder, so the film cannot be played.
        Ffmpeg.SearchPath = Scratch;
        try
        {
            Show("film");
        }
        finally
        {
            // The path is static and would outlast this test, so it is put back even when opening
            // the film throws.
            Ffmpeg.SearchPath = searchPath;
        }
        Assert.Equal(place, Place);
    }

    private static void StartOn(string screen, params string[] arguments)
    {
        // The options and the screen are set before the start, because the layout is chosen then
        // and kept for the whole run.
        Host.Options = StartOptions.Parse(arguments);
        LayoutWalk.Use(screen);
        Start();
        Rest();
    }

    private static void Show(string kind)
    {
        Contents[kind]();
        Rest();
    }

    private static string[] TracesOf(string kind)
    {
        Show(kind);
        // Whether the definition is unfolded stays from one content to the next.
        if (MainButtonsControl.Required.definitionsButton.IsOn() && UiFinder.Find("definition") != null && InputGate.Lets(InputKinds.Model))
        {
            Click("definition");
            Rest();
        }
        // A film leaves what lies beneath it as it is, and a quiz shuffles its questions.
        string[] model = kind is "slideshow" or "film" or "multiple choice" ? [] : Traces.OfModel();
        // A slideshow is left out of the comparison of models but not of this one, while a
        // structure quiz is the other way round.
        string[] texts = kind is "film" or "structure quiz" or "multiple choice" ? [] : Traces.OfTexts();
        return [.. Traces.BehindTheScenes(), .. Traces.OfPanels(), .. model, .. texts];
    }

    /// <summary>An Euler tour from the last kind: every ordered pair of different kinds follows one another once.</summary>
    private static IEnumerable<string> EachAfterEveryOther(string[] kinds)
    {
        // Each kind gets a stack of the kinds that have yet to follow it, and each pop uses up one
        // ordered pair.
        var waysOut = kinds.ToDictionary(kind => kind, kind => new Stack<string>(kinds.Where(other => other != kind)));
        Stack<string> path = new([kinds[^1]]), tour = [];
        while (path.TryPeek(out string? here))
        {
            // The walk goes on while the current kind has an unused way out. At a dead end the
            // kind moves to the tour, and the walk resumes from the one before it, which works in
            // the missing detours.
            if (waysOut[here].TryPop(out string? next)) path.Push(next);
            else tour.Push(path.Pop());
        }
        // A stack lists its latest entry first, so the tour starts with the last kind, which is
        // dropped because it is already open. For a, b and c the result is b c a b a c, which
        // after c contains all six pairs.
        return tour.Skip(1);
    }

    /// <summary>What a user does in any content: turn it, select something, and press these buttons where it has them.</summary>
    private static void Meddle(params string[] buttons)
    {
        // Where gestures are blocked a user could do none of this, so the buttons are left alone
        // as well.
        if (!InputGate.Lets(InputKinds.Gestures)) return;
        var orbit = ObjectInspectionCamera.Required;
        orbit.UpdateCamera(orbit.Pose with { X = orbit.Pose.X + 7 });
        // The candidate is the last running renderer with a pick colour that is not of the other
        // sex. If there is none, or a painted view is open, nothing is selected.
        if (Traces.Objects().Where(part => !BodyState.IsOfOtherSex(part)).Select(part => part.Get<Renderer>())
                .LastOrDefault(drawn => drawn is { IsRunning: true, PickColor: not null })
            is { PickColor: { } colour } && Selecting.PaintedView == null)
        {
            // Selection goes by colour: the quantised pick colour has to be set before
            // SelectEvent, which takes the structure from it.
            Selecting.CurrentSecretColor = PickingColor.Quantise(colour);
            Selecting.SelectEvent();
        }
        Seconds(0.6f);
        foreach (string button in buttons)
        {
            // Each button is looked up just before its click, as the click before may have brought
            // it or taken it away.
            if (UiFinder.Find(button) != null) Click(button);
        }
        Seconds(0.4f);
    }
}
