using System.Globalization;
using System.Text;

namespace Engine.Assets;

/// <summary>
/// The shipped files, by path without the last extension, in exact letter case. Paths are only ever looked up in an index made
/// at start, so a name from outside cannot reach any other file. What is missing or damaged is a warning and reads as null.
/// </summary>
public static class Resources
{
    /// <summary>
    /// The resource that lists all files that ship, each with its length in bytes. Without it nothing can be known to be missing.
    /// </summary>
    public const string ListPath = "shipped_files";

    private static Dictionary<string, List<string>>? index;
    private static Dictionary<string, long?> shippedLengths = [];
    private static bool hasFaults, lacksSome;

    static Resources() => World.OnReset(() => (Fault, hasFaults) = (null, false));

    private static Dictionary<string, List<string>> Index => index ??= Scan(Folder);

    /// <summary>Where the shipped files lie, or ought to.</summary>
    public static string Folder => FindFolder() ?? Path.Combine(AppContext.BaseDirectory, "resources");

    public static bool AreThere => Index.Count > 0;

    /// <summary>False as soon as a file has turned out to be missing or damaged.</summary>
    public static bool AreWhole => !hasFaults && !lacksSome;

    /// <summary>What was found first, if a file that was asked for could not be used.</summary>
    public static string? Fault { get; private set; }

    /// <summary>Uses another folder, or with null the shipped one again.</summary>
    public static void Open(string? folder)
    {
        Fault = null;
        hasFaults = lacksSome = false;
        shippedLengths = [];
        index = folder == null ? null : Scan(folder);
    }

    /// <summary>For whoever reads a file and finds that it makes no sense: a warning, and the user can be told.</summary>
    public static void ReportFault(string text)
    {
        Fault ??= text;
        ReportLack(text);
    }

    /// <summary>The same for a picture without which its content can still be used, and which the build may yet have to draw.</summary>
    public static void ReportLack(string text)
    {
        hasFaults = true;
        Log.Warning(text);
    }

    /// <summary>Asks without a warning.</summary>
    public static bool Exists(string path) => Index.ContainsKey(path);

    /// <summary>All resource paths below a folder, sorted.</summary>
    public static IEnumerable<string> Under(string folder) =>
        Index.Keys.Where(path => path.StartsWith(folder.TrimEnd('/') + "/", StringComparison.Ordinal)).Order(StringComparer.Ordinal);

    /// <summary><paramref name="extensions"/> (".png") choose among files that share a path; none means any.</summary>
    public static byte[]? LoadBytes(string path, params string[] extensions)
    {
        string? file = Index.GetValueOrDefault(path)?.Find(f => extensions.Length == 0 || extensions.Contains(Path.GetExtension(f)));
        try
        {
            if (file != null) return File.ReadAllBytes(file);
            ReportFault($"The resource \"{path}\" is missing.");
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            ReportFault($"The resource \"{path}\" could not be read: {fault.Message}");
        }
        return null;
    }

    /// <summary>For a file that another process reads.</summary>
    internal static string? FileOf(string path) => Index.GetValueOrDefault(path)?[0];

    /// <summary>For a file that is read in parts.</summary>
    /// <exception cref="IOException">It is missing or cannot be opened.</exception>
    internal static Stream OpenRead(string path) => Index.TryGetValue(path, out var files)
        ? new FileStream(files[0], FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete)
        : throw new FileNotFoundException("The resource is missing.");

    /// <summary>Loads through a decoder that answers null for damaged data.</summary>
    public static T? Load<T>(string path, Func<byte[], T?> decode, params string[] extensions) where T : class
    {
        if (LoadBytes(path, extensions) is not { } bytes) return null;
        var value = decode(bytes);
        if (value == null) ReportFault($"The resource \"{path}\" is damaged.");
        return value;
    }

    public static string? LoadText(string path) => Load(path, TextOf);

    /// <summary>One that holds nothing counts as damaged.</summary>
    public static Json? LoadJson(string path) => Load(path, bytes => Json.Parse(bytes) is { Count: > 0 } file ? file : null);

    /// <summary>For a file that need not ship: one that is missing reads as nothing, without a warning.</summary>
    public static Json LoadJsonIfAny(string path) => (Exists(path) ? LoadJson(path) : null) ?? Json.None;

    /// <summary>
    /// A table that lacks one of the <paramref name="columns"/> counts as damaged, and so does one that has lost its last rows, which
    /// only its length can tell.
    /// </summary>
    public static Table? LoadTable(string path, params string[] columns) => Load(path, bytes =>
        (shippedLengths.GetValueOrDefault(Index[path][0]) ?? bytes.Length) == bytes.Length
        && new Table(TextOf(bytes), path) is var table && columns.All(table.Columns.Contains) ? table : null);

    /// <summary>As with <see cref="LoadJsonIfAny"/>.</summary>
    public static Table? LoadTableIfAny(string path, params string[] columns) => Exists(path) ? LoadTable(path, columns) : null;

    public static Picture? LoadPicture(string path) => LoadPicture(path, new(float.PositiveInfinity));

    /// <param name="room">The most pixels in which it will be shown.</param>
    public static Picture? LoadPicture(string path, Vector2 room) =>
        Load(path, bytes => Picture.Decode(bytes, room), ".png", ".jpg", ".jpeg");

    private static string TextOf(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    // A published program has the folder beside it; in a checkout it lies a few levels up, shared by all projects.
    private static string? FindFolder()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            string candidate = Path.Combine(folder.FullName, "resources");
            if (Directory.Exists(candidate)) return candidate;
        }
        return null;
    }

    private static Dictionary<string, List<string>> Scan(string folder)
    {
        var found = new Dictionary<string, List<string>>();
        if (!Directory.Exists(folder))
        {
            Log.Warning("The folder of shipped resources is missing.");
            return found;
        }
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            string path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            if (!found.TryAdd(path, [file])) found[path].Add(file);
        }
        if (found.TryGetValue(ListPath, out var list)) LookForMissing(folder, list[0], found.Values.SelectMany(files => files));
        return found;
    }

    private static void LookForMissing(string folder, string list, IEnumerable<string> found)
    {
        foreach (string[] cells in File.ReadLines(list).Select(line => line.Split('\t')))
        {
            string file = Path.Combine(folder, cells[0].Replace('/', Path.DirectorySeparatorChar));
            shippedLengths[file] = long.TryParse(cells[^1], CultureInfo.InvariantCulture, out long length) ? length : null;
        }
        string[] missing = [.. shippedLengths.Keys.Except(found)];
        lacksSome = missing.Length > 0;
        if (lacksSome) Log.Warning($"Of the shipped files {missing.Length} are missing, such as {missing[0]}");
    }
}
