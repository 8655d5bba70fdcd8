using Engine.Platform.Sdl;

namespace Engine.Platform;

/// <summary>From the command line to a running window, with a last resort for whatever goes wrong.</summary>
public static class Launcher
{
    /// <summary>Returns the exit code. <paramref name="boot"/> asks for the first scene.</summary>
    /// <param name="handsOver">True when another process has taken on what this one was started for; no window opens then.</param>
    public static int Run(string name, string[] arguments, Action<Session> boot, Func<StartOptions, bool>? handsOver = null)
    {
        if (ReadOptions(name, arguments) is not { } options) return arguments.Contains("--help") ? 0 : 2;
        if (handsOver?.Invoke(options) == true) return 0;
        Log.Written.Add(Complain);
        try
        {
            if (!Resources.AreThere)
            {
                Tell(name, $"{name} cannot find its files, which belong in\n{Resources.Folder}\n\nPlease copy or install {name} again, whole.");
                return 1;
            }
            using var session = new Session(name, options);
            boot(session);
            session.Run();
            if (Host.Failure is not { } failure) return 0;
            Tell(name, failure);
            return 1;
        }
        catch (NoWindowException fault)
        {
            Tell(name, fault.Message);
            return 1;
        }
        catch (Exception fault)
        {
            Tell(name, $"{name} had to stop. {WriteReport(Session.UserFolderFor(name, options), fault)}");
            return 1;
        }
    }

    /// <summary>Writes the log and the fault into the user's folder, and says where it is.</summary>
    internal static string WriteReport(string folder, Exception fault)
    {
        string path = Path.Combine(folder, "crash.log");
        try
        {
            SafeFile.Write(path, $"{DateTime.Now:u}\n{string.Join('\n', Log.Recent)}\n{fault}\n");
            return $"What happened is written in {path}";
        }
        catch (Exception second) when (SafeFile.IsDiskFault(second))
        {
            return fault.ToString();
        }
    }

    private static StartOptions? ReadOptions(string name, string[] arguments)
    {
        try
        {
            var options = StartOptions.Parse(arguments);
            string? unknown = options.Others.FirstOrDefault(other => other.StartsWith("--", StringComparison.Ordinal));
            if (unknown == null) return options;
            if (unknown != "--help") Console.Error.WriteLine($"{unknown} is no option.");
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine(fault.Message);
        }
        Console.WriteLine($"Options of {name}:\n{StartOptions.Usage}");
        return null;
    }

    private static void Complain(LogLine line)
    {
        if (line.Level != LogLevel.Message) Console.Error.WriteLine(line);
    }

    private static void Tell(string name, string message)
    {
        Console.Error.WriteLine(message);
        SdlWindow.ShowError(name, message);
    }
}
