using System.Text.RegularExpressions;

namespace Drive;

/// <summary>A line of a journey cannot be carried out, or what it expects is not so.</summary>
internal sealed class JourneyException(string message) : Exception(message);

/// <summary>Carries out a journey, one step a line.</summary>
internal sealed partial class Journey(Session session, DriveOptions options)
{
    private const float LongestWait = 60;
    private readonly List<LogLine> unreadLog = [];
    private readonly List<SentHit> unreadHits = [];

    public int Run()
    {
        var hands = new Hands(Frame);
        Log.Written.Add(unreadLog.Add);
        AnalyticsClient.Logged.Add(unreadHits.Add);
        unreadLog.AddRange(Log.Recent);
        Veltis.Program.Boot(options.AsUser);
        foreach (var (index, line) in options.Lines.Index())
        {
            try
            {
                var (verb, rest) = Words.Cut(Comment().Replace(line, ""));
                if (verb != "" && !hands.TryDo(verb, rest)) Do(verb, rest);
            }
            catch (Exception fault)
            {
                Console.Error.WriteLine($"line {index + 1}: {line.Trim()}\n{(fault is JourneyException ? fault.Message : fault)}");
                foreach (var complaint in unreadLog.Where(entry => entry.Level != LogLevel.Message)
                    .TakeLast(5)) Console.Error.WriteLine(complaint);
                return 1;
            }
        }
        return 0;
    }

    private void Do(string verb, string rest)
    {
        switch (verb)
        {
            case "until": Await(rest, LongestWait); break;
            case "expect": Await(rest, 0); break;
            case "wait": Frames(MathF.Round(Words.Number(rest) / Clock.FrameSeconds)); break;
            case "frames": Frames(Words.Number(rest)); break;
            case "call": MemberPath.Call(rest); break;
            case "print": Console.WriteLine($"{rest} = {Values.Show(MemberPath.Read(rest))}"); break;
            case "pref": Console.WriteLine($"{rest} = {Values.Show(Preferences.Get(rest))}"); break;
            case "hits":
                unreadHits.ForEach(Console.WriteLine);
                unreadHits.Clear();
                break;
            case "log":
                unreadLog.ForEach(line => Console.WriteLine(line));
                unreadLog.Clear();
                break;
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
        for (double end = Clock.Time + mostSeconds; !condition.Holds(out _); Frame())
        {
            if (Clock.Time < end) continue;
            condition.Holds(out string seen);
            throw new JourneyException(mostSeconds > 0 ? $"After {mostSeconds} s {seen}" : seen);
        }
    }

    private void Frames(float count)
    {
        for (int i = 0; i < count; i++) Frame();
    }

    private void Frame() => session.Frame(drawing: options.DrawsEveryFrame);

    // Object names and colours hold a "#" too, but never one that stands alone.
    [GeneratedRegex(@"^\s*#.*|\s#(\s.*)?$")]
    private static partial Regex Comment();
}
