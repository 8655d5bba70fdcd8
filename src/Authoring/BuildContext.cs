using System.Collections.Concurrent;
using System.Text;

namespace Authoring;

/// <summary>Where one build step reads and writes. Safe to use from several threads.</summary>
public sealed class BuildContext(string contentFolder, string outputFolder, string cacheFolder)
{
    private readonly ConcurrentDictionary<string, bool> written = [];

    /// <summary>For results that are dear to make, by the code that the project file embeds under the same name.</summary>
    public BuildCache Cache(string name) => new(Path.Combine(cacheFolder, name), BuildCache.SourceOf(name));

    /// <summary>The shipped files written so far.</summary>
    public IEnumerable<string> Written => written.Keys.Order(StringComparer.Ordinal);

    /// <summary>The full path of something below content/.</summary>
    public string Content(string path) => Path.GetFullPath(path, contentFolder);

    /// <summary>Full paths, sorted: the file itself, all files below a folder, or none when there is no such thing.</summary>
    public string[] Files(string path, string pattern = "*")
    {
        string full = Content(path);
        if (File.Exists(full)) return [full];
        return Directory.Exists(full) ? [.. Directory.GetFiles(full, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal)] : [];
    }

    public Table ReadTable(string path) => Table.Read(Content(path));

    public void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Ships a file; <paramref name="path"/> is its resource path with an extension.</summary>
    public void Write(string path, ReadOnlySpan<byte> bytes)
    {
        written[path.Replace('\\', '/')] = true;
        string full = Path.Combine(outputFolder, path);
        if (File.Exists(full) && bytes.SequenceEqual(File.ReadAllBytes(full))) return;
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllBytes(full, bytes);
    }

    /// <summary>Tells the person who waits.</summary>
    public void Say(string text) => Console.WriteLine("  " + text);
}
