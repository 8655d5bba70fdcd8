/*
 * Loads the cross sections of the current language and answers lookups on them. LanguageChange,
 * which Begin also calls for the first load, has LoadData read the file, build the sections and
 * file their names and words with the app search. Results go out as PemrodAssets whose system says
 * what the id means: for Whole it is the section's name, a text id, and for OneSlice it is the
 * slice's id.
 */
namespace Veltis.Modes;

// The list of the cross sections, and the ways to find one.
public sealed partial class CrossSectionManager : IUnitEntryReader
{
    /// <summary>The type of a tile, and its system for a whole cross section and for one slice.</summary>
    public const string AssetType = "xsection", Whole = "all", OneSlice = "slice";

    private const string ListFile = "Contentful/crossSections/crossSections_";

    private CrossSectionContainer _crossSections = new();

    public static bool doneLoading => instance != null;

    public List<CrossSection> crossSections => _crossSections.sections;

    public int GetNumViews() => crossSections.Count;

    /// <summary>What opens the slice of this id; null when there is none.</summary>
    public CrossSectionObject? FindSlice(string id) => crossSections
        .SelectMany((section, index) => section.slices.Where(slice => slice.id == id)
            .Select(slice => new CrossSectionObject(section, index, slice.num)))
        .FirstOrDefault();

    /// <summary>
    /// The old list goes first, so after a load that fails on a missing file or a bad slice number
    /// the list is empty; the open section is then left as it is.
    /// </summary>
    public void LanguageChange()
    {
        _crossSections = new();
        if (!LoadData()) return;
        // The reload made new objects, so the open section is found again by its id. With none
        // open the result is null, and LeaveCrossSectionMode returns at once because the mode is
        // off.
        currentCrossSection = _crossSections.getCrossSectionByID(currentCrossSection?.id);
        if (currentCrossSection == null) LeaveCrossSectionMode();
        if (IsCrossSectionModeActive()) ContentModes.Changed.Raise();
    }

    /// <summary>
    /// Matches the name without its number: "12. Liver" is compared as "Liver", so a user need not
    /// type the number.
    /// </summary>
    public List<PemrodAsset> Search(string searchVal) =>
    [
        .. from slice in crossSections.SelectMany(section => section.slices)
           let priority = NameMatch.Of(slice.Unnumbered, searchVal)
           where priority != AppSearchPriority.None
           select Hit(slice, priority),
    ];

    /// <summary>
    /// For "pelvis" this takes the sections "pelvis", "pelvis_male" and "pelvis_female", and lists
    /// their slices one by one.
    /// </summary>
    public List<PemrodAsset> GetAssetsForRegion(string region) =>
    [
        .. crossSections.Where(section => section.id == region || section.id == region + "_male" || section.id == region + "_female")
            .SelectMany(section => section.slices).Select(slice => Hit(slice, AppSearchPriority.None)),
    ];

    /// <summary>
    /// The id is the section's name, as in the search entries for Whole. An entry without a name
    /// gives null.
    /// </summary>
    PemrodAsset? IUnitEntryReader.Read(Json entry) =>
        entry["fields"]["name"].Text is { Length: > 0 } name ? new() { type = AssetType, system = Whole, id = name } : null;

    private static PemrodAsset Hit(CrossSectionSlice slice, AppSearchPriority priority) =>
        new() { type = AssetType, system = OneSlice, id = slice.id, priority = priority };

    private static void FileForSearch(string title, string words, string system, string id)
    {
        foreach (string word in FindableJSONFields.SplitWords(words).Prepend(title))
            AppSearchManager.Instance().AddWord(word, AssetType, system, id);
    }

    private bool LoadData()
    {
        string file = ListFile + LocalizationManager.Required.getLanguage();
        try
        {
            var entries = CrossSectionListJSON.CreateFromJSON(Resources.Exists(file) ? Resources.LoadText(file) : null)?.fields.crossSections;
            // The pattern asks for at least one element, so a missing file, unreadable text and an
            // empty list all end in the catch below.
            if (entries is not [_, ..]) throw new FormatException("The file is missing or damaged.");
            _crossSections.sections = [.. entries.Select(entry => new CrossSection(entry.fields))];
            // Both sequences come from the same array in the same order, so Zip joins each section
            // with its own entry, which alone has the associated words.
            foreach (var (entry, section) in entries.Zip(crossSections))
            {
                FileForSearch(LocalizationManager.Text(section.name), entry.fields.associatedWords, Whole, section.name);
                foreach (var (sliceEntry, slice) in entry.fields.slices.Zip(section.slices))
                    FileForSearch(slice.Unnumbered, sliceEntry.fields.associatedWords, OneSlice, slice.id);
            }
            return true;
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The cross sections could not be loaded.\n{fault.Message}\n{file}");
            return false;
        }
    }
}
