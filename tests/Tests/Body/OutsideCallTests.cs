/*
 * Exercises the calls by which a host page asks about the body and drives it, plus the visibility
 * queries and history behind them. The constructor hooks a listener into HostCalls.Posted that
 * turns each message into one line of text, so a test acts on the body and then compares `posted`
 * with the exact messages expected. Work that runs as a task only moves on when Frames is called,
 * so what is checked before and after that call differs on purpose.
 */
using Tests.Timeline;

namespace Tests.Body;

/// <summary>What a program that embeds this one may ask of the body, and tell it.</summary>
public sealed class OutsideCallTests : TimelineTest
{
    private const string Skin = "001540", Digestive = "001245";

    /// <summary>
    /// Messages in the order they came, as "name: values". xUnit makes a new instance for each
    /// case, so every case starts with an empty list.
    /// </summary>
    private readonly List<string> posted = [];

    public OutsideCallTests() => HostCalls.Posted.Add((name, values) => posted.Add($"{name}: {string.Join(' ', values)}"));

    [Fact]
    public void TheHostHearsTheSelectionInItsOrderAndTheIdOfAName()
    {
        // Right before left, so that an answer sorted by id or by place in the tree would fail.
        foreach (string id in (string[])[TibiaRight, TibiaLeft]) Selecting.selectObjectByID(id);
        HostCalls.requestSelectedObjects();
        HostCalls.getObjectID(Structure(FibulaLeft).Name);
        HostCalls.getObjectID("Wing");
        // The whole list is compared, so this also proves that selecting by id posts nothing by
        // itself. A name that is found comes back as "id|name", one that is not becomes an alert.
        Assert.Equal([
            $"kelvoSetSelectedObjects: {TibiaRight} {TibiaLeft}", $"kelvoReturnObjectID: {FibulaLeft}|{Structure(FibulaLeft).Name}",
            "kelvoAlert: The object with name Wing does not exist.",
        ], posted);
        Assert.Equal([true, false], new[] { TibiaLeft, FibulaLeft }.Select(Structure).Select(UtilityFunctions.isObjectSelected));
    }

    [Fact]
    public void TheTearDownLeavesNothingAndIsReportedOnce()
    {
        var loader = SystemLoader.Required;
        Assert.True(loader.isProperSceneLoaded());
        loader.StartTask(loader.prepareToDie());
        // Started a second time before any frame has passed; the report must still be posted once.
        loader.StartTask(loader.prepareToDie());
        Frames(4);
        Assert.Empty(World.Roots);
        Assert.Equal(["kelvoReadyToDie: placeholder"], posted);
    }

    [Fact]
    public void AGroupIsAsVisibleAsItsLeastPartAndASystemAsItsMost()
    {
        // The cases run in this order on one body, each on what the last one left. With 0 for
        // hidden, 1 for faded and 2 for shown, fading one rib of a shown cage gives least 1 and
        // most 2; fading it after the cage was hidden gives 0 and 1.
        string rib = Ids(LeavesOf(Ribcage))[0];
        (Action Change, int Least, int Most)[] cases =
        [
            (() => Visibility.showObjectByID(Ribcage), 2, 2),
            (() => Visibility.transparentObjectByID(rib), 1, 2),
            (() => Visibility.hideObjectByID(Ribcage), 0, 0),
            (() => Visibility.transparentObjectByID(rib), 0, 1),
        ];
        foreach (var (change, least, most) in cases)
        {
            change();
            var group = Structure(Ribcage);
            Assert.Equal((least, most), (UtilityFunctions.findGroupVisibility(group), UtilityFunctions.findSystemVisibility(group)));
        }
        // With no parts to look at, the least stays at its upper bound 2 and the most at its lower
        // bound 0.
        var empty = new SceneObject("Empty");
        Assert.Equal((2, 0), (UtilityFunctions.findGroupVisibility(empty), UtilityFunctions.findSystemVisibility(empty)));
    }

    [Fact]
    public void WhatChangesAsOneIsFoundByTheIdOfAMember()
    {
        var loader = SystemLoader.Required;
        // Takes an outermost group, one whose parent is not in the collection too; otherwise the
        // answer for it could be an ancestor.
        var group = loader.ExceptionStructures.First(one => !loader.ExceptionStructures.Contains(one.Parent!));
        string[] asked = [.. Ids([group, group.Children.First(child => child.HasRenderer())]), TibiaLeft, "none"];
        Assert.Equal([group, group, null, null], asked.Select(loader.FindExceptionStructureForObjectID));
        // Asked by the middle id, the list has all three members. Sorting leaves their order open,
        // and an id outside any such list gives an empty text.
        Assert.Equal(["1000643 1000644 1000645", "", ""], new[] { "1000644", TibiaLeft, "none" }
            .Select(id => string.Join(' ', Ids(loader.FindExceptionStructureListForObjectID(id)).Order())));
    }

    [Theory]
    [InlineData("0|2", BodyAppearanceAlphaState.Faded)]
    [InlineData("1|2", BodyAppearanceAlphaState.Hidden)]
    [InlineData("1|0", BodyAppearanceAlphaState.Shown)]
    public void AGroupMovesOneStepInItsCycleOfLooksAndOnlyOnce(string levels, BodyAppearanceAlphaState look)
    {
        // The ribs are hidden first for this row, so that Shown has to be a change.
        if (look == BodyAppearanceAlphaState.Shown) Visibility.hideObjectByID(Ribcage);
        // Only the fifth call may move the ribs. The ones before it name equal levels, a single
        // bone, an unknown id and nothing at all; the last names the whole skeleton after the step
        // was taken, and must not move the ribs a second time.
        string[] calls = [$"{Ribcage}|2|2", $"{TibiaLeft}|1|2", "none|1|2", "|", $"{Ribcage}|{levels}", $"{Skeleton}|1|2"];
        Array.ForEach(calls, Visibility.getVisibilityCallback);
        Assert.Equal([look], LeavesOf(Ribcage).Select(Looks.AlphaState).Distinct());
        Assert.True(Looks.IsShown(Structure(TibiaLeft)));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AfterTheLastSystemsLevelAllOnScreenFadesAndTheSkinGoesUnlessItIsSelected(bool skinIsSelected)
    {
        Visibility.showObjectByID(Skin);
        var skin = LeavesOf(Skin).First(Looks.IsShown);
        Tap(skinIsSelected ? UtilityFunctions.getID(skin) : TibiaLeft);
        // None of these may touch the skin: two are for earlier systems, and two have the last
        // system's number but no level that can be read.
        foreach (string text in (string[])["0|2", "9|0", "10|x", "10"]) Visibility.zoomGetVisibilityCallback(text);
        Assert.True(Looks.IsShown(skin));

        Visibility.zoomGetVisibilityCallback("10|2");
        Assert.Equal((skinIsSelected, !skinIsSelected), (Looks.IsFaded(skin), Looks.IsHidden(skin)));
        Assert.True(Looks.IsFaded(Structure(FibulaLeft)));
        // Fading applies to what was on screen, so organs that were not visible must not appear as
        // faded.
        Assert.DoesNotContain(LeavesOf(Digestive), Looks.IsVisible);
    }

    [Fact]
    public void SomebodyElsesScriptIsPlayedOverTheViewAndTellsNobody()
    {
        Tap(TibiaLeft);
        Frames(2);
        int told = 0;
        Player.onInitTimeline.Add(() => told++);
        Player.StartTask(Player.initOthersTimeline(TimelineScript.Parse($"{{0||e|~{Digestive}}}")));
        // Starting the task does not finish it: the player counts as initialized only after the
        // frames below, and the listener is not called even then.
        Assert.False(Player.initialized);
        Frames(2);
        Assert.Equal((true, 0), (Player.initialized, told));
        Assert.Contains(LeavesOf(Digestive), Looks.IsShown);
        Assert.True(Looks.IsShown(Structure(FibulaLeft)) && Looks.IsSelected(Structure(TibiaLeft)));
    }

    [Fact]
    public void SomebodyElsesDeedsAreOneStepEachAndTakeThePlaceOfWhatWasUndone()
    {
        static string Hidden() => string.Join(' ', new[] { TibiaLeft, TibiaRight }.Where(id => Looks.IsHidden(Structure(id))));
        Tap(FibulaLeft);
        // Leaves a step that could be redone, which the actions from the network must replace.
        History.Undo();
        History.currentHistory!.AddActionsFromNetwork(
            [new(TibiaLeft, BodyAppearanceAlphaState.Hidden), new(TibiaRight, BodyAppearanceAlphaState.Hidden)]);
        History.GoToCurrentAction();
        // Both deeds arrived in one call, yet each is undone alone: the first Undo brings back the
        // right tibia, the second the left, and then nothing is left to undo.
        Assert.Equal(($"{TibiaLeft} {TibiaRight}", false), (Hidden(), History.ShouldRedoBeAvailable()));
        History.Undo();
        Assert.Equal(TibiaLeft, Hidden());
        History.Undo();
        Assert.Equal(("", false), (Hidden(), History.ShouldUndoBeAvailable()));
    }
}
