/*
 * Keeps the menu's tree and the user's place in it. The constructor of MenuStateManager builds one
 * root for each tab, with the substates below it, and enters both in lookups by ID and by tab.
 * Each state remembers which of its substates was chosen, and Leaf follows these choices
 * downwards. CurrentMenuState stores the leaf at the time it is set, so a later SetSubstate moves
 * it only once it is set again. A reset of the world drops the whole tree, and with it the choices
 * and scroll positions.
 */
namespace Veltis.Menu;

/// <summary><see cref="Unknown"/> marks a state that takes its tab from its parent.</summary>
public enum MainMenuTab { Views, Units, Assets, Unknown, Media, Quizzes, Tours, Favorites, Notecards, TourCreation }

/// <summary>A place in the menu: a tab, or one of the subsections below it.</summary>
public sealed class MenuState(string id, string displayTitleID = "", MainMenuTab mainMenuTab = MainMenuTab.Unknown)
{
    public string ID => id;
    public string DisplayTitleID => displayTitleID;

    /// <summary>See <see cref="Icons.Get"/>.</summary>
    public string? Icon { get; init; }

    /// <summary>Of a page of the library: whose records it lists.</summary>
    public string ContentType { get => field ?? ID; init; }

    /// <summary>1 is the top.</summary>
    public float LastScrollPosition { get; set; } = 1;

    /// <summary>
    /// Stays -1 until the first switch, for which GetPreviousSubstate gives null.
    /// </summary>
    public int PreviousSubstateIndex { get; private set; } = -1;
    /// <summary>
    /// Starts at 0, so the first substate counts as chosen without a call: the leaf of a fresh
    /// "units" is "cardiovascular".
    /// </summary>
    public int CurrentSubstateIndex { get; private set; }
    public MenuState? ParentState { get; private set; }
    public List<MenuState> Substates { get; } = [];

    /// <summary>
    /// Climbs until a state names its tab, so a substate made without one answers Unknown until
    /// AddSubstate has set its parent.
    /// </summary>
    public MainMenuTab MenuTab => mainMenuTab != MainMenuTab.Unknown ? mainMenuTab : ParentState?.MenuTab ?? MainMenuTab.Unknown;

    public bool HasSubstates => Substates.Count > 0;

    /// <summary>The state without substates that this one leads to now.</summary>
    public MenuState Leaf => GetCurrentSubstate()?.Leaf ?? this;

    public void AddSubstate(MenuState state)
    {
        state.ParentState = this;
        Substates.Add(state);
    }

    /// <summary>
    /// Choosing the current index again changes nothing, which keeps the previous one. From 0,
    /// choosing 2 twice leaves previous 0 and current 2.
    /// </summary>
    public void SetSubstate(int index)
    {
        if (index != CurrentSubstateIndex) Choose(index);
    }

    /// <summary>
    /// An unknown ID gives the index -1, which Choose ignores.
    /// </summary>
    public void SetSubstate(string substateID) => Choose(Substates.FindIndex(state => state.ID == substateID));

    public MenuState? GetCurrentSubstate() => Substates.ElementAtOrDefault(CurrentSubstateIndex);

    public MenuState? GetPreviousSubstate() => Substates.ElementAtOrDefault(PreviousSubstateIndex);

    /// <summary>
    /// Both old values are read before either is written, so the old current index becomes the
    /// previous one.
    /// </summary>
    private void Choose(int index)
    {
        if (index >= 0 && index < Substates.Count) (PreviousSubstateIndex, CurrentSubstateIndex) = (CurrentSubstateIndex, index);
    }
}

/// <summary>The fixed tree of the menu, and where in it the user is.</summary>
public sealed class MenuStateManager
{
    private static readonly (string ID, string System)[] Systems =
    [
        ("cardiovascular", "circulatory"), ("respiratory", "respiratory"), ("renal", "kidney"), ("gastrointestinal", "digestive"),
        ("musculoskeletal", "skeletal"),
    ];

    private static MenuStateManager? m_instance;

    private readonly Dictionary<string, MenuState> m_idToMenuState = [];
    private readonly Dictionary<MainMenuTab, MenuState> m_mainMenuTabToMenuState = [];

    static MenuStateManager() => World.OnReset(() => m_instance = null);

    /// <summary>
    /// The order of these calls is the order of the tabs, as Tabs reads the dictionary, from which
    /// nothing is removed.
    /// </summary>
    private MenuStateManager()
    {
        DefaultMenuState = Add(new("units", "units", MainMenuTab.Units) { Icon = "book" }, ForEachSystem(""));
        // Each marked page is a function that is called here to make its state.
        Add(new("assets", "assets", MainMenuTab.Assets) { Icon = "menu_library" },
            Parts.All<LibraryPageAttribute>().Select(page => page.As<Func<MenuState>>()()));
        Add(new("quizzes", "quizzes", MainMenuTab.Quizzes) { Icon = TileBadge.Quiz.Icon }, ForEachSystem("_quizzes"));
        Add(new("tours", "tours", MainMenuTab.Tours) { Icon = "menu_tour" }, []);
        Add(new("favorites", "favorites", MainMenuTab.Favorites) { Icon = "bookmark" }, []);
        Add(new("notecards", "notecards", MainMenuTab.Notecards) { Icon = "note" }, []);
        // Needs no icon, as Tabs leaves it out.
        Add(new("tourCreation", "createtour", MainMenuTab.TourCreation), []);
    }

    public static MenuStateManager Instance => m_instance ??= new();

    public MenuState DefaultMenuState { get; }

    /// <summary>Once it has been set, always a leaf.</summary>
    public MenuState CurrentMenuState { get => field ?? DefaultMenuState; set => field = value.Leaf; }

    /// <summary>The states that have a button in the tab bar, in its order.</summary>
    public IEnumerable<MenuState> Tabs => m_mainMenuTabToMenuState.Values.Where(state => state.MenuTab != MainMenuTab.TourCreation);

    public bool DoesMenuTabHaveSubstates(MainMenuTab tab) => GetMenuStateBasedOnMenuTab(tab)?.HasSubstates ?? false;

    public MenuState? GetMenuStateBasedOnMenuTab(MainMenuTab tab) => m_mainMenuTabToMenuState.GetValueOrDefault(tab);

    public MenuState? GetMenuStateBasedOnID(string id) => m_idToMenuState.GetValueOrDefault(id);

    /// <summary>
    /// The ending keeps the IDs apart: "renal" lies under the units, "renal_quizzes" under the
    /// quizzes. With equal IDs the later state would replace the earlier in the lookup.
    /// </summary>
    private static IEnumerable<MenuState> ForEachSystem(string ending) =>
        Systems.Select(unit => new MenuState(unit.ID + ending, unit.ID) { Icon = SystemIcons.ForSystem(unit.System, "") });

    /// <summary>
    /// Runs through the substates just once, as a second pass would make new objects. Only direct
    /// substates are entered by ID.
    /// </summary>
    private MenuState Add(MenuState state, IEnumerable<MenuState> substates)
    {
        foreach (var substate in substates) state.AddSubstate(m_idToMenuState[substate.ID] = substate);
        return m_mainMenuTabToMenuState[state.MenuTab] = m_idToMenuState[state.ID] = state;
    }
}
