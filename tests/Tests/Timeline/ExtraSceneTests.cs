/*
 * Takes extra scenes through loading, use, undo, failure and return to the body. The constructor
 * registers the templates of the tests and of the bead example before it starts the program, so
 * that their scenes can be asked for by name. The tests load through Views or ContentLauncher, let
 * frames or seconds pass, and compare Drawn, the current scene, the selection and the history with
 * what they were. BuildHalf and BuildTwins make two small scenes for this, one that fails and one
 * that succeeds.
 */
using System.Runtime.CompilerServices;
using Gallery.Beads;

namespace Tests.Timeline;

public sealed class ExtraSceneTests : ProgramTest
{
    private const string Camera = "{0|0|c|0|0|0|0|0|40}", Bead = "bead0", Damaged = "damaged", Twins = "twins";

    /// <summary>
    /// The base class is told not to start, because both assemblies have to be registered first.
    /// </summary>
    public ExtraSceneTests() : base(start: false)
    {
        Templates.RegisterAll(typeof(ExtraSceneTests).Assembly);
        Templates.RegisterAll(typeof(BeadExample).Assembly);
        Start();
    }

    private static guiMenu Views => guiMenu.Required;
    private static HistoryManager History => HistoryManager.Required;

    /// <summary>What is drawn, of the body and of any extra scene.</summary>
    private static string[] Drawn =>
        [.. BodyState.Structures().Where(Looks.IsVisible).Select(part => $"{part.Name} {Looks.AlphaState(part)}")];

    [Fact]
    public void AMadeUpKindOfContentHasItsModeItsSectionAndItsSceneAndLeavesAllAsItWas()
    {
        // Exit has to restore exactly this picture, alpha states included.
        string[] before = Drawn;
        // A mode is already running when the viewer opens, so the test also covers one mode taking
        // over from another.
        var other = new PretendMode().Enter();
        BeadViewer.Required.Open();
        Seconds(1);
        Assert.Equal((false, false, BeadScene.Count), (other.LeftWithReplay, Views.InStandardView(), Drawn.Length));

        Use("Next");
        Assert.Superset(new HashSet<string> { "Bead 2 of 3", "Bead of muscle", "Fade", "Exit" }, UiFinder.VisibleTexts().ToHashSet());
        Assert.Null(UiFinder.Find("Hide"));

        Use("Exit");
        Assert.Equal(before, Drawn);
        Assert.True(Views.InStandardView());
        Assert.Equal((false, 0), (InfoBoxPositioner.Required.IsInSight, BeadControls.Required.Data.CurrentHeight));
    }

    [Fact]
    public void ContentWaitsForASlidingScreenAndOpensOnce()
    {
        List<string> heard = [];
        ContentLauncher.Required.Opened.Add(() => heard.Add("opened"));
        AnatomySearchScreen.Required.Open();
        // Both requests come while the search screen is still sliding. The second replaces the
        // first, whose action must not be heard at all; then the order is the content's action,
        // its Report, and Opened last.
        foreach (string name in new[] { "first", "second" })
            ContentLauncher.Required.Open(new(() => heard.Add(name)) { Report = () => heard.Add("reported") });
        // Nothing may have run after 0.3 seconds, and everything after 0.6.
        Seconds(0.3f);
        Assert.Empty(heard);

        Seconds(0.3f);
        Assert.Equal(["second", "reported", "opened"], heard);
    }

    [Theory]
    [InlineData("nowhere", "")]
    [InlineData("../Models/full_body", "")]
    [InlineData("full_body", "")]
    [InlineData(Damaged, "")]
    [InlineData(Damaged, BeadScene.Name)]
    public void AnUnknownOrDamagedSceneGivesAnAlertAndChangesNothing(string scene, string shownBefore)
    {
        // The failed load gets something it could spoil: a scene already shown with a bead
        // selected, or the body with a tibia selected.
        if (shownBefore != "") Show(shownBefore);
        Tap(shownBefore == "" ? TibiaLeft : Bead);
        // Tuple items are evaluated from left to right, so picture and selection are read before
        // the mode is entered.
        var (before, selected, mode) = (Drawn, Selecting.LastSelectedObject, new PretendMode().Enter());

        // The content's own action fails the test, so it must not run when its scene cannot be
        // built.
        ContentLauncher.Required.Open(new(() => Assert.Fail("It opened.")) { Scene = scene });
        Seconds(0.5f);

        Assert.Contains("This model could not be loaded.", UiFinder.VisibleTexts());
        Assert.Equal(before, Drawn);
        Assert.Equal((shownBefore, selected, true), (Views.GetCurrExtraScene(), Selecting.LastSelectedObject, mode.IsOn));
        // BuildHalf adds this object before it reports failure, so the loader has to remove it;
        // inactive objects are searched as well.
        Assert.Null(World.Find("Half a scene", includeInactive: true));
    }

    [Fact]
    public void OfTwoLoadsInOneFrameOnlyTheSecondComesIn()
    {
        var action = new PretendMode { Traits = ModeTraits.OwnObjects }.Enter();
        Views.loadExtraScene(BeadScene.Name, new(Camera, "first", ""));
        // Both loads are asked for before a frame has passed. The scene built is the one
        // registered as Twins, although the request carries a suffix for the sex.
        Views.loadCrossSectionScene(Twins + "_female", () => Selecting.selectObjectByID("one"));
        // The new name counts and the mode is off as soon as the load is asked for, while the
        // loading itself is still to come.
        Assert.Equal((Twins + "_female", true, false), (Views.GetCurrExtraScene(), Views.IsLoadingExtraScene(), action.IsOn));
        Frames();

        Assert.Equal(["One#~one Shown", "Two#~two Shown"], Drawn);
        Assert.Equal(["one"], Ids(Selecting.SelectedObjects));
        Assert.Null(World.Find(BeadScene.Name, includeInactive: true));
        // The view that came with the replaced load must not have run either.
        Assert.NotEqual("first", ViewLoader.Required.quickviewsID);
    }

    [Fact]
    public void AStructureIsFadedHiddenAndBroughtBackByUndo()
    {
        Show(BeadScene.Name);
        List<string[]> steps = [];
        Tap(Bead);
        Seconds(0.6f);
        foreach (string button in new[] { "Fade", "Hide" })
        {
            // Each entry is the picture before a button is pressed. Undo therefore meets them in
            // reverse: steps[1] after Hide is taken back, steps[0] after Fade is.
            steps.Add(Drawn);
            Use(button);
            Assert.NotEqual(steps[^1], Drawn);
        }

        foreach (string[] step in steps.AsEnumerable().Reverse())
        {
            Press(Key.Z);
            Seconds(0.6f);
            Assert.Equal(step, Drawn);
            Assert.True(InfoBoxPositioner.Required.IsInSight);
        }
        Use("Hide");
        // One Refresh goes back past everything at once, to the picture before the first button.
        History.Refresh();
        Assert.Equal(steps[0], Drawn);
    }

    [Fact]
    public void UndoAndRedoLeadOutOfAndBackIntoASceneThatWasGoneTo()
    {
        string[] body = Drawn;
        int goTos = 0;
        // The callback fires once for the jump and once more when Redo repeats it, but not for
        // Undo, hence the 2 at the end.
        Views.onLoadExtraSceneGoTo.Add(() => goTos++);
        Assert.True(Views.loadExtraSceneGoTo(BeadScene.Name, Bead));
        Seconds(1.2f);
        Assert.Equal(["Bead of bone#~bead0 Shown"], Drawn);
        Assert.Contains("Bead of bone", UiFinder.VisibleTexts());

        History.Undo();
        Assert.Equal(body, Drawn);
        // Leaving the scene must also take its structures out of the lookup by ID.
        Assert.Equal(("", null), (Views.GetCurrExtraScene(), XMLFunctions.Required.Find(Bead)));

        History.Redo();
        // Redo loads the scene again, which needs frames to pass, whereas the picture after Undo
        // is compared at once.
        Frames(2);
        Assert.Equal(["Bead of bone#~bead0 Shown"], Drawn);
        Assert.Equal((Structure(Bead), 2), (Selecting.LastSelectedObject, goTos));
    }

    [Fact]
    public void ASavedViewAndASearchHitRunInTheirScene()
    {
        SceneObject? reparented = null;
        Views.onReparentComplete.Add(root => reparented = root);
        // The saved view's script enables a single bead, so one of the scene's beads is drawn and
        // not all.
        Views.loadExtraSceneCustom(BeadScene.Name, new("Saved", Camera + "{0||e|~bead1}", -1, "", BeadScene.Name));
        Frames();
        Assert.Equal(["Bead of muscle#~bead1 Shown"], Drawn);
        Assert.Same(SceneParent.Required.Object, reparented);

        Views.loadExtraSceneSearch(Twins, "two");
        Seconds(1.2f);
        Assert.Equal((2, Structure("two")), (Drawn.Length, Selecting.LastSelectedObject));
        // Arriving by search in another scene starts a history that belongs to it, with nothing to
        // undo.
        Assert.Equal((Twins, false), (History.GetCurrentScene(), History.ShouldUndoBeAvailable()));
    }

    [Fact]
    public void ASearchLeadsIntoTheScenesOfTheSensesAndOtherwiseToTheBody()
    {
        const string Scene = "ear", Ossicles = "300744";
        // False means that the scene was not there yet and is now being loaded. The same question
        // is answered with true once it is the current one.
        Assert.False(Views.UpdateSearchLoadExtraScene(Scene, Ossicles));
        Seconds(1.2f);
        Assert.Equal(LeavesOf(Ossicles), Leaves.Where(Looks.IsShown));
        Assert.True(Views.UpdateSearchLoadExtraScene(Scene, Ossicles));
        Assert.Equal((Scene, true, false), (guiMenu.UpdateSearchSystemName(Structure(Ossicles), Scene),
            Views.UpdateSearchSystemNameIsRightScene(Scene), Views.UpdateSearchSystemNameIsRightScene("skeletal")));

        // For a structure of the body the named scene is not entered: the answer is true and the
        // current scene becomes the empty name, which stands for the body.
        Assert.True(Views.UpdateSearchLoadExtraScene("skull_coronal", TibiaLeft));
        Assert.Equal(("", "Skeletal", true), (Views.GetCurrExtraScene(), guiMenu.UpdateSearchSystemName(Structure(TibiaLeft), ""),
            Views.UpdateSearchSystemNameIsRightScene("skeletal")));
    }

    [Theory]
    [InlineData("", ModeTraits.None, "standard tour hideable", "Anatomy View")]
    [InlineData("", ModeTraits.PlaysViews, "tour", "A mode")]
    [InlineData("", ModeTraits.Annotates, "hideable", "A mode")]
    [InlineData(Twins, ModeTraits.None, "hideable close-up", "Microanatomy View")]
    [InlineData(Twins, ModeTraits.OwnView | ModeTraits.ShowsSlices, "", "A mode")]
    public void TheViewIsKnownByItsSceneAndItsModes(string scene, ModeTraits traits, string holds, string screen)
    {
        // The scene comes first, because loading one can switch off a mode that is on.
        if (scene != "") Show(scene);
        if (traits != ModeTraits.None) new PretendMode { Traits = traits, ScreenName = "A mode" }.Enter();
        List<SentHit> hits = [];
        AnalyticsClient.Logged.Add(Views, hits.Add);

        Views.GoToScreenAnalytics();

        (string Name, bool Holds)[] questions =
        [
            ("standard", Views.InStandardView()), ("tour", Views.InStandardViewOrTour()),
            ("hideable", Views.InStandardViewOrHideableMicroanatomy()), ("close-up", Views.InMicroanatomyView()),
        ];
        // Collects the names of the questions answered with yes, in the order of the array, so the
        // expected text has to keep that order: "standard tour hideable", not "tour standard
        // hideable".
        Assert.Equal(holds, string.Join(' ', questions.Where(question => question.Holds).Select(question => question.Name)));
        Assert.Equal([new(screen)], hits);
    }

    [Fact]
    public void ASceneThatIsAskedForBeforeTheBodyWaitsForIt()
    {
        World.Reset();
        BeadExample.Boot();
        // Only the scene loader is waited for. The body is still loading when the scene is
        // requested, which the check of doneLoading confirms.
        Until(() => ExtraScenes.instance != null);
        Assert.True(Views.loadExtraScene(BeadScene.Name, new(Camera, "", "")));
        Assert.False(XMLFunctions.Required.doneLoading);

        Until(() => !Views.IsLoadingExtraScene());

        Assert.Equal(BeadScene.Count, Drawn.Length);
    }

    [Fact]
    public void EveryShippedCloseUpIsExplainedAndSearchedAndLeavesNothingBehind()
    {
        string[] body = Drawn;
        // Without this, an empty list would let the loop below pass without testing anything.
        Assert.NotEmpty(Models.CloseUps);
        foreach (string scene in Models.CloseUps)
        {
            // Only weak references come back, so the test itself does not keep the pieces or their
            // meshes alive.
            WeakReference[] made = Explore(scene);
            ExtraScenes.Required.Switch("", () => ViewLoader.Required.executeView(new(Camera + "{0||e|~000755}", "", "")));
            Seconds(0.6f);
            // What waits for its finalizer still holds on to others.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            GC.Collect();

            Assert.Empty(made.Where(reference => reference.IsAlive).Select(reference => $"{scene}: {reference.Target}").ToArray());
            Assert.Equal(body, Drawn);
            Assert.Equal((false, ""), (History.ShouldUndoBeAvailable(), History.GetCurrentScene()));
            // Hits from the scene just left would carry its name; the body's carry an empty one.
            Assert.All(AnatomySearch.Instance.PerformSearch("e", null, out _), hit => Assert.Equal("", hit.scene));
        }
        Assert.Empty(Complaints);
    }

    /// <summary>
    /// Leaves an object behind and then returns false, which gives a failed load something to clean
    /// up.
    /// </summary>
    [ExtraScene(Damaged)]
    private static bool BuildHalf(SceneObject root)
    {
        _ = new SceneObject("Half a scene", root);
        return false;
    }

    [ExtraScene(Twins)]
    private static bool BuildTwins(SceneObject root)
    {
        // What follows the '~' is the ID by which the tests select and find these objects.
        foreach (string name in new[] { "One#~one", "Two#~two" }) new SceneObject(name, root).Add(new Renderer { Mesh = Shapes.Sphere() });
        return true;
    }

    // In a method of its own, so that no local variable keeps the scene alive.
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference[] Explore(string scene)
    {
        Show(scene);
        foreach (var piece in Leaves.Where(leaf => !BodyState.IsOfOtherSex(leaf)))
        {
            Tap(null);
            Tap(UtilityFunctions.getID(piece));
            Frames();
            Assert.True(Looks.IsSelected(piece), piece.Name);
            Assert.NotEqual("", DefinitionsAndDiseasesControl.Required.definitionText.Text);

            // Whoever takes a piece away wants to see what is behind it.
            VisibilityButtonsControl.Required.HideButton();
            // A scene with a single piece is exempt, since hiding it leaves nothing. The second
            // press of the button brings the piece back, so each one is judged against the whole
            // scene.
            Assert.True(Drawn.Length > 0 || Leaves.Count() == 1, $"Without {piece.Name}, nothing is left of {scene}.");
            VisibilityButtonsControl.Required.HideButton();
        }
        // Appending the scene lets a search without hits pass too; a hit from any other scene
        // fails.
        Assert.Equal([scene], AnatomySearch.Instance.PerformSearch("e", null, out _).Select(hit => hit.scene).Append(scene).Distinct());
        return [.. Leaves.SelectMany(leaf => new WeakReference[] { new(leaf), new(leaf.Get<Renderer>()!.Mesh) })];
    }

    private static void Show(string scene)
    {
        // The view holds only a camera step, so the scene is shown as it was built. The frames
        // give the load time to finish.
        Assert.True(Views.loadExtraScene(scene, new(Camera, "", "")));
        Frames(2);
    }

    private static void Use(string button)
    {
        Click(button);
        Seconds(0.7f);
    }
}
