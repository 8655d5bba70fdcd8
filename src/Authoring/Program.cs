using System.Diagnostics;
using System.Globalization;
using Authoring.Views;

namespace Authoring;

/// <summary>Turns content/ of the given checkout into build/resources. Further arguments name the only steps that are wanted.</summary>
internal static class AuthoringProgram
{
    /// <summary>In place of steps: all that can be made while the program, which draws the pictures, is still being compiled.</summary>
    private const string WithoutPictures = "--without-pictures";

    private static readonly TimeSpan LongestBuild = TimeSpan.FromMinutes(20);

    /// <summary>
    /// Many wait for espeak-ng or for what another makes. The pool would notice that after half a second each time, and add one thread.
    /// </summary>
    private const int ThreadsForEachCore = 4;

    private static int Main(string[] arguments)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        ThreadPool.GetMinThreads(out _, out int ports);
        ThreadPool.SetMinThreads(ThreadsForEachCore * Environment.ProcessorCount, ports);
        string root = Path.GetFullPath(arguments.FirstOrDefault("."));
        string[] only = [.. arguments.Skip(1)];
        string content = Path.Combine(root, "content");
        try
        {
            IBuildStep[] steps = ContentBuild.FindSteps(content);
            if (only is [WithoutPictures])
                only = [.. steps.Where(step => step is not (PhotoStep or IPhotoUser)).Select(step => step.Name)];
            if (only.Except(steps.Select(step => step.Name)).FirstOrDefault() is { } unknown)
                throw new FormatException(
                    $"There is no step {unknown}. These there are: {string.Join(' ', steps.Select(step => step.Name))}");

            using FileStream turn = WaitForTurn(Path.Combine(root, "build"));
            var build = new ContentBuild(content, Path.Combine(root, "build"), steps);
            if (only.Length == 0)
                build.Run();
            else
                build.Run(step => only.Contains(step.Name));
            return 0;
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"error: {fault.Message}");
            return 1;
        }
    }

    /// <summary>
    /// Two builds at once, as when two of the tools are started after an edit, would read each other's unfinished files. The system
    /// gives the turn back when the process ends, however it ends.
    /// </summary>
    private static FileStream WaitForTurn(string folder)
    {
        Directory.CreateDirectory(folder);
        var waiting = Stopwatch.StartNew();
        while (true)
            try
            {
                return new FileStream(Path.Combine(folder, "content.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (waiting.Elapsed < LongestBuild)
            {
                Thread.Sleep(100);
            }
    }
}
