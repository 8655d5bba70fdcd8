namespace Veltis.Ui;

/// <summary>
/// Sits beside a label whose words are put together by code. It has them composed anew in every language, and breaks their lines
/// by that language's rules at whatever width the label has.
/// </summary>
public sealed class ComposedText : UiComponent
{
    private float fittedWidth;
    private bool hasWoken;

    public required Func<string> Compose
    {
        get;
        set
        {
            field = value;
            if (hasWoken) Refresh();
        }
    }

    public Label Label => Get<Label>()!;

    protected override void Wake()
    {
        hasWoken = true;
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

    private void Refresh()
    {
        string words = Compose();
        var texts = fittedWidth > 0 && Label.Wrap ? LocalizationManager.instance : null;
        Label.Text = texts?.ModifyLanguageEndings(words, Label.SettingsFor(fittedWidth)) ?? words;
    }
}
