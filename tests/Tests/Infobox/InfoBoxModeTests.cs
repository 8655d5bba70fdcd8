namespace Tests.Infobox;

public class InfoBoxModeTests : InfoBoxTest
{
    public InfoBoxModeTests() => Describe(null);

    [Fact]
    public void ContentKeepsTheBoxOpenWithItsOwnSectionUntilItEnds()
    {
        var transport = Card.AddChild<InfoBoxSectionData>(InfoBoxState.Timeline).Set(section => section.DesiredHeight = 88);

        var mode = Enter(ContentMode.MuscleAction);
        Assert.Equal((0, 88), (Positioner.Rect.X, transport.CurrentHeight));

        mode.Exit();
        Card.DetermineActiveState();
        Settle();
        Assert.Equal((false, 0), (Positioner.IsInSight, transport.CurrentHeight));
    }

    [Fact]
    public void ATourThatRunsAMuscleActionHasTheToursTitleAndTheActionsLayout()
    {
        Enter(ContentMode.UserTour, new() { Title = "My tour" });
        Enter(ContentMode.MuscleAction, new() { Title = "Flexion" });

        Assert.Equal("My tour", TopHeaderControl.Required.textObj.Text);
        Assert.IsType<InfoBoxMuscleActionsState>(Card.CurrentState);
    }

    [Fact]
    public void AQuizDoesNotGiveTheNameAway()
    {
        Describe(TibiaLeft);
        Enter(ContentMode.Quiz);

        Describe(FibulaLeft);

        Assert.Equal((0, 0, 0), (Names.Rect.Height, MainButtons.Rect.Height, Area.Rect.Height));
    }

    [Fact]
    public void ALandmarkViewDescribesItsLandmarkAndCanBeLeft()
    {
        Describe(TibiaLeft);
        var view = Enter(ContentMode.Landmark);
        Assert.Contains("Select a landmark", UiFinder.VisibleTexts());

        view.Landmark = new(TibiaLeft, "Tibial tuberosity", "Tuberositas tibiae", "Attachment: patellar ligament");
        Card.UpdateAfterSelectionChange();
        Settle();
        Assert.Equal("<b>Attachment:</b> patellar ligament", Names.landmarkDetailsText.Text);
        Assert.Equal([false, false, false], new[] { MainButtons.diseasesButton, MainButtons.isolateButton, Names.breadcrumbButton }
            .Select(button => button.IsActive()));

        Use("Exit");
        Assert.False(ContentModes.IsActive(ContentMode.Landmark));
    }

    [Fact]
    public void AStoryShowsItsTextUnderAHeaderThatFoldsIt()
    {
        Enter(ContentMode.SliceStory, new() { StoryText = "A cut through the knee.", HasBreadcrumbTrail = false });
        Assert.False(MainButtons.definitionsButton.IsActive());

        Use("About this view");
        Assert.Contains("A cut through the knee.", UiFinder.VisibleTexts());
        Use("About this view");
        Assert.DoesNotContain("A cut through the knee.", UiFinder.VisibleTexts());

        Describe(TibiaLeft);
        Assert.False(Names.breadcrumbButton.IsActive());
    }

    [Theory]
    [InlineData("https://example.org/labs", "en", true)]
    [InlineData("https://example.org/labs", "de", false)]
    [InlineData("file:///etc/passwd", "en", false)]
    [InlineData("", "en", false)]
    public void TheLabLinkNeedsAWebAddressAndEnglish(string address, string language, bool shown)
    {
        Preferences.SetString(AboutThisViewButton.LabActivitiesAddressKey, address);
        Enter(ContentMode.SliceStory);

        Area.AboutThisViewButton.SetLabButtonState(true);
        Speak(language);

        Assert.Equal(shown, UiFinder.Find("lab_activities") != null);
    }
}
