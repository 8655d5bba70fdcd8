using System.Xml;

namespace Veltis.Library;

/// <summary>
/// The library on disk. An entry is there exactly when its file is: pictures are written before it and deleted after it, and no file
/// is ever written in place. While an entry changes, a locked mark with its id lies in the folder. A mark that nobody has locked was
/// left by a program that died, and the next start clears up what belongs to that id. Nothing else is ever removed, so neither a
/// foreign file nor the half-finished save of a second running program can be taken for a leftover.
/// </summary>
public static class LibraryFolder
{
    private const int MostAttempts = 5;
    private const string MarkEnding = ".changing", UnfinishedEnding = ".tmp", PictureEnding = ".png";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    public static string Root => Path.Combine(Host.UserFolder, "ViewsAndNotecards");
    public static string Thumbs => Path.Combine(Root, "thumbs");
    public static string Images => Path.Combine(Root, "imgs");

    private static string[] Folders => [Root, Thumbs, Images];

    public static string ThumbNameOf(string fileID) => fileID + "_t" + PictureEnding;

    public static string ImageNameOf(string fileID) => fileID + PictureEnding;

    /// <summary>A plain file name, which leads out of its folder on no system.</summary>
    public static bool IsPictureName(string? name) => name != null && name.EndsWith(PictureEnding, StringComparison.Ordinal)
        && name.All(letter => char.IsLetterOrDigit(letter) || letter is '_' or '-' or ' ' or '.');

    /// <summary>Null when it is missing, damaged or has more pixels than what it is for.</summary>
    public static Picture? ReadPicture(string path, long mostPixels)
    {
        try
        {
            return File.Exists(path) ? Picture.Decode(File.ReadAllBytes(path), mostPixels) : null;
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            Log.Warning($"The picture {path} could not be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>What the disk, or a file on it, can do to the library.</summary>
    public static bool IsFault(Exception fault) => SafeFile.IsDiskFault(fault) || fault is XmlException;

    /// <summary>Every entry that can be read. What cannot is named in the log and stays where it is.</summary>
    /// <param name="unreadable">Gets the names of the files that ought to hold an entry.</param>
    /// <exception cref="IOException">The folder itself cannot be read.</exception>
    public static List<LibraryEntry> ReadEntries(ICollection<string> unreadable)
    {
        foreach (string folder in Folders) Directory.CreateDirectory(folder);
        foreach (string mark in Directory.GetFiles(Root, "*" + MarkEnding)) ClearUpIfAbandoned(mark);
        var kinds = Parts.All<LibraryKindAttribute>().ToDictionary(kind => kind.Mark.Key);
        return [.. new DirectoryInfo(Root).GetFiles().Select(file => Read(file, kinds, unreadable)).OfType<LibraryEntry>()];
    }

    /// <summary>Another number as soon as an entry's file has come, gone or changed.</summary>
    public static int State()
    {
        var state = new HashCode();
        try
        {
            foreach (var file in new DirectoryInfo(Root).EnumerateFiles()) state.Add((file.Name, file.Length, file.LastWriteTimeUtc));
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            return 0;
        }
        return state.ToHashCode();
    }

    /// <summary>Runs what writes or deletes the files of one entry. However it ends, no picture stays without its entry.</summary>
    public static void Change(string fileID, Action change)
    {
        Directory.CreateDirectory(Root);
        using var mark = Mark(fileID);
        try
        {
            change();
        }
        finally
        {
            DropLonePictures(fileID);
        }
    }

    private static FileStream Mark(string fileID)
    {
        for (int attempt = 1; ; attempt++)
        {
            string path = Path.Combine(Root, $"{fileID}.{Guid.NewGuid():N}{MarkEnding}");
            try
            {
                return Lock(path, FileMode.CreateNew);
            }
            catch (IOException) when (attempt < MostAttempts && File.Exists(path))
            {
                // Between its making and its locking, a program that just starts has taken the mark for an abandoned one. It clears
                // up after this id now, and must be through with that before anything new is written.
                SpinWait.SpinUntil(() => !File.Exists(path), Patience);
            }
        }
    }

    private static FileStream Lock(string mark, FileMode mode) =>
        new(mark, mode, FileAccess.Write, FileShare.None, bufferSize: 0, FileOptions.DeleteOnClose);

    private static LibraryEntry? Read(
        FileInfo file, Dictionary<string, Part<LibraryKindAttribute>> kinds, ICollection<string> unreadable)
    {
        if (file.Extension is MarkEnding or UnfinishedEnding || file.Name.Contains(".DS_Store")) return null;
        try
        {
            if (!kinds.TryGetValue(file.Extension, out var kind)) throw new XmlException("No kind of entry has this ending.");
            // Not even opened: a pipe has no length either, and would never answer.
            if (file.Length == 0) throw new XmlException("It is empty.");
            var entry = kind.Create<LibraryEntry>();
            LibraryDocument.Read(file.FullName, entry);
            entry.BindToFile(Path.GetFileNameWithoutExtension(file.Name));
            return entry;
        }
        catch (Exception fault) when (IsFault(fault))
        {
            Log.Warning($"The library file {file.Name} is skipped: {fault.Message}");
            // Another program may just have deleted it.
            if (kinds.ContainsKey(file.Extension) && File.Exists(file.FullName)) unreadable.Add(file.Name);
            return null;
        }
    }

    private static void ClearUpIfAbandoned(string path)
    {
        string idAndNumber = Path.GetFileNameWithoutExtension(path), id = Path.GetFileNameWithoutExtension(idAndNumber);
        if (!Guid.TryParseExact(Path.GetExtension(idAndNumber).TrimStart('.'), "N", out _)) return;
        try
        {
            // The mark goes last, so that dying here too leaves the work to the start after this one.
            using var mark = Lock(path, FileMode.Open);
            string[] beginnings = [id + ".", ThumbNameOf(id) + "."];
            foreach (string file in Folders.SelectMany(folder => Directory.GetFiles(folder, "*" + UnfinishedEnding)))
            {
                if (beginnings.Any(beginning => Path.GetFileName(file).StartsWith(beginning, StringComparison.Ordinal))) File.Delete(file);
            }
            DropLonePictures(id);
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            Log.Message($"The library entry {id} is being changed by another program.");
        }
    }

    /// <summary>Only pictures that bear the id itself: a file that names those of another entry must not take them along.</summary>
    private static void DropLonePictures(string id)
    {
        if (Parts.All<LibraryKindAttribute>().Any(kind => File.Exists(Path.Combine(Root, id + kind.Mark.Key)))) return;
        foreach (string picture in (string[])[Path.Combine(Thumbs, ThumbNameOf(id)), Path.Combine(Images, ImageNameOf(id))])
        {
            if (File.Exists(picture)) File.Delete(picture);
        }
    }
}
