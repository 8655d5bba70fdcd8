/*
 * Covers structures of which two systems hold a copy each, under separate ids: the pharynx and the
 * oropharynx. The tests select, hide or change sex, then compare the screen with what a script or
 * the history brings back. AssertCaptureComesBack makes that round trip for a captured state, and
 * the seeded walk makes it at each step with deeds from DoSomething.
 */
namespace Tests.Timeline;

/// <summary>The pharynx stands in the digestive and in the respiratory system.</summary>
public sealed class SharedStructureTests : TimelineTest
{
    private const string Digestive = "001245", Respiratory = "001363", DigestivePharynx = "301575", RespiratoryPharynx = "001374";
    private const string DigestiveOropharynx = "001255", RespiratoryOropharynx = "001376";

    [Theory]
    [InlineData(DigestivePharynx)]
    [InlineData(RespiratoryPharynx)]
    public void TheCopyThatWasSelectedWhileHiddenIsTheOneThatShowAllBringsBack(string pharynx)
    {
        Selecting.selectObjectByID(pharynx, SelectionFunctions.FromSearch);
        Commands.showAll();

        Assert.All(Selecting.SelectedObjects, entry => Assert.True(Looks.IsShown(entry), entry.Name));
        AssertCaptureComesBack();
    }

    [Fact]
    public void AHiddenCopyThatStoodInForAMemberIsStillDescribedAfterPlayingBack()
    {
        Open(Front + $"{{0||e|~{Respiratory}}}{{0||s|~{DigestivePharynx}}}{{0||s|~{RespiratoryOropharynx}}}");
        Commands.hideSelectedObjects();
        AssertCaptureComesBack();
    }

    [Fact]
    public void HiddenInOneSystemItDoesNotComeBackThroughTheOtherOnAChangeOfSex()
    {
        Open(Front + $"{{0||e|~{Digestive}}}{{0||e|~{Respiratory}}}");
        Visibility.hideObjectByID(DigestiveOropharynx);
        // Hiding by id leaves no step behind, so it is recorded by hand before the sex changes.
        History.RecordEvent(toHide: DigestiveOropharynx);

        Gender.setGender("male");

        Assert.Equal(UtilityFunctions.Hidden, UtilityFunctions.findSystemObjectVisibility(Structure(DigestiveOropharynx)));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void TheScriptOfAnyStepSaysWhatIsOnScreen(int seed)
    {
        var random = new Random(seed);
        string[] found = [DigestivePharynx, RespiratoryPharynx, DigestiveOropharynx, RespiratoryOropharynx];
        Open(Front + $"{{0||e|~{Digestive}}}{{0||e|~{Respiratory}}}{{0||t|~{Digestive}}}");
        // The first pass checks the view as opened, before any deed. The loop ends by the
        // history's position and not by a number of deeds, so a deed that records nothing only
        // makes it longer.
        for (string deed = "open"; History.currentHistory!.currentAction < 40; deed = DoSomething(random))
        {
            // After a hide, the search goes to one of the four copies at random, which may be one
            // that was just hidden.
            if (deed == "hide") AnatomySearchElement.GoToFunctionality(found[random.Next(found.Length)], "", "");

            // Which of the selected structures is described is no part of a step's script.
            string[] picture = OnScreen()[..^1];
            Player.initTimeline(History.GetCurrentTimeline());
            Assert.Equal(picture, OnScreen()[..^1]);
            // The script was played outside the history, so the walk returns to the history's own
            // step before the next deed builds on it.
            History.GoToCurrentAction();
        }
    }

    private static void AssertCaptureComesBack()
    {
        // Both are taken before Open replaces what is on screen. The text generated after that
        // must equal the first, so capturing and playing back changes nothing, however often it is
        // repeated.
        var (picture, text) = (OnScreen(), TimelineLinkFunctions.GenerateTimeline());
        Open(text);
        AssertOnScreen(picture, text);
        Assert.Equal(text, TimelineLinkFunctions.GenerateTimeline());
    }
}
