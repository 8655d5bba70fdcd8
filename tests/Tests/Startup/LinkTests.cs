/*
 * Checks the links that open content: short ones that name an item, those of the older form, and
 * share links that hold a whole place. Most tests restart the program, pass a link at the start or
 * through Receive, let it rest and then look at Place, the camera or the notice of refusal. Places
 * offers actions that lead somewhere worth sharing, and LinkFrom turns each into a link. The last
 * test goes a level lower and passes text between two inboxes in one folder.
 */
namespace Tests.Startup;

public sealed class LinkTests : UserSessionTest
{
    private const string Notice = "This link cannot be opened", Bones = "{0|1|c|0|0|0|10|0|60}{0||e|~000755}";

    /// <summary>
    /// The theory gets the keys and looks the actions up here, which gives each case a readable
    /// name.
    /// </summary>
    private static readonly Dictionary<string, Action> Places = new()
    {
        ["stop"] = () =>
        {
            // The sex is changed first, so that the link has to bring it along with the stop.
            guiMenu.Required.genderButton();
            Tours.OpenTour("tour_heart_in_the_chest", 2);
        },
        ["beating heart"] = OpenHeartAndSetIt,
        ["slide"] = () => Slideshow.Required.OpenByID("slides_cirrhosis", 2),
        ["saved slide"] = () => Slideshow.Required.OpenByID("slide_cirrhosis_detours"),
        ["saved stop"] = () =>
            Tours.LoadModelTour(ModelTour.Of(ModelTourLoader.Required.GetContentWithID("tour_atherosclerosis")!.Stops[3])),
        ["stop made of a saved view"] = () => Tours.LoadModelTour(ModelTour.Of(ModelTourStop.Showing(
            "Private name", ViewLoader.Required.viewsByID["view_tooth_molar_2_roots"].timeline, "female", "tooth_molar_2_roots"))),
    };

    public static TheoryData<string> Kinds => [.. Places.Keys];

    [Fact]
    public void TheOlderTabButtonsChooseTheListOfViews()
    {
        Restart();
        var (menu, views) = (guiMenu.Required, ViewLoader.Required);
        Open("view_spleen");
        (Action Press, bool Films, string List)[] cases =
            [(menu.animationsButton, true, "skeletal"), (menu.quarrowButton, false, "lymphatic"), (menu.bodyButton, false, "")];
        // The cases share one session and build on each other: the flag for films that the first
        // press sets has to be cleared by the second.
        foreach (var (press, films, list) in cases)
        {
            press();
            Assert.Equal((films, list), (menu.animationsFlag, views.quickviewsSelection));
        }
    }

    [Fact]
    public void AHostNamesOneItemAtATime()
    {
        Restart();
        var bridge = ZELTDeepLinkingCommunication.Required;
        // The space and the line break around the name are ignored, and the prefix qv_ leads to
        // the view whose id begins with view_.
        bridge.ChangeDeepLink(" qv_knee_joint\n");
        // This comes before the first item has come to rest and is dropped. The same call after
        // the Rest below does work, so it was refused for its timing and not for its name.
        bridge.ChangeDeepLink("action_jaw_closing");
        Rest();
        Assert.Equal(("view_knee_joint", false), (ViewLoader.Required.quickviewsID, MuscleActionsControl.Required.IsOn));
        bridge.ChangeDeepLink("action_jaw_closing");
        Rest();
        Assert.True(MuscleActionsControl.Required.IsOn);
    }

    [Fact]
    public void ADeepLinkOpensItsViewAtTheStartAndOverWhateverIsOpen()
    {
        Restart("qxpath://open?i=qv_eye_cut_open");
        Assert.Equal(("eye", false), (guiMenu.Required.currExtraScene, Menu.IsMainMenuOpen));

        // Leaves a question open, which the next link has to clear away.
        FavoritesManager.Required.AskToSaveView();
        // The scheme is in capitals, a slash follows the host, an unknown parameter comes first
        // and %5F stands for an underscore. None of this may keep the link from being understood.
        Receive("QXPATH://open/?x=1&i=qv%5Fdisarticulated_skull");
        Assert.Equal("skull_exploded", guiMenu.Required.currExtraScene);
        Assert.Null(Modals.Front);
    }

    [Fact]
    public void ALinkOfTheOlderFormOpensItsSceneAndSexAndTellsOfItsVersion()
    {
        Restart();
        string script = ViewLoader.Required.viewsByID["view_eye_cut_open"].timeline;
        string link = $"qxpath://1{TimelineLinkFunctions.encodeCurrentScene("eye")}{TimelineLinkFunctions.encodeCurrentViewAction("")}"
            + TimelineLinkFunctions.encode("X" + script);
        // A link that lost its last nine characters must be recognised as damaged.
        Assert.False(TimelineLinkFunctions.checkValidity(link[..^9]));

        // Links of this form are picked up from the preference, so it has to be written before
        // testDecode is called.
        Preferences.SetString("_shareLink", link);
        Assert.True(guiMenu.Required.testDecode());
        Rest();
        Assert.Equal(("eye", "female"), (guiMenu.Required.currExtraScene, Gender.getGender()));
        // The message about the version comes on top of the opened scene and does not replace it.
        Assert.True(PopupManager.Required.IsOpen(PopupID.ShareLinkDifferentVersion));
    }

    [Fact]
    public void ALinkThatOpensNothingSaysSoAndCostsNotTheLastSession()
    {
        Restart("qxpath://open?i=qv_spleen");
        string place = Place;
        Restart("qxpath:cut");
        Assert.NotNull(UiFinder.Find(Notice));
        // OK closes the notice. Yes then answers the question whether to continue, which can only
        // lead back to the spleen if the bad link left the stored session alone.
        foreach (string answer in (string[])["OK", "Yes"])
        {
            Click(answer);
            Rest();
        }
        Assert.Equal(place, Place);
    }

    [Theory, MemberData(nameof(Kinds))]
    public void ALinkOpensThePictureThatItWasMadeAtInAnotherFolderAndLanguage(string kind)
    {
        Restart();
        // The order in the pair matters: LinkFrom opens the place and moves the camera, and only
        // then does Picture describe what the link was made from.
        var (link, picture) = (LinkFrom(Places[kind]), Picture);
        Assert.Matches("^qxpath://UWvYU0[A-Za-z0-9]+$", link);

        // The preferences are reopened on null and the language changes, so that the link itself
        // has to carry what Picture compares.
        Preferences.Open(null);
        Restart("--lang", "ja", link);
        Assert.Equal(picture, Picture);
        Assert.False(Menu.IsMainMenuOpen);
    }

    [Fact]
    public void TheIdOfEveryTourAndStopSurvivesALink()
    {
        Restart();
        // The ids make the way through the marked form and back without being opened, which keeps
        // a pass over the whole catalogue cheap.
        var ids = ModelTourLoader.Required.GetAllContent().SelectMany(tour => tour.Stops.Select(stop => stop.Id).Append(tour.Id));
        Assert.All(ids, id => Assert.Equal(id, LinkParameters.FromMarked(new LinkParameters().AddContent("mt", id, 1).Marked).ID));
    }

    /// <summary>
    /// The letters r, b, a, c, s, o, e and p set the first eight values in the order in which they
    /// are printed. r0 is raised to 1, while a bare r or a number too large for an int leaves 64,
    /// and a letter without a digit keeps its default. The frame is held between 0 and 84, so -4
    /// gives 0 and 9999 gives 84, and a word counts as 0.
    /// </summary>
    [Theory]
    [InlineData("r72b0a1c0s1o0e1p0", "30", "72 False True False True False True False 30")]
    [InlineData("r0bxa", "-4", "1 True True True False True False True 0")]
    [InlineData("r99999999999", "9999", "64 True True True False True False True 84")]
    [InlineData("r", "many", "64 True True True False True False True 0")]
    public void TheHeartTakesWhatMakesSenseOfItsCode(string code, string frame, string expected)
    {
        var heart = new BeatingHeartTourStop();
        HeartSettingsCode.Apply(new($"&bhc={code}&sf={frame}"), heart);
        Assert.Equal(expected, string.Join(' ', heart.BPM, heart.BloodOn, heart.BloodArrowsOn, heart.ConductionOn, heart.HeartSoundsOn,
            heart.HeartSoundsEnabled, heart.EKGOn, heart.PlayOnStart, heart.SavedStartFrame));
    }

    [Fact]
    public void AScriptInALinkCannotHoldTheCameraOrReachBeyondTheBody()
    {
        Restart();
        // Only the bone and the pose may survive from this script. The turn of 90 is reached after
        // a short rest in spite of the 999999, no limit stays on the camera, and nothing goes on
        // blocking the input.
        Receive(ViewLink("{0|999999|c|0|0|0|90|0|60}{0||e|~000755}{0||l|5|5|5|5}{0||disableRender|GUI}{900|1|c|0|0|0|0|0|1}"));
        Assert.Empty(InputGate.Reasons);
        Assert.Null(ObjectInspectionCamera.Required.GetLimitAction());
        Assert.Equal(90, ObjectInspectionCamera.Required.Pose.X);
    }

    /// <summary>
    /// The first script names an id that the body does not have. The second names a bone of the
    /// body, which cannot be seen in the eye's scene.
    /// </summary>
    [Theory]
    [InlineData("", "{0||e|~999999}")]
    [InlineData("eye", "{0||e|~000755}")]
    public void ALinkThatWouldShowNothingIsRefused(string scene, string shown)
    {
        Restart();
        Receive(ViewLink("{0|1|c|0|0|0|0|0|60}" + shown, scene));
        Assert.NotNull(UiFinder.Find(Notice));
    }

    [Fact]
    public void ALinkKeepsTheCameraWithinSightOfTheBody()
    {
        Restart();
        Receive(ViewLink("{0|1|c|999999999|-999999999|0|0|0|60}{0||e|~000755}"));
        Rest();
        // The far pivot is pulled back instead of the link being refused, since the rest of it is
        // still of use.
        Assert.True(ObjectInspectionCamera.Required.Pose.Pivot.Length() < 5);
    }

    [Fact]
    public void EveryMutationOfAGoodLinkOpensSomethingOrSaysSoAndChangesNothing()
    {
        Restart();
        List<string> good =
            ["qxpath://open?i=qv_spleen", ViewLink(Bones), "qxpath://open?i=xs_thorax_4", .. Places.Values.Select(LinkFrom)];
        // The fixed seed makes each run try the same links, so that a failure can be repeated.
        var random = new Random(5);
        for (int round = 0; round < 120; round++)
        {
            // Every fourth round damages only the script and wraps it in a sound link, so that the
            // damage gets as far as the script's reader. The other rounds damage the link as a
            // whole, which may already fail at its outer form.
            string link = round % 4 == 0 ? ViewLink(Mutated(Bones, random)) : Mutated(good[random.Next(good.Count)], random);
            var (before, launch) = (Place, ContentLauncher.Required.Last);
            Receive(link);
            // The same launch as before means that nothing was opened. Then the notice must be
            // there and the place unchanged, except that an empty link is not expected to raise a
            // notice.
            if (link != "" && ContentLauncher.Required.Last == launch)
            {
                Assert.True(UiFinder.Find(Notice) != null, link);
                Assert.Equal(before, Place);
                // The window is closed, so that the next round cannot take this notice for its
                // own.
                PopupManager.Required.CloseWindow(PopupID.ShareLinkDifferentVersion, forceClose: true);
                Frames(2);
            }
            Assert.False(AndroidShareLinkHandler.HasPendingLink);
            // Commands may be blocked only while a sliding screen is in front.
            Assert.True(SlidingScreens.Front != null || InputGate.Lets(InputKinds.Commands), link);
            // The length is finite only if no coordinate is infinite or not a number, so one check
            // covers the three.
            Assert.True(float.IsFinite(ObjectInspectionCamera.Required.MainCamera.Object.Position.Length()), link);
        }
    }

    [Fact]
    public void ASecondStartHandsItsLinkToTheProgramThatRunsAndElseKeepsIt()
    {
        // Nobody listens in the folder yet, so the caller learns that it has to keep its link.
        Assert.False(LinkInbox.HandOver(Scratch, "nobody"));
        using LinkInbox first = new(Scratch), second = new(Scratch);
        Assert.True(LinkInbox.HandOver(Scratch, "one"));
        // Of two inboxes in one folder only the first receives. The second is asked after the link
        // has arrived, so its null does not merely come from asking too early.
        Assert.Equal(("one", null), (Taken(first), second.Take()));

        first.Dispose();
        // The second inbox takes over only some time after the first has gone, so the handover is
        // tried until it succeeds.
        Assert.True(SpinWait.SpinUntil(() => LinkInbox.HandOver(Scratch, new string('x', 5_000_000)), TimeSpan.FromSeconds(20)));
        // The text is cut one character beyond the limit, so its length still shows that it was
        // too long.
        Assert.Equal(AndroidShareLinkHandler.LongestLink + 1, Taken(second)?.Length);
        // The bits 111 000 000 let only the owner read, write and enter the folder.
        if (!OperatingSystem.IsWindows()) Assert.Equal((UnixFileMode)0b111_000_000, File.GetUnixFileMode(Path.Combine(Scratch, "links")));
    }

    /// <summary>The place without the modes, which a link need not bring along, but with the shipped stop.</summary>
    private static string Picture =>
        string.Join('\n', Place.Split('\n')[2..].Append(ModelTourLoader.Required.GetStopWithID(Tours.CurrentTourStop?.Id)?.Id));

    /// <summary>
    /// The camera is moved after the place has come to rest, so that the link has to carry a pose
    /// other than the one that the place opens with.
    /// </summary>
    private static string LinkFrom(Action open)
    {
        open();
        Rest();
        LookAround();
        return guiMenu.Required.GenerateShareLink();
    }

    /// <summary>
    /// Handing over and taking are not in step, so the inbox is polled. After 20 seconds the result
    /// is null, which makes the caller's comparison fail instead of hanging the run.
    /// </summary>
    private static string? Taken(LinkInbox inbox)
    {
        string? link = null;
        SpinWait.SpinUntil(() => (link = inbox.Take()) != null, TimeSpan.FromSeconds(20));
        return link;
    }

    /// <summary>
    /// The link is put together by hand from its marks, so that a test can send scripts that no
    /// share button would produce. An empty scene stands for the body.
    /// </summary>
    private static string ViewLink(string script, string scene = "") =>
        $"qxpath://UWvYU0UWdYUvUWiYU{LinkParameters.EncodeID(scene)}UWgYUyUWcYU{TimelineLinkFunctions.encode(script)}";

    private static void Receive(string link)
    {
        AndroidShareLinkHandler.Required.handleSharedLinkReceived(link);
        Rest();
    }
}
