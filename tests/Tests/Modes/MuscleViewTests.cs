/*
 * Drives the muscle views of the running program as a user would: it opens muscles, subviews and
 * actions, lets frames pass and reads the selection, camera, pins and painted bones. Clips, Pins
 * and View fetch the live controls on each use, and Painted is worked out afresh from the leaves
 * of the world. Enter and Go bundle a step with the time it needs, so the assertions after them
 * meet a settled scene. Several tests keep the state from before a mode was entered and compare it
 * once the mode has been left.
 */
using Tests.Guided;
using Tests.Timeline;

namespace Tests.Modes;

public class MuscleViewTests : TimelineTest
{
    /// <summary>
    /// LongHead is the structure that gets tapped, while its details and the way back from an
    /// action are those of Biceps, so the two ids are not interchangeable.
    /// </summary>
    private const string Biceps = "400862", LongHead = "400863", Scapula = "000982", Radius = "000795", Muscles = "{0||e|~1000276}";
    private const string ElbowFlexion = "action_elbow_flexion";

    private static MuscleActionsControl Clips => MuscleActionsControl.Required;
    private static MusclePinsControl Pins => MusclePinsControl.Required;
    private static MuscleDetailsManager View => MuscleDetailsManager.Required;

    /// <summary>
    /// A leaf counts as painted while its renderer draws a Substitute mesh. The ids are sorted, so
    /// expected lists must be sorted too.
    /// </summary>
    private static string[] Painted => Ids(Leaves.Where(leaf => leaf.Get<Renderer>()!.Substitute != null)).Order().ToArray();

    [Fact]
    public void AMovingLimbIsNoGroupToSelect()
    {
        Clips.Open(Clips.GetActionByName(ElbowFlexion)!);
        Seconds(1);
        // Selects by the bone's quantised pick colour instead of a touch. Although ParentSelect is
        // on, the selection must end on the bone itself and not on the segment above it.
        var bone = World.Find("Segment 0")!.GetInChildren<Renderer>()!;
        (Selecting.ParentSelect, Selecting.CurrentSecretColor) = (true, PickingColor.Quantise(bone.PickColor!.Value));
        Selecting.SelectEvent();
        Frames(2);
        Assert.Equal(bone.Object, Selecting.LastSelectedObject);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void WhateverMovesInAnActionStaysInThePictureBesideTheBox()
    {
        var faults = new List<string>();
        foreach (ActionAnimationObject action in Clips.actions)
        {
            Clips.Open(action);
            Seconds(1.5f);
            // Paused, the action stays at the share that OutlinesAt seeks while its frame passes.
            Clips.pauseAnimation();
            // Leaves without a deformation move rigidly. Those that bend are left out of the
            // check.
            Renderer[] bones = Clips.GetLoadedAnimationObject()!.GetAllInChildren<Renderer>().Where(leaf => leaf.Deformation == null).ToArray();
            Rect[] OutlinesAt(float share)
            {
                Clips.seekAnimation(share);
                Frames(1);
                return Array.ConvertAll(bones, bone => Outline(bone.Object));
            }

            // It goes there and back.
            Rect[][] outlines = [.. new[] { 0, 0.12f, 0.25f, 0.37f, 0.5f }.Select(OutlinesAt)];
            Rect room = ShippedTourTests.FreeRoom(below: false);
            // A bone is judged only if its centre strays more than 10 from where it was in the
            // first pose, so one that shifts by 4 is passed over. For the others both corners of
            // the outline must lie in the free room in each of the five poses. Faults are gathered
            // over the actions, so that one run names them together.
            faults.AddRange(
                from i in Enumerable.Range(0, bones.Length)
                where outlines.Any(pose => Vector2.Distance(pose[i].Center, outlines[0][i].Center) > 10)
                where outlines.Any(pose => !room.Contains(pose[i].Min) || !room.Contains(pose[i].Max))
                select $"{action.name}: {bones[i].Object.Name}");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void TheDetailsButtonLeadsThroughTheSubviewsAndAnActionBackToWhereOneWas()
    {
        Open(Front + Muscles);
        Seconds(1);
        Tap(LongHead);
        Seconds(1);
        // Taken after the tap and before the details open, because the last Exit must restore just
        // this.
        var (before, pose) = (Visible, ObjectInspectionCamera.Required.Pose);

        Go("Details");
        Assert.Equal(("Biceps brachii, L", 3), (TopHeaderControl.Required.textObj.Text, Pins.allPins.Count));
        // The origin and insertion bones carry the paint, listed in the sorted order that Painted
        // gives.
        Assert.Equal([Radius, Scapula], Painted);
        // Annotating and changing the language in the middle must not throw the user out of the
        // details.
        AnnotateMode.Required.Enter();
        Seconds(1);
        AnnotateMode.Required.Leave(replay: true);
        // English comes last because the buttons below are found by their English words.
        foreach (string language in (string[])["de", "en"])
        {
            LocalizationManager.Required.ChangeLanguage(language);
            Seconds(1);
        }
        Assert.True(RelatedContentControl.Required.IsOn());

        Go("Blood Supply");
        Assert.StartsWith("Brachial artery, L", Selecting.LastSelectedObject!.Name);
        // The pins and the paint belong to the attachments, so a subview about vessels has
        // neither.
        Assert.Equal((false, 0), (Pins.arePinsOn(), Painted.Length));
        Go("Innervation");
        Assert.StartsWith("Musculocutaneous nerve, L", Selecting.LastSelectedObject!.Name);
        Go("Overview");
        Assert.True(Looks.IsShown(Structure(LongHead)) && Pins.arePinsOn());

        Go("Elbow flexion");
        Assert.Equal(("Elbow flexion", true, false), (TopHeaderControl.Required.textObj.Text, Clips.isPlaying(), Pins.arePinsOn()));
        // The action was opened from within the details, so the first Exit leads back to the
        // attachments of the whole muscle and only the second one leaves the view.
        Go("Exit");
        Assert.Equal((false, true, Biceps), (Clips.IsOn, MuscleDetailsManager.IsAttachments(), View.MuscleID));
        Go("Exit");
        Assert.Equal(before, Visible);
        Assert.Equal(LongHead, UtilityFunctions.getID(Selecting.LastSelectedObject));
        Assert.True(ObjectInspectionCamera.Required.Pose.IsAt(pose));
        Assert.True(HistoryManager.Required.ShouldUndoBeAvailable());
    }

    [Fact]
    public void ACloseUpsCopyOfAMuscleLeadsToItsDetailsInTheBodyAndBack()
    {
        // The close-up has a copy with an id of its own. The details must open for the muscle in
        // the body, yet Exit must select the copy again.
        const string copy = "300774", temporalis = "400574";
        Until(() => ViewLoader.Required.doneLoading);
        Assert.True(guiMenu.Required.OpenQuickview("view_ear_cut_open"));
        Seconds(1.5f);
        Tap(copy);
        Seconds(1);

        Go("Details");
        // An empty currExtraScene shows that the close-up was left for the body.
        Assert.Equal(("", temporalis, 2), (guiMenu.Required.currExtraScene, View.MuscleID, Pins.allPins.Count));
        Assert.True(Looks.IsVisible(Structure(temporalis)));

        Go("Exit");
        Assert.Equal(("ear", false), (guiMenu.Required.currExtraScene, View.IsOn));
        Assert.Equal(copy, UtilityFunctions.getID(Selecting.LastSelectedObject));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void WhateverIsOpenedAndLeftInAnyOrderEveryBoneHasItsOwnLookAgain()
    {
        // Has to be recorded before the first step, since it is what each round is compared with.
        var own = Leaves.Select(leaf => leaf.Get<Renderer>()!).ToDictionary(leaf => leaf, LookOf);
        // Any would index into an empty list if a step drew from the dental views before they are
        // loaded.
        Until(() => DentalDetailsManager.Required.allViews.Count > 0);
        string[] muscles = [.. StructureManager.GetAllStructureIDs().Where(StructureManager.DoesStructureHaveMuscleDetails)];
        // The fixed seed repeats the same sequence of steps, so a failure can be run again. Adding
        // or reordering steps or draws changes that sequence.
        var dice = new Random(20);
        T Any<T>(IReadOnlyList<T> items) => items[dice.Next(items.Count)];
        // The arguments are drawn when a step runs, not when the array is built, so Painted is
        // that of the moment. A fixed id is added to it because it may be empty. Steps that are
        // listed twice come up twice as often: two of twelve entries are ExitButton, one draw in
        // six.
        Action[] steps =
        [
            () => new MuscleAttachmentsContent("", Any(muscles)).OnClick(),
            () => new MuscleAttachmentsContent("", Any(muscles)).OnClick(),
            () => MuscleDetailsManager.GoToSubview(Any(["attachments", "details", "bloodsupply", "nonsense"])),
            () => Selecting.selectObjectByID(Any([.. Painted, TibiaLeft])),
            () => ViewLoader.Required.executeAction(Any(Clips.actions)),
            () => LandmarkManager.Required.Launch(Any([Scapula, Radius, TibiaLeft, "400498"]), dice.Next(-1, 4)),
            () => LandmarkManager.Required.Launch(Any([.. Painted, Scapula]), -1),
            () => GenericLandmarkManager.Required.Launch(Any([.. GenericLandmarkManager.Required.allViews.Keys]), dice.Next(-1, 4)),
            () => DentalDetailsManager.Required.Launch(Any([.. DentalDetailsManager.Required.allViews.Keys]), dice.Next(-1, 9)),
            () => VisibilityButtonsControl.Required.ExitButton(),
            () => VisibilityButtonsControl.Required.ExitButton(),
            () => guiMenu.Required.OpenQuickview(Any(["view_eye_cut_open", "view_cadaver_back", "view_female_pelvis"])),
        ];

        for (int round = 0; round < 24; round++)
        {
            for (int step = 0; step < 5; step++)
            {
                Any(steps)();
                // One to three frames are too few for a view to settle, so the next step may
                // arrive in the middle of a change.
                Frames(dice.Next(1, 4));
            }
            // Each round ends in the same view, where no mode may be left active, no history
            // halted, no pin shown and no bone changed.
            guiMenu.Required.OpenQuickview("view_skeleton");
            Seconds(1.2f);

            Assert.Empty(ContentModes.Active);
            Assert.False(HistoryManager.Required.IsHistoryHalted() || Pins.arePinsOn());
            Assert.DoesNotContain(own, each => LookOf(each.Key) != each.Value);
            Assert.Null(Selecting.PaintedView);
            Assert.True(Structure(TibiaLeft).Get<Renderer>()!.IsRunning);
            Assert.Equal(0.5f, Looks.fadeValue);
        }

        // Holds what the modes can alter in a leaf: its mesh, told by the number of vertices, its
        // look, its substitute and its picture. MapColors goes before Map where both are set.
        static (int, Look, Mesh?, Picture?, bool) LookOf(Renderer leaf) =>
            (leaf.Mesh!.Vertices.Length, leaf.Look, leaf.Substitute, leaf.MapColors ?? leaf.Map, leaf.ShowsMap);
    }

    [Fact]
    public void APinIsTappedNamedAndLeadsToTheNextOfItsKindAndToTheOtherKind()
    {
        Enter(Biceps);
        // Sorted from the top down, so origins[1] is the lower of the two origins and origins[0]
        // the upper.
        SceneObject[] origins = [.. Pins.allPins.Where(pin => pin.Name.Contains("PinOrigin")).OrderByDescending(pin => pin.Position.Y)];
        Selecting.CurrentSecretColor = PickingColor.Quantise(origins[1].Get<Renderer>()!.PickColor!.Value);
        Selecting.SelectEvent();
        Frames(2);
        Assert.Equal("<b>Origin</b> Scapula (shoulder blade), L", PinLabel.Required.text.Text);

        // From the second origin the cycle has to wrap round to the first, and must not step on to
        // the insertion, which only Switch reaches.
        Go("Cycle");
        Assert.Same(origins[0], Pins.selectedPin);
        Go("Switch");
        Seconds(1.5f);
        Assert.StartsWith("<b>Insertion</b> Radius", PinLabel.Required.text.Text);
        // A product of -1 means that the camera looks straight against the direction in which the
        // pin points.
        Assert.Equal(-1, Vector3.Dot(ObjectInspectionCamera.Required.MainCamera.Object.Forward, Pins.selectedPin!.Forward), 0.01f);

        Tap(null);
        Frames(2);
        Assert.Equal((null, false), (Pins.selectedPin, PinLabel.Required.text.IsRunning));
    }

    /// <summary>
    /// A break falls on a space outside the brackets: the first label is cut after 19 of its 28
    /// characters, the second before "bone". With 25 characters the third stays whole, and the
    /// fourth has no space at which it could be cut.
    /// </summary>
    [Theory]
    [InlineData("Insertion Clavicle, leftmost", "Insertion Clavicle,\nleftmost")]
    [InlineData("Origin Hip bone (ilium, ischium)", "Origin Hip\nbone (ilium, ischium)")]
    [InlineData("Insertion Humerus (arm) L", "Insertion Humerus (arm) L")]
    [InlineData("Ansatzsehnenhalteapparatteil", "Ansatzsehnenhalteapparatteil")]
    public void ALongLabelTakesTwoLinesOnAPhone(string words, string lines) => Assert.Equal(lines, PinLabel.InTwoLines(words));

    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void EveryPinOfEveryMuscleStandsOnSomethingThatIsShownInThatSex(string sex)
    {
        Gender.setGender(sex);
        // Structures that share an entry have the same details, so one of them stands for the
        // rest.
        string[] muscles = [.. StructureManager.GetAllStructureIDs().Where(StructureManager.DoesStructureHaveMuscleDetails)
            .DistinctBy(MuscleDetailsJSON.EntryIDOf)];
        // Without a lower bound the loop would pass if no muscle were found.
        Assert.True(muscles.Length >= 120);
        foreach (string muscle in muscles)
        {
            MuscleDetailsManager.EnterMuscleView("attachments", muscle, false, false);
            // Sorting the pins by whether they are insertions gives two groups only if the muscle
            // has both kinds.
            Assert.Equal(2, Pins.allPins.DistinctBy(pin => pin.Name.Contains("Insertion")).Count());
            // The second part of a pin's name, between underscores, is the id of the structure
            // that it stands on.
            foreach (SceneObject bone in Pins.allPins.Select(pin => Structure(pin.Name.Split('_')[1])))
            {
                // Being visible is not enough: the camera for this sex must also draw the layer.
                // For layer 3 the mask needs the bit of value 8.
                Assert.True(Looks.IsVisible(bone) && (Gender.CameraMask >> bone.Layer & 1) == 1, $"{View.Title}: {bone.Name}");
                bool isBone = UtilityFunctions.findSystem(bone)!.Name.Contains("Skeletal");
                // Checks both directions: a bone must be painted, and a pinned structure outside
                // the skeleton must not be.
                Assert.True(isBone == (bone.Get<Renderer>()!.Substitute?.HasPaint == true), $"{View.Title}: paint on {bone.Name}");
            }
            View.Leave(replay: false);
        }
    }

    [Fact]
    public void AMuscleChosenOnTheLabTableStaysLyingAndExitBringsTheTableBack()
    {
        Open(Front + "{0||r|0|270|272}" + Muscles);
        Seconds(1);
        Tap(LongHead);
        Seconds(1);
        var orbit = ObjectInspectionCamera.Required;
        // The body's upward axis as the camera rig sees it, which tells later whether the body was
        // turned.
        Vector3 lying = orbit.ToRigSpace(Vector3.UnitY);

        Go("Details");
        Assert.False(GrossAnatomyLabManager.Required.IsOn);
        // The camera must circle the muscle where it lies, so its centre is taken into rig space
        // before it is compared.
        Assert.Equal(0, Vector3.Distance(orbit.Pose.Pivot, orbit.ToRigSpace(MuscleDetailsManager.GetChosenMuscleCenter())), 0.01f);
        var pose = orbit.Pose;
        Go("Innervation");
        Assert.Equal((true, lying), (orbit.Pose.IsAt(pose), orbit.ToRigSpace(Vector3.UnitY)));

        Go("Exit");
        Assert.Equal((true, false), (GrossAnatomyLabManager.Required.IsOn, GrossAnatomyLabManager.Required.isFaceUp()));
    }

    [Fact]
    public void AnActionLoopsFollowsTheScrubberWhilePausedAndPlaysOnceWhenTold()
    {
        ViewLoader.Required.executeCustomAction(ElbowFlexion, "");
        SceneObject radius = Structure(Radius);
        float hanging = VisibilityFunctions.BoundsOf(radius).Center.Y;
        // The action lasts 5 seconds, as a share of 0.6 gives 3 below. After 6 seconds the loop
        // has therefore begun again and stands at 1.
        Seconds(6);
        Assert.Equal(1, Clips.currentTime, 0.1f);

        Click("Play Pause");
        TimelineControl.Required.slider.Value = 0.6f;
        Seconds(1);
        Assert.Equal(("PAUSE", 3), (Clips.playState, Clips.currentTime));
        Assert.True(VisibilityFunctions.BoundsOf(radius).Center.Y > hanging + 0.5f);

        // From 3 the rest takes 2 seconds. After 2.5 the action has ended, and without the loop it
        // rests paused at its start.
        Clips.enableLoopMode(false);
        Click("Play Pause");
        Seconds(2.5f);
        Assert.Equal(("PAUSE", 0), (Clips.playState, Clips.currentTime));
    }

    [Fact]
    public void TheSubviewsOfAnActionTakeTurnsAndEachFadesItsOwnStructures()
    {
        var shipped = Clips.GetActionByName(ElbowFlexion)!;
        // Copies the first shipped subview, so that the two differ only in name and in what they
        // fade.
        ActionSubview Fading(string name, string ids) => shipped.subviews[0] with { subviewName = name, fadedAnatomy = ids };
        // The unknown id must be passed over without spoiling the fading of the radius beside it.
        ViewLoader.Required.executeAction(shipped with { subviews = [Fading("front", $"{Radius}|no such id"), Fading("back", "")] });
        Seconds(1);
        (Action Choose, string Name)[] cases =
        [
            (() => { }, "front"), (Clips.cycleSubview, "back"), (() => Clips.switchToSubview(2), "back"), (Clips.cycleSubview, "front"),
        ];
        foreach (var (choose, name) in cases)
        {
            choose();
            Seconds(0.5f);
            Assert.Equal((name, name == "front"), (Clips.currentSubName, Looks.IsFaded(Structure(Radius))));
        }
    }

    [Fact]
    public void AnActionKeepsPlayingUnderItsNewNameWhenTheLanguageChanges()
    {
        AssetFactory.GetContent("action", "", ElbowFlexion)!.OnClick();
        Seconds(1);
        LocalizationManager.Required.ChangeLanguage("de");
        // The new texts arrive some time after the change, so the test waits for the header before
        // it looks at the clip.
        Until(() => TopHeaderControl.Required.textObj.Text == "Beugung des Ellenbogens");

        Assert.Equal((true, 24, true), (Clips.isPlaying(), Clips.GetActionCount(), Clips.doneLoading));
        // Capitals must find the German name, and find it once: a list that was added to on
        // reloading would give two.
        Assert.Equal(AppSearchPriority.AssetNameMatching, Clips.Search("EINATMEN").Single().priority);
    }

    [Fact]
    public void WhatIsUnknownOrDamagedChangesNothingOrLeavesAWayOut()
    {
        string[] before = Visible;
        // Neither a bone without muscle details nor an id that names nothing may open a mode or
        // halt the history.
        MuscleDetailsManager.EnterMuscleView("attachments", TibiaLeft, false, false);
        MuscleDetailsManager.EnterMuscleView("attachments", "../nothing", false, false);
        Assert.False(ViewLoader.Required.executeCustomAction("action_flying", ""));
        Assert.Equal((false, false), (ContentModes.Active.Any(), HistoryManager.Required.IsHistoryHalted()));

        var shipped = Clips.GetActionByName(ElbowFlexion)!;
        // The file, the subview and the view code are all unusable. The mode still opens without
        // playing, so that its Exit can lead back.
        ViewLoader.Required.executeAction(shipped with { fileName = "../../gone", subviews = [ActionSubview.Of("no script")] }, "{0|1|c|1");
        Seconds(1);
        Assert.Equal((true, false), (Clips.IsOn, Clips.isPlaying()));
        // The user is told that a file is missing.
        Go("OK");
        Go("Exit");
        Assert.Equal(before, Visible);
    }

    [Fact]
    public void ARecordSurvivesBeingWrittenAndReadAgain()
    {
        var loader = MuscleActionLoader.instance!;
        Until(() => loader.GetContentWithID(ElbowFlexion) != null);
        var record = loader.GetContentWithID(ElbowFlexion)!;
        var (listed, copy) = (Clips.GetActionByName(ElbowFlexion)!, loader.ParseJSON(record.GenerateJSON().ToString())!);
        var played = copy.ConvertToActionAnimationObject();

        // Records compare a collection by reference, so the subviews are made the same here and
        // compared one by one below. The index is set to 0 because a freshly converted action has
        // no place in the list.
        Assert.Equal(listed with { index = 0, subviews = played.subviews }, played);
        Assert.Equal(listed.subviews, played.subviews);
        Assert.Equal((6, 7), (played.subviews[0].cameraPos.Split('|').Length, played.subviews[0].arConfig.Split('|').Length));
        Assert.Equal((record.Thumbnail, true), (copy.Thumbnail, listed.LoadThumbSprite() != null));
    }

    /// <summary>
    /// Opens the attachments directly, without a tap or a button, and waits for the view to settle.
    /// </summary>
    private static void Enter(string muscle)
    {
        MuscleDetailsManager.EnterMuscleView("attachments", muscle, false, false);
        Seconds(1.5f);
    }

    /// <summary>
    /// Waits after the click, because the view and the camera take time to change.
    /// </summary>
    private static void Go(string button)
    {
        Click(button);
        Seconds(1.5f);
    }
}
