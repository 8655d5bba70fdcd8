namespace Veltis.Ui;

/// <summary>Two looks, up and down, for the graphic on its object and the label "Text" below it. It takes no clicks itself.</summary>
public sealed class ToggleCS : UiComponent, IThemed
{
    /// <summary>A state with a sprite changes only the sprite, one without only the colour; this changes both.</summary>
    public bool changeColorAndSprite;

    public Sprite? upSprite, downSprite;

    /// <summary>Whether the label switches its text too.</summary>
    public bool textButton;

    public bool startingState;

    /// <summary>Always follows this one.</summary>
    public ToggleCS? childToggle;

    private bool buttonPressed, doneInitialStateChange;

    /// <summary>A state without an id leaves the colour alone.</summary>
    public string? upColorID { get; set { field = value; RecolorIf(!buttonPressed); } }
    public string? downColorID { get; set { field = value; RecolorIf(buttonPressed); } }

    public Color upState => ColorManager.GetColor(upColorID);
    public Color downState => ColorManager.GetColor(downColorID);

    private Sprite? StateSprite => buttonPressed ? downSprite : upSprite;

    public bool getState() => buttonPressed;

    public UITextCS? GetUIText() => Object.Children.LastOrDefault(child => child.Name == "Text")?.Get<UITextCS>();

    public void ToggleState() => setState(!buttonPressed);

    public void setState(bool down, bool ignoreTextColorChange = false, bool ignoreBoxColorChange = false)
    {
        (doneInitialStateChange, buttonPressed) = (true, down);
        var graphic = Get<Graphic>();
        if (graphic is Image image && (StateSprite != null || changeColorAndSprite)) image.Sprite = StateSprite;
        RecolorIf(graphic is not Box || !ignoreBoxColorChange && (StateSprite == null || changeColorAndSprite));
        if (graphic != null && textButton) GetUIText()?.SetText(down, ignoreTextColorChange);
        childToggle?.setState(down, ignoreTextColorChange);
    }

    /// <summary>Graphics that hold an id follow the theme by themselves.</summary>
    public void ApplyTheme() => RecolorIf(Get<Graphic>() is not IThemed && (StateSprite == null || changeColorAndSprite));

    protected override void Begin()
    {
        if (!doneInitialStateChange) setState(startingState);
    }

    private void RecolorIf(bool wanted)
    {
        if (!wanted || !doneInitialStateChange || (buttonPressed ? downColorID : upColorID) is not { } id) return;
        switch (Get<Graphic>())
        {
            case PemrodImageCS image: image.colorID = id; break;
            case PemrodTextCS text: text.colorID = id; break;
            case { } plain: plain.Color = ColorManager.GetColor(id); break;
        }
    }
}
