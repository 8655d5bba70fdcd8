/*
 * Puts sample texts on canvases for the gallery: sentences and localized strings in seven
 * languages, label layouts, input fields and a piece of text still being composed. Each method
 * marked as an Example builds its own canvas through Sheet and fills it with labels or with fields
 * from Field. The examples that are iterators yield where the scene has to advance before the next
 * step, such as before a field is selected.
 */
namespace Gallery.Text;

internal static class TextExamples
{
    private static readonly Color Ink = Color.Parse("#1C2630"), Paper = Color.Parse("#E9EDF1"), Edge = Color.Parse("#8795A1");

    /// <summary>
    /// The language code goes to ChangeLanguage as it stands. The text carries bold and italic
    /// markup and passes through the manager before it is shown.
    /// </summary>
    private static readonly (string Language, string Text)[] Definitions =
    [
        ("en", "The <b>femur</b> (<i>os femoris</i>) is the longest bone of the body; its neck meets the shaft at about 126°."),
        ("de", "Der <b>Oberschenkelknochen</b> (<i>Os femoris</i>) ist der größte Röhrenknochen des Körpers."),
        ("es", "¿Cuál es el hueso más largo? El <b>fémur</b> (<i>os femoris</i>), que une la cadera con la rodilla."),
        ("fr", "Le <b>fémur</b> est l’os « le plus long » ; son cœur abrite la moelle osseuse : 45 % de graisse !"),
        ("it", "Il <b>femore</b> (<i>os femoris</i>) è l’osso più lungo e più robusto del corpo."),
        ("ja", "<b>大腿骨</b>（<i>os femoris</i>）は、人体で「最も長い」骨です。カルシウムを蓄え、直立を支えます。"),
        ("zh-Hans", "<b>股骨</b>（<i>os femoris</i>）是人体206块骨中最长的一块，长约40-50厘米，支撑身体直立。"),
    ];

    [Example("text-languages", Height = 660)]
    private static IEnumerator<Wait> Languages()
    {
        var manager = new SceneObject("Language").Add<LocalizationManager>();
        var sheet = Sheet().Grid(300, 306, spacing: 16, padding: 16);
        // The loop switches languages and reads texts and fonts from the manager, so it waits
        // until that is initialized.
        yield return Wait.Until(manager.Initialized);
        foreach (var (language, text) in Definitions)
        {
            // Texts and fonts are read from the manager's current language, so the switch has to
            // come before the card is built.
            manager.ChangeLanguage(language);
            var card = sheet.AddBox(language, Color.White).Rounded(10).Column(10, 16);
            card.AddLabel("Title", manager.GetTextForID("englishsearch"), 28, Ink).Styled(manager.currSemiBoldFont);
            // The label starts empty because ModifyTextBasedOnCurrentLanguage takes the label as
            // well as the text; its font and width are set by then.
            var body = card.AddLabel("Definition", "", 20, Ink).Styled(manager.currFont).Wide(268);
            body.Text = manager.ModifyTextBasedOnCurrentLanguage(text, body).text;
            card.AddLabel("Message", manager.GetTextForID("incorrect_share_link_version_old"), 15, Ink).Styled(manager.currFont);
            card.AddLabel("Small", manager.GetTextForID("create_tour_error_veltis"), 12, Ink).Styled(manager.currFont);
        }
    }

    [Example("text-layout", Width = 960, Height = 620)]
    private static void Layouts()
    {
        const string Long = "The sternocleidomastoid turns the head to the other side and tilts it to its own; both together bend the neck.";
        var sheet = Sheet().Grid(300, 84, spacing: 14, padding: 16);
        // Returns the label rather than its box, so that each call below can change one setting on
        // it.
        Label Cell(string text) => sheet.AddBox("Cell", Color.White).AddLabel("Label", text, 20, Ink).Stretch(6);

        foreach (var anchor in Enum.GetValues<TextAnchor>()) Cell($"{anchor}\ntwo lines").Aligned(anchor);
        Cell(Long).OneLine();
        Cell(Long).Set(label => label.Overflow = TextOverflow.Ellipsis);
        Cell(Long).ShrinksTo(10);
        Cell("<size=34>Large</size> <color=#C62828>red <b>bold <i>both</i></b></color> <size=13>small</size>");
        // Escape makes the inner tags show as typed characters while the outer bold still works.
        // The bare sign in "1 < 2" opens no tag and has to show as well.
        Cell($"<b>{RichText.Escape("<i>typed</i>")}</b> 1 < 2\nÅÉ gjy β-Zelle 37 ℃ 5′ ‰ →");
        Cell("Wide\nlines").Set(label => label.LineSpacing = 1.6f);
        Cell("日本語の字形：骨 直 角 神").Styled(Font.Japanese).Centered();
        Cell("中文字形：骨 直 角 神").Styled(Font.Chinese).Centered();
        // A label of size zero has no width to wrap in, so wrapping is turned off and the text
        // spreads around its point.
        Cell("On a point").Sized(0).At(Align.Center).Centered().Set(label => (label.Wrap, label.Rect.Rotation) = (false, 15));
    }

    [Example("text-fields", Width = 420, Height = 330, Seconds = 0.2f)]
    private static IEnumerator<Wait> Fields()
    {
        var sheet = Sheet().Column(14, 16);
        // The placeholder shows because the field's own text is empty.
        Field(sheet, "").Placeholder.Text = "Search";
        Field(sheet, "A name that is far too long to be seen whole in its field");
        var note = Field(sheet, "");
        // Set before the text, which holds line breaks and an empty line.
        note.IsMultiLine = true;
        note.Text = "The neck of the femur breaks most often in the elderly.\n\nAsk about its blood supply.";
        yield return Wait.NextFrame;
        note.Activate();
    }

    [Example("text-composing", Width = 420, Height = 80, Seconds = 0.2f)]
    private static IEnumerator<Wait> Composed()
    {
        var field = Field(Sheet().Column(0, 16), "右の");
        field.TextLabel.Font = Font.Japanese;
        field.Select();
        yield return Wait.NextFrame;
        // Posted once the field is selected and a frame has passed, so that the composition has a
        // field to go to. The 6 equals the number of characters in the string.
        Inputs.Post(new CompositionEvent("だいたいこつ", 6));
    }

    /// <summary>
    /// Every call creates a new canvas, so an example calls this once and adds all it shows to the
    /// returned box.
    /// </summary>
    private static Box Sheet() => new SceneObject("Canvas").Add<UiCanvas>().AddBox("Sheet", Paper).Stretch();

    private static InputField Field(Box sheet, string text)
    {
        var field = sheet.AddInputField("Field", 22, Ink);
        field.Background.Colored(Color.White).Rounded(8).Bordered(Edge, 1);
        field.Text = text;
        return field;
    }
}
