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
        SearchScreen.Report("Content Search: Menu Selector", menuStateID);
        MainMenuScreen.Required.SwitchToMenuBasedOnID(menuStateID);
    }

    public void AddOptionForMenuState(MenuState state) =>
        List.Content!.AddRowButton(state.DisplayTitleID, () => GoToMenuState(state.ID), state.Icon)
            .AddIcon("chevron_right", "ink_disabled", Metrics.SmallIcon);

    public bool IsOpen() => Object.ActiveSelf;

    public void Open()
    {
        Object.SetActive(true);
        List.VerticalPosition = 1;
    }

    public void Close() => Object.SetActive(false);

    public void UpdateFromRotation(Edges margin) => List.Content!.Column(0, margin with { Top = Space.S, Bottom = Space.XL });
}
