/*
 * Checks the foot of the info box: fading, hiding, selecting others and leaving, by button and by
 * key. The constructor clears the selection and taps the left tibia, so each test starts with that
 * bone selected and shown. Actions change the look of the selection, AssertLook compares the bone
 * with the lights of both buttons, and the undo history is walked back in several tests. Further
 * tests enter modes and read from Offered which buttons they leave.
 */
using static Veltis.Selection.BodyAppearanceAlphaState;

namespace Tests.Infobox;

public class VisibilityButtonsTests : InfoBoxTest
{
    /// <summary>
    /// A word found here is pressed as a key; any other is clicked as the text of a button.
    /// </summary>
    private static readonly Dictionary<string, Key> Keys = new() { ["v"] = Key.V, ["h"] = Key.H, ["space"] = Key.Space };

    /// <summary>
    /// Intersect keeps the order of the visible texts, so the expected strings also fix the order
    /// of the buttons.
    /// </summary>
    internal static string Offered => string.Join(' ', UiFinder.VisibleTexts().Intersect(["Fade", "Hide", "Select others", "Exit"]));

    public VisibilityButtonsTests()
    {
        Describe(null);
        Tap(TibiaLeft);
        Settle();
    }

    /// <summary>
    /// Each action is paired with the look it must leave. Fade and Hide switch their own look on
    /// and off and replace each other's, while space goes from shown to faded to hidden and back.
    /// </summary>
    [Theory]
    [InlineData("Fade Fade Hide Hide", Faded, Shown, Hidden, Shown)]
    [InlineData("Hide Fade Hide", Hidden, Faded, Hidden)]
    [InlineData("space space space", Faded, Hidden, Shown)]
    [InlineData("h v v h h", Hidden, Faded, Shown, Hidden, Shown)]
    public void ButtonsAndKeysChangeTheLookAndUndoRetracesThem(string actions, params BodyAppearanceAlphaState[] looks)
    {
        foreach (var (action, look) in actions.Split(' ').Zip(looks))
        {
            if (Keys.TryGetValue(action, out var key)) Press(key);
            else Click(action);
            AssertLook(look);
        }
        // Undo passes the looks backwards without the last one and ends at the start. Hidden,
        // Faded, Hidden is undone to Faded, Hidden, Shown.
        foreach (var look in looks.SkipLast(1).Reverse().Append(Shown))
        {
            HistoryManager.Required.Undo();
            AssertLook(look);
        }
    }

    [Theory]
    [InlineData("Cancel", true)]
    [InlineData("OK", false)]
    public void TheKeptIsolateQuestionEndsTheModeOnlyWhenTheUserAgrees(string answer, bool staysOn)
    {
        IsolateStructureManager.ActivateIsolateMode();
        var screen = Templates.Instantiate(IsolateWarningUIScreen.Path, UniversalAppMaster.Required.GetCanvasObject())!
            .Get<IsolateWarningUIScreen>()!;
        screen.Open();
        Seconds(1);
        Click(answer);
        Seconds(1);
        // Whatever the answer, the question closes and the controls work again.
        Assert.Equal((staysOn, false, true), (IsolateStructureManager.IsIsolateModeOn(), screen.IsOpen(), Controls.AreControlsEnabled()));
    }

    [Fact]
    public void AChangeOfLookCountsAsAUseOfContent()
    {
        int uses = 0;
        guiMenu.Required.contentUsed.Add(() => uses++);
        Use("Fade");
        Press(Key.H);
        Assert.Equal(2, uses);
    }

    [Fact]
    public void AKeyThatChangesNothingLeavesTheRedo()
    {
        // Takes back the constructor's tap, so that the keys find nothing to act on and there is a
        // step to redo.
        HistoryManager.Required.Undo();
        Settle();

        foreach (var key in Keys.Values) Press(key);

        Assert.True(HistoryManager.Required.ShouldRedoBeAvailable());
    }

    [Fact]
    public void AMixedSelectionLightsNeitherButton()
    {
        Use("Hide");
        // The tibia is hidden and the fibula faded, so the selection shares no single look for a
        // button to show.
        Visibility.transparentObjectByID(FibulaLeft);
        Selecting.selectObjectByID(FibulaLeft);
        Settle();

        Assert.Equal((false, false), (Foot.fadeButton.IsOn(), Foot.hideButton.IsOn()));
    }

    [Fact]
    public void SelectOthersAndHideLeavesTheStructureAlone()
    {
        Use("Select others");
        Use("Hide");

        Assert.Equal([TibiaLeft], Ids(Leaves.Where(leaf => leaf.Layer == BodyLayers.Default && Looks.IsShown(leaf))));
        Assert.True(Foot.hideButton.IsOn());
        // Hiding all the others counts as one step, so one undo brings them back.
        HistoryManager.Required.Undo();
        Assert.True(Looks.IsShown(Structure(FibulaLeft)));
    }

    [Fact]
    public void EveryStructureAndGroupCanBeFadedHiddenAndShownAgain()
    {
        // The loop changes a great many looks, and none of them should go into the history.
        HistoryManager.Required.HaltHistory(true);
        var stuck = new List<string>();
        foreach (var obj in XMLFunctions.Required.objectIDHash.Values
            .Where(obj => obj.Layer == BodyLayers.Default && obj.Name.Contains('~')))
        {
            string id = UtilityFunctions.getID(obj);
            // Groups and their members overlap, so each round first shows its structure by force,
            // whatever earlier rounds left.
            Visibility.showObjectByID(id, force: true);
            Selecting.deselectAll(force: true);
            Selecting.selectObjectByID(id, SelectionFunctions.FromSearch, force: true);
            // What cannot be selected has no buttons to test.
            if (Selecting.LastSelectedObject == null) continue;
            (bool, bool) After(Action press)
            {
                press();
                return (Foot.isSelectedObjectFaded, Foot.isSelectedObjectHidden);
            }
            // Tuple parts are evaluated from left to right, so the presses happen in this order:
            // fade gives (true, false), hide (false, true), and hide again (false, false).
            if ((After(Foot.FadeButton), After(Foot.HideButton), After(Foot.HideButton)) != ((true, false), (false, true), (false, false)))
                stuck.Add(obj.Name);
        }
        Assert.Empty(stuck);
    }

    /// <summary>
    /// Exit is offered without a selection, the others need one. Null stands for the usual three
    /// buttons and None for no button at all.
    /// </summary>
    [Theory]
    [InlineData(VisibilityButtons.Fade | VisibilityButtons.Hide, "Fade Hide", "")]
    [InlineData(VisibilityButtons.Exit, "Exit", "Exit")]
    [InlineData(VisibilityButtons.None, "", "")]
    [InlineData(VisibilityButtons.Fade | VisibilityButtons.SelectOthers | VisibilityButtons.Exit, "Fade Select others Exit", "Exit")]
    [InlineData(VisibilityButtons.Fade | VisibilityButtons.Hide | VisibilityButtons.Exit, "Fade Hide Exit", "Exit")]
    [InlineData(null, "Fade Hide Select others", "")]
    public void EachModeOffersItsButtons(VisibilityButtons? buttons, string withSelection, string without)
    {
        Enter(new() { Buttons = buttons });
        Assert.Equal(withSelection, Offered);

        Describe(null);
        Assert.Equal(without, Offered);
    }

    [Fact]
    public void WhereNothingMayBeHiddenTheKeysOnlyFade()
    {
        Enter(new() { Buttons = VisibilityButtons.Fade });

        // H does nothing, and space goes from faded straight back to shown, leaving out the hidden
        // look.
        foreach (var (key, look) in new[] { (Key.H, Shown), (Key.Space, Faded), (Key.Space, Shown) })
        {
            Press(key);
            AssertLook(look);
        }
    }

    [Fact]
    public void ACrossFadeBringsTheNextSetOnlyWhenTheLastHasGone()
    {
        // Both tasks start together. After 0.2 seconds the old set is still going, with the foot
        // below half its height, and Exit must not be there yet.
        Foot.StartTask(new VisibilityButtonsNormalState().WaitToBeginExit());
        Foot.StartTask(new VisibilityButtonsExitOnlyState().WaitToBeginEnter());
        Seconds(0.2f);
        Assert.True(Foot.Data.CurrentHeight < Foot.Data.DesiredHeight / 2 && !Foot.exitButton.Object.ActiveSelf);

        Settle();
        Assert.Equal((true, false, Foot.Data.DesiredHeight), (Shows("Exit"), Shows("Fade"), Foot.Data.CurrentHeight));
    }

    /// <summary>
    /// Compares bone and buttons in one go, so a light that disagrees with the look fails as well.
    /// </summary>
    private static void AssertLook(BodyAppearanceAlphaState look)
    {
        Settle();
        Assert.Equal((look, look == Faded, look == Hidden),
            (Looks.AlphaState(Structure(TibiaLeft)), Foot.fadeButton.IsOn(), Foot.hideButton.IsOn()));
    }
}
