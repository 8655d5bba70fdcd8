/*
 * Builds a command tree from the tool tables and runs the one command that the arguments name. Run
 * creates the tree, and each leaf gets its action from the method Command, which awaits the work,
 * prints its Tally and turns that into the exit code. The work of a leaf connects first, through
 * Connect or ConnectFor, then hands a downloader or uploader its folders and a logger that filters
 * through Show. A refusal along the way is a thrown FormatException, which Command reports as one
 * failure. The options are fields because the actions read their values from the parse result by
 * these same objects.
 */
using System.CommandLine;
using System.Globalization;
using ContentService.Downloads;
using ContentService.Local;
using ContentService.Tools.Uploads;

namespace ContentService.Tools.CommandLine;

/// <summary>The command line over the downloads and the tools. Its last line counts what was done; any failure is exit code 1.</summary>
public sealed class ToolsProgram(TextWriter output, Func<string, string?> environment)
{
    private readonly Option<string> data = new("--data")
    {
        Description = "The folder of the input files. Each may also lie in the team's usual folder below it.",
        DefaultValueFactory = _ => ".",
        Recursive = true,
    };

    /// <summary>
    /// Has no default value, so that null tells "not given" and each kind of command can fall back
    /// to a folder of its own.
    /// </summary>
    private readonly Option<string?> to = new("--to")
    {
        Description = "Where files are written: without it, downloads go into the built program and all else into this folder.",
        Recursive = true,
    };

    private readonly Option<bool> yes =
        new("--yes") { Description = "Really change a real service, or drop the changes of the local one.", Recursive = true };
    private readonly Option<bool> verbose = new("--verbose") { Description = "Show every line of the log.", Recursive = true };

    /// <summary>In place of the service that the environment names.</summary>
    public ServiceConnection? Connection { get; init; }

    /// <summary>
    /// A variable that is set but empty counts as not set.
    /// </summary>
    private string SpaceFolder =>
        environment(ServiceConnection.FolderVariable) is { Length: > 0 } folder ? folder : ContentSpace.BuiltFolder;

    public Task<int> Run(params string[] arguments)
    {
        // The four options are recursive, so adding them here once lets them stand after any
        // subcommand too.
        var root = new RootCommand("The content team's downloads and tools. With no service set in the environment they work on a local "
            + "space, which \"fill\" makes from content/.") { data, to, yes, verbose };
        root.Add(Command("fill", "Make the local space anew from content/.", Fill));
        var downloads = new Command("download", "Write the files that the program reads, in all languages.");
        root.Add(downloads);
        foreach (Download download in ToolTable.Downloads)
            downloads.Add(CommandFor(download));
        foreach ((string name, string description) in ToolTable.Groups)
        {
            var group = new Command(name, description);
            root.Add(group);
            // A tool whose Group is not among ToolTable.Groups gets no command.
            foreach (Tool tool in ToolTable.Tools.Where(tool => tool.Group == name))
                group.Add(CommandFor(tool));
        }
        // With the default handler off, an exception that Command does not catch leaves Run as an
        // exception and does not become an exit code.
        return root.Parse(arguments)
            .InvokeAsync(new InvocationConfiguration { Output = output, Error = output, EnableDefaultExceptionHandler = false });
    }

    private static Task<int> Main(string[] arguments)
    {
        // Both are set because the default does not reach a thread whose culture is set
        // explicitly, while the current culture alone would not cover other threads. Numbers then
        // read the same on every machine.
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        return new ToolsProgram(Console.Out, Environment.GetEnvironmentVariable).Run(arguments);
    }

    /// <summary>
    /// Expected faults, malformed input and disk errors, end as a log line and exit code 1. Other
    /// exceptions pass through and no tally is printed.
    /// </summary>
    private Command Command(string name, string description, Func<ParseResult, Task<Tally>> work)
    {
        var command = new Command(name, description);
        command.SetAction(async given =>
        {
            Tally tally;
            try
            {
                tally = await work(given);
            }
            catch (Exception fault) when (fault is FormatException || SafeFile.IsDiskFault(fault))
            {
                output.WriteLine(new LogLine(LogLevel.Error, fault.Message));
                // The tally of the interrupted work is lost with the exception, so the last line
                // reads "0 made, 0 changed, 0 skipped, 1 failed" even if some files or entries
                // were done before.
                tally = new Tally { Failed = 1 };
            }
            output.WriteLine(tally);
            return tally.Failed > 0 ? 1 : 0;
        });
        return command;
    }

    private Command CommandFor(Download download)
    {
        return Command(download.Name, download.Does, async given =>
        {
            var folder = new CountingFolder(given.GetValue(to) ?? Path.Combine(Resources.Folder, "Contentful"));
            var downloader = new ContentfulDownloader(Connect())
            {
                DataFolder = folder,
                Logger = line => Show(line, given.GetValue(verbose) || line.Text.EndsWith(" - Begin", StringComparison.Ordinal)),
            };
            bool written = await download.Run(downloader);
            // The larger of the two, not the sum: 3 errors with a false result give 3, while a
            // false result without a logged error still gives 1 and so a failing exit code.
            folder.Tally.Failed = Math.Max(downloader.ErrorCount, written ? 0 : 1);
            return folder.Tally;
        });
    }

    private Command CommandFor(Tool tool)
    {
        // The action below looks the values up by these very objects, so the ones added to the
        // command must be the same. Their order is that of tool.Arguments, which tool.Run
        // receives.
        Argument<string>[] arguments = Array.ConvertAll(tool.Arguments, name => new Argument<string>(name));
        Command command = Command(tool.Name, tool.Reads == "" ? tool.Does : $"{tool.Does}\nReads {tool.Reads}", async given =>
        {
            // ConnectFor comes first, so a refused run ends before an uploader exists.
            var uploader = new ContentfulUploader(ConnectFor(tool, given.GetValue(yes)))
            {
                InputFolder = given.GetValue(data)!,
                OutputFolder = given.GetValue(to) ?? ".",
                Logger = line =>
                    Show(line, given.GetValue(verbose) || tool.OnlyLooks && !line.Text.StartsWith("Path: ", StringComparison.Ordinal)),
                Progress = (done, all) => output.WriteLine($"{done} of {all}"),
            };
            await uploader.Run(() => tool.Run(uploader, Array.ConvertAll(arguments, argument => given.GetValue(argument)!)));
            return uploader.Tally;
        });
        foreach (Argument<string> argument in arguments)
            command.Add(argument);
        return command;
    }

    private ServiceConnection Connect()
    {
        ServiceConnection connection = Connection ?? ServiceConnection.FromEnvironment(environment);
        // The folder is checked only for a connection from the environment; one given through the
        // property is used as it is.
        return Connection == null && connection.IsLocal && !Directory.Exists(SpaceFolder)
            ? throw new FormatException("There is no local space yet. \"tools/content fill\" makes it.")
            : connection;
    }

    private ServiceConnection ConnectFor(Tool tool, bool confirmed)
    {
        ServiceConnection connection = Connect();
        // Stands before the test for a local space or a looking tool, so those need a management
        // address as well.
        if (connection.Settings.ManagementAddress == "")
            throw new FormatException($"{ServiceSettings.ManagementVariable} and {ServiceSettings.ManagementTokenVariable} are not set.");
        if (connection.IsLocal || tool.OnlyLooks)
            return connection;
        // Printed before the answer to --yes is looked at, so that a refused run also names the
        // space it would have changed.
        output.WriteLine($"This changes the space {connection.Settings.SpaceID} at {new Uri(connection.Settings.ManagementAddress).Host}.");
        return confirmed ? connection : throw new FormatException("Nothing was done. Add --yes to go ahead.");
    }

    private Task<Tally> Fill(ParseResult given)
    {
        // Asks SpaceFolder directly and not through Connect, which would refuse while the folder
        // does not exist yet.
        if (ContentSpace.HasChanges(SpaceFolder) && !given.GetValue(yes))
            throw new FormatException($"The tools have changed entries in {SpaceFolder}. Add --yes to drop those changes.");
        return Task.FromResult(new Tally { Made = ContentSpace.Copy(ContentSpace.BuiltFolder, SpaceFolder) });
    }

    private void Show(LogLine line, bool alsoMessage)
    {
        // Warnings, errors and other levels than Message are shown whatever the caller passes.
        if (alsoMessage || line.Level != LogLevel.Message)
            output.WriteLine(line);
    }

    /// <summary>A file that is already as it should be counts as skipped.</summary>
    private sealed class CountingFolder(string root) : ContentFolder(root)
    {
        public Tally Tally { get; } = new();

        protected override void WriteChecked(string path, byte[] bytes)
        {
            // The old bytes must be read before the write replaces them: null means a new file,
            // equal bytes mean that nothing is written. Counting follows the write, so a write
            // that throws is not counted as made or changed.
            byte[]? old = ReadChecked(path);
            if (old != null && old.AsSpan().SequenceEqual(bytes))
            {
                Tally.Skipped++;
                return;
            }
            base.WriteChecked(path, bytes);
            if (old == null)
                Tally.Made++;
            else
                Tally.Changed++;
        }
    }
}
