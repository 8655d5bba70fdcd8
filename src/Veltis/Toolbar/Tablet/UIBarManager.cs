namespace Veltis.Toolbar;

/// <summary>The places of the tablet's bar. Those with a panel come first, so that it opens clear of body and info box.</summary>
public enum TabletSlot
{
    Menu, Systems, Search, History, Notes, Share, Favorite,

    /// <summary>This one and the rest stand at the right end.</summary>
    MultiSelect,
    Dissect,
}

/// <summary>The tablet's bar, along the bottom of the screen, and the panels that rise from it.</summary>
public sealed partial class UIBarManager : ToolBar
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/iPadCanvas/Tool Bar";

    private const float Height = 108, ButtonWidth = 184, LeastButtonWidth = 120;

    private static UIBarManager? current;

    private readonly List<(TabletSlot Slot, BarButton Button)> tools = [];
    private readonly List<BarPanel> panels = [];
    private readonly UiRect panelOrigin;
    private readonly BarPanel historyPanel;
    private bool isInSplitScreen;

    private UIBarManager(UiRect root) : base(root)
    {
        panelOrigin = root.AddChild("Panels");
        panelOrigin.Object.SiblingIndex = rect.Object.SiblingIndex;
        edgeLine.Dock(Align.Top, Metrics.Hairline);
        slots.Row(Space.XS, (Space.S, Space.XS)).AddSpacer();

        systemsToggle = Add(TabletSlot.Systems, SystemsTool(SystemsButton));
        searchToggle = Add(TabletSlot.Search, SearchTool(IndexButton));
        multiSelectToggle = Add(TabletSlot.MultiSelect, MultiSelectTool(MultiSelectButton));
        Add(TabletSlot.Dissect, DissectTool(DissectButton));

        var history = new BarTool("history", "history", HistoryButton) { IsUsable = () => BarRules.History, IsOn = IsHistoryShowing };
        historyToggle = Add(TabletSlot.History, history);
        historyPanel = AddPanel("History Area", history);
        historyPanel.Object.Add(new HistoryArea(historyPanel));
    }

    public static UIBarManager? instance => current.Alive() ? current : null;

    public static UIBarManager Required => (UIBarManager)Current;

    public AnimatedButton systemsToggle { get; }
    public AnimatedButton searchToggle { get; }
    public AnimatedButton historyToggle { get; }
    public AnimatedButton multiSelectToggle { get; }

    public AnimatedButton Add(TabletSlot slot, BarTool tool)
    {
        var button = slots.AddToolButton(tool.Icon, tool.TextID, tool.Press).Tall(Height - 2 * Space.XS)
            .With((LinearGroup column) => column.Padding = (Space.XS / 2, 0)).Prefer(ButtonWidth).AtLeast(LeastButtonWidth);
        int place = tools.FindLastIndex(other => other.Slot <= slot) + 1;
        tools.Insert(place, (slot, Bind(tool, button)));
        // The spacer stands between the two groups.
        button.Object.SiblingIndex = slot < TabletSlot.MultiSelect ? place : place + 1;
        return button;
    }

    /// <summary>It closes by itself when its tool becomes unusable, and when content opens.</summary>
    /// <param name="tool">One that has been added.</param>
    /// <param name="goBack">What Escape does while it is open, in place of closing it.</param>
    public BarPanel AddPanel(string name, BarTool tool, Action? goBack = null)
    {
        var card = panelOrigin.AddPanel(name, "bg_trans").At(Align.TopLeft).Column(0, Space.XS).FitWidth().FitHeight().Hidden();
        var panel = card.Object.Add(new BarPanel(this, name, tools.Single(entry => entry.Button.Tool == tool).Button, goBack));
        panels.Add(panel);
        Drawers.Add(new(panel.IsOpen, panel));
        panels.Sort((a, b) => a.Opener.Button.Object.SiblingIndex - b.Opener.Button.Object.SiblingIndex);
        return panel;
    }

    public bool InSplitScreen() => isInSplitScreen;

    /// <summary>For a platform that shares the screen between programs. Nothing that captures the screen is offered meanwhile.</summary>
    public void HandleSplitScreen(bool isSplitScreen)
    {
        isInSplitScreen = isSplitScreen;
        ContentModes.Leave(ModeTraits.Annotates);
        SetFullScreen(false);
    }

    public override void MoveOutForHideMenus()
    {
        base.MoveOutForHideMenus();
        foreach (var panel in panels) panel.MoveOutForHideMenus();
    }

    public override void MoveInForHideMenus(bool animate = true)
    {
        base.MoveInForHideMenus(animate);
        foreach (var panel in panels) panel.MoveInForHideMenus();
    }

    public override void UpdateButtonAvailability()
    {
        base.UpdateButtonAvailability();
        rect.Object.SetActive(!ContentModes.Has(ModeTraits.NoToolBar));
        foreach (var (slot, entry) in tools)
        {
            bool captures = slot is TabletSlot.Notes or TabletSlot.Share or TabletSlot.Favorite;
            entry.Button.Object.SetActive(entry.Tool.IsOffered() && !(captures && isInSplitScreen));
        }
        foreach (var panel in panels)
        {
            bool isOffered = rect.Object.ActiveSelf && panel.Opener.Button.Object.ActiveSelf;
            if (panel.IsOpen() && !(isOffered && panel.Opener.Tool.IsUsable())) panel.Close();
        }
        PlacePanels();
    }

    protected override void MakeWayForContent()
    {
        base.MakeWayForContent();
        foreach (var panel in panels) panel.Close();
    }

    protected override void LayOut(Edges insets)
    {
        rect.Sized(ScalingManager.ScaledScreenWidth(), Height + insets.Bottom);
        slots.Stretch(insets with { Top = 0 });
        panelOrigin.Dock(Align.Bottom, rect.Height);
        ScreenRoom.Reserve(slots, ScreenEdge.Bottom);
    }

    protected override void Wake()
    {
        current = this;
        base.Wake();
        // New content brings the bar back, also while all else stays away.
        ContentModes.Changed.Add(this, () =>
        {
            if (IsOffScreen) MoveInForHideMenus(animate: false);
        });
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars, Only = UniversalAppMaster.Tablet)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Tool Bar").AsUi().Stretch();
        return root.Object.Add(new UIBarManager(root)).Object;
    }

    /// <summary>Each above its button, or as near to that as the tray and the others allow.</summary>
    private void PlacePanels()
    {
        float free = ScreenRoom.Taken.Left + BarPanel.Gap;
        foreach (var panel in panels)
        {
            if (!panel.Object.ActiveSelf) continue;
            panel.Rect.X = Math.Max(free, panel.Opener.Button.Rect.ScreenArea.X / PixelsPerUnit);
            free = panel.Rect.X + panel.Rect.Measure(0).Preferred + BarPanel.Gap;
        }
    }
}
