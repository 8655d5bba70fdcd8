using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

namespace Authoring;

/// <summary>One run of the build: the steps that are out of date, each after those that it needs.</summary>
public sealed class ContentBuild
{
    /// <summary>A step may use all cores, but ends on a few long items; the others fill the cores that those leave idle.</summary>
    private const int StepsAtOnce = 4;

    private readonly string contentFolder, buildFolder;
    private readonly IReadOnlyList<IBuildStep> steps;
    private readonly ConcurrentDictionary<string, StepStamp> done = [];
    private readonly ConcurrentQueue<string> ran = [];
    private readonly ConcurrentQueue<StepStamp> replaced = [];

    public ContentBuild(string contentFolder, string buildFolder, params IReadOnlyList<IBuildStep> steps)
    {
        if (steps.CountBy(step => step.Name).FirstOrDefault(name => name.Value > 1).Key is { } twice)
            throw new ArgumentException($"Two steps are called {twice}.", nameof(steps));
        this.contentFolder = Path.GetFullPath(contentFolder);
        this.buildFolder = Path.GetFullPath(buildFolder);
        this.steps = steps;
    }

    private string StampFolder => Path.Combine(buildFolder, "stamps");

    private string ResourceFolder => Path.Combine(buildFolder, "resources");

    private string ShippedList => Path.Combine(ResourceFolder, Resources.ListPath + ".txt");

    /// <summary>Every step of this tool, for the content in a folder.</summary>
    public static IBuildStep[] FindSteps(string contentFolder) =>
    [
        .. All<IBuildStep>()
            .Concat(All<IStepFamily>().SelectMany(family => family.Steps(contentFolder)))
            .OrderBy(step => step.Name, StringComparer.Ordinal),
    ];

    /// <summary>Brings everything up to date and answers the names of the steps that had to run.</summary>
    public IReadOnlyList<string> Run()
    {
        Update(_ => true);
        foreach (string stamp in Directory.CreateDirectory(StampFolder).GetFiles().Select(file => file.FullName))
        {
            if (done.ContainsKey(Path.GetFileName(stamp)))
                continue;
            RemoveUnclaimed(StepStamp.Read(stamp));
            File.Delete(stamp);
        }
        RemoveStrays();
        ListShipped();
        return [.. ran];
    }

    /// <summary>The same for some of the steps and those that they need.</summary>
    public IReadOnlyList<string> Run(Func<IBuildStep, bool> wanted)
    {
        Update(wanted);
        ListShipped();
        return [.. ran];
    }

    /// <summary>Each step runs as soon as those that it needs are done, and first those that take longest: as a rule, with the most to read.</summary>
    private void Update(Func<IBuildStep, bool> wanted)
    {
        // The program takes pictures for some of the steps, while the files are neither the old nor the new ones.
        Directory.CreateDirectory(ResourceFolder);
        File.Delete(ShippedList);
        List<IBuildStep> waiting = [.. WithNeeded(steps.Where(wanted)).OrderByDescending(step => step.TakesLong).ThenByDescending(SizeOfInputs)];
        List<Task> running = [];
        try
        {
            while (waiting.Count > 0 || running.Count > 0)
            {
                if (running.Count == 0)
                    RemoveReplaced();
                IBuildStep[] next =
                    [.. waiting.Where(step => NeededBy(step).All(other => done.ContainsKey(other.Name))).Take(StepsAtOnce - running.Count)];
                if (next.Length == 0 && running.Count == 0)
                    throw new InvalidOperationException($"These steps need one another: {string.Join(", ", waiting.Select(step => step.Name))}.");
                waiting.RemoveAll(next.Contains);
                running.AddRange(next.Select(step => Task.Run(() => Update(step))));
                Task ended = Task.WhenAny(running).GetAwaiter().GetResult();
                running.Remove(ended);
                ended.GetAwaiter().GetResult();
            }
        }
        finally
        {
            Task.WhenAll(running).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
            RemoveReplaced();
        }
    }

    private IEnumerable<IBuildStep> NeededBy(IBuildStep step) => steps.Where(other => other != step && step.Needs(other));

    private HashSet<IBuildStep> WithNeeded(IEnumerable<IBuildStep> some)
    {
        HashSet<IBuildStep> found = [];
        var left = new Stack<IBuildStep>(some);
        while (left.TryPop(out IBuildStep? step))
            if (found.Add(step))
                foreach (IBuildStep other in NeededBy(step))
                    left.Push(other);
        return found;
    }

    private long SizeOfInputs(IBuildStep step) => InputFiles(step, Context([])).Sum(file => new FileInfo(file).Length);

    private static IEnumerable<string> InputFiles(IBuildStep step, BuildContext context) => step.Inputs.SelectMany(input => context.Files(input));

    private static IEnumerable<T> All<T>() => typeof(T).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(T)) && !type.IsAbstract && type.GetConstructor([]) != null)
        .Select(type => (T)Activator.CreateInstance(type)!);

    /// <summary>For the program to notice when some have been lost or cut short on the way to the user.</summary>
    private void ListShipped()
    {
        string folder = $"{Path.GetFileName(ResourceFolder)}/";
        IEnumerable<string> shipped = Directory.CreateDirectory(StampFolder).GetFiles()
            .SelectMany(stamp => StepStamp.Read(stamp.FullName).Files.Keys)
            .Where(file => file.StartsWith(folder, StringComparison.Ordinal))
            .Select(file => file[folder.Length..])
            .Distinct().Order(StringComparer.Ordinal)
            .Select(file => $"{file}\t{LengthOf(Path.Combine(ResourceFolder, file))}");
        SafeFile.Write(ShippedList, string.Join('\n', shipped));
    }

    /// <summary>When only some steps run, the others' files may be gone.</summary>
    private static long LengthOf(string path) => new FileInfo(path) is { Exists: true } file ? file.Length : 0;

    private void Update(IBuildStep step)
    {
        StepStamp[] needed = [.. NeededBy(step).Select(other => done[other.Name].Narrowed(step.Uses))];
        BuildContext context = Context(needed.SelectMany(stamp => stamp.Files));
        string fingerprint = Fingerprint(step, context, needed);
        var last = StepStamp.Read(Path.Combine(StampFolder, step.Name));
        if (last.Fingerprint == fingerprint && last.FilesAreIntact(buildFolder))
        {
            done[step.Name] = last;
            return;
        }
        done[step.Name] = Make(step, context, fingerprint, last);
        replaced.Enqueue(last);
    }

    private BuildContext Context(IEnumerable<KeyValuePair<string, string>> received) =>
        new(contentFolder, ResourceFolder, Path.Combine(buildFolder, "cache")) { Received = received.DistinctBy(file => file.Key).ToDictionary() };

    private StepStamp Make(IBuildStep step, BuildContext context, string fingerprint, StepStamp last)
    {
        string stampPath = Path.Combine(StampFolder, step.Name);
        var watch = Stopwatch.StartNew();
        try
        {
            step.Run(context);
        }
        catch
        {
            // What it has written so far must still be cleared away if no later run writes it again.
            new StepStamp(StepStamp.Unfinished, context.Made.UnionBy(last.Files, file => file.Key).ToDictionary()).Write(stampPath);
            throw;
        }
        var stamp = new StepStamp(context.IsUnfinished ? StepStamp.Unfinished : fingerprint, context.Made);
        stamp.Write(stampPath);
        ran.Enqueue(step.Name);
        if (watch.Elapsed.TotalSeconds >= 1)
            context.Say($"{step.Name}: {watch.Elapsed.TotalSeconds:0.0} s");
        return stamp;
    }

    /// <summary>Waits until no step runs, since a file may have passed from one to another.</summary>
    private void RemoveReplaced()
    {
        while (replaced.TryDequeue(out StepStamp? old))
            RemoveUnclaimed(old);
    }

    private void RemoveUnclaimed(StepStamp old)
    {
        foreach (string file in old.Files.Keys.Where(file => !done.Values.Any(stamp => stamp.Files.ContainsKey(file))))
            if (File.Exists(Path.Combine(buildFolder, file)))
                File.Delete(Path.Combine(buildFolder, file));
    }

    /// <summary>A build that was ended from outside may have left files of which no stamp knows, and all that lies there ships.</summary>
    private void RemoveStrays()
    {
        HashSet<string> claimed = [.. done.Values.SelectMany(stamp => stamp.Files.Keys)];
        foreach (string file in Directory.EnumerateFiles(ResourceFolder, "*", SearchOption.AllDirectories).ToList())
            if (!claimed.Contains(Path.GetRelativePath(buildFolder, file).Replace('\\', '/')))
                File.Delete(file);
    }

    /// <summary>Of a needed step only the results count, so an edit that leaves them as they were goes no further.</summary>
    private string Fingerprint(IBuildStep step, BuildContext context, StepStamp[] needed)
    {
        var text = new StringBuilder($"{step.GetType().Module.ModuleVersionId} {step.Circumstances}\n");
        foreach (string file in InputFiles(step, context))
            text.Append($"{Path.GetRelativePath(contentFolder, file)}\t{StepStamp.Hash(File.ReadAllBytes(file))}\n");
        return BuildCache.Hash(text.AppendJoin("", needed.Select(stamp => stamp.Listing)).ToString());
    }
}
