namespace Veltis.Toolbar;

/// <summary>Undo, refresh and redo, added to any row or column. They follow the history by themselves, also while hidden.</summary>
public sealed class HistoryButtons : Component
{
    private const float SpinSeconds = 0.5f;

    private TaskHandle? spin;

    private HistoryButtons(UiComponent parent, Func<UiComponent, string, Action, AnimatedButton> addButton)
    {
        undo = addButton(parent, "undo", UndoButton);
        refresh = addButton(parent, "refresh", RefreshButton);
        redo = addButton(parent, "redo", RedoButton);
    }

    public AnimatedButton undo { get; }
    public AnimatedButton refresh { get; }
    public AnimatedButton redo { get; }

    private static HistoryManager History => HistoryManager.Required;

    /// <param name="addButton">Makes one button in the look of its bar; the name is both that of its icon and its text id.</param>
    public static HistoryButtons AddTo(UiComponent parent, Func<UiComponent, string, Action, AnimatedButton> addButton) =>
        parent.Object.Add(new HistoryButtons(parent, addButton));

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

    public void UpdateButtonStates()
    {
        Offer(undo, History.ShouldUndoBeAvailable());
        Offer(redo, History.ShouldRedoBeAvailable());
    }

    protected override void Wake()
    {
        History.historyChanged.Add(this, UpdateButtonStates);
        History.keyPressed.Add(this, command =>
        {
            if (command == HistoryCommand.Refresh) StartSpin();
        });
    }

    protected override void OnEnabled() => UpdateButtonStates();

    protected override void OnDisabled() => refresh.image!.Rect.Rotation = 0;

    private void Offer(AnimatedButton button, bool available)
    {
        if (available == button.IsActive()) return;
        if (available) button.TurnOff(force: !HasBegun || !IsRunning);
        else button.Disable(force: !HasBegun || !IsRunning);
    }

    private void StartSpin()
    {
        spin?.Stop();
        spin = StartTask(Spin(refresh.image!.Rect));
    }

    private static IEnumerator<Wait> Spin(UiRect icon)
    {
        for (float elapsed = 0; elapsed < SpinSeconds; elapsed += Clock.Delta)
        {
            // Clockwise, the way its arrow points.
            icon.Rotation = -360 * elapsed / SpinSeconds;
            yield return Wait.NextFrame;
        }
        icon.Rotation = 0;
    }
}
