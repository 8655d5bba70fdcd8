/*
 * Checks how the interface language is chosen, changed and shown on labels. Tests first set
 * Desktop.Language, Preferences or Host.Options, then call Start, which puts a LocalizationManager
 * into the scene and runs it. They then read the manager's tables, the stored preferences and
 * labels from NewLabel, which follow the manager through a UITextCS on the same object.
 */
namespace Tests.Content;

public class LocalizationTests : WorldTest
{
    /// <summary>
    /// Each row gives the system's language, the stored one, the result and the caption setting
    /// that goes with it: 0 for English, 1 for the others. Region and encoding need not match, so
    /// "de_CH.UTF-8" gives "de", and "zh-TW" ends at "zh-Hans". A stored language that is not
    /// supported counts as none: with "klingon" stored, "fr-CA" decides.
    /// </summary>
    [Theory]
    [InlineData("pt-BR", null, "en", 0)]
    [InlineData("", null, "en", 0)]
    [InlineData("zh-TW", null, "zh-Hans", 1)]
    [InlineData("de_CH.UTF-8", null, "de", 1)]
    [InlineData("de", "ja", "ja", 1)]
    [InlineData("fr-CA", "klingon", "fr", 1)]
    public void TheLanguageIsTheStoredOneOrElseTheSystems(string system, string? stored, string expected, int captions)
    {
        Desktop.Language = system;
        if (stored != null) Preferences.SetString("_qx_lang", stored);

        var manager = Start();

        // The choice is also written back, so "_qx_lang" holds the result even if it was unset or
        // unusable before.
        Assert.Equal((expected, expected), (manager.getLanguage(), Preferences.GetString("_qx_lang")));
        // The default of -1 tells a setting that was never written from a stored 0.
        Assert.Equal(captions, Preferences.GetInt("closedCaptions", -1));
    }

    [Fact]
    public void ALanguageOnTheCommandLineBeatsTheStoredOne()
    {
        Preferences.SetString("_qx_lang", "en");
        Preferences.SetInt("closedCaptions", 0);
        Host.Options = new() { Language = "de" };

        // Captions follow the language that wins: the stored 0 becomes 1.
        Assert.Equal(("de", 1), (Start().getLanguage(), Preferences.GetInt("closedCaptions")));
    }

    [Fact]
    public void AChangeIsCompleteBeforeItReturns()
    {
        var manager = Start();
        List<string> heard = [];
        manager.onLanguageChange.Add(heard.Add);
        // This listener reads a text while the event runs. It hears "Abbrechen" only if the German
        // table is already in place by then.
        manager.languageChangeEvent.Add(() => heard.Add(manager.GetTextForID("cancel")));
        manager.SetViewName("skeletal", "skull", "Skull");
        // The first name given to a view stays, so this second call has no effect.
        manager.SetViewName("skeletal", "skull", "Head");

        // English is already in use, so this is no change: the name stays, "_saved_lang" is not
        // written and neither listener is called.
        manager.ChangeLanguage("en");
        Assert.Equal(("Skull", false), (manager.viewNameHash["skeletal"]["skull"], Preferences.Has("_saved_lang")));
        manager.ChangeLanguage("de");

        // The order matters too: languageChangeEvent comes before onLanguageChange.
        Assert.Equal(["Abbrechen", "de"], heard);
        Assert.Equal("", manager.viewNameHash["skeletal"]["skull"]);
        Assert.Equal(("de", "de"), (Preferences.GetString("_saved_lang"), Preferences.GetString("_qx_lang")));
        Assert.Equal(1, Preferences.GetInt("closedCaptions"));
    }

    [Fact]
    public void EscapesOfTheTableArriveAsCharacters()
    {
        var manager = Start();

        // The leading space belongs to the text, so loading must not trim it.
        Assert.Equal(" (male)", manager.GetTextForID("malesearch"));
        Assert.Contains("\n\n", manager.GetTextForID("acknowledgements_text"));
    }

    [Fact]
    public void AnUnknownIdReadsAsNullAndAnUnknownLanguageAsEnglish()
    {
        var manager = Start();
        Assert.All(new[] { null, "", "no such id" }, id => Assert.Equal("NULL", manager.GetTextForID(id)));

        // A name that is not a supported language, here one shaped like a path, leads to the
        // English table and leaves the manager usable.
        manager.ChangeLanguage("../../uiText_en");

        Assert.Equal(("OK", true), (manager.GetTextForID("ok"), manager.Initialized()));
    }

    [Fact]
    public void NameListsFillTheTablesAndDamagedOnesOnlyWarn()
    {
        var manager = Start();
        File.WriteAllText(Path.Combine(Scratch, "good.xml"), "<namesfile><names><item system='a' id='b'>Skull</item></names></namesfile>");
        File.WriteAllText(Path.Combine(Scratch, "cut.xml"), "<namesfile><names>");
        // Opened only after Start, so that the manager has its own texts before the scratch folder
        // takes the place of the resources.
        Resources.Open(Scratch);
        manager.ReadViewNameText("good");
        manager.ReadQuizText("cut");

        // The list that is cut off adds nothing and costs one complaint, while the good one is
        // read in full.
        Assert.Equal(("Skull", 0), (manager.viewNameHash["a"]["b"], manager.quizHash.Count));
        Assert.Single(Complaints);
    }

    [Fact]
    public void ALabelKeepsItsStateThroughAChangeOfLanguageEvenWhileHidden()
    {
        var label = NewLabel<Label>();
        var text = label.Object.Add(new UITextCS { upTextID = "yes", downTextID = "no", useBold = true, useItalic = true });
        // No manager exists yet. The label remembers that it is down and shows the down text,
        // "No", once there is one.
        text.SetText(down: true);
        var manager = Start();
        Frames();
        Assert.Equal(("No", Font.Bold), (label.Text, label.Font));

        label.Object.SetActive(false);
        manager.ChangeLanguage("ja");
        Assert.Equal(("いいえ", Font.Japanese), (label.Text, label.Font));

        // An empty ID empties the label; it reads neither as "NULL" nor as the up text.
        text.downTextID = "";
        text.SetText(down: true);
        Assert.Equal("", label.Text);
    }

    [Fact]
    public void OverridesHoldForTheirLanguageAndDeviceOnly()
    {
        var manager = Start();
        manager.globalLocalizedTextData.Add(new("de", 10) { lineSpacing = 2 });
        var (own, free) = (NewLabel<Label>(), NewLabel<Label>());
        own.Object.Add(new UITextCS { localizedData = [new("de", 12) { iPhoneOnly = true }, new("de", 14, 90) { iPadOnly = true }] });
        free.Object.Add<UITextCS>();
        free.FontSize = 50;

        manager.ChangeLanguage("de");
        // The size 14 and the rotation come from the tablet's entry and the line spacing from the
        // global one, while the phone's 12 is passed over. The other label keeps its 50, although
        // the global entry gives 10.
        Assert.Equal((14, 2, 90, 50), (own.FontSize, own.LineSpacing, own.Rect.Rotation, free.FontSize));
        manager.ChangeLanguage("it");
        // Italian has no entry, so the values from before the overrides return, such as the 20 set
        // by NewLabel.
        Assert.Equal((20, 1, 0), (own.FontSize, own.LineSpacing, own.Rect.Rotation));
    }

    [Fact]
    public void MarkersAreReplaced()
    {
        // Added before the label gets its UITextCS, since no frame runs afterwards and the text is
        // read on adding. "[v]" stands twice to show that each occurrence is replaced.
        Start().uiTextHash.Add("about", "[v] is (new), [v]");
        var label = NewLabel<Label>();

        label.Object.Add(new UITextCS { upTextID = "about", versionString = "[v]", boldStartString = "(", boldEndString = ")" });

        Assert.Equal($"{AssetStoreAnalytics.appVersion} is <b>new</b>, {AssetStoreAnalytics.appVersion}", label.Text);
    }

    [Fact]
    public void ATintMultipliesTheColourOfTheStateAndTheme()
    {
        var half = new Color(0.5f, 0.5f, 0.5f);
        var label = NewLabel<PemrodTextCS>().Set(it => it.colorID = "content_box_bg_normal");
        var text = label.Object.Add(new UITextCS { DownColorID = "error" });

        Theme.Current = Theme.Black;
        text.UpdateTextColor(half);
        // Under the black theme the same colorID leads to the colour with the suffix "_2", and the
        // tint multiplies that one.
        Assert.Equal(ColorManager.GetColor("content_box_bg_normal_2") * half, label.Color);

        // With changeColor set, going down switches the label to DownColorID. The expected colour
        // is the plain one, so the earlier tint no longer counts.
        text.changeColor = true;
        text.SetText(down: true);
        Assert.Equal(("error", ColorManager.GetColor("error")), (label.colorID, label.Color));
    }

    private static T NewLabel<T>() where T : Label, new() => new SceneObject("Label").Add<T>().Set(label => label.FontSize = 20);

    private static LocalizationManager Start()
    {
        var manager = new SceneObject("Language").Add<LocalizationManager>();
        Frames();
        return manager;
    }
}
