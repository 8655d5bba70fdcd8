/*
 * Holds which body systems the user has chosen and whether that choice applies at all. The system
 * buttons report to UpdateFilter and the main button flips filteringOn; both then ask the search
 * screen to update its hits. GetActiveFilters joins the two states into the list that
 * AnatomySearch narrows by, where null means no narrowing. While filtering is off, a click catcher
 * lies over the system buttons, and a click on it switches filtering on.
 */
namespace Veltis.Search;

/// <summary>The panel of the search screen that narrows the hits to some body systems.</summary>
public sealed class AnatomyFilter : UiComponent
{
    private const string Urogenital = "urogenital";

    /// <summary>
    /// The order here is that of the buttons and of the active filters. The strings are compared
    /// exactly with the systems of the hits, so a changed spelling would match nothing.
    /// </summary>
    public static readonly IReadOnlyList<string> Systems =
    [
        "skeletal", "ligaments", "arteries", "veins", "respiratory", "nervous",
        "muscular", "digestive", Urogenital, "lymphatic", "endocrine", "integumentary",
    ];

    private readonly HashSet<string> filters = [];
    private readonly AnimatedButton filterOnButton;
    private readonly FilterOnButtonLayoutController filterOnButtonLayout;
    private readonly FilterSystemButtonsLayoutController filterGroupLayout;
    private readonly SceneObject clickCatcher;

    public AnatomyFilter(UiRect panel)
    {
        filterOnButton = panel.AddPlainButton("Filter On", FiltersOnButtonPressed, ButtonStyle.Secondary).Toggling();
        var funnel = filterOnButton.AddIcon("filter", null);
        var caption = filterOnButton.AddText("filter", TextStyle.Caption with { ColorID = null });
        filterOnButton.Showing(funnel, caption.OneLine(TextAnchor.MiddleCenter).ShrinksTo(TypeScale.Caption - 4));
        filterOnButtonLayout = filterOnButton.Object.Add(new FilterOnButtonLayoutController(funnel));

        filterGroupLayout = panel.AddChild<FilterSystemButtonsLayoutController>("Systems");
        // The group layout must exist by now, since AddSystemButton puts its cells into it. Each
        // button is handed this filter while filterButtons and clickCatcher are still unset.
        filterButtons = [.. Systems.Select(AddSystemButton)];
        // Starts out active, which agrees with filteringOn being false at first.
        clickCatcher = filterGroupLayout.AddChild("Click Catcher").Floating().Stretch().OnClick(ActivateFiltersFromUnavailableSystemButtons)
            .With((Button button) => button.Target = null).Object;
    }

    public bool filteringOn { get; private set; }

    public IReadOnlyList<FilterSystemButton> filterButtons { get; }

    /// <summary>Raised when the mouse has come to another system's button, or has left them.</summary>
    public Signal pointedAtChanged { get; } = new();

    /// <summary>The system whose button is under the mouse, so that the screen can put a name to the icon.</summary>
    public string? PointedAt
    {
        get;
        set
        {
            // Raises the signal on every assignment, even of the same value.
            field = value;
            pointedAtChanged.Raise();
        }
    }

    /// <summary>Null when nothing is to be filtered out.</summary>
    public List<string>? GetActiveFilters() => filteringOn && filters.Count > 0 ? [.. Systems.Where(filters.Contains)] : null;

    public void UpdateFilter(string filter, bool active)
    {
        AnatomySearchScreen.Report(filter, PemrodAnalyticsWrapper.OnOrOff(active));
        if (active) filters.Add(filter);
        else filters.Remove(filter);
        AnatomySearchScreen.instance?.UpdateSearchWithFilters();
    }

    /// <summary>A new search is listed whole, so it switches every system off.</summary>
    public void UpdateAvailableFilters(List<string> availableFilters)
    {
        // Only the choice is emptied here; this method leaves filteringOn as it was. A system
        // missing from the list has its button called with false.
        filters.Clear();
        foreach (var button in filterButtons) button.EnableFilterSystemButton(availableFilters.Contains(button.system));
    }

    public void FiltersOnButtonPressed()
    {
        // The chosen systems are not cleared here; while this is false, GetActiveFilters just
        // passes them over.
        filteringOn = !filteringOn;
        AnatomySearchScreen.Report("Filter search results", PemrodAnalyticsWrapper.OnOrOff(filteringOn));
        foreach (var button in filterButtons) button.MakeAvailableFilterSystemButton(filteringOn);
        clickCatcher.SetActive(!filteringOn);
        AnatomySearchScreen.instance?.UpdateSearchWithFilters();
    }

    public void ActivateFiltersFromUnavailableSystemButtons()
    {
        // This flips the state, so it switches filtering on only if it was off, which holds for
        // clicks since the catcher is active just then. The click did not come through the main
        // button, which therefore has to be turned on separately.
        FiltersOnButtonPressed();
        filterOnButton.TurnOn(force: true);
    }

    public void SwitchToHorizontalLayout(bool onInitialization)
    {
        this.Row(0, new Edges(Space.M, 0, 0, Space.S));
        filterGroupLayout.SetToHorizontalLayout();
        filterOnButtonLayout.SetToHorizontalLayout();
        // Only the first layout hides the panel; a later change of direction leaves its visibility
        // alone.
        if (onInitialization) this.Hidden();
    }

    public void SwitchToVerticalLayout(bool onInitialization)
    {
        this.Column(0, new Edges(Space.S, Space.L, Space.S, 0));
        filterGroupLayout.SetToVerticalLayout();
        filterOnButtonLayout.SetToVerticalLayout();
        if (onInitialization) this.Hidden();
    }

    private FilterSystemButton AddSystemButton(string system)
    {
        var cell = filterGroupLayout.AddChild(system);
        // The urogenital system alone gets the gendered kind of button; the others share the plain
        // one.
        var button = cell.Object.Add(system == Urogenital ? new GenderedFilterSystemButton(cell, system) : new FilterSystemButton(cell, system));
        button.RegisterAnatomyFilter(this);
        return button;
    }
}
