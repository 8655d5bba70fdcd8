/*
 * Checks the info box from the selection to what stands in it: names, trail, definition, diseases,
 * pronunciation and isolation. A test selects with Tap or Describe, where Describe(null) clears
 * the selection, and presses buttons by their visible label with Use. It then reads the parts of
 * the box, which are Names, Area and MainButtons, or the texts on the screen. As labels are in the
 * current language, a test that speaks another one has to return to English before using an
 * English label.
 */
namespace Tests.Infobox;

public class InfoBoxContentTests : InfoBoxTest
{
    private const string PatellaLeft = "000917";

    [Fact]
    public void ATapShowsNameLatinNameAndDefinitionWithinFourTenthsOfASecond()
    {
        // A tap made before gestures are let through would be lost.
        Until(() => InputGate.Lets(InputKinds.Gestures));
        Assert.DoesNotContain("Selected structure", UiFinder.VisibleTexts());

        Tap(TibiaLeft);
        // This wait is the limit under test, so it must not grow into a general settling time.
        Seconds(0.4f);

        Assert.Equal(0, Positioner.Rect.X);
        // The first set is the smaller one: other texts may be visible too, but these two must be.
        Assert.Superset(new HashSet<string> { "Tibia (shinbone), L", "Part of: Skeleton of the lower limb, L" },
            UiFinder.VisibleTexts().ToHashSet());
        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("The shinbone"));
        Assert.Contains("<b>Articulation:</b>", Area.definitionText.Text);
        Assert.Equal(Area.GetDesiredHeight(), Area.Rect.Height);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void TheTitleCountsWhatIsSelectedAndTakesAGroupForOne()
    {
        // Makes the change, gives the box two frames to follow, and returns the title.
        string TitleAfter(Action change)
        {
            change();
            Frames(2);
            return TopHeaderControl.Required.textObj.Text;
        }

        // Lets the second tap add to the selection, so the count can reach two.
        Selecting.ForceMultiSelect = true;
        Assert.Equal("Selected structure", TitleAfter(() => Tap(TibiaLeft)));
        Assert.Equal("Last of 2 selected structures", TitleAfter(() => Tap(TibiaRight)));
        Assert.Equal("Selected structure", TitleAfter(() => Selecting.deselectObjectByID(TibiaLeft)));
        Selecting.ForceMultiSelect = false;
        // A group selects more than a hundred structures at once and still has the title for one.
        Assert.Equal("Selected structure", TitleAfter(() => Selecting.selectParent(Structure(Skeleton))));
        Assert.True(Selecting.SelectedObjects.Count > 100);
    }

    [Fact]
    public void DefinitionAndDiseasesTakeTurnsAndTheChoiceOutlastsTheSelection()
    {
        Describe(TibiaLeft);
        Use("Diseases");
        Assert.Equal(("", false), (Area.definitionText.Text, MainButtons.definitionsButton.IsOn()));
        Assert.Contains("Osteomyelitis", UiFinder.VisibleTexts());

        // Clearing the selection in between shows that the choice of diseases is remembered, not
        // merely left on the screen.
        Describe(null);
        Describe(FemurFemale);
        Assert.Contains("Hip fracture", UiFinder.VisibleTexts());

        // Pressing the lit button closes the section, which leaves no height and no rows.
        Use("Diseases");
        Assert.Equal((0, 0), (Area.Rect.Height, Area.DiseaseRows.Count));
        Use("Definition");
        Assert.True(Area.Rect.Height > 100);
    }

    [Fact]
    public void DiseasesAreOfferedExactlyWhereThereAreSome()
    {
        Describe(TibiaLeft);
        Use("Diseases");

        // The pattern matches an empty list but not null, so the bone found has a list of diseases
        // with nothing in it. With the diseases chosen, such a bone must leave the area closed
        // instead of showing an empty one.
        Describe(UtilityFunctions.getID(LeavesOf(Skeleton).First(bone => bone.Layer == BodyLayers.Default && Texts.readNIH(bone) is [])));

        Assert.Equal((false, 0), (MainButtons.diseasesButton.IsActive(), Area.Rect.Height));
        Describe(TibiaLeft);
        Assert.True(MainButtons.diseasesButton.IsActive());
    }

    /// <summary>
    /// The ids belong to pieces of the close-ups, several with a suffix such as 486044_open.
    /// Diseases are expected for all five, details for two, and the name is the one of the piece.
    /// </summary>
    [Theory]
    [InlineData("uterus", "486044_open", "Cervix of the uterus", true, false)]
    [InlineData("beating_heart", "000706_beat", "Left atrium", true, false)]
    [InlineData("brain_base", "302850_base", "Precentral gyrus (primary motor cortex), L", true, true)]
    [InlineData("eye", "620004", "Cornea", true, false)]
    [InlineData("tongue", "400015_tongue", "Mandible (lower jaw)", true, true)]
    public void APieceOfACloseUpHasTheDiseasesAndDetailsOfWhatItShowsAndANameOfItsOwn(
        string scene, string id, string name, bool hasDiseases, bool hasDetails)
    {
        ExtraScenes.Required.Switch(scene, () => { });
        Frames(2);
        Describe(id);

        Assert.Equal((name, hasDiseases, hasDetails),
            (Names.primaryText.Text, MainButtons.diseasesButton.IsActive(), MainButtons.detailsButton.Object.ActiveInHierarchy));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AnOpenDiseaseStaysOpenInAnotherLanguageAndFoldsToItsOldHeight()
    {
        Describe(FemurFemale);
        Use("Diseases");
        // Measured with all rows folded, as the height to come back to.
        float closed = Area.Rect.Height;
        Use("Hip fracture");
        Assert.True(Area.Rect.Height > closed + 100);

        Speak("it");
        // Found by its id, because the name of the disease changes with the language.
        Assert.Equal("nih_hip_fracture", Area.DiseaseRows.Single(row => row.IsOpen).Item.id);
        Speak("en");
        Use("Hip fracture");
        Assert.Equal(closed, Area.Rect.Height);
    }

    [Fact]
    public void ALongListScrollsInsideTheScreenAndShowsWhatIsOpened()
    {
        // A screen 1380 high holds the folded list but not the opened one; 4000 further down holds
        // both, so scrolling must end again.
        Screen.Set(2560, 1380);
        Describe(FemurFemale);
        Use("Diseases");
        Assert.False(Area.scrollRect.Vertical);

        foreach (var row in Area.DiseaseRows)
        {
            // The row's own button is raised, so no label is needed to find it.
            row.Object.GetInChildren<Button>()!.Clicked.Raise();
            Settle();
            // Y is the lower edge here: an opened row may end at most one unit below the area,
            // which means the list has scrolled to it.
            Assert.True(row.Rect.ScreenArea.Y >= Area.Rect.ScreenArea.Y - 1, $"{row.Item.disease} ends below the edge");
        }

        Assert.True(Area.scrollRect.Vertical);
        Assert.Equal(Card.MaxHeight, Card.Rect.Height, 0.5f);
        Screen.Set(2560, 4000);
        Settle();
        Assert.False(Area.scrollRect.Vertical);
    }

    [Fact]
    public void ALanguageChangeReachesEverySection()
    {
        Describe(TibiaLeft);
        string[] english = UiFinder.VisibleTexts();

        Speak("zh-Hans");

        // Texts without letters, such as numbers or signs, may stay the same in both languages.
        Assert.DoesNotContain(UiFinder.VisibleTexts().Intersect(english), text => text.Any(char.IsLetter));
        Assert.False(MainButtons.pronunciationButton.IsActive());
    }

    [Fact]
    public void TheTrailListsTheGroupsAndATapOnOneSelectsIt()
    {
        Describe(TibiaLeft);
        Use("Part of: Skeleton of the lower limb, L");
        // The trail runs from the nearest group out to the whole skeleton.
        Assert.Equal([LeftLeg, "000852", "000756", Skeleton], Names.Breadcrumbs.Select(row => row.objID));

        // The group covers both legs, so the right tibia is selected too. The trail now starts at
        // the group itself, which leaves two of the four entries.
        Use("Skeleton of the lower limbs");
        Assert.Equal("Skeleton of the lower limbs", Names.primaryText.Text);
        Assert.True(Looks.IsSelected(Structure(TibiaRight)));
        Assert.Equal(["000756", Skeleton], Names.Breadcrumbs.Select(row => row.objID));

        Describe(null);
        Describe(FibulaLeft);
        // An opened trail stays open for the next selection, even after an empty one.
        Assert.True(Names.IsOpen());

        // The outermost group has nothing above it, so the trail closes and its button goes.
        Use("Skeletal System");
        Assert.Equal((false, 0, false), (Names.IsOpen(), Names.Breadcrumbs.Count, Names.breadcrumbButton.IsActive()));
    }

    [Fact]
    public void ATapOnAGroupIsAStepOfTheHistory()
    {
        Describe(null);
        Tap(TibiaLeft);
        Settle();
        Use("Breadcrumb Button");
        Use("Skeleton of the lower limbs");

        // One step back leads from the group to the tibia that was tapped, not to the empty
        // selection before it.
        HistoryManager.Required.Undo();
        Settle();

        Assert.Equal([TibiaLeft], Ids(Selecting.SelectedObjects));
        Assert.Equal("Tibia (shinbone), L", Names.primaryText.Text);
    }

    [Fact]
    public void ThePronunciationButtonIsLitWhileTheNameIsSpoken()
    {
        Describe(TibiaLeft);
        var (button, source) = (MainButtons.pronunciationButton, PronunciationManager.soundSource!);
        // The clips are made only where a speech synthesiser is installed.
        Assert.Equal(Resources.Under("Contentful/pronunciations").Any(), button.IsActive());
        // Without clips nothing more can be heard; that the button is missing has been checked by
        // then.
        if (!button.IsActive()) return;

        Click("Pronunciation");
        Frames(12);
        double heard = source.Position;
        Click("Pronunciation");
        // A second click starts the sound again instead of stopping it: it is playing, but at an
        // earlier position than the one noted.
        Assert.True(source.IsPlaying && button.IsOn() && source.Position < heard);

        Until(() => !source.IsPlaying);
        Frames(2);
        Assert.False(button.IsOn());
    }

    [Fact]
    public void APlainToggleIsLitUntilItsNameIsSpokenOrAnotherTakesOver()
    {
        ToggleCS NewToggle() => Card.Rect.AddFill("Speak", "panel").Object.Add(new ToggleCS { upColorID = "ink", downColorID = "accent" });
        var (first, second) = (NewToggle(), NewToggle());
        // There is no clip for "none", so the toggle must not stay lit waiting for an end that
        // never comes.
        PronunciationManager.Required.playSound("none", first);
        Assert.False(first.getState());
        if (!Resources.Under("Contentful/pronunciations").Any()) return;

        PronunciationManager.Required.playSound(TibiaLeft, first);
        // The second sound takes over at once, so the first toggle goes out without its own name
        // having been spoken to the end.
        PronunciationManager.Required.playSound(FibulaLeft, second);
        Frames(2);
        Assert.Equal((false, true), (first.getState(), second.getState()));
        Until(() => !PronunciationManager.soundSource!.IsPlaying);
        Frames(2);
        Assert.False(second.getState());
    }

    [Fact]
    public void WithNothingSelectedAButtonOfItsOwnLeadsOutOfTheIsolation()
    {
        Tap(TibiaLeft);
        Settle();
        Use("Isolate");
        // While something is selected, the usual Isolate button leads out, so the separate one is
        // absent. It appears when the selection is cleared.
        Assert.Null(UiFinder.Find("Isolate Mode"));

        Describe(null);
        Use("Isolate Mode");
        Use("OK");

        Assert.True(Looks.IsShown(Structure(FibulaLeft)));
        Assert.Null(UiFinder.Find("Isolate Mode"));
    }

    [Fact]
    public void NeitherAnIsolationNorAStoryIsLeftInTheBoxOfOtherContent()
    {
        Tap(TibiaLeft);
        Settle();
        Use("Isolate");
        // Isolated and with nothing selected, the separate button would be showing; opening the
        // slides has to take it away.
        Describe(null);
        Slideshow.Required.OpenByID("slides_cirrhosis");
        Seconds(1.5f);
        Assert.Null(UiFinder.Find("Isolate Mode"));

        VeltisCrossSectionManager.Required.OpenSlice("xs_neck");
        Seconds(2);
        guiMenu.Required.OpenQuickview("view_skeleton");
        Seconds(2);
        // The tibia must bring its definition, not a text left from the slice opened before.
        Describe(TibiaLeft);
        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("The shinbone"));
    }

    [Fact]
    public void IsolateShowsTheSelectionAloneUntilTheUserAgreesToLeave()
    {
        Describe(null);
        Tap(TibiaLeft);
        Settle();
        Use("Isolate");
        Assert.Equal([TibiaLeft], Ids(Leaves.Where(Looks.IsShown)));

        // The second press asks first: Cancel keeps the isolation, and OK ends it while the
        // selection remains.
        Use("Isolate");
        Use("Cancel");
        Assert.True(MainButtons.isolateButton.IsOn());

        Use("Isolate");
        Use("OK");
        Assert.False(MainButtons.isolateButton.IsOn());
        Assert.True(Looks.IsShown(Structure(FibulaLeft)));
        Assert.Equal("Tibia (shinbone), L", Names.primaryText.Text);
    }

    [Theory]
    [InlineData(PatellaLeft, true)]
    [InlineData(TibiaLeft, false)]
    public void WhatWouldBeASpeckAloneIsSeenFromCloseByUntilTheIsolationIsLeft(string id, bool comesClose)
    {
        Describe(id);
        Seconds(1);
        CameraPose before = CameraFunctions.Required.Destination;
        Use("Isolate");
        Seconds(1.5f);
        // Checked both ways: the patella must bring the camera to less than a quarter of its
        // distance, from 40 to below 10 for example, and the tibia must not.
        Assert.Equal(comesClose, CameraFunctions.Required.Destination.Distance < before.Distance / 4);

        Use("Isolate");
        Use("OK");
        // Holds for both structures, whether the camera had come closer or not.
        Assert.True(CameraFunctions.Required.Destination.IsAt(before));
    }

    [Fact]
    public void TheDetailsButtonLeadsToTheFirstViewThatExistsForTheSelection()
    {
        SceneObject? entered = null;
        // Replaces the program's own views by a single one that accepts the left tibia, so the
        // fibula has none and gets no button.
        MainButtons.DetailViews.Clear();
        MainButtons.DetailViews.Add(new(obj => obj == Structure(TibiaLeft), "pin", obj => entered = obj));

        Describe(FibulaLeft);
        Assert.Null(UiFinder.Find("Details"));

        Describe(TibiaLeft);
        Use("Details");
        Assert.Equal(Structure(TibiaLeft), entered);
    }

    [Fact]
    public void AnOpenBoxAllocatesNothingWhileNothingHappens()
    {
        Describe(TibiaLeft);
        // The box must have come to rest first, since opening it may allocate.
        Seconds(2);

        AllocatesNothing(() => Frames(30));
    }
}
