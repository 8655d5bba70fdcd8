/*
 * Keeps the touches that Inputs shows for a frame. NextFrame drops lifted touches and stills the
 * others, then TryApply takes events until it refuses one, which stays queued for the next frame.
 * The two lists run in parallel: the same index means the same finger, so both must grow and
 * shrink together.
 */
namespace Engine.Input;

/// <summary>The touches of this frame in the order they came down. A lifted one stays for its last frame.</summary>
internal sealed class TouchList
{
    private readonly List<Touch> touches = [];
    private readonly List<long> sources = [];

    public IReadOnlyList<Touch> All => touches;

    public void NextFrame()
    {
        // Backwards, so that a removal does not shift entries still to be visited.
        for (int i = touches.Count - 1; i >= 0; i--)
        {
            if (touches[i].IsLifted)
            {
                touches.RemoveAt(i);
                sources.RemoveAt(i);
            }
            else
            {
                touches[i] = touches[i] with { Phase = TouchPhase.Stationary, Delta = Vector2.Zero };
            }
        }
    }

    /// <summary>False when the event would hide the frame in which this touch began or ended.</summary>
    public bool TryApply(TouchEvent e)
    {
        int at = sources.IndexOf(e.Source);
        if (at < 0)
        {
            if (e.Phase == TouchPhase.Began) Begin(e);
            return true;
        }
        var touch = touches[at];
        if (touch.Phase == TouchPhase.Began || touch.IsLifted) return false;
        // Moves within a frame add up: from x 10 to 14 and then to 17 gives a delta of 7.
        var delta = touch.Delta + e.Position - touch.Position;
        var phase = e.Phase is TouchPhase.Ended or TouchPhase.Canceled ? e.Phase
            : delta == Vector2.Zero ? TouchPhase.Stationary : TouchPhase.Moved;
        touches[at] = touch with { Phase = phase, Position = e.Position, Delta = delta, Pressure = e.Pressure };
        return true;
    }

    public void CancelAll()
    {
        for (int i = 0; i < touches.Count; i++)
        {
            if (!touches[i].IsLifted) touches[i] = touches[i] with { Phase = TouchPhase.Canceled };
        }
    }

    private void Begin(TouchEvent e)
    {
        // With ids 0 and 2 taken this gives 1. A lifted touch holds its id until NextFrame removes
        // it.
        int id = 0;
        while (touches.Exists(touch => touch.Id == id)) id++;
        touches.Add(new(id, TouchPhase.Began, e.Position, Vector2.Zero, e.IsPen, e.Pressure));
        sources.Add(e.Source);
    }
}
