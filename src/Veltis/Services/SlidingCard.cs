namespace Veltis.Services;

/// <summary>A card with a title over a list of pages, of which one is shown. On a phone it fills the screen.</summary>
public abstract class SlidingCard<T> : SlidingScreen<T> where T : SlidingCard<T>
{
    private const float TabletWidth = 1000, TabletHeight = 1040, HeaderHeight = 116;

    private readonly PemrodImageCS veil, windowObj;
    private readonly UITextCS titleText;
    private readonly AnimatedButton doneButton;
    private readonly ScrollView list;
    private readonly List<UiRect> pages = [];
    private string? pageBackID;

    protected SlidingCard(UiRect root)
    {
        veil = root.AddFill("Background", "scrim").Stretch().OnClick(CloseFromBGTap).With((Button button) => button.Target = null);
        windowObj = root.AddPanel("Window");
        var header = windowObj.AddChild("Header").Tall(HeaderHeight).Row(0, (Space.S, 0));
        doneButton = header.AddIconButton("chevron_left", DoneButton);
        titleText = header.AddChild("Title").Row(0, (Space.L - Space.XS, 0)).GrowWide().AddText("settings", TextStyle.Title).OneLine()
            .ShrinksTo(TypeScale.Caption).Get<UITextCS>()!;
        header.AddIconButton("close", Close);
        windowObj.AddDivider();
        list = windowObj.AddList("Pages", padding: Space.S).GrowTall();
        root.Object.Add(new ScreenKeys(this, () => list) { Within = windowObj.Object });
    }

    /// <summary>Open, and not on its way out.</summary>
    public bool isOpen => IsUp;

    /// <summary>Not while it slides in: that would be the second half of a double click on the button that opened it.</summary>
    public void CloseFromBGTap()
    {
        if (!IsAnimating()) Close();
    }

    /// <summary>Back to the first page.</summary>
    public abstract void DoneButton();

    /// <summary>Gives the program's name for what was pressed, by where it was pressed.</summary>
    protected static void ReportOpening(string overMenu, string overModel)
    {
        bool menu = MainMenuScreen.Required.IsMainMenuOpen;
        PemrodAnalyticsWrapper.doEventHit(menu ? "Menu screen controls" : UIBarManager.TopBarCategory, menu ? overMenu : overModel);
    }

    protected UiRect AddPage(string name)
    {
        pages.Add(list.Content!.AddChild(name).Column().Hidden());
        return pages[^1];
    }

    /// <param name="backID">Its entry on the back-button stack; null for the first page.</param>
    protected void ShowPage(UiRect page, string titleTextID, string? backID = null)
    {
        foreach (var other in pages) other.Object.SetActive(other == page);
        titleText.upTextID = titleText.downTextID = titleTextID;
        titleText.SetText(down: false, ignoreColorChange: true);
        doneButton.Object.SetActive(backID != null);
        list.VerticalPosition = 1;
        // A row can still be pressed while the card leaves.
        HoldBackEntry(IsClosing ? null : backID);
    }

    protected override void Place(float place)
    {
        windowObj.Rect.X = place * ScalingManager.ScaledScreenWidth();
        veil.Faded(1 - Math.Abs(place));
    }

    protected override void Opening()
    {
        AnatomySearchScreen.instance?.Close();
        LayOut();
        DoneButton();
    }

    protected override void Closing() => HoldBackEntry(null);

    protected override void Wake() => OrientationManager.Required.onOrientationChange.Add(this, _ => LayOut());

    private void HoldBackEntry(string? id)
    {
        if (pageBackID != null) AndroidBackButtonStack.Instance.Remove(pageBackID);
        pageBackID = id;
        if (id != null) AndroidBackButtonStack.Instance.PushCallback(id, DoneButton);
    }

    private void LayOut()
    {
        Vector2 screen = ScalingManager.ScaledScreenSize;
        if (UniversalAppMaster.IsIPhone())
            windowObj.Rounded(0).Column(0, SetCanvasBounds.Required.GetScaledSafeAreaOffsets()).Rect.SizeDelta = screen;
        else windowObj.Column().Rect.SizeDelta = Vector2.Min(new(TabletWidth, TabletHeight), screen - new Vector2(2 * Space.XL));
    }
}
