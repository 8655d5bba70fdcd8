namespace Veltis.Ui;

/// <summary>
/// Sits beside a label whose words are put together by code. It has them composed anew in every language, and breaks their lines
/// by that language's rules at whatever width the label has.
/// </summary>
public sealed class ComposedText : UiComponent
{
    private float fittedWidth;

    public required Func<string> Compose
    {
        get;
        set
        {
            field = value;
            if (HasWoken) Refresh();
        }
    }

    public Label Label => Get<Label>()!;

    private bool HasWoken { get; set; }

    protected override void Wake()
    {
        HasWoken = true;
        LocalizationManager.instance?.onLanguageChange.Add(this, _ => Refresh());
        Refresh();
    }

    protected override void LateStep()
    {
        UiCanvas.UpdateLayout();
        if (Rect.Width == fittedWidth) return;
        fittedWidth = Rect.Width;
        Refresh();
    }

    private void Refresh() => Label.Text = fittedWidth > 0 && Label.Wrap && LocalizationManager.instance is { } texts
        ? texts.ModifyLanguageEndings(Compose(), Label.SettingsFor(fittedWidth))
        : Compose();
}
