/*
 * Checks the tiles of a page: how a list becomes numbered contents, how tiles fill the width,
 * which of them are loaded while the page scrolls, and how long groups fold. Swipes and the
 * spacing of the button strip are covered too. The layout tests put in made-up tiles with
 * ShowGroups and read their areas on the screen after some time. On the laptop screen seven tiles
 * make a row, which the counts 14 and 15 rely on.
 */
namespace Tests.Menu;

public sealed class TileTests : MenuTest
{
    [Fact]
    public void AListIsNumberedWithoutWhatHasNoTile()
    {
        Start();
        (string Type, string ID)[] items = [("view", "a"), ("View", "b"), ("structure", TibiaLeft), ("structure", "in_a_close_up")];
        var contents = AssetFactory.MakeContentFromList(items.Select(item => new PemrodAsset { type = item.Type, id = item.ID }));

        // "View" with a capital is not a known type: it costs one complaint but no number, so the
        // structure after it is number 2.
        Assert.Equal(["1. ViewContent", "2. StructureContent", "3. SensesStructureContent"],
            contents.Select(content => content.numberStr + content.GetType().Name));
        Assert.Equal(["ERRORRRRRR"], Complaints);
    }

    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1001, 900)]
    [InlineData(2560, 1080)]
    [InlineData(200, 2100)]
    public void TilesFillTheWidthOfAnyWindowEvenly(int width, int height)
    {
        OpenOn();
        var group = ShowGroups(40)[0];
        Screen.Set(width, height);
        Seconds(0.2f);

        Rect[] areas = [.. TilesShown(group).Select(tile => tile.Rect.ScreenArea)];
        // Tiles at the height of the first one make up its row. The row must keep the same
        // distance from both edges, and neighbours must touch.
        Rect[] row = [.. areas.Where(area => area.Y == areas[0].Y)];
        Assert.Equal(row[0].Min.X, width - row[^1].Max.X, 0.5f);
        Assert.Equal(Main.Margin.Left * ScalingManager.ScaleFactor(), row[0].Min.X, 0.5f);
        Assert.All(row.Zip(row.Skip(1)), pair => Assert.Equal(pair.First.Max.X, pair.Second.Min.X, 0.5f));
    }

    [Fact]
    public void OnlyTilesNearTheViewExistAndHoldAPicture()
    {
        OpenOn();
        var group = ShowGroups(1000)[0];
        var (first, last) = ((MadeUpTile)group.contents[0], (MadeUpTile)group.contents[^1]);
        Seconds(0.5f);
        Assert.NotNull(first.myElement!.image.Picture);

        Press(Key.End);
        Seconds(0.5f);
        Assert.Null(first.myElement.image.Picture);
        Assert.NotNull(last.myElement!.image.Picture);
        // Of 1000 tiles, at most 70 may be loaded at a time.
        Assert.InRange(group.contents.Count(content => content.HasBeenLoaded()), 1, 70);

        Use("back_to_top", "Units Button");
        Assert.NotNull(first.myElement.image.Picture);
        first.myElement.ForceDisplayUpdate();
        Click(first.myElement.Rect.ScreenArea.Center);
        // The first showing, the way back from the end and the forced update must add up to two
        // fills.
        Assert.Equal((2, 1), (first.Fills, first.Clicks));
        Assert.False(Shows("back_to_top"));
    }

    [Fact]
    public void AGroupOfMoreThanTwoRowsFoldsUnlessItIsAlone()
    {
        OpenOn();
        // Alone, a group of 15 has nothing to fold for. Next to another, 14 tiles are just two
        // rows and need no button either.
        Assert.False(ShowGroups(15)[0].element!.expandButton.IsRunning);
        Assert.All(ShowGroups(14, 0), group => Assert.False(group.element!.expandButton.IsRunning));

        var group = ShowGroups(15, 30)[0];
        float folded = group.element!.GetSize();
        Assert.Equal(14, TilesShown(group).Length);
        Click(group.element.expandButton.Rect.ScreenArea.Center);
        Assert.Equal(15, TilesShown(group).Length);
        // The groups are built anew, yet the first is still unfolded: the choice outlives the
        // element.
        Assert.True(ShowGroups(15, 30)[0].element!.IsExpanded());

        var element = Main.elements[0];
        // Starts to fold the group. The second press falls into that movement and is neither
        // obeyed nor logged, and scrolling must be on again at the end.
        element.ExpandButton();
        Seconds(0.3f);
        element.ExpandButton();
        Seconds(1);
        Assert.Equal((folded, 14, true), (element.GetSize(), TilesShown(element.container).Length, Main.scrollRect.Vertical));
        Assert.Equal(["Main screen controls | Show More |", "Main screen controls | Show Less |"], Hits);
    }

    [Fact]
    public void ASwipeRunsOutUnlessAFingerStopsIt()
    {
        Start();
        var swipes = MenuSwipeController.Required;
        Send(new TouchEvent(1, TouchPhase.Began, new(100, 400)));
        for (int x = 130; x <= 400; x += 30) Send(new TouchEvent(1, TouchPhase.Moved, new(x, 400)));
        // With the finger down this is a drag; it counts as a swipe once the finger lifts.
        Assert.True(swipes.IsSwipingOrDragging() && !swipes.IsSwiping());
        Send(new TouchEvent(1, TouchPhase.Ended, new(400, 400)));
        Seconds(1.5f);
        Assert.True(swipes.IsSwiping());

        Send(new TouchEvent(1, TouchPhase.Began, new(100, 300)));
        Frames(9);
        // The touch at height 300 reads as 500, counted from the other edge of a screen 800 high.
        // The swipe outlasts nine frames of this touch and ends with the tenth.
        Assert.Equal((true, new Vector2(100, 500)), (swipes.IsSwiping(), swipes.getSwipeStopPos()));
        Frames();
        Assert.False(swipes.IsSwiping());
    }

    /// <summary>
    /// The spare room is split in five: 400 / 5 = 80. For a strip of 2000 that would be 280, but
    /// 100 is the limit. With 100 to spare, 20 each is too little, so the strip scrolls at a
    /// spacing of 100, as it does when the buttons are wider than the strip.
    /// </summary>
    [Theory]
    [InlineData(1000, 600, 80, false)]
    [InlineData(2000, 600, 100, false)]
    [InlineData(1000, 900, 100, true)]
    [InlineData(1000, 1250, 100, true)]
    public void TheStripSpreadsItsButtonsOrScrolls(float strip, float buttons, float spacing, bool scrolls) =>
        Assert.Equal((spacing, scrolls), SubsectionSelector.SpacingFor(strip, buttons, 5));
}
