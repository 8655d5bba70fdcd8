/*
 * Shows a button for each state in the manager's Tabs, and on wide tablets the emblem and name at
 * the left. A press hands the tab to the callback given to AddTo; the underline moves only when
 * Show is called. The owner also has to call LayOut, which sets the bar's height and places the
 * row and the name.
 */
namespace Veltis.Menu;

/// <summary>The menu's tabs. The current one is underlined.</summary>
public sealed class MenuTabBar : UiComponent
{
    private const float MarkHeight = 6, WidthWithName = 2000;
    private const int CaptionSize = 20, LeastCaptionSize = 15;

    private static readonly ButtonStyle Style = new(StateColors.Same("clear"), new("ink_soft", "ink", "accent", "accent"));

    private readonly OrderedDictionary<MainMenuTab, (AnimatedButton Button, UiRect Mark)> tabDict = [];
    private readonly UiRect row, name;
    private readonly Action<MainMenuTab> choose;
    private MainMenuTab current;

    private MenuTabBar(UiRect bar, Action<MainMenuTab> choose)
    {
        this.choose = choose;
        bar.AddFill("Edge", "line").Dock(Align.Bottom, Metrics.Hairline).Passive();
        row = bar.AddChild("Tabs").Row(align: Align.Center);
        // Must be there before the tabs are added, as AddTab looks it up on the phone.
        row.Object.Add(new EvenCaptions(CaptionSize, LeastCaptionSize));
        name = bar.AddChild("Name").Row(Space.S).FitWidth().Tall(Height);
        name.AddIcon(Constants.EmblemPath, null, 60);
        name.AddText("veltis_title_2020", TextStyle.Title with { Size = 40 }).OneLine();
        foreach (var state in MenuStateManager.Instance.Tabs) AddTab(state);
    }

    private static float Height => AssetViewScreen.BarHeight;

    public static MenuTabBar AddTo(UiRect parent, Action<MainMenuTab> choose)
    {
        var bar = parent.AddFill("Content Type Selector", "panel").Rect;
        return bar.Object.Add(new MenuTabBar(bar, choose));
    }

    /// <summary>A tour is made under the tab of the tours.</summary>
    public void Show(MainMenuTab tab)
    {
        // TourCreation has no button here, so without this step no tab would be lit.
        current = tab == MainMenuTab.TourCreation ? MainMenuTab.Tours : tab;
        foreach (var (own, (button, mark)) in tabDict)
        {
            if (own == current) button.TurnOn(force: true);
            else button.TurnOff(force: true);
            mark.Object.SetActive(own == current);
        }
    }

    /// <summary>
    /// The bar grows by the top inset while the buttons keep their height, so the panel reaches
    /// behind a notch and the tabs stay below it.
    /// </summary>
    public void LayOut(Edges insets, Edges margin)
    {
        this.Tall(Height + insets.Top);
        foreach (var (button, _) in tabDict.Values) button.Tall(Height);
        bool named = UniversalAppMaster.IsIPad() && ScalingManager.ScaledScreenWidth() >= WidthWithName;
        name.At(Align.BottomLeft, margin.Left + AssetContainerContentElement.Inset).Object.SetActive(named);
        // The name's room is kept free on both sides, so the tabs stay centred unless an inset is
        // larger. With a left margin of 100 and a name 400 wide, each side gives up 500 plus
        // Space.L. Without the name only the insets count.
        float side = named ? margin.Left + name.Measure(0).Preferred + Space.L : 0;
        row.Stretch(new(Math.Max(side, insets.Left), insets.Top, Math.Max(side, insets.Right), 0));
    }

    /// <summary>
    /// The tablet sets icon and caption side by side, each button as wide as it needs. On the phone
    /// the buttons share the width, and their captions are handed to the EvenCaptions of the row.
    /// </summary>
    private void AddTab(MenuState state)
    {
        void Choose() => choose(state.MenuTab);

        AnimatedButton button;
        if (UniversalAppMaster.IsIPad())
        {
            button = row.AddButton(state.DisplayTitleID, Choose, Style, state.Icon).Row(Space.S - 4, (Space.L, 0), Align.Center);
            button.image!.Sized(Metrics.Icon - 4);
        }
        else
        {
            // The icon may be taken as present, since the only root without one is not among Tabs.
            button = row.AddToolButton(state.Icon!, state.DisplayTitleID, Choose, Style, captionSize: CaptionSize).GrowWide()
                .With((LinearGroup column) => column.Padding = (2, 0));
            row.Get<EvenCaptions>()!.Add(button);
        }
        // The lit tab still takes presses, so the callback must cope with the tab that is already
        // shown.
        button.Toggling(staysOn: true).Object.Name = $"{state.MenuTab} Button";
        (button.usesSizeChanging, button.allowedToPressWhileStayingOn) = (false, true);
        var mark = button.AddFill("Mark", "accent").Floating().Dock(Align.Bottom, MarkHeight, (Space.S, 0)).Rounded(Corners.Full).Passive();
        tabDict[state.MenuTab] = (button, mark.Rect);
    }
}
