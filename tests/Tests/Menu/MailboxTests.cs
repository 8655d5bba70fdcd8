/*
 * Checks two ways in which data from outside reaches the program: settings that are looked at
 * while frames pass, and a saved list of view names that is read back by its bare file name.
 */
namespace Tests.Menu;

public sealed class MailboxTests : MenuTest
{
    [Fact]
    public void NewsInThePreferencesIsReportedOnce()
    {
        OpenOn();
        Preferences.SetInt("_playedMovie", 1);
        Preferences.SetString("triggerAnalyticsHit", "rate_remind");
        Frames(3);
        // Three frames follow each value, so one that was not used up would show more than once in
        // the lists below.
        Preferences.SetString("triggerAnalyticsHit", "other");
        Frames(3);
        Assert.Equal(["screen | Views Menu", "Onboarding behavior | Register pop-up | Register: Remind"], Hits);
        Assert.Equal(["Unknown analytics hit type"], Complaints);
    }

    [Fact]
    public void SavedViewNamesCanBeLoadedAgain()
    {
        var saved = new ViewNameCollection { names = [new("skeletal", "1", "Schädel & <Kiefer>"), new("nervous", "2", "脳")] };
        saved.Save(Path.Combine(Scratch, "names.xml"));
        // Well-formed XML with another root must give null, not an exception.
        File.WriteAllText(Path.Combine(Scratch, "other.xml"), "<other/>");
        Resources.Open(Scratch);
        Assert.Equal(saved.names, ViewNameCollection.Load("names")!.names);
        Assert.Null(ViewNameCollection.Load("other"));
    }
}
