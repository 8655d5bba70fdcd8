namespace Veltis.Menu;

/// <summary>Which groups of a screen were expanded, by their places, and where it was scrolled to.</summary>
public sealed class RememberedAssetViewScreenState()
{
    public RememberedAssetViewScreenState(RememberedAssetViewScreenState other) : this() =>
        (openContainers, LastScrollPos) = ([.. other.openContainers], other.LastScrollPos);

    public List<bool> openContainers { get; } = [];

    /// <summary>1 is the top.</summary>
    public float LastScrollPos { get; set; } = 1;
}

/// <summary>A screen that fills the window with a head, a scrolling stack of tile groups and a foot.</summary>
public abstract class AssetViewScreen : SlidingScreen
{
    public const string HitCategory = "Main screen controls";

    private const float BackToTopSeconds = 1, StripSeconds = 0.25f;

    private readonly List<AssetContainerElement> stack = [];
    private readonly UiRect backToTopArea;
    private readonly Tween backToTopSlide;
    private TaskHandle? goingToTop;
    private bool showsBackToTop;
    private long scrolledInFrame = long.MinValue;

    /// <summary>By this the tile that a key has opened is known among those that are made when the screen comes back.</summary>
    private object? opened;

    /// <param name="root">As large as the window.</param>
    protected AssetViewScreen(UiRect root)
    {
        var page = root.AddFill("Page", "page").Stretch().Column();
        page.Object.Add(new PageWheel(() => ListOnShow));
        head = page.AddChild("Head").Column();
        resultsArea = page.AddChild("Results Area").GrowTall().Masked();
        foot = page.AddChild("Foot").Column();
        scrollRect = resultsArea.AddList("Results", padding: new(0, 0, 0, Space.XL)).Stretch();

        var pill = resultsArea.AddPanel("Back To Top").Rounded(Metrics.Radius).Raised(4).At(Align.BottomRight).Row().FitWidth().FitHeight();
        backToTopButton = UniversalAppMaster.IsIPad()
            ? pill.AddButton("back_to_top", BackToTopButton, ButtonStyle.Link, "chevron_up")
            : pill.AddIconButton("chevron_up", BackToTopButton, ButtonStyle.Link);
        backToTopArea = pill.Hidden().Rect;
        backToTopSlide = new(this, () => backToTopArea.Y, y => backToTopArea.Y = y);
        keys = root.Object.Add(new ScreenKeys(this, () => ListOnShow));
    }

    public ScrollView scrollRect { get; }
    public AnimatedButton backToTopButton { get; }

    /// <summary>From the top down.</summary>
    public IReadOnlyList<AssetContainerElement> elements => stack;

    public RememberedAssetViewScreenState rememberedState { get; protected set; } = new();

    /// <summary>Raised whenever what is remembered has been brought up to date.</summary>
    public Signal<RememberedAssetViewScreenState> scrollChanged { get; } = new();

    /// <summary>The room at the left and the right of the tiles, with that of the notches.</summary>
    public Edges Margin
    {
        get
        {
            float least = UniversalAppMaster.IsIPad() ? Space.XL : Space.XS + 2;
            return new(Insets.Left + least, 0, Insets.Right + least, 0);
        }
    }

    /// <summary>How far the top of the content lies above the top of the view.</summary>
    public float Scrolled { get => scrollRect.Content!.Y; set => scrollRect.Content!.Y = value; }

    internal bool IsScrolling => scrolledInFrame >= Clock.Frame - 1;

    /// <summary>The height of the bars above the tiles.</summary>
    public static float BarHeight => UniversalAppMaster.IsIPad() ? 116 : UniversalAppMaster.IsSidewaysPhone() ? 88 : 108;

    protected static Edges Insets => SetCanvasBounds.Required.GetScaledSafeAreaOffsets();

    protected UiRect head { get; }
    protected UiRect resultsArea { get; }
    protected UiRect foot { get; }
    protected ScreenKeys keys { get; }

    protected override bool CoversModel => true;

    /// <summary>Whether a group that is alone shows all its tiles.</summary>
    protected virtual bool ExpandsGroups => true;

    /// <summary>Whether the tile of the same thing may stay when the groups are replaced.</summary>
    protected virtual bool KeepsTiles => false;

    /// <summary>Only while the groups are being replaced.</summary>
    internal SpareTiles? Spare { get; private set; }

    protected virtual ScrollView ListOnShow => scrollRect;

    public bool IsNotAnimating() => !IsAnimating();

    public virtual void AnimateIn() => Open();

    public virtual void AnimateOut() => Close();

    /// <summary>Replaces all groups, and goes to the remembered position.</summary>
    public void SetWithContents(IReadOnlyList<AssetContainer>? containers, bool animate = false)
    {
        goingToTop?.Stop();
        EnableScrolling();
        using var spare = Spare = KeepsTiles && containers != null ? new(resultsArea, stack) : null;
        foreach (var element in spare == null ? stack : []) element.Object.DestroyNow();
        stack.Clear();
        foreach (var container in containers ?? []) AddElement(container, isAlone: containers!.Count == 1);
        foreach (var element in stack) element.UpdateSize();
        scrollRect.ScrollTo(1, rememberedState.LastScrollPos, notify: false);
        UpdateDisplay(animate);
        Spare = null;
    }

    public void RemoveElement(AssetContainerElement element)
    {
        Log.Message("Am I being removed?");
        if (!stack.Remove(element)) return;
        element.Object.DestroyNow();
        UpdateSize();
    }

    /// <summary>After a group has changed its height, or the window its size.</summary>
    public void UpdateSize()
    {
        foreach (var element in stack) element.UpdateSize();
        UiCanvas.UpdateLayout();
        UpdateDisplay(animate: false);
    }

    public void UpdateDisplay(bool animate)
    {
        float top = Math.Max(0, Scrolled), bottom = top + scrollRect.Rect.Height, position = 0;
        foreach (var element in stack)
        {
            element.UpdateDisplay(top, bottom, position, animate);
            position += element.GetSize();
        }
        scrollRect.Elastic = scrollRect.Range.Y > 0;
        ShowBackToTop(goingToTop is not { IsRunning: true } && stack.Count > 0 && scrollRect.Elastic && top > scrollRect.Rect.Height / 2);
    }

    public virtual void UpdateFromRotation()
    {
        backToTopArea.X = -Insets.Right - Space.XL;
        UpdateSize();
    }

    public void UpdateRememberedState()
    {
        for (int place = 0; place < stack.Count && place < rememberedState.openContainers.Count; place++)
        {
            // A group that is alone is open because it is alone.
            if (stack.Count > 1) rememberedState.openContainers[place] = stack[place].IsExpanded();
        }
        scrollChanged.Raise(rememberedState);
    }

    public void DisableScrolling()
    {
        scrollRect.StopMovement();
        scrollRect.Vertical = false;
    }

    public void EnableScrolling() => scrollRect.Vertical = true;

    public void BackToTopButton()
    {
        if (!scrollRect.Vertical) return;
        goingToTop = StartTask(GoBackToTop());
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Back to Top");
    }

    protected virtual void OnScrollValueChanged(Vector2 relativeValue)
    {
        scrolledInFrame = Clock.Frame;
        UpdateDisplay(animate: false);
        if (stack.Count > 0) UpdateRememberedState();
    }

    protected override void Place(float place) => Object.AsUi().Y = Math.Abs(place) * ScalingManager.ScaledScreenHeight();

    protected override void Opening() => UpdateFromRotation();

    /// <summary>No picture stays in memory behind a closed screen.</summary>
    protected override void Closed()
    {
        opened = Tiles().FirstOrDefault(tile => tile.Button == keys.Ringed).Key;
        SetWithContents(null);
    }

    /// <summary>The tile that a key has opened before the screen was closed. It is asked for once.</summary>
    protected Selectable? TakeOpenedTile()
    {
        var button = Tiles().FirstOrDefault(tile => tile.Key.Equals(opened)).Button;
        ForgetOpenedTile();
        return button;
    }

    protected void ForgetOpenedTile() => opened = null;

    protected override void Wake()
    {
        scrollRect.ValueChanged.Add(this, OnScrollValueChanged);
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        SetCanvasBounds.Required.onSafeAreaChanged.Add(this, UpdateFromRotation);
    }

    private IEnumerable<(object Key, Selectable Button)> Tiles() =>
        from element in stack
        from tile in element.contents
        where tile.content != null
        select ((object)(SpareTiles.KeyOf(element.container), SpareTiles.KeyOf(element.container, tile.content!)), (Selectable)tile.button);

    private void AddElement(AssetContainer container, bool isAlone)
    {
        var open = rememberedState.openContainers;
        if (open.Count == stack.Count) open.Add(false);
        var (list, element) = (scrollRect.Content!, Spare?.Take(container));
        if (element != null)
        {
            element.Object.SetParent(list.Object);
            element.Refill(container);
        }
        else
        {
            element = list.AddChild("Container").Object.Add(container.NewElement());
            element.Initialize(this, container);
        }
        if (ExpandsGroups && isAlone) element.ForceExpand();
        else if (ExpandsGroups && open[stack.Count]) element.StartExpanded();
        stack.Add(element);
    }

    private void ShowBackToTop(bool show)
    {
        if (show == showsBackToTop) return;
        showsBackToTop = show;
        float away = -Metrics.Touch - Space.M;
        if (show && !backToTopArea.Object.ActiveSelf) backToTopSlide.Jump(away);
        backToTopArea.Object.SetActive(true);
        backToTopSlide.To(show ? Space.M : away, StripSeconds, () => backToTopArea.Object.SetActive(show));
    }

    private IEnumerator<Wait> GoBackToTop()
    {
        DisableScrolling();
        float from = Scrolled;
        for (float elapsed = 0; elapsed < BackToTopSeconds; elapsed += Clock.Delta)
        {
            Scrolled = new Curve(from, 0, BackToTopSeconds).At(elapsed);
            yield return Wait.NextFrame;
        }
        Scrolled = 0;
        EnableScrolling();
    }
}

/// <summary>Scrolls a page wherever on it the pointer is: who has just pressed a tab means to go on in what it has brought.</summary>
internal sealed class PageWheel(Func<ScrollView> list) : UiComponent, IScrollHandler
{
    public bool WantsScroll(PointerEvent pointer) => list().WantsScroll(pointer);

    public void OnScroll(PointerEvent pointer) => list().OnScroll(pointer);
}
