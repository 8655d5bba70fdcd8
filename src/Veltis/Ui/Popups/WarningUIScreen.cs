namespace Veltis.Ui;

/// <summary>
/// A question that belongs to a feature's own screens and, unlike a popup, is kept and shown again. A subclass fills its
/// <see cref="ModalPanel.Card"/> when it wakes.
/// </summary>
public class WarningUIScreen : ModalPanel
{
    private bool wasOpened;

    public WarningUIScreen() => Layer = UiLayers.WarningScreens;

    /// <summary>What the back button does. Null for a screen that pushes an entry of its own on the back-button stack.</summary>
    protected Action? OnBack { get; set; }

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

    internal override bool TakeBackPress()
    {
        if (IsSettled) OnBack?.Invoke();
        return OnBack != null;
    }

    /// <summary>The root of a template: the screen alone, out of sight until it is opened.</summary>
    protected static SceneObject Build<T>(string name) where T : WarningUIScreen, new() =>
        new SceneObject(name).AsUi().Hidden().Object.Add<T>().Object;

    /// <param name="outside">What a tap beside the card does.</param>
    protected void Ask(string titleTextID, string? textID, Action outside)
    {
        Card.SetBackground("popup_fade_bg", outside);
        Card.SetTitleText(titleTextID);
        if (textID != null) Card.AddTextElement(textID);
    }

    protected override void Begin() => Object.SetActive(wasOpened);
}
