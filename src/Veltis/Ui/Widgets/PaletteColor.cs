namespace Veltis.Ui;

/// <summary>The colour id of a themed graphic.</summary>
internal struct PaletteColor
{
    private float paletteAlpha;

    public string? ID { get; private set; }

    public void Set(Graphic graphic, string? id)
    {
        ID = id;
        if (id == null) return;
        graphic.Color = ColorManager.GetColor(id);
        paletteAlpha = graphic.Alpha;
    }

    /// <summary>Takes the current theme's colour. What its owner has faded stays faded.</summary>
    public void Refresh(Graphic graphic)
    {
        if (ID == null) return;
        float? faded = graphic.Alpha != paletteAlpha ? graphic.Alpha : null;
        Set(graphic, ID);
        graphic.Alpha = faded ?? graphic.Alpha;
    }
}
