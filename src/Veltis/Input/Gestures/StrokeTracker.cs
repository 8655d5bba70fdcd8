namespace Veltis.Input.Gestures;

/// <summary>
/// Follows the left button, the pen or the only finger from where it came down. A drawing needs its whole way, where a gesture is
/// recognised only after some of it.
/// </summary>
internal sealed class StrokeTracker
{
    private int? pointer;
    private bool hasStarted;
    private Vector2 position;

    public void Update(bool mayStart, bool mayGoOn)
    {
        if (pointer == null)
        {
            if (mayStart && mayGoOn) Land();
            return;
        }

        var (next, phase) = Read();
        // A second finger that joins before the first has moved leaves no mark; a tap leaves a dot.
        if (!hasStarted && phase != TouchPhase.Canceled && (next != position || phase == TouchPhase.Ended))
        {
            hasStarted = true;
            Controls.OnDrawStart.Raise(position);
        }
        if (hasStarted && next != position) Controls.OnDraw.Raise(position = next);
        if (mayGoOn && phase is not (TouchPhase.Ended or TouchPhase.Canceled)) return;
        if (hasStarted) Controls.OnDrawEnd.Raise(position);
        (pointer, hasStarted) = (null, false);
    }

    private void Land()
    {
        if (Inputs.WentDown(MouseButton.Left)) (pointer, position) = (PointerEvent.MouseId, Inputs.MousePosition);
        else if (Inputs.Touches is [{ Phase: TouchPhase.Began } finger]) (pointer, position) = (finger.Id, finger.Position);
        if (pointer is { } id && UiPointers.IsOverUi(id)) pointer = null;
    }

    private (Vector2 Position, TouchPhase Phase) Read() =>
        pointer == PointerEvent.MouseId
            ? (Inputs.MousePosition, Inputs.IsHeld(MouseButton.Left) ? TouchPhase.Moved : TouchPhase.Ended)
            : Inputs.Touches is [var finger] ? (finger.Position, finger.Phase)
            : (position, TouchPhase.Canceled);
}
