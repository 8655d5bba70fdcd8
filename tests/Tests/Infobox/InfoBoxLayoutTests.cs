/*
 * Checks that the info box fits the screen, keeps room to read, and shares a phone's screen with
 * the body. The base class is built with start: false, so a test here first picks a screen through
 * LayoutWalk and then calls Start. After that it selects a structure with Describe, works the box
 * with Use, and measures rectangles or gathers layout faults. The phone tests project points of
 * the body through the camera and compare them with the edges of the card and the tool bar.
 */
using Gallery.Ui;

namespace Tests.Infobox;

public class InfoBoxLayoutTests() : InfoBoxTest(start: false)
{
    private const string Biceps = "400862";

    [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void EverythingFitsAndThereIsRoomToRead(string screen)
    {
        // The screen has to be chosen before Start. The result tells whether the definition needs
        // a press of its own before there is text to measure.
        bool phone = LayoutWalk.Use(screen);
        Start();
        Describe(BicepsShortHead);
        AssertFits();

        if (phone) Use("definition");
        AssertFits();
        // A phone gets here with the definition pressed open, other screens without any press, and
        // both must leave 200 units for reading.
        Assert.True(Area.Rect.Height >= 200, $"only {Area.Rect.Height} units to read in");

        Use("diseases");
        Use("Disease/Title");
        Use("Breadcrumb Button");
        AssertFits();
    }

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    public void TheLongestNamesAndWordsOfEachLanguageFit(string screen)
    {
        LayoutWalk.Use(screen);
        Start();
        Describe(TibiaLeft);
        Use("Breadcrumb Button");
        // Faults pile up over the languages and are asserted once at the end, so a single run
        // reports them together.
        List<string> faults = [];
        foreach (string language in LocalizationManager.supportedLanguages)
        {
            Speak(language);
            // Built again after each change of language, and limited to structures that exist in
            // the scene on the default layer, because Describe has to select them.
            var records = StructureManager.structureList.Values.Select(record => record.fields)
                .Where(fields => XMLFunctions.Required.Find(fields.objectId) is { Layer: BodyLayers.Default }).ToList();
            // Three ways to be long: the whole name, the Latin name, and the longest single word,
            // which cannot wrap at a space. "Tibia (shinbone), L" counts 11 for "(shinbone),".
            // Three records are taken per measure, so up to nine per language.
            Func<StructureJSONFields, int>[] lengths =
                [it => it.name.Length, it => it.latinName.Length, it => it.name.Split(' ').Max(word => word.Length)];
            foreach (var fields in lengths.SelectMany(length => records.OrderByDescending(length).Take(3)))
            {
                Describe(fields.objectId);
                faults.AddRange(LayoutCheck.Faults(Card));
            }

            // A muscle has the most buttons, and its own view four more.
            Describe(Biceps);
            faults.AddRange(LayoutCheck.Faults(Card));
            MainButtonsControl.Required.DetailsButton();
            Seconds(1.5f);
            faults.AddRange(LayoutCheck.Faults(Card));
            MuscleDetailsManager.ExitMuscleView(checkGAL: false, returnToLastView: true);
            Seconds(1.5f);
        }
        Assert.Empty(faults);
    }

    [Fact]
    public void OnAPhoneOnItsSideTheFootMakesWayForTheRelatedContent()
    {
        LayoutWalk.Use("small phone, landscape");
        Start();
        Describe(TibiaLeft);

        Use("Related content");
        Assert.InRange(Card.TargetHeight, 1, Card.MaxHeight);

        Use("Related content");
        Assert.NotEqual(0, Foot.Data.TargetHeight);
    }

    [Fact]
    public void OnAPhoneOnItsSideTheBodyStepsAsideWhileTheBoxIsOpen()
    {
        static float BodyX() => ObjectInspectionCamera.Required.MainCamera.WorldToScreen(default).X;
        LayoutWalk.Use("small phone, landscape");
        Start();

        Describe(TibiaLeft);
        // The body's axis must keep 100 pixels from the left edge of the screen and from the card.
        Assert.InRange(BodyX(), 100, Card.Rect.ScreenArea.X - 100);

        Use("TopHeader");
        // With the box put aside the axis returns to the middle: 844 / 2 = 422, and after turning
        // the phone 390 / 2 = 195.
        Assert.Equal(844 / 2, BodyX(), 0.5f);

        Use("TopHeader");
        Screen.Set(390, 844);
        Settle();
        Assert.Equal(390 / 2, BodyX(), 0.5f);
        Assert.Equal(0, Positioner.Rect.X);
    }

    [Fact]
    public void OnAnUprightPhoneTheWholeBodyStandsBelowTheBoxWhateverIsOpenInIt()
    {
        static float ScreenY(float height) => ObjectInspectionCamera.Required.MainCamera.WorldToScreen(new(0, height, 0)).Y;
        const float Crown = 3.2f, Soles = -3.2f;
        LayoutWalk.Use("small phone");
        Start();
        var alone = (ScreenY(Soles), ScreenY(Crown));

        Describe(TibiaLeft);
        // The null round measures the box as it first opens. Nothing is closed between rounds, so
        // later presses start from what the earlier ones left.
        foreach (string? opened in (string?[])[null, "definition", "diseases", "Breadcrumb Button"])
        {
            if (opened != null) Use(opened);
            // Screen y grows upwards: the soles stay above the tool bar, the crown below the card,
            // and 200 pixels between them keep the body from shrinking away.
            Assert.InRange(ScreenY(Soles), ToolBar.Current.rect.ScreenArea.Max.Y, ScreenY(Crown) - 200);
            Assert.InRange(ScreenY(Crown), 0, Card.Rect.ScreenArea.Min.Y);
        }

        Describe(null);
        Assert.Equal(alone, (ScreenY(Soles), ScreenY(Crown)));
    }

    /// <summary>
    /// The card is handed over by a function, so settling and both checks run whenever LayoutWalk
    /// asks for it. The overlap with the tool bar is not examined on an iPad.
    /// </summary>
    private static void AssertFits() => Assert.Empty(LayoutWalk.Faults(() =>
    {
        Settle();
        Assert.True(Card.Rect.Height <= Card.MaxHeight + 0.5f);
        Assert.True(UniversalAppMaster.IsIPad() || ToolBar.Current.rect.ScreenArea.Intersect(Card.Rect.ScreenArea).IsEmpty);
        return Card;
    }));
}
