namespace ContentService.Local;

/// <summary>
/// The entries and media files that the local service answers from, in memory or in a folder. In a folder each ".json" file holds
/// a list of entries. An entry may stand in several files, each with some of its fields; a later version replaces them all.
/// </summary>
public sealed class ContentSpace(string? folder = null)
{
    public const string MediaFolder = "media";

    private const string ChangesFolder = "changes", CopyMark = "copy-of-the-built-entries";
    private const int MillisecondsBetweenLooks = 1000;

    private readonly OrderedDictionary<string, Entry> entries = [];
    private readonly Dictionary<string, Func<byte[]>> media = [];
    private string? loaded;
    private long nextLook;

    /// <summary>Where the content build leaves the entries that it has made from content/.</summary>
    public static string BuiltFolder => Path.GetFullPath("../work/entries", Resources.Folder);

    /// <summary>In the order in which they first came.</summary>
    public IEnumerable<Entry> Entries => entries.Values;

    public static string Serialize(IEnumerable<Entry> entries) =>
        $"[\n{string.Join(",\n", entries.Select(entry => entry.ToStored()))}\n]\n";

    public static bool HasChanges(string folder) => Directory.Exists(Path.Combine(folder, ChangesFolder));

    /// <summary>Makes a folder a copy of another, and answers the number of entries. Only an earlier copy is ever replaced.</summary>
    public static int Copy(string from, string to)
    {
        string[] files = Directory.GetFiles(from, "*", SearchOption.AllDirectories);
        if (File.Exists(Path.Combine(to, CopyMark)))
            Directory.Delete(to, recursive: true);
        else if (Directory.Exists(to) && Directory.EnumerateFileSystemEntries(to).Any())
            throw new IOException($"{to} holds other files.");

        SafeFile.Write(Path.Combine(to, CopyMark), "");
        foreach (string file in files)
            SafeFile.Write(Path.Combine(to, Path.GetRelativePath(from, file)), File.ReadAllBytes(file));
        var space = new ContentSpace(to);
        space.Refresh();
        return space.entries.Count;
    }

    public Entry? Find(string id) => entries.GetValueOrDefault(id);

    public byte[]? FindMedia(string fileName) => media.GetValueOrDefault(fileName)?.Invoke();

    public Entry Add(Entry entry)
    {
        if (Find(entry.Id) is not { } known || entry.Version > known.Version)
            return entries[entry.Id] = entry;
        if (entry.Version == known.Version)
            known.Join(entry);
        return known;
    }

    public void AddMedia(string fileName, byte[] bytes) => media[fileName] = () => bytes;

    /// <exception cref="FormatException">A file holds no list of entries.</exception>
    public void AddFiles(IEnumerable<string> files)
    {
        foreach (string file in files)
        {
            if (FolderNameOf(file) == MediaFolder)
                media[Path.GetFileName(file)] = () => File.ReadAllBytes(file);
            else if (Path.GetExtension(file) == ".json")
                Read(file).ForEach(entry => Add(entry));
        }
    }

    /// <summary>Takes a new version of an entry, and keeps it in the folder if there is one.</summary>
    internal void Save(Entry entry)
    {
        if (folder != null)
            SafeFile.Write(Path.Combine(folder, ChangesFolder, Uri.EscapeDataString(entry.Id) + ".json"), Serialize([entry]));
        Add(entry);
    }

    /// <summary>Reads the folder, again if a content build has written to it meanwhile.</summary>
    internal void Refresh()
    {
        if (folder == null || Environment.TickCount64 < nextLook)
            return;
        string[] files = Directory.Exists(folder) ? Directory.GetFiles(folder, "*", SearchOption.AllDirectories) : [];
        var isChange = files.Order(StringComparer.Ordinal).ToLookup(file => FolderNameOf(file) == ChangesFolder);
        string state = string.Concat(isChange[false].Select(file => $"{file} {File.GetLastWriteTimeUtc(file).Ticks}\n"));
        if (state != loaded)
        {
            loaded = null;
            entries.Clear();
            media.Clear();
            AddFiles([.. isChange[false], .. isChange[true]]);
            loaded = state;
        }
        nextLook = Environment.TickCount64 + MillisecondsBetweenLooks;
    }

    private static string? FolderNameOf(string file) => Path.GetFileName(Path.GetDirectoryName(file));

    private static List<Entry> Read(string file) =>
        Json.Parse(File.ReadAllBytes(file)) is { Kind: JsonKind.Array } list
            && list.Items.All(entry => entry["fields"].Kind == JsonKind.Object)
            ? [.. list.Items.Select(Entry.FromStored)]
            : throw new FormatException($"{file} is no list of entries.");
}
