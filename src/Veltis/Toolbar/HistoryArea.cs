namespace Veltis.Toolbar;

/// <summary>The tablet layout's strip of undo, refresh and redo. It rises from behind the bar that holds its toggle.</summary>
public sealed class HistoryArea : Singleton<HistoryArea>
{
    private const float SlideSeconds = 0.25f, Gap = Space.S;

    private readonly UiRect strip;
    private readonly Tween slide;
    private bool isOpen;

    private HistoryArea(UiRect strip, Func<UiComponent, string, Action, AnimatedButton> addButton)
    {
        this.strip = strip;
        buttons = HistoryButtons.AddTo(strip, addButton);

        // It fades as it sinks, since the bar is too low to hide it.
        slide = new(this, () => strip.Y, y => strip.Faded(y / OpenHeight).Y = y);
    }

    public HistoryButtons buttons { get; }

    /// <summary>Raised with <see cref="IsOpen"/> when the strip is opened or closed, for its toggle.</summary>
    public Signal<bool> openChanged { get; } = new();

    private float OpenHeight => strip.Measure(1).Preferred + Gap;

    /// <param name="origin">The strip rises from this rectangle's top left corner.</param>
    public static HistoryArea AddTo(UiComponent origin, Func<UiComponent, string, Action, AnimatedButton> addButton)
    {
        var strip = origin.AddPanel("History Area", "bg_trans").At(Align.TopLeft).Column(0, Space.XS).FitWidth().FitHeight().Hidden();
        return strip.Object.Add(new HistoryArea(strip.Rect, addButton));
    }

    public bool IsOpen() => isOpen;

    public void Open()
    {
        openChanged.Raise(isOpen = true);
        Object.SetActive(true);
        slide.To(OpenHeight, SlideSeconds);
    }

    public void Close()
    {
        openChanged.Raise(isOpen = false);
        AnimateOut();
    }

    /// <summary>Leaves the screen, and still counts as open.</summary>
    public void AnimateOut()
    {
        if (Object.ActiveSelf) slide.To(0, SlideSeconds, whenEnded: () => Object.SetActive(false));
    }

    public void MoveOutForHideMenus()
    {
        if (Object.ActiveSelf) slide.To(-OpenHeight, SlideSeconds);
    }

    public void MoveInForHideMenus()
    {
        if (!isOpen) AnimateOut();
        else if (Object.ActiveSelf) slide.To(OpenHeight, SlideSeconds);
    }

    public void UpdateButtonStates() => buttons.UpdateButtonStates();

    public void UndoButton() => buttons.UndoButton();

    public void RefreshButton() => buttons.RefreshButton();

    public void RedoButton() => buttons.RedoButton();
}
