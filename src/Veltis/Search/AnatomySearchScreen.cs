namespace Veltis.Search;

/// <summary>The panel in which the user types a structure's name and picks it. The body takes no gestures while it is on screen.</summary>
public sealed partial class AnatomySearchScreen : Singleton<AnatomySearchScreen>
{
    private const float SlideSeconds = 0.5f;
    private const string BackButtonID = "anatomy_search";

    private readonly Tween slide;
    private List<AnatomySearchResult> currentResults = [];
    private TaskHandle? pendingSearch;
    private string lastQuery = "";
    private bool closing;

    /// <summary>The hits on show, best first.</summary>
    public IReadOnlyList<AnatomySearchResult> Hits => currentResults;

    /// <summary>What is typed, with what an input method has not finished yet.</summary>
    private string Query => inputField.Draft.Trim();

    public static bool QueryChange(string newQuery, string oldQuery) => newQuery != oldQuery && newQuery != "";

    /// <summary>Also true while it slides out.</summary>
    public bool IsOpen() => Object.ActiveSelf;

    public void Open()
    {
        if (IsOpen() && !closing) return;
        if (!IsOpen()) slide.Jump(1);
        SetClosing(false);
        Controls.DisableControls();
        Object.SetActive(true);
        UpdateFromRotation();
        slide.To(0, SlideSeconds);
        AndroidBackButtonStack.Instance.PushCallback(BackButtonID, CloseOnCancel);
        inputField.Activate();
        Refresh();
    }

    public void Close()
    {
        if (!IsOpen() || closing) return;
        inputField.Deactivate();
        SetClosing(true);
        AndroidBackButtonStack.Instance.Remove(BackButtonID);
        slide.To(-1, SlideSeconds, whenEnded: () =>
        {
            ClearSearchResults(fromClose: true);
            Object.SetActive(false);
            Controls.EnableControls();
        });
    }

    public void CloseOnCancel() => Close();

    public void ClearButton()
    {
        inputField.Text = "";
        inputField.Select();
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
        nothingFound.SetActive(results.Count == 0 && Query != "");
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

    protected override void Wake()
    {
        inputField.DraftChanged.Add(this, OnQueryWasChanged);
        inputField.Intercepts = TakeKey;
        filter.pointedAtChanged.Add(this, UpdateSummary);
        AnatomySearch.Instance.indexChanged.Add(this, Refresh);
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        UpdateFilter(onInit: true);
    }

    /// <summary>A search that is never seen makes the rows and compiles the code, which would otherwise delay the first letter.</summary>
    protected override void Begin()
    {
        if (Query != "") return;
        inputField.Text = "a";
        CatchUpWithTyping();
        UiCanvas.UpdateLayout();
        inputField.Text = "";
    }

    private void SetClosing(bool value)
    {
        closing = value;

        // The second half of a double click must not choose the row that has slid under the pointer.
        shield.SetActive(value);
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
