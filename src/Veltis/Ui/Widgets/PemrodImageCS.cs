namespace Veltis.Ui;

/// <summary>An image or box whose colours are palette ids, and follow the theme.</summary>
public class PemrodImageCS : Image, IThemed
{
    private PaletteColor fill;

    /// <summary>While it is null, the colour is the owner's business.</summary>
    public string? colorID
    {
        get => fill.ID;
        set
        {
            if (value != fill.ID) fill.Set(this, value);
        }
    }

    public string? BorderID { get; set { field = value; ApplyTheme(); } }
    public string? ShadowID { get; set { field = value; ApplyTheme(); } }

    public void ApplyTheme()
    {
        fill.Refresh(this);
        if (BorderID != null) BorderColor = ColorManager.GetColor(BorderID);
        if (ShadowID != null) Shadow = Shadow with { Color = ColorManager.GetColor(ShadowID) };
    }
}
