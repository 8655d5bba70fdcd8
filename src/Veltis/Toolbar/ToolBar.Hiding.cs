namespace Veltis.Toolbar;

// The two ways in which the bars leave the picture: they slide away for the user, and vanish for a frame while it is captured.
public abstract partial class ToolBar
{
    private readonly Tween slide;
    private readonly BackStep leaveFullScreen;
    private readonly UiRect showBars;
    private bool fullScreenMode, filledMonitor;
    private int captures;

    // From 0, in its place, to 1, below the screen.
    private float away;

    /// <summary>The bar has slid away, or is on its way.</summary>
    public bool IsOffScreen { get; private set; }

    /// <summary>For the controls of other features, which leave and come back with the bars.</summary>
    public Signal<bool> fullScreenChanged { get; } = new();

    /// <summary>The same for a capture: true before it, false after it.</summary>
    public Signal<bool> hiddenForCapture { get; } = new();

    /// <summary>Raised by the one button that stays on a full screen.</summary>
    public Signal showBarsPressed { get; } = new();

    public bool isInFullScreenMode() => fullScreenMode;

    /// <summary>Clears the picture of the bars, or brings them back.</summary>
    public abstract void FullScreenButton();

    /// <summary>The user's button, with which the window fills the monitor as well.</summary>
    public void FillMonitor()
    {
        FullScreenButton();
        if (fullScreenMode && !Host.Desktop.FillsMonitor) Host.Desktop.FillsMonitor = filledMonitor = true;
    }

    /// <param name="keepToolbar">All else leaves, and the bar stays: for notes on a picture that fills the screen.</param>
    /// <param name="bringsInfoBox">False for a caller that is about to open other content.</param>
    public void SetFullScreen(bool on, bool keepToolbar = false, bool bringsInfoBox = true)
    {
        if (on == fullScreenMode) return;
        fullScreenMode = on;
        leaveFullScreen.Hold(on);
        if (!on && filledMonitor) Host.Desktop.FillsMonitor = filledMonitor = false;
        if (on && !keepToolbar) MoveOutForHideMenus();
        else MoveInForHideMenus();

        // A flat picture keeps the box away by itself.
        if (on) InfoBoxPositioner.Required.HideBox(force: false);
        else if (bringsInfoBox && !ContentModes.Has(ModeTraits.ZoomsPicture)) InfoBoxPositioner.Required.UnhideBox();
        if (on) Tray.MoveOffScreen();
        else Tray.MoveOnScreen();
        ShowWayBack();
        fullScreenChanged.Raise(on);
    }

    public virtual void MoveOutForHideMenus()
    {
        IsOffScreen = true;
        slide.To(1, SlideSeconds);
    }

    public virtual void MoveInForHideMenus(bool animate = true)
    {
        IsOffScreen = false;
        if (animate) slide.To(0, SlideSeconds);
        else slide.Jump(0);
    }

    /// <summary>
    /// Until the answer is disposed, the bars and all that belongs to them are not drawn. Nothing moves, the body least of all. In a
    /// <c>using</c> they come back whatever happens, also when the task is stopped.
    /// </summary>
    public IDisposable HideForCapture() => new Capture(this);

    internal BarTool FullScreenTool() =>
        new("full_screen", "full_screen", FillMonitor) { IsUsable = () => BarRules.FullScreen, IsOn = isInFullScreenMode };

    /// <summary>Content that has ended the full screen has left the box away until now.</summary>
    private void ReleaseInfoBox()
    {
        var box = InfoBoxPositioner.Required;
        if (box.IsHidden && !fullScreenMode && !Tray.IsOpen() && !ContentModes.Has(ModeTraits.ZoomsPicture)) box.UnhideBox();
    }

    private UiRect AddShowBarsButton(UiRect root)
    {
        var card = root.AddPanel("Show Bars", GroundID).Sized(Metrics.Touch).Rounded(Metrics.Radius).Raised(4).Hidden();
        card.AddIconButton("leave_full_screen", () =>
        {
            FullScreenButton();
            showBarsPressed.Raise();
        });
        return card.Rect;
    }

    // On the tablet it lies where the pointer has just pressed.
    private void PlaceShowBarsButton(Edges insets) => showBars.At(Align.TopRight, -insets.Right - Space.S, -insets.Top - Space.S);

    private void Place(float share)
    {
        rect.Y = -share * rect.Height;
        slots.Object.SetActive(share < 1);
        ShowWayBack();
    }

    /// <summary>On the tablet the full screen's own button leaves with the top bar, also where the bar below stays.</summary>
    private void ShowWayBack()
    {
        float share = fullScreenMode && !IsOffScreen && UniversalAppMaster.IsIPad() ? 1 : away;
        showBars.Faded(share).Object.SetActive(share > 0);
    }

    private sealed class Capture : IDisposable
    {
        private readonly UiComponent? infoBox;
        private ToolBar? bar;

        public Capture(ToolBar bar)
        {
            (this.bar, infoBox) = (bar, InfoBox.instance?.Faded(0));
            if (++bar.captures == 1) bar.Faded(0).hiddenForCapture.Raise(true);
        }

        public void Dispose()
        {
            if (!bar.Alive()) return;
            infoBox?.Faded(1);
            if (--bar.captures == 0) bar.Faded(1).hiddenForCapture.Raise(false);
            bar = null;
        }
    }
}
