/*
 * Builds the list of shortcuts to the menu's tabs inside the search's results area, and turns a
 * press into a reported event and a switch of the main menu. AddTo makes one row for each state
 * that MenuStateManager lists at that moment; from then on the search screen opens, closes and
 * lays out the same object. Presses on rows go through GoToMenuState, the fixed static buttons
 * through Report or Choose.
 */
namespace Veltis.Menu;

/// <summary>The list of the menu's tabs that the search shows while nothing is typed.</summary>
public sealed class MenuSelector : UiComponent
{
    public ScrollView List => Get<ScrollView>()!;

    public static MenuSelector AddTo(UiRect parent)
    {
        var selector = parent.AddList("Menu Selector").Stretch().Object.Add<MenuSelector>();
        var heading = selector.List.Content!.AddChild("Heading").Row(0, Space.M);
        heading.AddText("content_search_browse", TextStyle.Section);
        foreach (var state in MenuStateManager.Instance.Tabs) selector.AddOptionForMenuState(state);
        return selector;
    }

    public static void GoToMenuState(string menuStateID)
    {
        Report(menuStateID);
        MainMenuScreen.Required.SwitchToMenuBasedOnID(menuStateID);
    }

    /// <summary>
    /// Reports nothing itself; Choose does that before it calls this. The tab is switched first, so
    /// the new page is already chosen when the search slides away.
    /// </summary>
    public static void GoToMainMenu(MainMenuTab tab)
    {
        MainMenuScreen.Required.SwitchToTab(tab);
        SearchScreen.Required.AnimateOut();
    }

    // For a list with fixed options. Those without a tab of their own only count the wish.
    public static void RegionsButton() => Report("Regions");
    public static void SystemsButton() => Report("Systems");
    public static void MicroanatomyButton() => Report("Microanatomy");
    public static void GrossAnatomyLabButton() => Report("Gross Anatomy");
    public static void CrossSectionsButton() => Report("Cross Sections");
    public static void MuscleActionsButton() => Report("Muscle Actions");
    public static void QuizzesButton() => Report("Quizzes");
    public static void LabActivitiesButton() => Report("Lab Activities");
    public static void MediaButton() => Choose(MainMenuTab.Media);
    public static void FavoritesButton() => Choose(MainMenuTab.Favorites);
    public static void ToursButton() => Choose(MainMenuTab.Tours);
    public static void NotecardsButton() => Choose(MainMenuTab.Notecards);

    public void AddOptionForMenuState(MenuState state) =>
        List.Content!.AddRowButton(state.DisplayTitleID, () => GoToMenuState(state.ID), state.Icon)
            .AddIcon("chevron_right", "ink_disabled", Metrics.SmallIcon);

    public bool IsOpen() => Object.ActiveSelf;

    public void Open()
    {
        Object.SetActive(true);
        // Runs on each call, even when the list is already open, so a scroll position left from
        // before is not kept.
        List.VerticalPosition = 1;
    }

    public void Close() => Object.SetActive(false);

    /// <summary>
    /// Takes over only the left and right of the screen's margin. Top and bottom become fixed
    /// spaces, because the list lies below the search's head.
    /// </summary>
    public void UpdateFromRotation(Edges margin) => List.Content!.Column(0, margin with { Top = Space.S, Bottom = Space.XL });

    private static void Report(string option) => SearchScreen.Report("Content Search: Menu Selector", option);

    private static void Choose(MainMenuTab tab)
    {
        // The label is the enum member's name: Media is reported as "Media", so renaming a member
        // changes what is reported.
        Report(tab.ToString());
        GoToMainMenu(tab);
    }
}
