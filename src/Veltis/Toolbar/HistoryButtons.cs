/*
 * Builds the three buttons through a factory that the caller supplies, giving each its own test of
 * when it is usable. A press is first reported to HistoryManager and then carried out, by the
 * history itself or, for refresh, by guiMenu. Refresh also spins its icon, and a refresh command
 * raised by keyPressed starts the same spin without repeating the report or the refresh.
 */
namespace Veltis.Toolbar;

/// <summary>Undo, refresh and redo, for a panel or a set of the phone's bar.</summary>
public sealed class HistoryButtons : Component
{
    private const float SpinSeconds = 0.5f;

    /// <summary>
    /// Kept so that a new spin can stop the last one; otherwise two tasks would turn the same icon.
    /// </summary>
    private TaskHandle? spin;

    /// <param name="add">Makes one button in the look of its bar.</param>
    public HistoryButtons(Func<BarTool, AnimatedButton> add)
    {
        undo = add(UndoTool());
        refresh = add(new("refresh", "refresh", RefreshButton) { IsUsable = () => BarRules.History });
        redo = add(new("redo", "redo", RedoButton) { IsUsable = () => BarRules.History && History.ShouldRedoBeAvailable() });
    }

    public AnimatedButton undo { get; }
    public AnimatedButton refresh { get; }
    public AnimatedButton redo { get; }

    private static HistoryManager History => HistoryManager.Required;

    public BarTool UndoTool() => new("undo", "undo", UndoButton) { IsUsable = () => BarRules.History && History.ShouldUndoBeAvailable() };

    public void UndoButton()
    {
        HistoryManager.Report(HistoryCommand.Undo);
        History.Undo();
    }

    public void RedoButton()
    {
        HistoryManager.Report(HistoryCommand.Redo);
        History.Redo();
    }

    public void RefreshButton()
    {
        HistoryManager.Report(HistoryCommand.Refresh);
        guiMenu.Required.refreshButton();
        StartSpin();
    }

    protected override void Wake() => History.keyPressed.Add(this, command =>
    {
        if (command == HistoryCommand.Refresh) StartSpin();
    });

    /// <summary>
    /// A spin cut off midway would leave the icon tilted.
    /// </summary>
    protected override void OnDisabled() => refresh.image!.Rect.Rotation = 0;

    private void StartSpin()
    {
        spin?.Stop();
        spin = StartTask(Spin(refresh.image!.Rect));
    }

    internal static IEnumerator<Wait> Spin(UiRect icon)
    {
        // After 0.125 of the 0.5 seconds the icon stands at -90 degrees.
        for (float elapsed = 0; elapsed < SpinSeconds; elapsed += Clock.Delta)
        {
            // Clockwise, the way its arrow points.
            icon.Rotation = -360 * elapsed / SpinSeconds;
            yield return Wait.NextFrame;
        }
        // The last frame seldom lands on a full turn, so the rest angle is set outright.
        icon.Rotation = 0;
    }
}
