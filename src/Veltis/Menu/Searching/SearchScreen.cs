/*
 * Runs the content search. Typed text reaches OnQueryWasChanged, which has AppSearchManager look
 * for it and shows the hits, or brings the MenuSelector back once the trimmed text is empty. The
 * field lastQuery holds the query whose hits are shown, or "" while the selector is, and so keeps
 * an equal query from being searched twice. Build makes the current screen and Wake connects it to
 * the field, the loaded views and the search index. Opening, a finished load and a changed index
 * all lead to Repeat, which runs the present text anew.
 */
namespace Veltis.Menu;

/// <summary>The search over all content, which opens over the menu. While nothing is typed it offers the menu's tabs.</summary>
public sealed class SearchScreen : AssetViewScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Search Screen";

    private static SearchScreen? current;

    private readonly UiRect searchArea, nothingFound;
    private readonly AnimatedButton clearButton;
    private readonly MenuSelector selector;
    private string lastQuery = "";

    private SearchScreen(UiRect root) : base(root)
    {
        searchArea = head.AddFill("Search Area", "panel").Rect;
        head.AddDivider();
        queryField = searchArea.AddField("Query", "content_search_placeholder", "search");
        queryField.CharacterLimit = AnatomySearchScreen.LongestQuery;
        clearButton = queryField.AddIconButton("clear", ClearSearch).Floating().At(Align.Right).Hidden();
        searchArea.AddButton("cancel", CancelButton, ButtonStyle.Link).Row(0, (Space.S, 0), Align.Center);
        nothingFound =
            resultsArea.AddText("content_search_nothing", TextStyle.Soft).Centered().Dock(Align.Top, 240, Space.XL).Hidden().Rect;
        selector = MenuSelector.AddTo(resultsArea);
    }

    /// <summary>
    /// The static field can outlast its screen, so a destroyed one is treated as none.
    /// </summary>
    public static SearchScreen? instance => current.Alive() ? current : null;

    public static SearchScreen Required => instance ?? throw new InvalidOperationException("There is no search screen yet.");

    /// <summary>It keeps its text while the screen is closed, and the search is repeated when that opens.</summary>
    public InputField queryField { get; }

    protected override string BackButtonID => "search_screen";
    protected override string ScreenName => "Content Search";
    protected override bool ExpandsGroups => false;
    protected override bool KeepsTiles => true;
    protected override ScrollView ListOnShow => selector.IsOpen() ? selector.List : scrollRect;

    public static void Report(string action, string? label = null) => PemrodAnalyticsWrapper.doEventHit("Search", action, label);

    /// <summary>One character is a word in Japanese and Chinese.</summary>
    public static bool QueryChange(string newQuery, string oldQuery) =>
        newQuery != oldQuery && newQuery.Length >= (LocalizationManager.Required.UsingAsianLanguage() ? 1 : 2);

    public void CancelButton()
    {
        Report("Cancel search");
        AnimateOut();
    }

    /// <summary>
    /// Touches no list itself: the selector returns through OnQueryWasChanged, which listens to the
    /// field's changes.
    /// </summary>
    public void ClearSearch()
    {
        Report("Clear search results");
        queryField.Text = "";
        queryField.Activate();
    }

    /// <summary>For the resume state.</summary>
    public void LoadState(string term, RememberedAssetViewScreenState? state = null)
    {
        // Without a given state a fresh one replaces the old, so that no place remembered from an
        // earlier visit is applied to the new term.
        rememberedState = state ?? new();
        queryField.Text = term;
    }

    public void OnQueryWasChanged(string newQuery)
    {
        clearButton.Object.SetActive(newQuery != "");
        queryField.Padding = queryField.Padding with { Right = newQuery != "" ? Metrics.Touch : Space.M };
        // The clear button and the padding that makes room for it are updated even while the
        // screen is closed, because LoadState can set the text then. The search itself waits for
        // Opening.
        if (!IsOpen()) return;
        string query = newQuery.Trim();
        // After "lu" is searched, "lu " trims to the same query and does nothing. Going back to
        // "l" is too short outside Japanese and Chinese, yet not empty, so the hits for "lu" stay
        // until the field is cleared.
        if (QueryChange(query, lastQuery)) Show(query);
        else if (query == "") ShowSelector();
    }

    public override void UpdateFromRotation()
    {
        float side = AssetContainerContentElement.Inset;
        // The left side adds the tiles' own inset to the margin, which lines the field up with the
        // tiles below it.
        searchArea.Row(Space.XS, new(Margin.Left + side, Insets.Top + side, Margin.Right, side));
        selector.UpdateFromRotation(Margin);
        base.UpdateFromRotation();
    }

    protected override void Opening()
    {
        base.Opening();
        // Does nothing unless IsOpen is already true at this point.
        Repeat();
        queryField.Activate();
    }

    protected override void Closing() => queryField.Deactivate();

    protected override void GoBack() => CancelButton();

    protected override void Wake()
    {
        base.Wake();
        queryField.ValueChanged.Add(this, OnQueryWasChanged);
        queryField.ValueChanged.Add(this, _ => ForgetOpenedTile());
        queryField.Intercepts = TakeKey;
        ViewLoader.Required.onLoaded.Add(this, Repeat);
        AnatomySearch.Instance.indexChanged.Add(this, Repeat);
    }

    /// <summary>
    /// Searches that are never seen compile the code and fill the tables, which would otherwise delay the first letters. What finds
    /// nothing is looked for in further ways.
    /// </summary>
    protected override void Begin()
    {
        // Once a query has run the warm-up is no longer needed, and it would replace the hits on
        // show.
        if (lastQuery != "" || !IsOpen()) return;
        foreach (string word in (string[])["cor", "femur", "lu", "lung", "qq"])
        {
            // Called directly, so the field and the rule on length take no part. ShowSelector sets
            // lastQuery back to "" afterwards; otherwise a user whose first query is "qq" would
            // get no search.
            Show(word);
            UiCanvas.UpdateLayout();
        }
        ShowSelector();
    }

    protected override void Step()
    {
        if (keys.Listens && ScreenKeys.AskForSearch) queryField.Activate();
    }

    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 2)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Search Screen").AsUi().Stretch().Hidden();
        return (current = root.Object.Add(new SearchScreen(root))).Object;
    }

    /// <summary>Down and Enter hand the keyboard to the hits; Escape closes the screen through the back button's stack.</summary>
    private bool TakeKey(Key key)
    {
        bool enters = key is Key.Enter or Key.KeypadEnter;
        // Without a hit there is only the text to go on with.
        if (enters && nothingFound.Object.ActiveSelf) return true;
        bool goesToHits = enters || key is Key.Down or Key.Tab;
        // Down, Tab and Enter leave the field and pass the keys on; Page Down only leaves the
        // field. Escape is taken with the field untouched, and other keys return false, so they
        // stay with the field.
        if (goesToHits || key == Key.PageDown) queryField.Deactivate();
        if (goesToHits) keys.TakeOver(TakeOpenedTile());
        return goesToHits || key is Key.PageDown or Key.Escape;
    }

    private void Repeat()
    {
        if (!IsOpen()) return;
        // Empties lastQuery, without which OnQueryWasChanged would see an unchanged query and skip
        // the search. If the text is too short to search, the selector simply stays.
        ShowSelector();
        OnQueryWasChanged(queryField.Text);
    }

    private void ShowSelector()
    {
        lastQuery = "";
        SetWithContents(null);
        // An earlier query may have left this message on, and it would lie over the selector.
        nothingFound.Object.SetActive(false);
        selector.Open();
    }

    private void Show(string query)
    {
        lastQuery = query;
        selector.Close();
        var containers = AssetFactory.ConvertSearchContent(AppSearchManager.Instance().PerformSearch(query));
        SetWithContents(containers);
        nothingFound.Object.SetActive(containers.Count == 0);
    }
}
