/*
 * Writes definitions, disease records, muscle details and landmark views as files named by entry
 * id. A run first fetches an index of the entries of a content type, then reads the saved
 * structures file for the ids linked under a key, and saves the entry for each id. An id that the
 * index lacks throws, and the files written before it stay. Landmark views take more steps before
 * they are saved: their landmarks, with Latin names and pronunciations, and for one kind the names
 * of colour maps, are put into them.
 */
namespace ContentService.Downloads;

// One file for each entry that the saved structure records link, so those must be downloaded first.
public sealed partial class ContentfulDownloader
{
    /// <summary>The definition that the program shows for a structure without one. No structure links it.</summary>
    public const string DefaultDefinitionID = "40MhjAkBnWYu4mmI4WU04G";

    private const string Definition = "definition";

    /// <summary>
    /// The link key is given apart from the type because it does not follow from it: structures
    /// link a bony view as "landmarkView", though its content type is "bonyLandmarkView".
    /// </summary>
    private static readonly LandmarkKind Bony = new("bonyLandmark", "landmarkView", HasDefinitions: false, HasMaps: false);
    private static readonly LandmarkKind Dental = new("dentalLandmark", "dentalLandmarkView", HasDefinitions: true, HasMaps: false);
    /// <summary>
    /// Structures link this view under "genericLandmark", which is also the landmark's own content
    /// type; the view's is "genericLandmarkView".
    /// </summary>
    private static readonly LandmarkKind Generic = new("genericLandmark", "genericLandmark", HasDefinitions: true, HasMaps: true);

    public Task<bool> DownloadDefinitionsButton() => DownloadAllDefinitions();

    public Task<bool> DownloadAllDefinitions() => Logged("DownloadAllDefinitions", DownloadAllDefinitionsCombineLanguages);

    public Task<bool> DownloadAllDefinitionsCombineLanguages() => Logged("DownloadAllDefinitionsCombineLanguages", async () =>
    {
        var definitions = await RequiredIndex(Definition, Entry.AllLocales);
        // The English structures alone decide which definitions are saved. The entries are asked
        // for in all locales, so the file names carry none.
        if (LoadStructures(English) is not { } structures)
            return false;
        // The default definition is picked from the index's own keys, so its absence there passes
        // silently, whereas a linked id that is absent throws. If a structure links it too, it is
        // written twice with the same content.
        SaveDefinitions(IdsLinkedAs(Definition, structures).Concat(definitions.Keys.Where(id => id == DefaultDefinitionID)), definitions);
        return true;
    });

    /// <summary>
    /// Here the ids come from the structures of the given language, and the default definition is
    /// saved only if one of them links it.
    /// </summary>
    public Task<bool> DownloadAllDefinitionsForLocale(string locale) => Logged($"DownloadAllDefinitionsForLocale: {locale}", async () =>
        ForEachLinked(Definition, locale, await RequiredIndex(Definition, locale), (id, entry) =>
            Save($"definitions/{id}_{locale}.txt", entry.ToString(), saveToDataPath: true)));

    public Task<bool> DownloadNIHDiseasesButton() => DownloadAllNIHDiseases();

    public Task<bool> DownloadAllNIHDiseases() => ForAllLocales(DownloadAllNIHDiseasesForLocale);

    /// <summary>
    /// The key in the structures is the plural "nihDiseases", the content type the singular
    /// "nihDisease".
    /// </summary>
    public Task<bool> DownloadAllNIHDiseasesForLocale(string locale) => Logged($"DownloadAllNIHDiseasesForLocale: {locale}", async () =>
        ForEachLinked("nihDiseases", locale, await RequiredIndex("nihDisease", locale), (id, entry) =>
            SaveFinalized($"nih/{id}_{locale}.txt", entry)));

    public Task<bool> DownloadMuscleDetailsButton() => DownloadAllMuscleDetails();

    /// <summary>
    /// Fetched in English only, hence no language in the file name.
    /// </summary>
    public Task<bool> DownloadAllMuscleDetails() => Logged("DownloadAllMuscleDetails", async () =>
        ForEachLinked("muscleDetailsView", English, await RequiredIndex("muscleDetailsView", English), (id, entry) =>
            SaveFinalized($"muscleDetailsViews/{id}.txt", entry)));

    public Task<bool> DownloadBonyLandmarkViewsButton() => DownloadAllBonyLandmarkViews();

    public Task<bool> DownloadAllBonyLandmarkViews() => ForAllLocales(DownloadAllBonyLandmarkViewsForLocale);

    public Task<bool> DownloadAllBonyLandmarkViewsForLocale(string locale) =>
        Logged($"DownloadAllBonyLandmarkViewsForLocale: {locale}", () => DownloadLandmarkViews(Bony, locale));

    public Task<bool> DownloadDentalLandmarkViewsButton() => DownloadAllDentalLandmarkViews();

    public Task<bool> DownloadAllDentalLandmarkViews() => ForAllLocales(DownloadAllDentalLandmarkViewsForLocale);

    public Task<bool> DownloadAllDentalLandmarkViewsForLocale(string locale) =>
        Logged($"DownloadAllDentalLandmarkViewsForLocale: {locale}", () => DownloadLandmarkViews(Dental, locale));

    public Task<bool> DownloadGenericLandmarkViewsButton() => DownloadAllGenericLandmarkViews();

    public Task<bool> DownloadAllGenericLandmarkViews() => ForAllLocales(DownloadAllGenericLandmarkViewsForLocale);

    public Task<bool> DownloadAllGenericLandmarkViewsForLocale(string locale) =>
        Logged($"DownloadAllGenericLandmarkViewsForLocale: {locale}", () => DownloadLandmarkViews(Generic, locale));

    /// <summary>
    /// Load gives empty text for a file that is not there, which becomes null here and makes the
    /// callers return false. Text that does not parse throws instead, so a damaged file is not
    /// taken for a missing one.
    /// </summary>
    private Json? LoadStructures(string locale) => Load(StructuresPath(locale)) is { Length: > 0 } text
        ? Json.Parse(text) ?? throw new DownloadFailure($"{StructuresPath(locale)} is damaged.")
        : null;

    /// <summary>False without a structures file.</summary>
    private bool ForEachLinked(string key, string locale, IReadOnlyDictionary<string, Json> entries, Action<string, Json> save)
    {
        if (LoadStructures(locale) is not { } structures)
            return false;
        // The id becomes part of a path, so PlainName throws on one such as "a/b" before anything
        // is saved for it.
        foreach (string id in IdsLinkedAs(key, structures))
            save(PlainName(id), Linked(id, entries));
        return true;
    }

    /// <summary>
    /// The markers are cut out by exact text, each with the comma after it, so the JSON must be
    /// compact: {"type":"Link","linkType":"Entry","id":"x"} becomes {"id":"x"}.
    /// </summary>
    private void SaveFinalized(string path, Json entry) => Save(path, FinalizeJSONString(entry.ToString()), saveToDataPath: true);

    /// <summary>
    /// This text is not finalized, so links in it keep their markers. Landmark runs for several
    /// languages write the same files again, with the same content, as their index also covers all
    /// locales.
    /// </summary>
    private void SaveDefinitions(IEnumerable<string> ids, IReadOnlyDictionary<string, Json> definitions)
    {
        foreach (string id in ids)
            Save($"definitions/{PlainName(id)}.txt", Linked(id, definitions).ToString(), saveToDataPath: true);
    }

    private async Task<bool> DownloadLandmarkViews(LandmarkKind kind, string locale)
    {
        var views = await RequiredIndex(kind.ViewType, locale);
        // This must come before the search for definitions below: until the landmarks themselves
        // stand in "nodes", a view holds only links to them, and the definitions that they link
        // would not be found.
        Inline(views.Values, "nodes", await FetchLandmarks(kind.LandmarkType, locale));
        // Maps are fetched for all views in the index, also for those that no structure links, so
        // a map that fails there stops the run too.
        if (kind.HasMaps)
            foreach (Json view in views.Values)
                await FetchMaps(view["fields"]["rainbowMaps"], $"{kind.Folder}/rainbowMaps/", locale);

        var definitions = kind.HasDefinitions ? await RequiredIndex(Definition, Entry.AllLocales) : null;
        return ForEachLinked(kind.LinkKey, locale, views, (id, view) =>
        {
            SaveFinalized($"{kind.Folder}/{id}_{locale}.txt", view);
            if (definitions != null)
                SaveDefinitions(IdsLinkedAs(Definition, view), definitions);
        });
    }

    private async Task<OrderedDictionary<string, Json>> FetchLandmarks(string contentType, string locale)
    {
        var landmarks = await RequiredIndex(contentType, locale);
        // Latin names and pronunciations are taken in English whatever the language of the
        // landmarks. An id missing from either index throws, and no landmarks are returned.
        var latinNames = await RequiredIndex("latinName", English);
        var pronunciations = await RequiredIndex("pronunciationFile", English);
        foreach (Json landmark in landmarks.Values)
        {
            InlineText(landmark, "latinName", latinNames, "name", id => throw new DownloadFailure($"Missing Latin ID: {id}"));
            InlineText(landmark, "pronunciation", pronunciations, "id", id => throw new DownloadFailure($"Missing Pronunciation ID: {id}"));
        }
        return landmarks;
    }

    /// <summary>
    /// Puts the file name of each map in place of its link. The picture itself is stored only by
    /// the English run, so a run for another language writes names alone.
    /// </summary>
    private async Task FetchMaps(Json maps, string folder, string locale)
    {
        for (int i = 0; i < maps.Items.Count; i++)
            maps[i] = await GetAndDownloadAsset(IdOf(maps[i]), locale, folder, AssetType.Texture)
                ?? throw new DownloadFailure($"The colour map \"{IdOf(maps[i])}\" could not be fetched.");
    }

    /// <summary><paramref name="LinkKey"/> is the field by which a structure links a view of this kind.</summary>
    private sealed record LandmarkKind(string LandmarkType, string LinkKey, bool HasDefinitions, bool HasMaps)
    {
        /// <summary>
        /// "bonyLandmark" gives the content type "bonyLandmarkView" and the folder
        /// "bonyLandmarkViews", so a new kind must follow the same naming in the service.
        /// </summary>
        public string ViewType => LandmarkType + "View";
        public string Folder => LandmarkType + "Views";
    }
}
