/*
 * Follows the panel of history buttons through opening, closing, sliding and the turn of its
 * refresh icon. The waits are set to fall either in the middle of a movement or after its end, so
 * they depend on how long the animations last.
 */
namespace Tests.Timeline;

public sealed class HistoryAreaTests : ProgramTest
{
    private static HistoryArea Area => HistoryArea.Required;
    private static UiRect Strip => Area.Object.AsUi();
    private static (bool Undo, bool Redo) Offered => (Area.buttons.undo.IsActive(), Area.buttons.redo.IsActive());

    [Fact]
    public void TheButtonsFollowTheHistoryAlsoWhileHidden()
    {
        Assert.False(Area.Object.ActiveSelf);
        Tap(TibiaLeft);
        Assert.Equal((true, false), Offered);

        Click("History");
        Seconds(0.3f);
        Click("Undo");
        Assert.Equal((false, true), Offered);
        // Redo is on offer at this point, so halting has something to switch off.
        HistoryManager.Required.HaltHistory(true);
        Assert.Equal((false, false), Offered);
    }

    [Fact]
    public void RefreshTurnsItsIconOnce()
    {
        Area.Open();
        Area.RefreshButton();
        Seconds(0.25f);
        // About halfway, the icon has turned by roughly 180 degrees in either direction; 0.3
        // seconds later it is back at exactly 0.
        Assert.InRange(Math.Abs(Area.buttons.refresh.image!.Rect.Rotation), 160, 200);
        Seconds(0.3f);
        Assert.Equal(0, Area.buttons.refresh.image.Rect.Rotation);
    }

    [Fact]
    public void TheLastOfQuickOpeningsAndClosingsCounts()
    {
        Area.Open();
        Seconds(0.1f);
        Area.Close();
        Seconds(0.1f);
        Area.Open();
        Seconds(0.5f);
        Assert.True(Area.Object.ActiveSelf && Strip.Y > Strip.Height);

        Area.Close();
        Seconds(0.1f);
        // IsOpen turns false as soon as closing begins, while the object stays active until it has
        // slid out.
        Assert.True(Area.Object.ActiveSelf && !Area.IsOpen());
        Seconds(0.2f);
        Assert.False(Area.Object.ActiveSelf);
    }

    [Fact]
    public void HidingTheMenusMovesItAwayAndBackWithoutClosingIt()
    {
        Area.Open();
        Seconds(0.3f);
        float open = Strip.Y;
        Area.MoveOutForHideMenus();
        Seconds(0.3f);
        // Hidden with the menus, the strip stands at its open height mirrored below zero, yet
        // still counts as open.
        Assert.Equal((-open, true), (Strip.Y, Area.IsOpen()));
        Area.MoveInForHideMenus();
        Seconds(0.3f);
        Assert.Equal(open, Strip.Y);
    }
}
