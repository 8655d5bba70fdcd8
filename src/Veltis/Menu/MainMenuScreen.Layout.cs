/*
 * Builds the fixed parts of the menu and sizes them for the device. Build makes the holder and the
 * hidden root under it, and the constructor fills the head, the results area and the foot.
 * LayOutPanels runs as part of UpdateFromRotation, and UpdateInstructions just before the tiles of
 * a new page are set. MenuKeeper sits on the holder and not on the root, so that it can work while
 * the menu is hidden; its Begin finishes the startup.
 */
namespace Veltis.Menu;

public sealed partial class MainMenuScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Main Menu";

    /// <summary>The canvas order of the menu. Screens that open over it come later.</summary>
    public const int Order = CanvasOrder.Screens + 10;

    private readonly MenuTabBar contentTypeSelector;
    private readonly SubsectionSelector subsectionSelector;
    /// <summary>
    /// Holds the instruction row of a tab that has one. For a tab without an entry
    /// UpdateInstructions hides them all.
    /// </summary>
    private readonly Dictionary<MainMenuTab, UiRect> panels = [];
    private readonly UiRect barRoom, emptyPage;
    private readonly PemrodImageCS emptyIcon;
    private readonly UITextCS emptyText;

    private MainMenuScreen(UiRect holder, UiRect root) : base(root)
    {
        contentTypeSelector = MenuTabBar.AddTo(head, tab => SwitchToTab(tab));
        subsectionSelector = SubsectionSelector.AddTo(head);
        tourDescriptionArea = AddInstructions(MainMenuTab.Tours, "menu_tour", "tours_instructions");
        createTourInstructionArea = AddInstructions(MainMenuTab.TourCreation, "menu_tour", "create_tour_instructions");
        AddInstructions(MainMenuTab.Favorites, "bookmark", "favorites_instructions");
        AddInstructions(MainMenuTab.Notecards, "note", "notecards_instructions");

        emptyPage = resultsArea.AddChild("Empty Page").Stretch().Column(Space.S, Space.XL, Align.Center).Hidden()
            .With((LinearGroup column) => column.ExpandWidth = false);
        emptyIcon = emptyPage.AddIcon(null, "ink_disabled", 128);
        emptyText = emptyPage.AddText("menu_empty_page", TextStyle.Soft).Centered().Get<UITextCS>()!;

        instructionSaveBar = foot.AddFill("Save Bar", "accent_soft").Hidden().Rect;
        // Has no height until UpdateFromRotation gives it that of the bar and the lower inset.
        barRoom = foot.AddChild("Bar Room");
        // On a tablet the bar hangs beside the root, so it stays when the root is hidden and can
        // serve over the model. Elsewhere it belongs to the root and moves with it.
        bottomBar = MenuBar.AddTo(UniversalAppMaster.IsIPad() ? holder : root);
        if (UniversalAppMaster.IsIPad()) keys.Companion = bottomBar.Object;

        var results = scrollRect.Object.GetOrAdd<FadeGroup>();
        resultsFade = new(this, () => results.Alpha, alpha => results.Alpha = alpha);
    }

    /// <summary>The rows above the tiles that say what a tab is for; what is added to one goes to its right end.</summary>
    public UiRect tourDescriptionArea { get; }

    public UiRect createTourInstructionArea { get; }

    /// <summary>A row below the tiles, shown while a tour is made.</summary>
    public UiRect instructionSaveBar { get; }

    public MenuBar bottomBar { get; }

    [Template(Path), CanvasPart(Order = Order)]
    private static SceneObject Build()
    {
        var holder = new SceneObject("Main Menu").AsUi().Stretch();
        var root = holder.AddChild("Menu Screen").Stretch().Hidden();
        // Must be set before MenuKeeper is added, whose Begin asks for Required, and that throws
        // while there is no menu.
        current = root.Object.Add(new MainMenuScreen(holder, root));
        holder.Object.Add<MenuKeeper>();
        return holder.Object;
    }

    private UiRect AddInstructions(MainMenuTab tab, string icon, string textID)
    {
        var panel = head.AddFill($"{tab} Instructions", "accent_soft").Hidden();
        if (UniversalAppMaster.IsIPad()) panel.AddIcon(icon, "accent");
        panel.AddText(textID, UniversalAppMaster.IsIPad() ? TextStyle.Body : TextStyle.Body with { Size = TypeScale.Caption })
            .Aligned(TextAnchor.MiddleLeft).GrowWide();
        return panels[tab] = panel.Rect;
    }

    private void LayOutPanels()
    {
        const float inset = AssetContainerContentElement.Inset;

        // A phone on its side needs every line for the tiles, and the buttons stand beside the words.
        bool isLow = UniversalAppMaster.IsSidewaysPhone();
        float gap = isLow ? Space.XS : Space.S;
        Edges padding = new(Margin.Left + inset, gap, Margin.Right + inset, gap);
        foreach (var panel in panels.Values) panel.Row(Space.M, padding).AtLeast(height: isLow ? 0 : 116);
        // On a sideways phone the save bar becomes the last item of the tour instructions and so
        // shares their line. Otherwise it goes back to the top of the foot, above the room for the
        // bar. Both the parent and the place are set on every layout, since a rotation can go
        // either way.
        instructionSaveBar.Object.SetParent((isLow ? createTourInstructionArea : foot).Object);
        instructionSaveBar.Object.SiblingIndex = isLow ? createTourInstructionArea.Object.Children.Count - 1 : 0;
        // Inside the instruction row the bar needs no padding, because that row already has its
        // own.
        instructionSaveBar.Row(Space.S, isLow ? default : padding, Align.Right);
    }

    private void UpdateInstructions(MainMenuTab menuTab, bool isEmpty)
    {
        foreach (var (tab, panel) in panels) panel.Object.SetActive(tab == menuTab);
        instructionSaveBar.Object.SetActive(menuTab == MainMenuTab.TourCreation);
        // A tab without a state, or a leaf without an icon, clears the sprite, or the last page's
        // icon would stay.
        emptyIcon.Sprite = TabState?.Leaf.Icon is { } icon ? Icons.Get(icon) : null;
        emptyPage.Object.SetActive(isEmpty);
        // An unreadable library also gives an empty page, so the reason is told there instead of
        // the usual words.
        emptyText.UpdateTextWithLocalizedID(
            ShowsLibrary && Library.IsUnreadable ? FavoritesManager.UnreadableReason : "menu_empty_page");
    }
}

/// <summary>Does for the menu what must also be done while that is closed.</summary>
internal sealed class MenuKeeper : Component
{
    private bool hidesModel;

    protected override void Begin() => MainMenuScreen.Required.FinishStartup();

    protected override void LateStep()
    {
        // Acts on a change alone. Past this line the two differ, so turning the field over makes
        // it equal to HideModel again, and the camera is not written to on every step.
        if (SlidingScreens.HideModel == hidesModel) return;
        hidesModel = !hidesModel;
        ObjectInspectionCamera.Required.MainCamera.Enabled = !hidesModel;
    }
}
