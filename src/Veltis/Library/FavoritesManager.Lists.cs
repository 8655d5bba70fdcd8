/*
 * Answers questions about the library's entries: which one bears a name or file ID, which names
 * are free, and which entries belong on a shelf or match a search. Lists for display are built as
 * PemrodAsset hits through Hit, whose id is the entry's index in entries. Such a hit therefore
 * goes stale once entries are added before it, removed or reordered.
 */
using System.Globalization;

namespace Veltis.Library;

// What can be asked of the list. A hit names its entry by its place in the list at that moment.
public sealed partial class FavoritesManager
{
    public const string FavoriteHit = "favorite", NotecardHit = "notecard", TourHit = "tour", TourCreationHit = "tourcreation";

    private const string ViewNameID = "saved_view", NotecardNameID = "notecard";

    /// <summary>How many entries can become stops of a tour.</summary>
    public int NumViews() => entries.Count(entry => entry.IsView);

    public LibraryEntry? GetEntryWithFileID(string id) => entries.Find(entry => entry.fileID == id);

    /// <param name="kind">Null for an entry of any kind.</param>
    public LibraryEntry? GetElementNamed(string name, Type? kind = null) =>
        entries.Find(entry => entry.name == name && (kind == null || entry.GetType() == kind));

    public bool IsTaken(string name) => GetElementNamed(name) != null;

    /// <summary>
    /// Tries the bare name, then counts up from 1 to the first free number, so gaps are filled:
    /// with "View" and "View 2" taken, the result is "View 1". With a kind given, only entries of
    /// exactly that type count, and the name may still belong to an entry of another.
    /// </summary>
    public string GetNextAvailableName(string baseName, Type? kind = null)
    {
        string name = baseName;
        for (int number = 1; GetElementNamed(name, kind) != null; number++) name = FormattableString.Invariant($"{baseName} {number}");
        return name;
    }

    public string GetNextViewName() => GetNextAvailableName(Text(ViewNameID));

    public List<PemrodAsset> GetFavoriteAssets() => HitsOn(LibraryShelf.Favorites);

    public List<PemrodAsset> GetNotecardAssets() => HitsOn(LibraryShelf.Notecards);

    public List<PemrodAsset> GetTourAssets() => HitsOn(LibraryShelf.Tours);

    /// <summary>
    /// The index is taken before filtering, so the id is the place in the whole list, not among the
    /// views.
    /// </summary>
    public List<PemrodAsset> GetTourCreationAssets() =>
        [.. entries.Index().Where(pair => pair.Item.IsView).Select(pair => Hit(pair.Index, TourCreationHit))];

    /// <summary>Entries that still bear a default name are not found.</summary>
    public List<PemrodAsset> Search(string searchVal)
    {
        string[] defaultNames = [Text(NotecardNameID), Text(ViewNameID)];
        List<PemrodAsset> hits = [];
        foreach (var (place, entry) in entries.Index())
        {
            var priority = NameMatch.Of(entry.name, searchVal);
            // Contains also catches the numbered names from GetNextAvailableName, and any longer
            // name with a default name inside it.
            if (priority == AppSearchPriority.None || defaultNames.Any(entry.name.Contains)) continue;
            hits.Add(Hit(place, TypeOf(entry.Shelf), priority));
        }
        return hits;
    }

    private static string TypeOf(LibraryShelf shelf) => shelf switch
    {
        LibraryShelf.Notecards => NotecardHit,
        LibraryShelf.Tours => TourHit,
        _ => FavoriteHit,
    };

    /// <summary>
    /// The fourth entry gets the id "3". Hits that don't come from a search keep the priority None.
    /// </summary>
    private static PemrodAsset Hit(int place, string type, AppSearchPriority priority = AppSearchPriority.None) =>
        new() { type = type, system = "", id = place.ToString(CultureInfo.InvariantCulture), priority = priority };

    /// <summary>
    /// Yields an empty list until doneLoading is set.
    /// </summary>
    private List<PemrodAsset> HitsOn(LibraryShelf shelf) =>
        [.. entries.Index().Where(pair => doneLoading && pair.Item.Shelf == shelf).Select(pair => Hit(pair.Index, TypeOf(shelf)))];
}
