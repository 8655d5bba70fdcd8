namespace Veltis.Ui;

/// <summary>
/// A card over a backdrop that comes in from the right and leaves to the left. While it moves it takes neither clicks nor keys,
/// so a question can be answered only once.
/// </summary>
public abstract class ModalPanel : UiComponent, IFocusScope
{
    public const float SlideSeconds = 0.5f;

    private readonly Tween slide;

    // In screen widths to the right of the middle, so that a slide survives a change of the window's size.
    private float offset;

    protected ModalPanel() => slide = new(this, () => offset, value => Card.Shift(offset = value));

    public PopupCard Card => field ??= new(Rect);

    /// <summary>One of <see cref="UiLayers"/>.</summary>
    public int Layer { get; init; } = UiLayers.Popups;

    public bool IsLeaving { get; private set; }

    /// <summary>In its place and waiting for an answer.</summary>
    public bool IsSettled => IsRunning && !IsLeaving && !IsAnimating();

    private ModalKeys Keys => field ??= new(Card);

    public bool IsAnimating() => slide.IsPlaying;

    public void MoveFocus(int direction) => Keys.MoveFocus(direction);

    /// <summary>Offered every press of the back button while this is in front. False leaves it to the back-button stack.</summary>
    internal virtual bool TakeBackPress() => false;

    internal void TakeFocus()
    {
        if (!IsSettled || Modals.Front != this || Card.initialInputField is not { } field) return;
        Log.Message("Focus on initial Input Field");
        field.Activate();
        Card.Reveal(field.Rect);
    }

    protected void SlideIn(bool inPlace)
    {
        IsLeaving = false;
        // What it said was about what is now covered.
        SlidingAlertManager.instance?.DestroyCurrentAlert();
        Object.SetActive(true);
        this.Stretch().InLayer(Layer);
        Modals.Add(this);
        Card.FitToScreen();
        Card.IsShielded = true;
        slide.Jump(inPlace ? 0 : 1);
        slide.To(0, SlideSeconds, () =>
        {
            Card.IsShielded = false;
            TakeFocus();
        });
    }

    /// <summary>From wherever it stands.</summary>
    protected void SlideOut(Action whenOut)
    {
        IsLeaving = Card.IsShielded = true;
        if (UiFocus.Selected?.Object.IsWithin(Object) == true) UiFocus.Clear();
        slide.To(-1, SlideSeconds, whenOut);
    }

    protected void Hide()
    {
        slide.Stop();
        Object.SetActive(false);
        Modals.Remove(this);
    }

    protected override void LateStep()
    {
        Card.FitToScreen();
        Keys.Update(listening: IsSettled && Modals.ClaimKeys(this));
    }

    protected override void Removed() => Modals.Remove(this);
}
