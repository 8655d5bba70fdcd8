namespace Veltis.Ui;

/// <summary>What a modal panel shows: a backdrop and a card with a title, a display area that scrolls when it must, and buttons.</summary>
public sealed partial class PopupCard
{
    public const float maxWidth = 760, maxHeight = 960;

    // A phone on its side has no height to spare, so its card grows wider instead.
    private const float LowScreen = 800, WidthOnLowScreen = 1120;

    // The display area reaches to the card's edges, so that focus rings and the scroll bar have room beside its content.
    private const float Side = Space.L + Space.XS, RingRoom = Space.XS;

    private readonly UiRect root, safeArea, shield, topBar, bottomBar, bottomRow;
    private readonly ComposedText title;
    private (Vector2 Size, Edges Insets) fittedTo;

    internal PopupCard(UiRect root)
    {
        this.root = root;
        background = root.AddFill("Background", "popup_fade_bg").Stretch().Faded(1);
        safeArea = root.AddChild("Safe Area").Stretch();
        windowObj = safeArea.AddPanel("Window").Raised(20).Column(Space.XS, (0, Side)).FitHeight();

        topBar = windowObj.AddChild("Top Bar").Column(padding: (Side, 0)).Hidden();
        title = topBar.AddComposedText("Title", TextStyle.Title, () => "");
        scrollView = windowObj.AddList("Scroll View", Space.S, (Side, RingRoom)).Set(view => view.Elastic = false);
        scrollView.Object.Add(new DisplayAreaSize(scrollView, RoomForDisplayArea));
        bottomBar = windowObj.AddChild("Bottom Bar").Column(Space.S, new Edges(Side, Space.M, Side, 0));
        bottomRow = bottomBar.AddChild("Bottom Row").Row(Space.S);
        shield = root.AddChild("Shield").Stretch().Blocking();
    }

    public PemrodImageCS background { get; }
    public PemrodImageCS windowObj { get; }
    public ScrollView scrollView { get; }

    /// <summary>The column of elements.</summary>
    public UiRect displayBox => scrollView.Content!;

    /// <summary>What Enter presses: the highlighted button.</summary>
    public Button? DefaultButton { get; private set; }

    internal bool IsShielded { set => shield.Object.SetActive(value); }

    /// <param name="onTap">Null for a backdrop that takes no taps.</param>
    public void SetBackground(string colorID, Action? onTap)
    {
        background.colorID = colorID;
        if (onTap != null) background.Object.GetOrAdd<InputDetector>().OnPointerClickEvent += _ => onTap();
    }

    public void SetTitleText(string textID) => SetTitle(() => LocalizationManager.Text(textID));

    public void SetTitle(Func<string> compose)
    {
        title.Compose = compose;
        topBar.Object.SetActive(compose() != "");
    }

    /// <summary>The buttons of the bottom row share its width evenly, from left to right.</summary>
    public AnimatedButton AddBottomBarButton(string textID, bool highlighted, Action action)
    {
        var button = bottomRow.AddButton(textID, action, highlighted ? ButtonStyle.Primary : ButtonStyle.Secondary).GrowWide();
        if (highlighted) DefaultButton = button.button;
        return button.With((LinearGroup row) => row.Padding = (Space.S, 10)).Set(it => it.sizeAdjustmentMultiplier = 0.95f);
    }

    /// <summary>A button of the full width above the bottom row.</summary>
    public AnimatedButton AddUpperRowBottomBarButton(string textID, bool highlighted, Action action)
    {
        var button = AddBottomBarButton(textID, highlighted, action);
        button.Object.SetParent(bottomBar.Object);
        button.Object.SiblingIndex = 0;
        return button;
    }

    /// <summary>Moves the card by so many screen widths; the backdrop fades as it goes.</summary>
    internal void Shift(float offset)
    {
        windowObj.Rect.X = offset * root.Width;
        background.Get<FadeGroup>()!.Alpha = 1 - Math.Abs(offset);
    }

    internal void FitToScreen()
    {
        var screen = (root.Size, Insets: SetCanvasBounds.instance?.GetScaledSafeAreaOffsets() ?? default);
        if (screen == fittedTo) return;
        fittedTo = screen;
        safeArea.Stretch(screen.Insets);
        windowObj.Rect.Width = Math.Min(safeArea.Height < LowScreen ? WidthOnLowScreen : maxWidth, safeArea.Width - 2 * Space.M);
        scrollView.Rect.MarkLayoutDirty();
    }

    internal void Reveal(UiRect control)
    {
        if (control.Object.IsWithin(displayBox.Object)) scrollView.Reveal(control);
    }

    private float RoomForDisplayArea()
    {
        float bars = bottomBar.Measure(1).Preferred + (topBar.Object.ActiveSelf ? topBar.Measure(1).Preferred + Space.XS : 0);
        return Math.Min(maxHeight, safeArea.Height - 2 * Space.S) - bars - Space.XS - 2 * Side;
    }

    /// <summary>Makes a scroll view as tall as its content, as far as there is room.</summary>
    private sealed class DisplayAreaSize(ScrollView view, Func<float> room) : UiComponent, ILayoutSize
    {
        public LayoutSize Measure(int axis) =>
            axis == 0 ? LayoutSize.None : new(Preferred: Math.Max(0, Math.Min(view.Content!.Measure(1).Preferred, room())));
    }
}
