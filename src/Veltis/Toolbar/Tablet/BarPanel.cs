namespace Veltis.Toolbar;

/// <summary>A card that rises from behind the tablet's bar, above the button of its tool.</summary>
public sealed class BarPanel : UiComponent
{
    public const float Gap = Space.S;

    private const float SlideSeconds = 0.25f;

    private readonly ToolBar bar;
    private readonly Tween slide;
    private readonly BackStep back;
    private bool isOpen;

    internal BarPanel(ToolBar bar, string name, BarButton opener, Action? goBack)
    {
        (this.bar, Opener) = (bar, opener);
        back = new(name, goBack ?? Close);
        // It fades as it sinks, since the bar is too low to hide it.
        slide = new(this, () => Rect.Y, y => Rect.Faded(y / OpenHeight).Y = y);
    }

    /// <summary>Raised with <see cref="IsOpen"/> when that has changed.</summary>
    public Signal<bool> openChanged { get; } = new();

    internal BarButton Opener { get; }

    private float OpenHeight => Rect.Measure(1).Preferred + Gap;

    public AnimatedButton AddRow(BarTool tool) =>
        bar.Bind(tool, this.AddRowButton(tool.TextID, tool.Press, tool.Icon)).Button;

    public bool IsOpen() => isOpen;

    public void Open()
    {
        Object.SetActive(true);
        // Its height is known only once its rows have their widths.
        Rect.RebuildLayout();
        slide.To(OpenHeight, SlideSeconds);
        Note(open: true);
    }

    public void Close()
    {
        Sink();
        Note(open: false);
    }

    public void Toggle()
    {
        if (isOpen) Close();
        else Open();
    }

    /// <summary>Leaves the screen, and still counts as open.</summary>
    public void MoveOutForHideMenus()
    {
        if (Object.ActiveSelf) slide.To(-OpenHeight, SlideSeconds);
    }

    public void MoveInForHideMenus()
    {
        if (isOpen) slide.To(OpenHeight, SlideSeconds);
        else Sink();
    }

    private void Sink()
    {
        if (Object.ActiveSelf) slide.To(Math.Min(0, Rect.Y), SlideSeconds, whenEnded: () => Object.SetActive(false));
    }

    private void Note(bool open)
    {
        if (open == isOpen) return;
        back.Hold(isOpen = open);
        openChanged.Raise(open);
    }
}
