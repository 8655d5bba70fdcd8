using System.ComponentModel;
using System.Diagnostics;

namespace Engine.Video;

/// <summary>FFmpeg's two programs, which decode videos in processes of their own.</summary>
public static class Ffmpeg
{
    /// <summary>The folders in which they are looked for, written as PATH is.</summary>
    public static string SearchPath { get; set; } = Environment.GetEnvironmentVariable("PATH") ?? "";

    public static bool IsInstalled => Find("ffmpeg") != null && Find("ffprobe") != null;

    /// <summary>
    /// A file is only ever read as MP4: left to guess, FFmpeg would follow a playlist in disguise to other files and hosts.
    /// </summary>
    internal static string[] Input(string file) => ["-protocol_whitelist", "file", "-f", "mp4", "-i", "file:" + Path.GetFullPath(file)];

    /// <exception cref="IOException">The program is missing or does not start.</exception>
    internal static Process Start(string program, IEnumerable<string> arguments)
    {
        var start = new ProcessStartInfo(Find(program) ?? throw new IOException($"{program} is not installed."),
            ["-v", "error", .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,
        };
        try
        {
            var process = Process.Start(start)!;
            process.StandardInput.Close();
            return process;
        }
        catch (Win32Exception fault)
        {
            throw new IOException($"{program} does not start: {fault.Message}", fault);
        }
    }

    private static string? Find(string program) => SearchPath.Split(Path.PathSeparator).Where(Path.IsPathFullyQualified)
        .Select(folder => Path.Combine(folder, OperatingSystem.IsWindows() ? program + ".exe" : program)).FirstOrDefault(File.Exists);
}
