/*
 * Goes through the settings: their effect, their life beyond a restart, the change of language,
 * the dots under the fingers and the reload of content. Most tests restart without the start as a
 * user, press their way through the settings and then look at the live objects. DragToTurn and
 * DragToPan measure the camera by a real mouse drag, so inverted axes show up as a change of sign.
 * The reload runs against a content space built in memory, reached through the static
 * ContentfulDownloader.instance.
 */
using ContentService;
using ContentService.Downloads;
using ContentService.Local;

namespace Tests.Services;

public sealed class SettingsTests : ServicesTest
{
    private static int Dots => ShowTaps.Required.Object.Children.Count;

    [Fact]
    public void APageThatIsChosenWhileTheCardLeavesDoesNotSwallowAnEscape()
    {
        Restart(asUser: false);
        // Copies the entries, since the stack goes on changing. A page chosen during the closing
        // must not leave an entry of its own behind, because that entry would take the next
        // Escape.
        string[] before = [.. AndroidBackButtonStack.Instance.IDs];
        Use("settings");
        SettingsScreen.Required.Close();
        SettingsScreen.Required.ControlsMode();
        Seconds(1);
        Assert.Equal(before, AndroidBackButtonStack.Instance.IDs);
    }

    [Fact]
    public void AnObjectThatIsNewInTheSceneIsFramedAndTheSettingsMakeWay()
    {
        Restart(asUser: false);
        Use("settings");
        var child = new SceneObject("New", World.Find(Main_QX.ComponentName)) { LocalPosition = new(0.5f, 2, 0) };
        // The mesh hangs on a child of the object that is framed, so the object itself has no
        // renderer.
        new SceneObject("Ball", child).Add(new Renderer { Mesh = Shapes.Sphere(sides: 6) });
        SettingsScreen.Required.SetCenterObject(child);
        Seconds(2);
        var camera = ObjectInspectionCamera.Required;
        // The pivot is kept in the space of the camera's rig, so the position has to be converted
        // before the two can be compared.
        Assert.Equal(0, Vector3.Distance(camera.ToRigSpace(child.Position), camera.Pose.Pivot), 0.01f);
        Assert.False(SettingsScreen.Required.IsOpen());
    }

    [Fact]
    public void EverySettingTakesEffectAtOnceAndOutlastsARestart()
    {
        Restart(asUser: false);
        // Both drags give a positive sign before the inversion. Without this check, the -1 further
        // down would not prove that the settings caused it.
        Assert.Equal((1, 1), (Math.Sign(DragToTurn()), Math.Sign(DragToPan())));
        Use("settings", "black", "closed_captions", "show_taps", "on_startup", "startup_resume", "chevron_left");
        Assert.True(Shows("Resume") && !Shows("more_apps") && !Shows("reload_content"));
        Use("controls", "joystick", "invert_pan", "invert_rotation");
        Escape();
        Escape();
        Assert.Equal(
        [
            "Settings Background Color: Black |", "Settings: Closed Captioning | On", "Settings: Show Taps | Off",
            "Settings: Restore Session | On", "Settings Controls |", "Settings Controls: Joystick | On",
                "Settings Controls: Invert Pan | On",
            "Settings Controls: Invert Rotation | On",
        ], Hits.Where(hit => hit.StartsWith("Settings |")).Select(hit => hit["Settings | ".Length..]));

        // The first pass checks the effect in the running program, the second checks what a
        // restart has read back from the preferences.
        for (int run = 0; run < 2; run++)
        {
            Assert.True(Theme.IsDark && SettingsScreen.AreClosedCaptionsOn() && Joystick.Required.Enabled
                && !ShowTaps.Required.shouldShowDots);
            Assert.Equal((-1, -1), (Math.Sign(DragToTurn()), Math.Sign(DragToPan())));
            // The second preference is read with 1 as its default, so a 0 shows that it was really
            // stored.
            Assert.Equal((1, 0),
                (Preferences.GetInt(Constants.ResumeLastSessionPlayerPref), Preferences.GetInt(Constants.ResumeAskAtStartupPlayerPref, 1)));
            Restart(asUser: false);
        }
    }

    [Fact]
    public void AfterAChangeOfLanguageNoTextIsLeftInTheOldOneWithAnyKindOfContentOpen()
    {
        Restart(asUser: false);
        // Takes one asset of each type. The null put in front of them later stands for the main
        // menu with no content open.
        var samples = UnitLoader.Units.SelectMany(UnitLoader.Required.GetBucketsForUnit).SelectMany(bucket => bucket.Assets)
            .DistinctBy(asset => asset.type).ToArray();
        List<string> left = [];
        foreach (var sample in samples.Prepend(null))
        {
            // Every round starts in German again, because the one before it ended in Japanese.
            LocalizationManager.Required.ChangeLanguage("de");
            Frames(5);
            if (sample == null) MainMenuScreen.Required.AnimateIn();
            else AssetFactory.GetContent(sample)!.OnClick();
            Seconds(2.5f);
            string[] german = UiFinder.VisibleTexts();

            // A film covers the settings, so it is closed for the change and taken up again.
            bool isFilm = MainMenuScreen.Required.LastAssetIsAnimation;
            if (isFilm) ContentModes.LeaveOthers();
            LocalizationManager.Required.ChangeLanguage("ja");
            if (isFilm) MainMenuScreen.Required.reloadLastAnimation.Raise();
            Seconds(1);
            string[] latin = [.. StructureManager.structureList.Values.Select(record => record.fields.latinName), "Veltis"];
            // A text seen in both languages is one that was left behind. Latin names and the
            // program's own name are the same in both, and texts with at most three lower-case
            // letters are passed over: "Menü" has three and is ignored, "Zurück" has five and
            // would be reported.
            left.AddRange(UiFinder.VisibleTexts().Intersect(german).Except(latin).Where(text => text.Count(char.IsLower) > 3)
                .Select(text => $"{sample?.type}: {text}"));
        }
        // With too few samples the empty list below would prove little.
        Assert.True(samples.Length > 3);
        Assert.Empty(left);
    }

    [Fact]
    public void DotsFollowEachFingerAndStayOutOfCapturesWithoutChangingTheSetting()
    {
        Restart(asUser: false);
        // Two fingers go down, the first is lifted and the second moves. One dot must remain,
        // within a pixel of the second finger's new place.
        Send(new TouchEvent(1, TouchPhase.Began, new(100, 300)), new TouchEvent(2, TouchPhase.Began, new(200, 300)));
        Send(new TouchEvent(1, TouchPhase.Ended, new(100, 300)));
        Send(new TouchEvent(2, TouchPhase.Moved, new(250, 350)));
        Seconds(0.5f);
        Assert.Equal(1, Dots);
        Assert.InRange(Vector2.Distance(new(250, 350), UiFinder.Find("TapDot")!.Value.Center), 0, 1);

        using (ToolBar.Current.HideForCapture()) Assert.True(!Shows("TapDot") && ShowTaps.Required.shouldShowDots);
        // The second finger is still down, so it is the setting that removes its dot.
        ShowTaps.Required.shouldShowDots = false;
        Seconds(0.5f);
        Assert.Equal(0, Dots);
    }

    [Theory]
    [InlineData("works")]
    [InlineData("has no such unit")]
    [InlineData("brings an empty unit")]
    [InlineData("loses a stop")]
    public void AReloadShowsTheNewUnitOrKeepsTheOldAndSaysSo(string service)
    {
        var space = new ContentSpace();
        var view = new Entry("quickview", "v").With("id", "view_skull_from_the_side").With("system", "skeletal");
        // The stop "lost" is not added to the space, so its link leads nowhere. The tour is
        // present in all cases but matters just where the bucket links to it.
        var tour = new Entry("modelTour", "m").With("id", "tour").With("stops", Entry.LinksTo(["lost"]));
        var title = new Entry("uiText", "t").With("id", "explore");
        var bucket = new Entry("contentBucket", "b").With("id", "fresh").With("titleLink", title.Link)
            .With("content", service == "loses a stop" ? Json.Array(view.Link, tour.Link) : Json.Array(view.Link));
        // Another id makes the unit impossible to find, while an empty content array gives a unit
        // that is found but has nothing in it.
        var unit = new Entry("contentBucket", "u").With("id", service == "has no such unit" ? "other" : "veltis_unit_cardiovascular")
            .With("content", service == "brings an empty unit" ? Json.Array() : Json.Array(bucket.Link));
        foreach (var entry in (Entry[])[view, tour, title, bucket, unit]) space.Add(entry);
        using var connection = ServiceConnection.To(space);
        ContentfulDownloader.instance = new(connection);

        // The developer option brings the reload entry that is pressed next.
        Host.Options = new() { Developer = true };
        Restart(asUser: false);
        Use("menu", "settings", "reload_content");
        Click("ReloadContent Page/cardiovascular");
        // The key reads 1 while the reload is at work and -1 once it is over, whether it succeeded
        // or not.
        Assert.Equal(1, Preferences.GetInt(BusySign.Key));
        Await(() => Preferences.GetInt(BusySign.Key) == -1);
        Seconds(0.7f);
        // The field is static and would otherwise hand the connection, disposed at the end of this
        // test, to later ones.
        ContentfulDownloader.instance = null!;

        Assert.Equal(service == "works", Shows("1. Skull from the side"));
        // After a failure the old unit must still be listed and a message must stand in front;
        // after a success this pair must not hold.
        Assert.Equal(service != "works", Shows("2. Heart from the front") && Modals.Front != null);
    }

    private static float DragToTurn()
    {
        var before = ObjectInspectionCamera.Required.Pose;
        Drag(MouseButton.Left);
        // Brings the difference into the range from -180 to 180, so that crossing zero keeps its
        // sign: from 350 to 10 the plain difference is -340, the remainder 20.
        float turned = MathF.IEEERemainder(ObjectInspectionCamera.Required.Pose.X - before.X, 360);
        ObjectInspectionCamera.Required.UpdateCamera(before);
        return turned;
    }

    private static float DragToPan()
    {
        var camera = ObjectInspectionCamera.Required.MainCamera;
        // Panning is measured by where the world's origin lands on the screen, so the result is in
        // screen units and positive when the scene moves right.
        float before = camera.WorldToScreen(Vector3.Zero).X;
        Drag(MouseButton.Right);
        return camera.WorldToScreen(Vector3.Zero).X - before;
    }

    private static void Drag(MouseButton button)
    {
        // Moves 60 to the right at a constant height; the pause afterwards lets the camera come to
        // rest before it is measured.
        PressAndMove(new(900, 500), new(960, 500), steps: 3, button);
        Release(button);
        Seconds(0.5f);
    }
}
