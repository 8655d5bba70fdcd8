namespace Veltis.Search;

/// <summary>The panel in which the user types a structure's name and picks it. The body takes no gestures while it is on screen.</summary>
public sealed partial class AnatomySearchScreen : SlidingScreen<AnatomySearchScreen>
{
    private List<AnatomySearchResult> currentResults = [];
    private TaskHandle? pendingSearch;
    private string lastQuery = "";

    /// <summary>The hits on show, best first.</summary>
    public IReadOnlyList<AnatomySearchResult> Hits => currentResults;

    protected override string BackButtonID => "anatomy_search";

    /// <summary>What is typed, with what an input method has not finished yet.</summary>
    private string Query => inputField.Draft.Trim();

    public static bool QueryChange(string newQuery, string oldQuery) => newQuery != oldQuery && newQuery != "";

    public static void Report(string action, string? label = null) => PemrodAnalyticsWrapper.doEventHit("Anatomy Search aka Index", action, label);

    public void CloseOnCancel()
    {
        Report("Cancel search");
        Close();
    }

    public void ClearButton()
    {
        inputField.Text = "";
        inputField.Select();
        Report("Clear search results");
    }

    public void Refresh()
    {
        if (IsOpen() && Query != "") PerformSearch();
    }

    public void OnQueryWasChanged(string newQuery)
    {
        clearButton.SetActive(newQuery != "");
        filter.Object.SetActive(newQuery != "");
        hint.SetActive(newQuery == "");
        summary.SetActive(newQuery != "");
        if (QueryChange(newQuery.Trim(), lastQuery.Trim()))
        {
            PerformSearch();
            lastQuery = newQuery;
        }
        else if (newQuery.Trim() == "")
        {
            filter.UpdateAvailableFilters([]);
            ClearSearchResults(fromClose: false);
        }
    }

    public void PerformSearch()
    {
        pendingSearch?.Stop();
        pendingSearch = StartTask(AnatomySearch.Instance.PerformSearchTask(Query, filters: null));
    }

    public void FinishPerformSearch(List<AnatomySearchResult> results, List<string> availableFilters)
    {
        (pendingSearch, lastQuery) = (null, "");

        // Half a syllable matches nothing; emptying the list for it would make it flicker at every other key.
        if (results.Count == 0 && inputField.IsComposing) return;
        filter.UpdateAvailableFilters(availableFilters);
        PopulateResults(results);
    }

    public void UpdateSearchWithFilters()
    {
        if (Query != "") PopulateResults(AnatomySearch.Instance.UpdateSearchResultsWithFilters(filter.GetActiveFilters()));
    }

    public void PopulateResults(List<AnatomySearchResult> results)
    {
        (currentResults, markedIndex) = (results, 0);
        list.Show(results.Count);
        bool isInCloseUp = guiMenu.Required.GetCurrExtraScene() != "";
        nothingFound.SetActive(results.Count == 0 && Query != "" && !isInCloseUp);
        nothingInCloseUp.SetActive(results.Count == 0 && Query != "" && isInCloseUp);
        UpdateSummary();
    }

    /// <summary>Closing keeps the hits and drops only their rows.</summary>
    public void ClearSearchResults(bool fromClose)
    {
        pendingSearch?.Stop();
        (pendingSearch, lastQuery) = (null, "");
        if (fromClose) list.Show(0);
        else PopulateResults([]);
    }

    protected override void Opening()
    {
        shield.SetActive(false);
        UpdateFromRotation();
        inputField.Activate();
        Refresh();
    }

    protected override void Closing()
    {
        inputField.Deactivate();
        // The second half of a double click must not choose the row that has slid under the pointer.
        shield.SetActive(true);
    }

    protected override void Closed() => ClearSearchResults(fromClose: true);

    protected override void GoBack() => CloseOnCancel();

    protected override void Wake()
    {
        inputField.DraftChanged.Add(this, OnQueryWasChanged);
        inputField.Intercepts = TakeKey;
        filter.pointedAtChanged.Add(this, UpdateSummary);
        AnatomySearch.Instance.indexChanged.Add(this, Refresh);
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        UpdateFilter(onInit: true);
    }

    /// <summary>
    /// Searches that are never seen make the rows and compile the code, which would otherwise delay the first letters. A single letter
    /// is not read for what it says.
    /// </summary>
    protected override void Begin()
    {
        if (Query != "") return;
        foreach (string query in (string[])["a", "cor", "femur", "qq"])
        {
            inputField.Text = query;
            CatchUpWithTyping();
            UiCanvas.UpdateLayout();
        }
        inputField.Text = "";
    }

    private void FillRow(AnatomySearchElement row, int index) =>
        row.Initialize(currentResults[index], backgroundState: index % 2 == 1, Query, marked: index == markedIndex);

    private void UpdateSummary()
    {
        hitCount.Text = currentResults.Count.ToString(UtilityFunctions.GetCultureInfo());
        var systems = filter.GetActiveFilters() ?? [];
        if (filter.PointedAt is { } system && !systems.Contains(system)) systems = [system];
        systemNames.Text = string.Join(" · ", systems.Select(LocalizationManager.Text));
    }
}
