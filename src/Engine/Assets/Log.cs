namespace Engine.Assets;

public enum LogLevel { Message, Warning, Error }

public readonly record struct LogLine(LogLevel Level, string Text)
{
    public override string ToString() => Level == LogLevel.Message ? Text : $"{Level.ToString().ToLowerInvariant()}: {Text}";
}

/// <summary>The program's log. The latest lines stay in memory for the driver, the tests and the crash report.</summary>
public static class Log
{
    // A damaged table brings a warning for each structure; the line that names the table must not be lost to them.
    private const int Kept = 6000;
    private static readonly Queue<LogLine> recent = [];

    public static Signal<LogLine> Written { get; } = new();

    public static LogLine[] Recent
    {
        get
        {
            lock (recent) return [.. recent];
        }
    }

    public static void Message(string text) => Write(new(LogLevel.Message, text));
    public static void Warning(string text) => Write(new(LogLevel.Warning, text));
    public static void Error(string text) => Write(new(LogLevel.Error, text));
    public static void Exception(Exception fault) => Error(fault.ToString());

    public static void Clear()
    {
        lock (recent) recent.Clear();
    }

    public static void Write(LogLine line)
    {
        lock (recent)
        {
            if (recent.Count == Kept) recent.Dequeue();
            recent.Enqueue(line);
            Written.Raise(line);
        }
    }
}
