namespace Drive;

/// <summary>Every tile of the menu, on whichever page it lies.</summary>
internal static class Shelf
{
    public static readonly string[] Pages = "units assets quizzes tours favorites notecards".Split(' ');

    public static IEnumerable<AssetContainerContent> Tiles() => Pages.Select(id => MenuStateManager.Instance.GetMenuStateBasedOnID(id)!)
        .SelectMany(tab => tab.HasSubstates ? tab.Substates.Select(page => Turned(tab, page)) : [tab])
        .SelectMany(MainMenuScreen.GetContainersBasedOnMenuState).SelectMany(group => group.contents);

    /// <summary>A tab as it would be at one of its pages; the menu's own stays where it is.</summary>
    private static MenuState Turned(MenuState tab, MenuState page)
    {
        var turned = new MenuState(tab.ID);
        turned.AddSubstate(new MenuState(page.ID));
        return turned;
    }
}
