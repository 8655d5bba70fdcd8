/*
 * Plays a script of steps against the program in the same process. Run hooks the log and the
 * analytics hits, boots the program and takes the lines in order, each stripped of its comment and
 * cut into a verb and a rest. Hands gets the first chance at a verb, and Do handles what Hands
 * declines. Time passes only as steps ask for frames. The first step that throws ends the run with
 * exit code 1, and a script that gets through returns 0.
 */
using System.Text.RegularExpressions;

namespace Drive;

/// <summary>A line of a journey cannot be carried out, or what it expects is not so.</summary>
internal sealed class JourneyException(string message) : Exception(message);

/// <summary>Carries out a journey, one step a line.</summary>
internal sealed partial class Journey(Session session, DriveOptions options)
{
    private const float LongestWait = 60;
    private const int MostUnread = 2000;

    private readonly Queue<LogLine> unreadLog = [];
    private readonly Queue<SentHit> unreadHits = [];

    public int Run()
    {
        var hands = new Hands(Frame);
        // Hooked before the boot, so that what the program logs while starting is kept for the
        // "log" and "hits" steps.
        Log.Written.Add(line => Keep(unreadLog, line));
        AnalyticsClient.Logged.Add(hit => Keep(unreadHits, hit));
        foreach (var line in Log.Recent) Keep(unreadLog, line);
        Veltis.Program.Boot(options.AsUser);
        foreach (var (index, line) in options.Lines.Index())
        {
            try
            {
                var (verb, rest) = Words.Cut(Comment().Replace(line, ""));
                // A blank line or one with only a comment leaves an empty verb and is passed over.
                if (verb != "" && !hands.TryDo(verb, rest)) Do(verb, rest);
            }
            catch (Exception fault)
            {
                // A JourneyException says all in its message; any other fault is printed whole,
                // with its stack trace.
                Console.Error.WriteLine($"line {index + 1}: {line.Trim()}\n{(fault is JourneyException ? fault.Message : fault)}");
                // Entries that a "log" step has already printed are gone from the queue, and do
                // not show up again here.
                foreach (var complaint in unreadLog.Where(entry => entry.Level != LogLevel.Message).TakeLast(5))
                    Console.Error.WriteLine(complaint);
                if (fault is JourneyException) options.SaveShot("failed", Graphics.Capture());
                return 1;
            }
        }
        return 0;
    }

    // Only the latest, or a long run would measure the driver's memory and not the program's.
    private static void Keep<T>(Queue<T> unread, T item)
    {
        if (unread.Count == MostUnread) unread.Dequeue();
        unread.Enqueue(item);
    }

    private void Do(string verb, string rest)
    {
        switch (verb)
        {
            case "until": Await(rest, LongestWait); break;
            case "expect": Await(rest, 0); break;
            // Rounded because Frames runs one more frame for any fraction: at 0.02 s a frame,
            // "wait 1.5" is 75 frames.
            case "wait": Frames(MathF.Round(Words.Number(rest) / Clock.FrameSeconds)); break;
            case "frames": Frames(Words.Number(rest)); break;
            case "call": MemberPath.Call(rest); break;
            case "print": Console.WriteLine($"{rest} = {Values.Show(MemberPath.Read(rest))}"); break;
            case "pref": Console.WriteLine($"{rest} = {Values.Show(Preferences.Get(rest))}"); break;
            case "hits":
                while (unreadHits.TryDequeue(out var hit)) Console.WriteLine(hit);
                break;
            case "log":
                while (unreadLog.TryDequeue(out var line)) Console.WriteLine(line);
                break;
            case "controls": Console.WriteLine(string.Join(" | ", UiFinder.Controls().Select(control => control.Rect.Object.Name))); break;
            case "shot":
                Frame();
                options.SaveShot(rest != "" ? rest : throw new JourneyException("A shot needs a name."), Graphics.Capture());
                break;
            case "resize":
                var (width, height) = StartOptions.ParseSize(rest);
                session.Resize(width, height);
                Frame();
                break;
            default: throw new JourneyException($"\"{verb}\" is no step.");
        }
    }

    private void Await(string text, float mostSeconds)
    {
        var condition = Condition.Parse(text);
        // The condition is tested before the clock, so it may still come true on the frame that
        // reaches the limit. With 0 seconds, as for "expect", it is tested without running a
        // frame.
        for (double end = Clock.Time + mostSeconds; !condition.Holds(out _); Frame())
        {
            if (Clock.Time < end) continue;
            // Asked once more for its account of what was seen, which becomes the message.
            condition.Holds(out string seen);
            throw new JourneyException(mostSeconds > 0 ? $"After {mostSeconds} s {seen}" : seen);
        }
    }

    private void Frames(float count)
    {
        // A count of 2.5 gives three frames, zero or less gives none.
        for (int i = 0; i < count; i++) Frame();
    }

    private void Frame() => session.Frame(drawing: options.DrawsEveryFrame);

    // Object names and colours hold a "#" too, but never one that stands alone.
    [GeneratedRegex(@"^\s*#.*|\s#(\s.*)?$")]
    private static partial Regex Comment();
}
