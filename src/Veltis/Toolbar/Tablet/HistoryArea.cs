/*
 * Joins a panel and the history's buttons behind one object: opening, closing and hiding go to the
 * panel, presses go to the buttons, and no open state is kept here.
 */
namespace Veltis.Toolbar;

/// <summary>The tablet layout's strip of undo, refresh and redo.</summary>
public sealed class HistoryArea : Singleton<HistoryArea>
{
    private readonly BarPanel panel;

    /// <summary>
    /// The buttons are added to the panel's own object and are handed AddRow, which binds a tool to
    /// the bar.
    /// </summary>
    internal HistoryArea(BarPanel panel) => (this.panel, buttons) = (panel, panel.Object.Add(new HistoryButtons(panel.AddRow)));

    public HistoryButtons buttons { get; }

    public bool IsOpen() => panel.IsOpen();

    public void Open() => panel.Open();

    public void Close() => panel.Close();

    public void MoveOutForHideMenus() => panel.MoveOutForHideMenus();

    public void MoveInForHideMenus() => panel.MoveInForHideMenus();

    public void UndoButton() => buttons.UndoButton();

    public void RefreshButton() => buttons.RefreshButton();

    public void RedoButton() => buttons.RedoButton();
}
