namespace Veltis.Ui;

/// <summary>
/// A question that belongs to a feature's own screens and, unlike a popup, is kept and shown again. A subclass fills its
/// <see cref="ModalPanel.Card"/> when it wakes; the back button reaches it through an entry that its opener pushes.
/// </summary>
public class WarningUIScreen : ModalPanel
{
    private bool wasOpened;

    public WarningUIScreen() => Layer = UiLayers.WarningScreens;

    public bool IsOpen() => wasOpened && Object.ActiveSelf;

    /// <summary>Also during a slide, which then starts again from the right.</summary>
    public virtual void Open()
    {
        wasOpened = true;
        SlideIn(inPlace: false);
    }

    public virtual void Close()
    {
        if (IsOpen()) SlideOut(Hide);
    }

    protected override void Begin() => Object.SetActive(wasOpened);
}
