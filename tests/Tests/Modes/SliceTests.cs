/*
 * Drives the running app through its slices and stacks and checks the content, the clicks, the
 * camera and what remains after leaving. The content tests switch through the scenes and compare
 * each slab's pins with its picture, its mesh and the body table. Most of the others call Open,
 * which lets time pass, then pick a pin with PinOf and click it by the name from NameOf. PinOf
 * reads the picture that the viewer showed last, so something must be open before it is called.
 * Waits are part of the checks, because movements run on between the steps.
 */
using Authoring.Texts;
using Tests.Library;

namespace Tests.Modes;

public sealed class SliceTests : LibraryTest
{
    /// <summary>Of the picture: a spot of ten pixels on a tablet.</summary>
    private const float LeastPinned = 0.00015f;

    /// <summary>Of the picture's width: what grows into free room may cross the midline by so much.</summary>
    private const float MostAcross = 0.03f;

    private static VeltisCrossSectionManager Slices => VeltisCrossSectionManager.Required;
    private static CrossSectionManager Stacks => CrossSectionManager.Required;
    private static CrossSectionSliceViewer Viewer => CrossSectionSliceViewer.Required;
    /// <summary>
    /// The children are asked for at each use, so after a switch of scene this gives the new slabs.
    /// Scenery is left out because its names lead to no slab picture.
    /// </summary>
    private static IEnumerable<SceneObject> Slabs => SliceStack.Required.Object.Children.Where(child => child.Layer != BodyLayers.Scenery);

    [Fact]
    public void EveryPinLiesInItsStructureWhichHasANameAndTheSidesAreARadiologists()
    {
        string[] units = [.. VeltisCrossSectionLoader.Required.GetAllContent().Select(slice => slice.Scene)];
        // These counts are tied to the content: another single slice breaks the first, and a stack
        // counts in the second only from eight slices on.
        Assert.Equal(18, units.Length);
        Assert.Equal(3, Stacks.crossSections.Count(section => section.slices.Count >= 8));
        foreach (string scene in units.Concat(Stacks.crossSections.Select(section => section.id)))
        {
            Assert.True(ExtraScenes.Required.Switch(scene, () => { }));
            Frames(2);
            // A slab and its picture share one name. A slab without a picture ends the test with
            // an exception at the first use of its pins.
            foreach (var image in Slabs.Select(slab => SliceImage.Load(slab.Name)!))
            {
                Assert.InRange(image.Pins.Count(pin => pin.IsMain), 10, 30);
                Assert.All(image.Pins, pin => Assert.NotNull(StructureManager.getStructureJSONByObjectID(pin.StructureID)));
                // Goes the way back: the place of the pin in the picture must lead to the very
                // object that the pin names, not to a neighbour.
                Assert.All(image.Pins.Where(pin => pin.IsMain),
                    pin => Assert.Equal(pin.ObjectID, SliceStack.Required.StructureAt(image.Name, pin.Place)));
                Assert.DoesNotContain(image.Pins, pin => pin.IsMain && ShareOf(pin) < LeastPinned);
                Assert.DoesNotContain(image.Pins, pin => pin.Label.StartsWith("Wall of") || pin.Label.Contains("myocardium"));
                // The body's left lies in the right half of the picture, and the front lies at
                // high Y. Pictures without these labels pass, since a check over nothing succeeds.
                Assert.All(image.Pins.Where(pin => pin.Label is "Spleen" or "Kidney, L"), pin => Assert.True(pin.Place.X > 0.5f));
                Assert.All(image.Pins.Where(pin => pin.Label == "Body of sternum"), pin => Assert.True(pin.Place.Y > 0.6f));
            }
        }
        Assert.Empty(Complaints);
    }

    /// <summary>Vessels and the walls of heart and gut may lie beyond the midline; skin, and what the body has twice, may not.</summary>
    [Fact]
    public void NothingOfTheLeftSideLightsUpOnTheRight()
    {
        var leaves = Table.Read(Path.Combine(ProjectRoot, "content/body/body.tsv")).Rows;
        // A mirrored row adds both itself and its counterpart, so either side is found although
        // only one names the other. Skin and hair are added without a mirror.
        HashSet<string> sided = [.. leaves.Where(leaf => leaf["mirror_of"] != "").SelectMany(leaf => new[] { leaf["id"], leaf["mirror_of"] }),
            .. leaves.Where(leaf => leaf["tissue"] is "skin" or "hair").Select(leaf => leaf["id"])];
        // Gathered over all scenes, so that one failing run names each slab that is wrong.
        var wrong = new List<string>();
        foreach (string scene in VeltisCrossSectionLoader.Required.GetAllContent().Select(slice => slice.Scene)
            .Concat(Stacks.crossSections.Select(section => section.id)))
        {
            Assert.True(ExtraScenes.Required.Switch(scene, () => { }));
            Frames(2);
            // In a sagittal slice the picture's X does not run from one side of the body to the
            // other, so there is no midline to compare with. The plane is known only after the
            // switch.
            if (SliceStack.Required.Plane == "sagittal") continue;
            foreach (var slab in Slabs)
            {
                var pins = SliceImage.Load(slab.Name)!.Pins.Where(pin => sided.Contains(pin.StructureID));
                // The last three characters are the key: "Kidney, L" falls under ", L". Labels
                // without a side land under other keys and are not looked at. A label shorter than
                // three characters would throw.
                var sides = pins.ToLookup(pin => pin.Label[^3..], pin =>
                    (pin.Label, Places: Structure(pin.ObjectID).Get<Renderer>()!.Mesh!.Vertices.ToArray().Select(point => point.Uv.X).ToArray()));
                if (!sides[", R"].Any()) continue;
                // Takes the left piece that reaches furthest to the right side and the right piece
                // that reaches furthest to the left. A slab with right pieces needs a left one
                // too, because MinBy throws on an empty sequence of tuples.
                var (left, right) = (sides[", L"].MinBy(piece => piece.Places.Min()), sides[", R"].MaxBy(piece => piece.Places.Max()));
                // Right pieces belong at low X. If the right reaches 0.52 and the left begins at
                // 0.50, the overlap of 0.02 passes; with 0.55 it is 0.05 and is reported.
                if (right.Places.Max() - left.Places.Min() > MostAcross) wrong.Add($"{slab.Name}: {left.Label} or {right.Label}");
            }
        }
        Assert.Empty(wrong);
    }

    /// <summary>Stories and titles speak of these, so a reshaped body must not move them out of the plane unnoticed.</summary>
    [Fact]
    public void WhatTheAuthorWantsPinnedIsInTheSlice()
    {
        var labels = Table.Read(Path.Combine(ProjectRoot, "content/body/body.tsv")).Rows.ToDictionary(row => row["id"]);
        // Climbs by parent until the id is empty and returns the labels from the root down to the
        // structure itself. A parent that is not in the table throws.
        IEnumerable<string> Lineage(string id) => id == "" ? [] : Lineage(labels[id]["parent"]).Append(labels[id]["label"]);
        // The question mark stands for exactly one character, so "Kidney" matches "Kidney, L" but
        // not "Kidney stone". Case is ignored, and an item may bring wildcards of its own.
        static bool IsCalled(string label, string item) => ((string[])[item, item + ", ?"])
            .Any(pattern => System.IO.Enumeration.FileSystemName.MatchesSimpleExpression(pattern, label));
        Assert.Empty(
            from block in Block.Read(Directory.GetFiles(Path.Combine(ProjectRoot, "content/sections"), "*.txt"))
            where block.Kind != "stack"
            let pins = ((string[])["male", "female"]).SelectMany(sex => SliceImage.Load(SliceImage.NameFor("xs_" + block.Key, sex))!.Pins)
            let shown = pins.Where(pin => pin.IsMain).SelectMany(pin => Lineage(pin.StructureID)).ToHashSet()
            from item in block.Lines("pins").SelectMany(line => line.Items())
            where !shown.Any(label => IsCalled(label, item))
            select $"{block.Key}: {item}");
    }

    /// <summary>
    /// An id need not be the name of its picture: for "male", xs_pelvis_3 gains a suffix,
    /// xs_pelvis_6_sagittal changes its number as well, and xs_neck stays as it is.
    /// </summary>
    [Theory]
    [InlineData("xs_neck", "xs_neck", "ct_scan")]
    [InlineData("xs_head_axial_6", "xs_head_axial_6", "mri_scan")]
    [InlineData("xs_pelvis_3", "xs_pelvis_3_male", "ct_scan")]
    [InlineData("xs_pelvis_6_sagittal", "xs_pelvis_2_sagittal_male", "mri_scan")]
    public void TheIdNamesThePictureAndTheKindOfScan(string id, string image, string label) =>
        Assert.Equal((image, label), (SliceImage.NameFor(id, "male"), SliceImage.ScanLabelFor(id)));

    [Theory]
    [InlineData(0.5f, true)]
    [InlineData(0.7f, false)]
    public void APinSelectsItsStructureAndASecondQuickClickComesClose(float between, bool comesClose)
    {
        Open("xs_liver_spleen");
        var spleen = PinOf("Spleen");
        // Measured before the first click, so the comparison at the end covers both clicks. Less
        // than half of this distance counts as close.
        float distance = ObjectInspectionCamera.Required.DistanceFromPivot;
        Click(NameOf(spleen));
        Seconds(between);
        Assert.Equal([spleen.ObjectID], Ids(Selecting.SelectedObjects));
        Click(NameOf(spleen));
        Seconds(1.2f);
        Assert.Equal(comesClose, ObjectInspectionCamera.Required.DistanceFromPivot < distance / 2);
    }

    [Theory]
    [InlineData("Spleen", "Spleen")]
    [InlineData("Stomach")]
    public void TheSamePinLeadsBackFromItsCloseUpWithTwoClicksAndAnotherWithOne(params string[] clicks)
    {
        Open("xs_liver_spleen");
        CameraPose whole = ObjectInspectionCamera.Required.Pose;
        foreach (string label in (string[])["Spleen", "Spleen"]) Click(NameOf(PinOf(label)));
        Seconds(1.2f);
        // Without this check the last one would also pass if the camera had never moved.
        Assert.False(ObjectInspectionCamera.Required.Pose.IsAt(whole));
        foreach (string label in clicks) Click(NameOf(PinOf(label)));
        Seconds(1.2f);
        Assert.True(ObjectInspectionCamera.Required.Pose.IsAt(whole));
    }

    [Fact]
    public void TheKeyboardReachesThePins()
    {
        Open("xs_liver_spleen");
        var spleen = PinOf("Spleen");
        TabTo(NameOf(spleen));
        Press(Key.Enter);
        Frames(2);
        Assert.Equal([spleen.ObjectID], Ids(Selecting.SelectedObjects));
    }

    [Fact]
    public void AStructureWithoutAPinGetsOneWhileItIsSelectedInTheModel()
    {
        Open("xs_neck");
        var minor = SliceImage.Load("xs_neck")!.Pins.First(pin => !pin.IsMain);
        Assert.Null(UiFinder.Find(NameOf(minor)));
        // Selected by the object in the model, since there is no pin to click yet. One undo must
        // take the selection back and the pin with it.
        Tap(minor.ObjectID);
        Frames(2);
        Assert.NotNull(UiFinder.Find(NameOf(minor)));
        HistoryManager.Required.Undo();
        Seconds(1);
        Assert.Null(UiFinder.Find(NameOf(minor)));
    }

    [Fact]
    public void TheOtherSexComesWholeWithItsOwnPicture()
    {
        Open("xs_pelvis_2");
        Tap(PinOf("Rectum").ObjectID);
        VisibilityButtonsControl.Required.FadeButton();
        guiMenu.Required.genderButton();
        Seconds(1);
        Assert.Equal("xs_pelvis_2_male", Viewer.lastImage);
        Assert.True(Visibility.IsObjectVisible(Structure("xs_pelvis_2_male")));
    }

    [Fact]
    public void ASavedPelvisOpensInTheSexThatItWasSavedIn()
    {
        // Set outright, so the expected picture does not depend on the sex that the app starts
        // with.
        Gender.setGender(GenderController.Female);
        Open("xs_pelvis_2");
        var saved = ContentModes.First<ISavedMode>()!.NewEntry("Mine", TimelineLinkFunctions.Capture().ToString());
        guiMenu.Required.genderButton();
        Seconds(1);
        Assert.True(saved.Open());
        Seconds(2);
        Assert.Equal("xs_pelvis_2_female", Viewer.lastImage);
        Assert.True(Visibility.IsObjectVisible(Structure("xs_pelvis_2_female")));
    }

    [Fact]
    public void ASavedSliceOpensWithItsOwnViewAndTheTextsOfToday()
    {
        Open("xs_knee_sagittal");
        string tibia = PinOf("Tibia (leg), L").ObjectID;
        // Doubled braces give single ones, so the text reads {0|1|c|0|0|0|40|10|20}{0||s|~…} with
        // the tibia's id at the end. The 40 must come back as the camera's X, and the tibia as the
        // selection.
        var saved = ContentModes.First<ISavedMode>()!.NewEntry("Mine", $"{{0|1|c|0|0|0|40|10|20}}{{0||s|~{tibia}}}");
        saved.Save();
        Open("xs_neck");
        // The language changes after saving, so the title can be German only if it is taken from
        // the present texts and not from the saved entry.
        LocalizationManager.Required.ChangeLanguage("de");
        ReadAnew();
        Assert.True(Own.Single().Open());
        Seconds(2);
        Assert.Equal(("Das Knie von der Seite", 40f), (Slices.CurrentTitle, ObjectInspectionCamera.Required.X));
        Assert.Equal([tibia], Ids(Selecting.SelectedObjects));
        // Broken JSON must be answered with false, not with an exception.
        Assert.False(new CrossSectionLibraryEntry { crossSectionJSON = "{" }.Open());
    }

    [Fact]
    public void TheStackStandsThenOneSliceSlidesFreeAndFacesTheCameraAsItsPictureDoes()
    {
        Stacks.FindSlice("xs_abdomen_2")!.OnClick();
        // At this moment the stack still stands whole, with no viewer and no gestures; three
        // seconds later only the chosen slab is left.
        Seconds(1.4f);
        Assert.All(Slabs, slab => Assert.True(slab.ActiveSelf && slab.LocalPosition == default));
        Assert.False(Viewer.IsActive || InputGate.Lets(InputKinds.Gestures));
        Seconds(3);
        Assert.Equal(["xs_abdomen_2"], Slabs.Where(slab => slab.ActiveSelf).Select(slab => slab.Name));
        // Measures the outline at the time of the call, so the same names give new places after
        // the flip. The flip must swap left and right but keep the front on top.
        Vector2 Middle(string label) => Outline(Structure(PinOf(label).ObjectID)).Center;
        Assert.True(Middle("Spleen").X > Middle("Inferior vena cava").X && Middle("Rectus abdominis, L").Y > Middle("Spleen").Y);

        Click("Flip");
        Seconds(2.7f);
        Assert.True(Middle("Spleen").X < Middle("Inferior vena cava").X && Middle("Rectus abdominis, L").Y > Middle("Spleen").Y);

        Click("Previous Step");
        Seconds(1);
        // Already on the way to the first slice, this asks for one before it. The stack must stay
        // at 1/9 and not wrap round to the end.
        Stacks.PreviousSlice();
        Assert.NotNull(UiFinder.Find("1/9"));
        Assert.NotNull(UiFinder.Find("1. Entrance of the stomach"));
        Seconds(5);
        Assert.Equal(("xs_abdomen_1", false), (Viewer.lastImage, CrossSectionControl.Required.previousButton.IsActive()));
        LocalizationManager.Required.ChangeLanguage("de");
        Seconds(1);
        Assert.NotNull(UiFinder.Find("1. Mageneingang"));
    }

    [Fact]
    public void EverySlabOfAStackStaysWholeWhateverIsDoneToAnother()
    {
        void Rest() => Until(() => !Stacks.IsAnimating() && !CameraFunctions.Required.animating && !SlidingScreens.AnyMoves, 30);
        // Waits before asking for rest, since a movement may not have begun at once, and then
        // repeats both for one that starts only when another ends.
        void Go(Action step)
        {
            step();
            Seconds(1.5f);
            Rest();
            Seconds(1.5f);
            Rest();
        }

        Go(() => Stacks.DoCrossSectionStuff(Stacks.FindSlice("xs_thorax_4")!));
        Go(Stacks.Flip);
        Go(guiMenu.Required.refreshButton);
        Go(Stacks.NextSlice);
        Assert.All(Slabs.SelectMany(slab => slab.GetAllInChildren<Renderer>()), piece => Assert.True(piece.Visible));

        string spinalCord = Ids(Leaves).First(id => id.Contains("002214"));
        // Made transparent before the stack is opened again, which must show it once more.
        Visibility.transparentObjectByID(spinalCord);
        Go(() => Stacks.DoCrossSectionStuff(Stacks.FindSlice("xs_thorax_4")!));
        Assert.True(Looks.IsShown(Structure(spinalCord)));
    }

    [Fact]
    public void AnInfoBoxThatIsPutAsideWhileTheSlicesMoveStaysThereUntilOtherContentOpens()
    {
        var box = InfoBoxPositioner.Required;
        Stacks.FindSlice("xs_thorax_1")!.OnClick();
        Seconds(1);
        // Moved one second after the click, while the slices are still under way; the rest of
        // their movement must not bring the box back.
        box.AdjustBoxDragPosition();
        Seconds(6);
        Assert.Equal(box.GetMinimumOpenScreenPosition(), box.Rect.X);
        Stacks.FindSlice("xs_head_axial_1")!.OnClick();
        Seconds(1);
        Assert.Equal(box.GetOpenPosition(), box.Rect.X);
    }

    [Fact]
    public void OnAnUprightTabletThePictureComesWithTheSliceAndTheInfoBoxLeavesItItsButtons()
    {
        Screen.Set(1536, 2048);
        Open("xs_kidneys_pancreas");
        Seconds(0.6f);
        Click("Collapse");
        Assert.False(Viewer.viewerOpen);
    }

    [Fact]
    public void TheKeyThatSelectsSeveralIsIgnoredInAStackButNotInASlice()
    {
        Open("xs_neck");
        Selecting.MultiSelectHandler(didStart: true);
        Assert.True(Selecting.MultiSelect);
        // Let go again before the stack opens, so the last check cannot be met or spoiled by a
        // state left over from the slice.
        Selecting.MultiSelectHandler(didStart: false);
        Stacks.FindSlice("xs_thorax_1")!.OnClick();
        Seconds(4.5f);
        Selecting.MultiSelectHandler(didStart: true);
        Assert.False(Selecting.MultiSelect);
    }

    [Fact]
    public void LeavingInTheMiddleOfAnyMovementLeavesNothingBehind()
    {
        foreach (float seconds in (float[])[0, 0.1f, 2, 3, 5, 8])
        {
            Stacks.FindSlice("xs_head_axial_1")!.OnClick();
            // The number is the moment of leaving. For 5 the stack runs 4.2 seconds, flips, and is
            // left 0.8 seconds into the flip; for 2 it is left after 2 seconds, and the second
            // wait is zero.
            Seconds(MathF.Min(seconds, 4.2f));
            if (seconds == 5) Stacks.Flip();
            if (seconds == 8) Stacks.NextSlice();
            Seconds(MathF.Max(0, seconds - 4.2f));
            guiMenu.Required.ConvertAndRunCustomView(new("", SkeletonScript, 0, "male", ""));
            Seconds(0.5f);
            // Taken soon after leaving and compared four seconds later: a movement that still ran
            // on would change the view in between.
            string shown = TimelineLinkFunctions.GenerateTimeline();
            Seconds(4);
            Assert.Equal((shown, ""), (TimelineLinkFunctions.GenerateTimeline(), guiMenu.Required.currExtraScene));
            Assert.False(Viewer.IsActive || ContentModes.Active.Any() || shown.Contains("limit"));
            Assert.Empty(InputGate.Reasons);
        }
        Assert.Empty(Complaints);
    }

    [Fact]
    public void SlicesAreFoundByTheirNamesWithoutTheNumberAndStacksStandInExplore()
    {
        // Capitals do not matter, and the order of the hits is compared too. The second slice
        // ranks as a match of the name although its title carries a number.
        Assert.Equal(
            [("xs_thorax_1", AppSearchPriority.AssetNameSomewhere), ("xs_thorax_2", AppSearchPriority.AssetNameMatching)],
            Stacks.Search("AORTIC ARCH").Select(hit => (hit.id!, hit.priority)));
        Assert.Contains(AppSearchManager.Instance().PerformSearch("midbrain")[AssetContainerType.Views], hit =>
            hit.id == "xs_head_axial_4");
        var tile = AssetFactory.GetContent(CrossSectionManager.AssetType, CrossSectionManager.Whole, "xs_name_thorax")!;
        Assert.NotNull(tile.Thumbnail?.Picture);
        tile.OnClick();
        Seconds(4.5f);
        Assert.Equal("xs_thorax_1", Viewer.lastImage);
    }

    [Fact]
    public void TheNextStartComesBackToTheSliceAndItsSide()
    {
        Stacks.DoCrossSectionStuff(Stacks.FindSlice("xs_thorax_4")!, flip: false);
        Seconds(4.5f);
        string sternum = PinOf("Body of sternum").ObjectID;
        Tap(sternum);
        var state = new SaveState();
        ContentModes.First<IResumedMode>()!.Remember(state);
        // Another slice is opened in between, so resuming has to leave it and really go back to
        // the stack.
        Open("xs_neck");
        Assert.True(Parts.Find<ResumeStepAttribute>(state.viewType)!.As<Func<SaveState, bool>>()(state));
        Seconds(4.5f);
        Assert.Equal(("xs_thorax_4", false, false), (Viewer.lastImage, Stacks.IsFlippedBottom(), Slices.IsActive));
        Assert.Equal([sternum], Ids(Selecting.SelectedObjects));
    }

    private static void Open(string id)
    {
        Assert.True(Slices.OpenSlice(id));
        Seconds(1.5f);
    }

    /// <summary>Of the picture, which its structure takes.</summary>
    private static float ShareOf(SlicePin pin)
    {
        Mesh mesh = Structure(pin.ObjectID).Get<Renderer>()!.Mesh!;
        Vector2[] corners = Array.ConvertAll(mesh.Triangles.ToArray(), index => mesh.Vertices[index].Uv);
        // Each three corners are a triangle with half the cross product as its area; the absolute
        // value keeps opposite windings from cancelling out. Corners (0, 0), (0.02, 0) and (0,
        // 0.015) give 0.00015, just enough for a main pin.
        return corners.Chunk(3).Sum(corner => MathF.Abs(Vector2.Cross(corner[1] - corner[0], corner[2] - corner[0])) / 2);
    }

    /// <summary>
    /// Takes the first pin of that label, main or not, and throws if the picture has none.
    /// </summary>
    private static SlicePin PinOf(string label) => SliceImage.Load(Viewer.lastImage)!.Pins.First(pin => pin.Label == label);

    /// <summary>
    /// The object's id keeps pins with the same label apart.
    /// </summary>
    private static string NameOf(SlicePin pin) => $"{pin.Label}#~{pin.ObjectID}";
}
