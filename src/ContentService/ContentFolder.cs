using System.Text;

namespace ContentService;

/// <summary>A folder of content files. Paths are relative to it, with "/" between their parts.</summary>
public class ContentFolder(string root)
{
    /// <summary>The copies that the running program fetches, which never replace the shipped files.</summary>
    public static ContentFolder Storage => new(Path.Combine(Host.UserFolder, "Contentful"));

    public static ContentFolder Shipped => new(Path.Combine(Resources.Folder, "Contentful"));

    /// <summary>Whether a name from outside can stand for a file without leading anywhere else.</summary>
    public static bool IsPlainName(string name) =>
        name is not ("" or "." or "..") && !name.Any(c => c is '/' or '\\' or ':' || char.IsControl(c));

    /// <summary>Null when there is no such file.</summary>
    public string? ReadText(string path) => ReadChecked(Checked(path)) is { } bytes ? Encoding.UTF8.GetString(bytes) : null;

    /// <summary>No-break spaces become plain ones; the program puts its own where a language needs them.</summary>
    public void WriteText(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text.Replace('\u00A0', ' ')));

    /// <summary>The old file stays until the new one is whole.</summary>
    public void Write(string path, byte[] bytes) => WriteChecked(Checked(path), bytes);

    protected virtual byte[]? ReadChecked(string path) =>
        Path.Combine(root, path) is var file && File.Exists(file) ? File.ReadAllBytes(file) : null;

    protected virtual void WriteChecked(string path, byte[] bytes) => SafeFile.Write(Path.Combine(root, path), bytes);

    private static string Checked(string path) =>
        path.Split('/').All(IsPlainName) ? path : throw new IOException($"\"{path}\" is no path inside the content folder.");
}
