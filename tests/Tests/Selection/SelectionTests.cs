/*
 * Sends taps, calls by id and undo steps to the selection and reads back the ordered list of
 * selected ids, the one structure described and the highlighted leaves. These can differ: a group
 * is described by its own id while its leaves are highlighted, and a structure of the other sex is
 * not described. Modes such as ForceMultiSelect and ParentSelect decide what a tap means, so they
 * are set before the taps they concern.
 */
using Tests.Startup;

namespace Tests.Selection;

public sealed class SelectionTests : ProgramTest
{
    private const string LeftLeg = "400340", Hair = "020329";

    private static string[] Selected => Ids(Selecting.SelectedObjects);
    private static string Described => UtilityFunctions.getID(Selecting.LastSelectedObject);

    [Theory]
    [InlineData(false, "000923", "000923")]
    [InlineData(false, "000923 000922", "000922")]
    [InlineData(false, "000923 000923", "")]
    [InlineData(false, "000923 -", "")]
    [InlineData(true, "000923 000922", "000923 000922")]
    [InlineData(true, "000923 000922 000925 000925", "000923 000922")]
    [InlineData(true, "000923 -", "000923")]
    public void TapsLeaveThisSelection(bool multiSelect, string taps, string expected)
    {
        Selecting.ForceMultiSelect = multiSelect;
        // A dash stands for a tap on nothing. With several allowed, the second tap on 000925
        // removes it again, leaving 000923 and 000922, and the description falls back to 000922.
        foreach (string id in taps.Split(' ')) Tap(id == "-" ? null : id);

        Assert.Equal(expected, string.Join(' ', Selected));
        Assert.Equal(expected.Split(' ')[^1], Described);
        Assert.Equal(Selected.Order(), Ids(Leaves.Where(Looks.IsSelected)).Order());
    }

    [Fact]
    public void TheInfoBoxHearsOnceOfEachChangeAndATapOnNothingIsAStepOnlyWithASelection()
    {
        var heard = new List<string>();
        Selecting.selectionChanged.Add(() => heard.Add(Described));
        foreach (string? id in new[] { TibiaLeft, FibulaLeft, null, null }) Tap(id);
        // Four taps are heard three times, since the second tap on nothing changes nothing.
        Assert.Equal([TibiaLeft, FibulaLeft, ""], heard);

        // One undo is enough to bring the fibula back, so that last tap left no step in the
        // history either.
        Undo();
        Assert.Equal([FibulaLeft], Selected);
    }

    [Fact]
    public void ATapOnAPieceTakesAndLetsGoTheWholeStructure()
    {
        Visibility.showObjectByID(Hair);
        Selecting.ForceMultiSelect = true;

        Tap(Hair + "_001");
        Assert.Equal([Hair, Hair + "_001", Hair + "_002"], Selected);
        Assert.Equal(Hair, Described);

        // Any piece stands for the whole, so tapping a different one lets go of the structure and
        // all its pieces.
        Tap(Hair + "_002");
        Assert.Empty(Selected);
    }

    [Fact]
    public void ParentSelectTogglesTheGroupAndItsStepReplacesWhatWasSelected()
    {
        Tap(TibiaRight);
        Selecting.ParentSelect = true;

        Tap(TibiaLeft);
        Assert.Equal(LeftLeg, Described);
        Assert.Equal(LeavesOf(LeftLeg), Leaves.Where(Looks.IsSelected));

        // The group is already selected, so a tap on another member switches all of it off.
        Tap(FibulaLeft);
        Assert.Empty(Selected);

        // Only the left leg returns; the right tibia, selected before the group was, must not.
        Undo();
        Assert.Equal(LeavesOf(LeftLeg), Leaves.Where(Looks.IsSelected));
    }

    [Fact]
    public void TheToolsFadeOrHideWhatIsTappedAndSelectIt()
    {
        Main_QX.Required.MultiFadeMode = true;
        Tap(TibiaLeft);
        Assert.True(Looks.IsFaded(Structure(TibiaLeft)));

        (Main_QX.Required.MultiFadeMode, Main_QX.Required.MultiHideMode) = (false, true);
        // The bone is already selected, but with a tool active the tap hides it and does not
        // deselect it.
        Tap(TibiaLeft);
        Assert.True(Looks.IsHidden(Structure(TibiaLeft)));
        Assert.Equal([TibiaLeft], Selected);

        Undo();
        // Undo goes back to the faded state that the first tap left, not to the solid one.
        Assert.True(Looks.IsFaded(Structure(TibiaLeft)));
    }

    [Fact]
    public void TheOtherSexIsNeverDescribedAndNeitherIsWhatWasDeselected()
    {
        Selecting.selectObjectByID(TibiaLeft);
        Selecting.selectObjectByID(FemurMale);
        Assert.Equal(TibiaLeft, Described);

        // The description becomes empty and does not pass to the male femur, which was selected
        // later.
        Selecting.deselectObjectByID(TibiaLeft);
        Assert.Equal("", Described);
    }

    [Fact]
    public void ACopyThatStoodInForAMemberLeavesWithTheGroup()
    {
        const string respiratory = "001363", digestive = "001245", digestiveOropharynx = "001255";
        Visibility.showObjectByID(digestive);
        Selecting.selectObjectByID(respiratory);
        // The shown digestive copy is selected in place of the respiratory one. It belongs to
        // another system, so deselecting the members of the group alone would leave it behind.
        Assert.Contains(digestiveOropharynx, Selected);

        Selecting.deselectObjectByID(respiratory);

        Assert.Empty(Selected);
        Assert.DoesNotContain(Leaves, Looks.IsSelected);
    }

    [Fact]
    public void AScriptOfTheSelectionEndsWithWhatIsDescribed()
    {
        foreach (string id in new[] { TibiaLeft, FibulaLeft, TibiaRight, FibulaLeft }) Selecting.selectObjectByID(id);
        // Selecting the left fibula, 000922, a second time moves it to the end, behind the right
        // tibia, 000925.
        Assert.Equal("{0||select|~000923}{0||select|~000925}{0||select|~000922}", Selecting.AddSelectionOrderToTimeline(""));
    }

    [Fact]
    public void TheKeyForSeveralIsRefusedInALandmarkViewButNeverStaysHeld()
    {
        Selecting.MultiSelectHandler(true);
        new PretendMode { Traits = ModeTraits.NoMultiSelect }.Enter();
        // The release must be accepted even in this mode, or the key pressed before entering it
        // would stay held. The press that follows must be refused.
        Selecting.MultiSelectHandler(false);
        Selecting.MultiSelectHandler(true);

        Assert.False(Selecting.MultiSelect);
    }

    [Fact]
    public void PinsAndPaintedViewsTakeTheirTapsAndLeaveTheSelectionAlone()
    {
        var scene = new ExtraScene();
        var pin = scene.Leaf("PinOrigin 1#~1");
        scene.Register();
        Tap(TibiaLeft);
        var pins = new List<SceneObject?>();
        Selecting.pinTapped.Add(pins.Add);
        Tap("1");

        var view = new PaintedView();
        Selecting.PaintedView = view;
        // With a painted view set, the click goes to that view, which saves the colour before it
        // selects.
        Selecting.ClickHandler(new(640, 400));

        Assert.Equal([pin], pins);
        Assert.Equal(["save", "select"], view.Calls);
        Assert.Equal([TibiaLeft], Selected);
    }

    private static void Undo()
    {
        HistoryManager.Required.Undo();
        Frames(2);
    }

    private sealed class PaintedView : IPaintedView
    {
        public List<string> Calls { get; } = [];

        public void SaveSelectionColor(Rgb pixel) => Calls.Add("save");

        public void PerformSelect(bool fromLandmarkInSearch) => Calls.Add("select");
    }
}
