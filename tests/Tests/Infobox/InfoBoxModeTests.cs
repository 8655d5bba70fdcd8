/*
 * Enters pretended modes in the running program and checks what the info box shows or withholds in
 * each. The constructor clears the selection, so a test begins with an empty box unless it selects
 * something itself. Enter puts a PretendMode in force and waits; the test then reads the controls
 * or the visible texts. Modes entered one after another stay in force together, which two of the
 * tests rely on.
 */
namespace Tests.Infobox;

public class InfoBoxModeTests : InfoBoxTest
{
    public InfoBoxModeTests() => Describe(null);

    [Fact]
    public void ATourThatRunsAMuscleActionHasTheToursTitleAndTheActionsLayout()
    {
        Enter(new() { Rank = ModeRank.Sequence, Traits = ModeTraits.PlaysViews, Title = "My tour", State = () => new InfoBoxToursState() });
        Enter(new() { Rank = ModeRank.Movement, Title = "Flexion", State = () => new InfoBoxMuscleActionsState() });

        // Title and layout are settled separately: the title comes from the sequence although the
        // movement has one too, the state from the movement.
        Assert.Equal("My tour", TopHeaderControl.Required.textObj.Text);
        Assert.IsType<InfoBoxMuscleActionsState>(Card.CurrentState);
    }

    [Fact]
    public void AQuizDoesNotGiveTheNameAway()
    {
        Describe(TibiaLeft);
        Enter(new() { BoxTraits = InfoBoxTraits.HidesNames, State = () => new InfoBoxQuizState() });

        // Selecting again inside the quiz shows that a fresh selection does not bring the names
        // back.
        Describe(FibulaLeft);

        Assert.Equal((0, 0, 0), (Names.Rect.Height, MainButtons.Rect.Height, Area.Rect.Height));
    }

    [Fact]
    public void ALandmarkViewDescribesItsLandmarkAndCanBeLeft()
    {
        Describe(TibiaLeft);
        var notes = Enter(new() { Rank = ModeRank.Overlay, Traits = ModeTraits.Annotates });
        var view = Enter(new() { BoxTraits = InfoBoxTraits.PicksLandmarks, Buttons = VisibilityButtons.Exit });
        Assert.Contains("Select a landmark", UiFinder.VisibleTexts());

        view.Landmark = new(TibiaLeft, "Tibial tuberosity", "Tuberositas tibiae", "Attachment: patellar ligament");
        // The landmark is set straight on the mode, so the card has to be told to refresh. The
        // part up to the colon is then set in bold.
        Card.UpdateAfterSelectionChange();
        Settle();
        Assert.Equal("<b>Attachment:</b> patellar ligament", Names.landmarkDetailsText.Text);
        Assert.Equal([false, false, false], new[] { MainButtons.diseasesButton, MainButtons.isolateButton, Names.breadcrumbButton }
            .Select(button => button.IsActive()));

        Use("Exit");
        // Exit leaves the landmark view and not the annotating mode entered before it.
        Assert.Equal((true, false), (view.LeftWithReplay, notes.LeftWithReplay));
    }

    [Fact]
    public void AStoryShowsItsTextUnderAHeaderThatFoldsIt()
    {
        Enter(new() { StoryText = "A cut through the knee.", BoxTraits = InfoBoxTraits.TellsStory | InfoBoxTraits.NoTrail });
        Assert.False(MainButtons.definitionsButton.IsActive());

        Use("About this view");
        Assert.Contains("A cut through the knee.", UiFinder.VisibleTexts());
        Use("About this view");
        Assert.DoesNotContain("A cut through the knee.", UiFinder.VisibleTexts());

        Describe(TibiaLeft);
        // NoTrail keeps the breadcrumb away even though a structure is now selected.
        Assert.False(Names.breadcrumbButton.IsActive());
    }

    /// <summary>
    /// The first case is the accepted one; the others each change one thing, the language, the
    /// scheme, or the address to nothing.
    /// </summary>
    [Theory]
    [InlineData("https://example.org/labs", "en", true)]
    [InlineData("https://example.org/labs", "de", false)]
    [InlineData("file:///etc/passwd", "en", false)]
    [InlineData("", "en", false)]
    public void TheLabLinkNeedsAWebAddressAndEnglish(string address, string language, bool shown)
    {
        Environment.SetEnvironmentVariable(OutsideLinks.LabActivitiesSetting, address);
        Enter(new() { BoxTraits = InfoBoxTraits.TellsStory });

        Area.AboutThisViewButton.SetLabButtonState(true);
        Speak(language);
        // Environment variables belong to the whole process, so the setting is cleared before the
        // assertion, which might throw.
        Environment.SetEnvironmentVariable(OutsideLinks.LabActivitiesSetting, null);

        Assert.Equal(shown, UiFinder.Find("lab_activities") != null);
    }
}
