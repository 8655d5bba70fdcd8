namespace Veltis.Modes;

// The records of all views of the kind, and the search among them.
public abstract partial class LandmarkViews<TSelf, TView>
{
    /// <summary>A shorter query would find half of all landmarks.</summary>
    private const int LeastLetters = 3;

    private const AppSearchPriority ByLatin = AppSearchPriority.LatinSomewhere | AppSearchPriority.LatinBeginning;

    /// <summary>For the search, by structure id: what the structure is called, and all that its rows say in one text.</summary>
    private readonly Dictionary<string, (Wording Place, string Rows)> readings = [];

    private TaskHandle? loading;

    /// <summary>By structure id. A structure whose file is missing or damaged has no view.</summary>
    public OrderedDictionary<string, TView> allViews { get; private set; } = [];

    public IEnumerable<KeyValuePair<string, IReadOnlyList<TableDataRecord>>> allTableData =>
        allViews.Select(view => KeyValuePair.Create(view.Key, view.Value.fields.Rows));

    /// <summary>Null for a structure without a view, or an index outside its rows.</summary>
    public TableDataRecord? RowOf(string id, int index) => allViews.GetValueOrDefault(id)?.fields.Rows.ElementAtOrDefault(index);

    public string GetLandmarkName(string id, int index) => RowOf(id, index)?.name ?? "";

    public string GetLandmarkLatin(string id, int index) => RowOf(id, index)?.latin ?? "";

    public Color GetLandmarkColor(string id, int index) => RowOf(id, index)?.color ?? Color.Black;

    public void LanguageChange()
    {
        loading?.Stop();
        loading = StartTask(LoadAllData());
    }

    /// <summary>A landmark that is selected meanwhile stays so, and is named anew.</summary>
    public IEnumerator<Wait> LoadAllData()
    {
        yield return Wait.Until(() => StructureManager.doneLoading);
        allViews = [];
        readings.Clear();
        foreach (var (id, structure) in StructureManager.structureList)
        {
            if (kind.LinkOf(structure.fields)?.getLinkEntryID() is { Length: > 0 } entryID && ReadView(entryID) is { } view)
                allViews[id] = view;
        }
        if (!IsOn) yield break;
        currentView = allViews.GetValueOrDefault(landmarkViewID) ?? currentView;
        InfoBox.Required.UpdateAfterSelectionChange();
    }

    /// <summary>A hit for each row whose name or Latin name holds the query, or says the same, in the order of the tables.</summary>
    public List<PemrodAsset> Search(string searchVal)
    {
        List<PemrodAsset> hits = [];
        var question = Question.Of(searchVal);
        foreach (var (id, rows) in allTableData)
        {
            // Most views say nothing of a query, and one text shows that sooner than all their rows do.
            var (place, text) = Read(id, rows);
            if (!text.Contains(searchVal, StringComparison.OrdinalIgnoreCase) && !question.Words.Any(word => word.MayBeIn(text))) continue;
            foreach (var (index, row) in rows.Index())
            {
                var priority = PriorityOf(row.name, row.latin, searchVal);
                if ((priority & ByLatin) == 0 && question.Words.Any(row.Wording.Says))
                    priority = (AppSearchPriority)Math.Max((int)priority, (int)PriorityOf(row.Wording, place, question));
                if (priority != AppSearchPriority.None) hits.Add(Hit(id, $"{index}", priority));
            }
        }
        return hits;
    }

    protected abstract TView Parse(Json file);

    /// <summary>The id of the record of an object, which may be a close-up's copy.</summary>
    protected static string RecordIDOf(SceneObject obj) => guiMenu.Required.RecordIDOf(obj.Name);

    private static AppSearchPriority PriorityOf(string name, string latin, string query) =>
        (NameMatch.Of(name, query), NameMatch.Of(latin, query)) switch
        {
            (not AppSearchPriority.None and var byName, _) => byName,
            (_, AppSearchPriority.None) => AppSearchPriority.None,
            (_, AppSearchPriority.AssetNameSomewhere) => AppSearchPriority.LatinSomewhere,
            _ => AppSearchPriority.LatinBeginning,
        };

    private static AppSearchPriority PriorityOf(Wording landmark, Wording structure, Question question) =>
        landmark.CompareWith(question) is { Surplus: 0 } ? AppSearchPriority.AssetNameMatching
        : landmark.SaysOn(structure, question) ? AppSearchPriority.WordSomewhere
        : AppSearchPriority.None;

    private PemrodAsset Hit(string id, string system, AppSearchPriority priority) =>
        new() { type = kind.HitType, id = id, system = system, priority = priority | AppSearchPriority.Landmark };

    /// <summary>The views of the structures that the query names, and the rows: each once, not for each side and sex.</summary>
    private IEnumerable<PemrodAsset> SearchForList(string query)
    {
        if (query.Length < LeastLetters && !LocalizationManager.Required.UsingAsianLanguage()) return [];
        var views = allViews.Keys.Where(id => StructureManager.GetStructureName(id)!.Contains(query, StringComparison.OrdinalIgnoreCase))
            .Select(id => Hit(id, kind.HitType, AppSearchPriority.AssetNameBeginning));
        return views.Concat(Search(query))
            .OrderBy(hit => GenderController.Required.IsObjectsGenderMismatchedWithCurrentGender(hit.id!))
            .DistinctBy(hit => int.TryParse(hit.system, out int row) ? GetLandmarkName(hit.id!, row) : allViews[hit.id!].fields.id);
    }

    private (Wording Place, string Rows) Read(string id, IReadOnlyList<TableDataRecord> rows) =>
        readings.TryGetValue(id, out var reading) ? reading : readings[id] = (
            Wording.Of([StructureManager.GetStructureName(id) ?? ""]),
            string.Join('|', rows.SelectMany(row => (string[])[row.name, row.latin, row.Wording.Text])));

    private TView? ReadView(string entryID)
    {
        string path = $"Contentful/{kind.Folder}/{entryID}_{LocalizationManager.Required.getLanguage()}";
        if (Resources.LoadText(path) is not { } text) return null;
        if (Json.Parse(text.Replace(kind.Prefix, "")) is { } file && Parse(file) is { fields.timeline: not "" } view) return view;
        Resources.ReportFault($"Unable to load landmarks.\n{path} is damaged.");
        return null;
    }
}
