namespace Veltis.Ui;

/// <summary>A label whose colour is a palette id, and follows the theme.</summary>
public class PemrodTextCS : Label, IThemed
{
    private PaletteColor ink;

    /// <summary>While it is null, the colour is the owner's business.</summary>
    public string? colorID { get => ink.ID; set => ink.Set(this, value); }

    public void ApplyTheme() => ink.Refresh(this);
}
