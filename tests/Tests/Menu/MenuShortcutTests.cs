/*
 * Covers ways through the menu other than its tiles: fixed options, tasks that open a library tab,
 * the removal of a group, and the search, opened by keys or by the phone's button. The options are
 * pressed with the search open, since one that has a tab must close it and one without must leave
 * it open.
 */
namespace Tests.Menu;

public sealed class MenuShortcutTests : MenuTest
{
    [Fact]
    public void AFixedOptionIsCountedAndLeadsFromTheSearchToItsTabIfItHasOne()
    {
        OpenOn();
        (Action Press, string Label, MainMenuTab? Tab)[] options =
        [
            (MenuSelector.FavoritesButton, "Favorites", MainMenuTab.Favorites),
            (MenuSelector.ToursButton, "Tours", MainMenuTab.Tours),
            (MenuSelector.NotecardsButton, "Notecards", MainMenuTab.Notecards),
            (MenuSelector.MediaButton, "Media", MainMenuTab.Media),
            (MenuSelector.GrossAnatomyLabButton, "Gross Anatomy", null),
        ];
        foreach (var (press, label, tab) in options)
        {
            // Read before the search opens, as an option without a tab must leave this one
            // current.
            var before = Main.GetCurrentTab();
            Use("search");
            press();
            Seconds(0.8f);
            Assert.Equal((tab ?? before, tab == null), (Main.GetCurrentTab(), Finder.IsOpen()));
            Assert.Contains(Hits, hit => hit.EndsWith("Menu Selector | " + label));
        }
    }

    [Fact]
    public void ALibraryTabIsBuiltAFrameLaterUnderTheBusySignWhichAlsoGoesWhenThatIsStopped()
    {
        OpenOn();
        (IEnumerator<Wait> Task, MainMenuTab Tab)[] cases =
        [
            (Main.WaitForFavoritesTab(), MainMenuTab.Favorites), (Main.WaitForToursTab(), MainMenuTab.Tours),
            (Main.WaitForNotecardsTab(), MainMenuTab.Notecards),
        ];
        foreach (var (task, tab) in cases)
        {
            Main.StartTask(task);
            // No frame has passed yet: the sign is up at once, before the page is built.
            Assert.True(BusySign.IsAskedFor);
            Frames(2);
            Assert.Equal((tab, false), (Main.GetCurrentTab(), BusySign.IsAskedFor));
        }
        // Stopped before it could run to its end, the task must still take the sign down.
        Main.StartTask(Main.WaitForToursTab()).Stop();
        Assert.False(BusySign.IsAskedFor);
    }

    [Fact]
    public void TheGroupBelowOneThatIsRemovedTakesItsPlace()
    {
        OpenOn();
        ShowGroups(2, 3);
        var (upper, lower) = (Main.elements[0], Main.elements[1]);
        // Max.Y is the upper edge, as heights count upwards.
        float top = upper.Rect.ScreenArea.Max.Y;
        Main.RemoveElement(upper);
        Frames(2);
        Assert.Equal([lower], Main.elements);
        Assert.Equal(top, lower.Rect.ScreenArea.Max.Y, 1.0);
    }

    [Fact]
    public void TheSearchCanBeAskedForAndTypedIntoWhileTheMenuStillSlidesIn()
    {
        StartOn();
        Main.AnimateIn();
        Seconds(0.1f);
        AskForSearch();
        // Sent early in the slide, when a click on a tile would be dropped. The text must still
        // reach the search field.
        Send(new TextEvent("lung"));
        Seconds(1);
        Assert.True(Finder.IsOpen() && Shows("lung"));
    }

    [Fact]
    public void ThePhonesSearchButtonOpensTheContentSearch()
    {
        StartOn("small phone");
        BottomBarIPhone.ContentSearchButton();
        Seconds(0.8f);
        Assert.True(Finder.IsOpen());
        Escape();
        Assert.False(Finder.IsOpen());
    }
}
