/*
 * Runs the built driver as a child process, feeds it steps through standard input and hands back
 * its exit code with everything it printed.
 */
using System.Diagnostics;

namespace Tests.Drive;

/// <summary>Starts the driver as a process of its own, as ./drive does.</summary>
public static class Driver
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(6);

    public static string ShotsFolder => Path.Combine(WorldTest.ProjectRoot, "build", "shots");

    /// <summary>
    /// The neighbour project's output is found from this one's: from X/Tests/debug the driver is
    /// X/Drive/debug/Drive.dll.
    /// </summary>
    public static string Built(string project) =>
        Path.Combine(AppContext.BaseDirectory, "../..", project, new DirectoryInfo(AppContext.BaseDirectory).Name, project + ".dll");

    /// <summary>With all three of its streams redirected.</summary>
    public static Process Start(string[] arguments)
    {
        return Process.Start(new ProcessStartInfo("dotnet", [Built("Drive"), "--shots", ShotsFolder, .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
    }

    public static (int ExitCode, string Output) Run(string[] arguments, string input = "")
    {
        using var process = Start(arguments);
        // Both reads start before the input is written; otherwise a full output pipe could block
        // the child and this method with it.
        var (output, errors) = (process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync());
        process.StandardInput.Write(input);
        process.StandardInput.Close();
        if (!process.WaitForExit(Patience)) process.Kill(entireProcessTree: true);
        // The exit code can be read only after the process has ended, also when it was just
        // killed.
        process.WaitForExit();
        return (process.ExitCode, output.Result + errors.Result);
    }
}
