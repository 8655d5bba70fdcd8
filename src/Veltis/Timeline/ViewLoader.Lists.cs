namespace Veltis.Timeline;

// The predefined views of the current language.
public sealed partial class ViewLoader : IUnitEntryReader
{
    /// <summary>The type of a search hit or a bucket's item that stands for a view.</summary>
    public const string AssetType = "view";

    private const string ListPath = "Contentful/quickviews/quickviews_";

    private static readonly string[] SystemKeys =
    [
        "skeletal", "digestive", "circulatory", "nervous", "muscular", "reproductive", "respiratory", "urinary", "lymphatic", "endocrine",
        "regional", "microanatomy", "cadaver",
    ];

    private static readonly string[] LabKeys =
        ["lab_pulmonary_circulation", "lab_eye_ear", "lab_respiratory", "lab_digestion", "lab_skull_bones", "lab_brain"];

    private TaskHandle? loading;

    /// <summary>The views of each list, in their order.</summary>
    public OrderedDictionary<string, List<QuickviewObject>> viewList { get; } =
        new(SystemKeys.Concat(LabKeys).Select(key => KeyValuePair.Create(key, new List<QuickviewObject>())));

    public Dictionary<string, QuickviewObject> viewsByID { get; } = [];
    public Dictionary<string, string> viewIDsByContentfulEntryIDs { get; } = [];

    /// <summary>By the muscle's structure id. They outlast a change of language.</summary>
    public Dictionary<string, MuscleView> iapMuscleViews { get; } = [];

    /// <summary>False until the lists of the current language are there.</summary>
    public bool doneLoading { get; private set; }

    /// <summary>Raised whenever the lists have been read: whoever holds a view fetches it again.</summary>
    public Signal onLoaded { get; } = new();

    public void LanguageChange()
    {
        doneLoading = false;
        foreach (var views in viewList.Values) views.Clear();
        viewsByID.Clear();
        viewIDsByContentfulEntryIDs.Clear();
        loading?.Stop();
        loading = StartTask(InitializeViewFiles());
    }

    /// <summary>A file that is missing or damaged adds nothing.</summary>
    /// <param name="systemOverride">The list that all its views go to; with "" each names its own.</param>
    public void readJSONQuickviews(string fileName, string systemOverride = "")
    {
        foreach (var record in new QuickviewListJSON(Resources.LoadJsonIfAny(fileName)).fields.quickviews)
        {
            var fields = record.fields;
            string system = systemOverride != "" ? systemOverride : fields.system;
            LocalizationManager.Required.SetViewName(system, fields.id, fields.name);
            Add(system, new(fields.timeline, fields.id, fields.name)
            {
                scene = fields.scene,
                gender = fields.gender,
                labActivity = fields.system.StartsWith("lab_", StringComparison.Ordinal),
                associatedWords = fields.SearchWords,
                associatedStructures = [.. fields.getAssociatedStructureContentfulEntryIDs().Select(StructureOf).OfType<string>()],
            });
            if (record.getContentfulEntryID() is { } entryID) viewIDsByContentfulEntryIDs.TryAdd(entryID, fields.id);
        }
    }

    public QuickviewObject? GetQuickviewObjectByContentfulEntryID(string entryID) =>
        viewIDsByContentfulEntryIDs.TryGetValue(entryID, out string? id) ? viewsByID.GetValueOrDefault(id) : null;

    /// <summary>-1 for a view that is in no list, as one of another language is.</summary>
    public int GetViewIndex(QuickviewObject view) =>
        viewList.GetValueOrDefault(view.System)?.FindIndex(listed => ReferenceEquals(listed, view)) ?? -1;

    /// <summary>By name, without the number that may lead it.</summary>
    public List<PemrodAsset> Search(string searchVal) =>
    [
        .. from view in viewList.Values.SelectMany(views => views)
           let priority = MatchOfName(view.name, searchVal)
           where priority != AppSearchPriority.None
           select Hit(view.System, view.id, priority),
    ];

    public static AppSearchPriority MatchOfName(string name, string searchVal) => NameMatch.Of(Unnumbered(name), searchVal);

    public List<PemrodAsset> GetAssetsForSystem(string system) =>
        [.. (viewList.GetValueOrDefault(system) ?? []).Select(view => Hit(system, view.id))];

    PemrodAsset? IUnitEntryReader.Read(Json entry) =>
        new QuickviewJSON(entry).fields is { id.Length: > 0 } view ? Hit(view.system, view.id) : null;

    protected override void Wake() => UnitLoader.Route("quickview", this);

    protected override void Begin()
    {
        LocalizationManager.Required.languageChanging.Add(this, _ => doneLoading = false);
        LocalizationManager.Required.languageChangeEvent.Add(this, LanguageChange);
        LanguageChange();
    }

    private static PemrodAsset Hit(string system, string id, AppSearchPriority priority = AppSearchPriority.None) =>
        new() { type = AssetType, system = system, id = id, priority = priority };

    private static string Unnumbered(string name)
    {
        if (name.IndexOf('.') is < 0 or > 3 || name.Length < 2) return name;
        string rest = name[2..].Trim();
        return rest.StartsWith('.') ? rest[1..].Trim() : rest;
    }

    private static string? StructureOf(string entryID)
    {
        if (StructureManager.getStructureJSONByEntryID(entryID) is { } record) return record.fields.objectId;
        Log.Error($"Something went wrong when assigning associated structure for quickview.\nNo structure has the entry id {entryID}.");
        return null;
    }

    private IEnumerator<Wait> InitializeViewFiles()
    {
        yield return Wait.Until(() => StructureManager.doneLoading);
        string language = LocalizationManager.Required.getLanguage();
        foreach (string key in SystemKeys) readJSONQuickviews($"{ListPath}{key}_{language}");
        foreach (string key in LabKeys) readJSONQuickviews($"{ListPath}{key}_{language}", key);
        doneLoading = true;
        onLoaded.Raise();
    }

    /// <summary>
    /// A second view of one id keeps its place in its list, by which the thumbnails are numbered; the id stays the first's.
    /// </summary>
    private void Add(string system, QuickviewObject view)
    {
        viewList.TryAdd(system, []);
        view = view with { category = QuickviewObject.CategoryPrefix + system, index = viewList[system].Count };
        viewList[system].Add(view);
        viewsByID.TryAdd(view.id, view);
    }
}
