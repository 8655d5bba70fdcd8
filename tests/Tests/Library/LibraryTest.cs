/*
 * Gives the library's tests their common ground: short ways to the loaded library, to the user's
 * own entries and to the files on disk, and helpers that add entries or plant files. Entries are
 * added through the library itself, together with their pictures, whereas Put goes past it, so a
 * planted file is unknown until the library is loaded again. A class that passes false for start
 * has to call Start itself before it uses the library.
 */
namespace Tests.Library;

public abstract class LibraryTest(bool start = true) : ProgramTest(start)
{
    protected const string SkeletonScript = "{0|0|c|0|0|0|0|0|60}{0||e|~000755}";

    protected static FavoritesManager Library => FavoritesManager.Required;

    /// <summary>
    /// Leaves out the samples, so the counts and order in the tests do not depend on them.
    /// </summary>
    protected static LibraryEntry[] Own => [.. Library.entryList.Where(entry => !entry.sample)];

    protected static string[] Names => [.. Own.Select(entry => entry.name)];

    /// <summary>Every file in the library's folders, by its path from there.</summary>
    protected static string[] Files =>
    [
        .. Directory.GetFiles(LibraryFolder.Root, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(LibraryFolder.Root, file).Replace('\\', '/')).Order(StringComparer.Ordinal),
    ];

    protected static ViewLibraryEntry AddView(string name, string script = SkeletonScript, string sex = "male", string scene = "")
    {
        var view = new ViewLibraryEntry(name, script, sex, scene);
        // A refused save fails here at once and not later in the calling test.
        Assert.True(Library.AddElement(view, true, (view.GetThumbPath(), new Picture(4, 4))));
        return view;
    }

    protected static NotecardLibraryEntry AddNotecard(string name)
    {
        var card = new NotecardLibraryEntry(name, "");
        Assert.True(Library.AddElement(card, true, (card.GetTargetImgPath(), new Picture(16, 10)),
            (card.GetThumbPath(), new Picture(4, 4))));
        return card;
    }

    protected static void Put(string file, string text) => SafeFile.Write(Path.Combine(LibraryFolder.Root, file), text);

    /// <summary>Forgets all that is not on disk.</summary>
    protected static void ReadAnew()
    {
        // Unloading comes first, so that nothing still in memory can hide what is missing on disk.
        Library.UnloadLibrary();
        Library.LoadLibrary();
    }
}
