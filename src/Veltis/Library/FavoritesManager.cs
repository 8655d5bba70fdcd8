using System.Globalization;
using System.Xml;

namespace Veltis.Library;

/// <summary>
/// The user's library in memory. The disk changes first and the list after it, so the list never shows what was not stored; when the
/// disk refuses, the user is told and the answer is false.
/// </summary>
[MainScenePart]
public sealed partial class FavoritesManager : Singleton<FavoritesManager>
{
    /// <summary>The text that says why an unreadable library shows nothing.</summary>
    public const string UnreadableReason = "library_unreadable_why";

    public const string SortKey = "_viewsSortPreference", ByName = "alpha", ByTime = "time";

    private const int MostFilesNamed = 5;

    private readonly List<LibraryEntry> entries = [];
    private readonly HashSet<string> filesTold = [];
    private int lastOrderingValue = -1, folderWhenRead;

    public static FavoritesManager? Instance => instance;

    /// <summary>In the order in which they are shown.</summary>
    public IReadOnlyList<LibraryEntry> entryList => entries;

    public bool doneLoading { get; private set; }

    /// <summary>The folder could not be read last time, so the list may lack what the user has saved.</summary>
    public bool IsUnreadable { get; private set; }

    public string viewsSortPreference => SortKey;

    public bool IsSortedByName => Preferences.GetString(SortKey) == ByName;

    /// <summary>Raised when the sample tours have been read in a new language.</summary>
    public Signal onSampleToursUpdated { get; } = new();

    /// <summary>Raised when reading the folder has brought something new, such as the work of a second running program.</summary>
    public Signal Reloaded { get; } = new();

    /// <summary>Brings the list in step with the folder. An entry that was there before stays the same object.</summary>
    public void LoadLibrary()
    {
        var before = entries.Select(entry => (entry, entry.name)).ToList();
        folderWhenRead = LibraryFolder.State();
        try
        {
            var unreadable = new List<string>();
            var read = LibraryFolder.ReadEntries(unreadable);
            var known = entries.Where(entry => !entry.sample).ToDictionary(entry => (entry.fileID, entry.GetType()));
            entries.RemoveAll(entry => !entry.sample);
            foreach (var fresh in read)
            {
                var entry = known.GetValueOrDefault((fresh.fileID, fresh.GetType()), fresh);
                (entry.name, entry.creationOrder) = (fresh.name, fresh.creationOrder);
                entries.Add(entry);
                lastOrderingValue = Math.Max(lastOrderingValue, entry.creationOrder);
            }
            IsUnreadable = false;
            TellOfSkipped([.. unreadable.Where(filesTold.Add).Order(StringComparer.Ordinal)]);
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            Log.Warning($"The library could not be read: {fault.Message}");
            if (!IsUnreadable) TellUnreadable();
            IsUnreadable = true;
        }
        Sort();
        doneLoading = true;
        if (!before.SequenceEqual(entries.Select(entry => (entry, entry.name)))) Reloaded.Raise();
    }

    public void UnloadLibrary() => entries.Clear();

    /// <summary>Lists an entry that ships with the program.</summary>
    public void AddSample(LibraryEntry entry)
    {
        (entry.sample, entry.allowRenaming) = (true, false);
        entries.Add(entry);
        Sort();
    }

    /// <param name="pictures">Written before the entry's file, each to its path.</param>
    public bool AddElement(LibraryEntry entry, bool shouldSort = true, params (string Path, Picture? Picture)[] pictures)
    {
        entry.creationOrder = Math.Min(lastOrderingValue, int.MaxValue - 1) + 1;
        bool stored = TryOnDisk("library_not_saved", () => LibraryFolder.Change(entry.fileID!, () =>
        {
            foreach (var (path, picture) in pictures.Where(pair => pair.Picture != null)) SafeFile.Write(path, picture!.EncodePng());
            entry.Save();
        }));
        if (!stored) return false;
        lastOrderingValue = entry.creationOrder;
        entries.Add(entry);
        if (shouldSort) Sort();
        return true;
    }

    /// <summary>
    /// The later entries move up in memory. Their files keep their numbers, which give the same order: a delete thus touches no file but
    /// its own, and cannot undo what a second running program has done to the others.
    /// </summary>
    public bool DeleteElement(LibraryEntry entry)
    {
        if (!TryOnDisk("library_not_deleted", entry.Delete)) return false;
        if (!entries.Remove(entry) || entry.sample) return true;
        foreach (var later in entries.Where(other => !other.sample && other.creationOrder > entry.creationOrder)) later.creationOrder--;
        return true;
    }

    public bool Rename(LibraryEntry entry, string name)
    {
        name = LibraryDocument.Writable(name);
        if (!TryOnDisk("library_not_saved", () => Rewrite(entry, nameof(entry.name), name)))
        {
            // A second running program may have deleted it.
            LoadLibrary();
            return false;
        }
        entry.name = name;
        Sort();
        return true;
    }

    /// <summary>Stores the numbers of the entries that came after this one, a file a frame.</summary>
    public IEnumerator<Wait> ResaveLaterFavorites(int targetNumber)
    {
        const string Running = "_in_process_of_saving_favorites";
        Preferences.SetInt(Running, 1);
        Preferences.SetInt("_currently_saving_favorite", 2);
        // Oldest first, so that the files are in order at every moment.
        foreach (var entry in entries.Where(it => !it.sample && it.creationOrder > targetNumber).OrderBy(it => it.creationOrder).ToList())
        {
            if (!entries.Contains(entry)) continue;
            if (!TryOnDisk("library_not_saved", () => Rewrite(entry, nameof(entry.creationOrder), entry.creationOrder))) break;
            yield return Wait.NextFrame;
        }
        Preferences.SetInt(Running, 0);
    }

    public void Sort()
    {
        if (IsSortedByName) SortByName();
        else SortByCreationOrder();
    }

    public void SortByName() => Arrange(entries.OrderBy(entry => entry.name, StringComparer.CurrentCulture));

    public void SortByCreationOrder() => Arrange(entries.OrderBy(entry => !entry.sample).ThenBy(entry => entry.creationOrder));

    /// <summary>What is on screen stays: each tile holds its own picture.</summary>
    public void UnloadAllThumbs()
    {
        foreach (var entry in entries) entry.thumb = null;
    }

    public static void TellUnreadable() => Tell("library_unreadable", Text(UnreadableReason));

    internal static void TellDamaged(string textID = "library_not_opened") => Tell(textID, Text("library_file_damaged"));

    protected override void Begin()
    {
        ContentLauncher.Required.Opened.Add(this, UnloadAllThumbs);
        StartTask(WaitTilStartup());
        Host.FocusChanged.Add(this, hasFocus =>
        {
            if (hasFocus && doneLoading && LibraryFolder.State() != folderWhenRead) LoadLibrary();
        });
    }

    private static void Rewrite(LibraryEntry entry, string field, object value) =>
        LibraryFolder.Change(entry.fileID!, () => SafeFile.Write(entry.GetPath(), LibraryDocument.Changed(entry.GetPath(), field, value)));

    private static bool TryOnDisk(string failureTextID, Action change)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception fault) when (LibraryFolder.IsFault(fault))
        {
            Log.Warning($"The library could not be changed: {fault.Message}");
            // A second running program may have deleted or damaged it.
            if (fault is XmlException or FileNotFoundException) TellDamaged(failureTextID);
            else Tell(failureTextID, DiskTrouble.Reason(fault, LibraryFolder.Root));
            return false;
        }
    }

    /// <summary>A view that is gone without a word would look as if it had never been saved.</summary>
    private static void TellOfSkipped(string[] files)
    {
        if (files.Length == 0) return;
        string named = string.Join('\n', files.Take(MostFilesNamed)) + (files.Length > MostFilesNamed ? "\n…" : "");
        Tell("library_files_skipped", string.Format(CultureInfo.InvariantCulture, Text("library_files_skipped_why"), named));
    }

    private static void Tell(string textID, string reason) =>
        DialogManager.showAlertWithTitleMessageAndButtons(Text(textID), reason, [Text("ok")]);

    private static string Text(string textID) => LocalizationManager.Text(textID);

    private IEnumerator<Wait> WaitTilStartup()
    {
        yield return Wait.NextFrame;
        LoadLibrary();
    }

    // An id begins with its time, which settles what two running programs gave the same number.
    private void Arrange(IOrderedEnumerable<LibraryEntry> order)
    {
        var sorted = order.ThenBy(entry => entry.fileID, StringComparer.Ordinal).ToList();
        entries.Clear();
        entries.AddRange(sorted);
    }
}
