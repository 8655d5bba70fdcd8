using System.Diagnostics;
using Engine.Audio;

namespace Authoring.Records;

/// <summary>Speaks English through espeak-ng.</summary>
public static class Speaker
{
    /// <summary>A little slower than talk, as one says a word for somebody to repeat.</summary>
    private static readonly string[] Arguments = ["-v", "en-us", "-s", "150", "-z", "--stdout"];

    /// <summary>The program's path, or null where it is not installed.</summary>
    public static string? Find() => (Environment.GetEnvironmentVariable("PATH") ?? "")
        .Split(Path.PathSeparator, StringSplitOptions.RemoveEmptyEntries)
        .Select(folder => Path.Combine(folder, OperatingSystem.IsWindows() ? "espeak-ng.exe" : "espeak-ng"))
        .FirstOrDefault(File.Exists);

    /// <summary>A small WAV file of the text.</summary>
    public static byte[] Say(string program, string text, BuildCache cache) =>
        cache.Get($"{File.GetLastWriteTimeUtc(program):O} {text}", () => Say(program, text));

    /// <summary>The text goes in as input, so it can never be taken for an option.</summary>
    private static byte[] Say(string program, string text)
    {
        var start = new ProcessStartInfo(program, Arguments) { RedirectStandardInput = true, RedirectStandardOutput = true };
        using Process process = Process.Start(start)!;
        process.StandardInput.WriteLine(text);
        process.StandardInput.Close();
        using var sound = new MemoryStream();
        process.StandardOutput.BaseStream.CopyTo(sound);
        process.WaitForExit();
        return process.ExitCode == 0 && Sound.Decode(sound.ToArray()) is { } speech
            ? Wave.Encode(speech, small: true)
            : throw new FormatException($"{program} could not say \"{text}\".");
    }
}
