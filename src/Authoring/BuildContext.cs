using System.Collections.Concurrent;
using System.Text;

namespace Authoring;

/// <summary>Where one build step reads and writes. Safe to use from several threads.</summary>
public sealed class BuildContext(string contentFolder, string outputFolder, string cacheFolder)
{
    internal const string WorkFolder = "work";

    private readonly ConcurrentDictionary<string, string> made = [];

    public string OutputFolder => outputFolder;

    /// <summary>Set by a step that could not make all that it should, and wants to try again in the next build.</summary>
    public bool IsUnfinished { get; set; }

    private string BuildFolder => Path.GetDirectoryName(Path.GetFullPath(outputFolder))!;

    /// <summary>The hashes of the needed steps' results, by their paths below the build folder.</summary>
    internal IReadOnlyDictionary<string, string> Received { get; init; } = new Dictionary<string, string>();

    /// <summary>The hash of each file written so far, by its path below the build folder.</summary>
    internal IReadOnlyDictionary<string, string> Made => made;

    /// <summary>For results that are dear to make. They are made anew when any code changes that these classes run.</summary>
    public BuildCache Cache(string name, params Type[] makers) => new(Path.Combine(cacheFolder, name), CompiledCode.ReachedFrom(makers));

    /// <summary>The same for what is made elsewhere, by code that is known by a text.</summary>
    public BuildCache Cache(string name, string maker) => new(Path.Combine(cacheFolder, name), maker);

    /// <summary>The full path of something below content/.</summary>
    public string Content(string path) => Path.GetFullPath(path, contentFolder);

    /// <summary>
    /// Full paths, sorted: the file itself, all files below a folder, or none when there is no such thing. In the middle of the
    /// path "*" stands for every folder.
    /// </summary>
    public string[] Files(string path, string pattern = "*")
    {
        if (path.Split("/*/", 2) is [string parent, string rest])
        {
            string[] folders = Directory.Exists(Content(parent)) ? Directory.GetDirectories(Content(parent)) : [];
            return [.. folders.Order(StringComparer.Ordinal).SelectMany(folder => Files(Path.Combine(folder, rest), pattern))];
        }
        string full = Content(path);
        if (File.Exists(full)) return [full];
        return Directory.Exists(full)
            ? [.. Directory.GetFiles(full, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal)]
            : [];
    }

    public Table ReadTable(string path) => Table.Read(Content(path));

    public void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Ships a file; <paramref name="path"/> is its resource path with an extension.</summary>
    public void Write(string path, ReadOnlySpan<byte> bytes) => Make(Path.Combine(outputFolder, path), bytes);

    /// <summary>Keeps a file that does not ship for the steps that need this one.</summary>
    public void HandOn(string path, ReadOnlySpan<byte> bytes) => Make(Path.Combine(BuildFolder, WorkFolder, path), bytes);

    /// <summary>A file that this step, or one that it needs, has shipped.</summary>
    public byte[] ReadShipped(string path)
    {
        string full = Path.Combine(outputFolder, path);
        return Received.ContainsKey(Key(full)) || made.ContainsKey(Key(full))
            ? File.ReadAllBytes(full)
            : throw new InvalidOperationException($"{path} is shipped by no step that this one needs.");
    }

    /// <summary>Whether a step that this one needs has shipped the file.</summary>
    public bool HasShipped(string path) => Received.ContainsKey(Key(Path.Combine(outputFolder, path)));

    /// <summary>Changes with what the needed steps have shipped under paths that begin so.</summary>
    public string MarkOf(string path) => BuildCache.Hash(string.Join('\n', Received
        .Where(file => file.Key.StartsWith(Key(Path.Combine(outputFolder, path)), StringComparison.Ordinal))
        .OrderBy(file => file.Key, StringComparer.Ordinal).Select(file => $"{file.Key} {file.Value}")));

    /// <summary>The full paths, sorted, of what the needed steps have handed on below a folder.</summary>
    public string[] HandedOn(string folder) =>
    [
        .. Received.Keys.Where(file => file.StartsWith($"{WorkFolder}/{folder}/", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal)
            .Select(file => Path.Combine(BuildFolder, file)),
    ];

    /// <summary>Tells the person who waits.</summary>
    public void Say(string text) => Console.WriteLine("  " + text);

    private string Key(string fullPath) => Path.GetRelativePath(BuildFolder, fullPath).Replace('\\', '/');

    private void Make(string fullPath, ReadOnlySpan<byte> bytes)
    {
        made[Key(fullPath)] = StepStamp.Hash(bytes);
        if (File.Exists(fullPath) && bytes.SequenceEqual(File.ReadAllBytes(fullPath))) return;

        // Not flushed, which would take longer than the build: the next one notices a file that a crash has cut short.
        Directory.CreateDirectory(Path.GetDirectoryName(fullPath)!);
        File.WriteAllBytes(fullPath, bytes);
    }
}
