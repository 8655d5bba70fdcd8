/*
 * Checks that texts, buttons and alerts of the search fit on small screens and in the languages
 * offered. LayoutWalk.Use chooses the screen and has to come before Start, which is why the
 * constructor does not start the program. FirstHit goes from there to the top row for a typed
 * name, and Settled gives the search screen once its movement is over.
 */
namespace Tests.Search;

public sealed class SearchLayoutTests() : ProgramTest(start: false)
{
    [Theory]
    [MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void ButtonsAndScreenFitInEveryLanguage(string screen)
    {
        LayoutWalk.Use(screen);
        Start();
        HistoryArea.instance?.Open();
        Seconds(0.3f);
        Assert.Empty(LayoutWalk.Faults(() => ToolBar.Current));

        var search = AnatomySearchScreen.Required;
        search.Open();
        // Settled is handed over as a function, not as its result, so time passes each time the
        // walk asks for the screen.
        Assert.Empty(LayoutWalk.Faults(Settled));
        search.inputField.Text = "nervus fem";
        Assert.Empty(LayoutWalk.Faults(Settled));
    }

    [Theory]
    [InlineData("soleus", true)]
    [InlineData("liver", true)]
    [InlineData("temporalis", true)]
    [InlineData("tibia", false)]
    [InlineData("proximal phalanx of the little toe", false)]
    [InlineData("sternocleidomastoid branch of occipital artery", false)]
    [InlineData("Musculus abductor digiti minimi pedis", false, "de")]
    public void OnAnUprightPhoneTheAlertHidesNeitherTheStructureNorItsInfoBox(string name, bool adds, string language = "en")
    {
        var hit = FirstHit("small phone", language, name);
        // The two ways to choose a hit raise the alert that is measured below, so both are tried.
        if (adds) hit.Add();
        else hit.ShowMe();
        Seconds(2);
        var alert = SlidingAlertManager.Required.currentAlert!.Rect.ScreenArea;
        Assert.False(alert.Overlaps(Outline(SelectionFunctions.Required.LastSelectedObject!)));
        // The alert must keep clear of two things at once, the outline of the structure and the
        // info box.
        Assert.False(alert.Overlaps(InfoBox.Required.Object.AsUi().ScreenArea));
    }

    [Theory]
    [InlineData("gallbladder")]
    [InlineData("Gallenblase", "de")]
    [InlineData("Harnblase", "de")]
    [InlineData("Musculus abductor digiti minimi pedis", "de")]
    public void OnAPhoneOnItsSideTheAlertHidesNoButtonOfTheInfoBox(string name, string language = "en")
    {
        FirstHit("small phone, landscape", language, name).Add();
        Seconds(2);
        Assert.False(SlidingAlertManager.Required.currentAlert!.Rect.ScreenArea.Overlaps(InfoBox.Required.Object.AsUi().ScreenArea));
    }

    [Fact]
    public void EveryNameIsShownWholeOnTheNarrowestPhone()
    {
        LayoutWalk.Use("small phone");
        Start();
        var search = AnatomySearchScreen.Required;
        search.Open();
        Frames();
        var cut = new List<string>();
        foreach (string language in LocalizationManager.supportedLanguages)
        {
            LocalizationManager.Required.ChangeLanguage(language);
            // "[]" asks for the whole list. The 30 names with the most characters stand for the
            // rest, which keeps the test short in each language.
            foreach (var hit in AnatomySearch.Instance.PerformSearch("[]", null, out _).OrderByDescending(hit => hit.name.Length).Take(30))
            {
                search.PopulateResults([hit]);
                // The row needs a frame to be laid out before its label can tell whether it is cut
                // off.
                Frames();
                if (search.list.Rows[0].Object.GetAllInChildren<Label>().Exists(label => label.Object.Name == "Name" && label.IsCutOff)) cut.Add(hit.name);
            }
        }
        Assert.Empty(cut);
    }

    private static AnatomySearchElement FirstHit(string device, string language, string name)
    {
        LayoutWalk.Use(device);
        Start();
        LocalizationManager.Required.ChangeLanguage(language);
        AnatomySearchScreen.Required.Open();
        Seconds(0.6f);
        // The text goes in only after the screen has had 0.6 seconds to open, and the hits then
        // get half a second to arrive before the first row is taken.
        Send(new TextEvent(name));
        Seconds(0.5f);
        return AnatomySearchScreen.Required.list.Rows[0];
    }

    /// <summary>
    /// Waits on each call, so a change made just before, such as a new query, has come to rest when
    /// it is measured.
    /// </summary>
    private static UiComponent Settled()
    {
        Seconds(0.6f);
        return AnatomySearchScreen.Required.Object.AsUi();
    }
}
