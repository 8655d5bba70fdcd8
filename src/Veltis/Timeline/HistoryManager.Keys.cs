/*
 * Wires the undo, redo and refresh controls to the history. Wake subscribes a handler to each
 * control, and the handler passes its command, present availability and deed to HandleKey, which
 * either drops the press or announces, reports and carries it out. Begin subscribes the recording
 * of camera moves, so a centering becomes a step too.
 */
namespace Veltis.Timeline;

public enum HistoryCommand { Undo, Redo, Refresh }

public sealed partial class HistoryManager
{
    /// <summary>Raised just before a key carries out a command, for the buttons that show the same deed.</summary>
    public Signal<HistoryCommand> keyPressed { get; } = new();

    private static bool TakesKeys => Main_QX.SafeToHandleInput() && !ContentModes.Has(ModeTraits.NoHistory | ModeTraits.Annotates);

    /// <summary>Tells analytics that the user asked for a command.</summary>
    public static void Report(HistoryCommand command) => PemrodAnalyticsWrapper.doEventHit("History", $"History: {command}");

    protected override void Wake()
    {
        Controls.OnUndo.Add(this, UndoHandler);
        Controls.OnRedo.Add(this, RedoHandler);
        Controls.OnRefreshView.Add(this, RefreshViewHandler);
    }

    protected override void Begin() => CameraFunctions.Required.onStructureCentered.Add(this, RecordCameraMove);

    private void UndoHandler() => HandleKey(HistoryCommand.Undo, ShouldUndoBeAvailable(), Undo);

    private void RedoHandler() => HandleKey(HistoryCommand.Redo, ShouldRedoBeAvailable(), Redo);

    /// <summary>
    /// Goes through the menu's button, not Refresh directly, and has no availability test, so only
    /// TakesKeys can stop it.
    /// </summary>
    private void RefreshViewHandler() => HandleKey(HistoryCommand.Refresh, isAvailable: true, guiMenu.Required.refreshButton);

    private void HandleKey(HistoryCommand command, bool isAvailable, Action carryOut)
    {
        if (!isAvailable || !TakesKeys)
            return;

        keyPressed.Raise(command);
        Report(command);
        carryOut();
    }
}
