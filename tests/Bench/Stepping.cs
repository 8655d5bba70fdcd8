/*
 * Extends the session with waiting, settling and input. Until and Rest run frames; Click and Press
 * build events in pairs and hand them to Send, which gives each its own frame.
 */
namespace Bench;

/// <summary>Gets the program from one measurement to the next.</summary>
internal static class Stepping
{
    private const float LongestWait = 600, LongStep = 0.1f;
    private const int StepsToRest = 40, FramesToRefine = 25;

    public static void Until(this Session session, Func<bool> holds)
    {
        // The condition is tested before the first frame, so one that already holds costs nothing.
        // The limit is counted on Clock.Time, which the frames must advance for the wait to end.
        for (double end = Clock.Time + LongestWait; !holds(); session.Frame())
        {
            if (Clock.Time > end) throw new TimeoutException("What the bench waits for does not happen.");
        }
    }

    /// <summary>Lets all that slides and flies arrive, unseen, and then has the picture drawn in its finest.</summary>
    public static void Rest(this Session session)
    {
        for (int step = 0; step < StepsToRest; step++)
        {
            session.Frame(LongStep, drawing: false);
            // Checked after each of the 40 steps, since a window may come up midway; the key press
            // runs two frames of its own.
            if (PopupManager.Required.HasActiveWindow()) session.Press(Key.Escape);
        }
        for (int frame = 0; frame < FramesToRefine; frame++) session.Frame(LongStep);
    }

    public static void Click(this Session session, string control)
    {
        var (_, center) = UiFinder.Find(control) ?? throw new InvalidOperationException($"{control} is not on the screen.");
        Inputs.Post(new MouseMoveEvent(center));
        session.Send(new MouseButtonEvent(MouseButton.Left, true), new MouseButtonEvent(MouseButton.Left, false));
    }

    public static void Press(this Session session, Key key) => session.Send(new KeyEvent(key, true), new KeyEvent(key, false));

    private static void Send(this Session session, params InputEvent[] events)
    {
        // A frame follows each event, so press and release are never handled in the same one.
        foreach (var input in events)
        {
            Inputs.Post(input);
            session.Frame();
        }
    }
}
