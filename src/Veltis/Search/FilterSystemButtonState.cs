namespace Veltis.Search;

/// <summary>The colour of the icon, and the strength of the icon, of its disabled twin and of the tile behind them.</summary>
public readonly record struct FilterButtonLook(bool InOnColor, float Icon, float Overlay, float Scale = 1, float DisabledIcon = 0);

/// <summary>A look of a <see cref="FilterSystemButton"/>, and what a click does in it.</summary>
public abstract class FilterSystemButtonState(FilterSystemButton owner, FilterButtonLook look) : State
{
    private const float Seconds = 0.25f;

    protected FilterSystemButton button => owner;

    public override void BeginEnter()
    {
        base.BeginEnter();
        var clip = Prepare();
        foreach (var (image, color) in Targets())
        {
            clip.Add(image.Color, color, Seconds, value => image.Color = value);
            clip.Add(image.Rect.LocalScale, new Vector2(look.Scale), Seconds, value => image.Rect.LocalScale = value);
        }
        clip.Play(FinishEnter);
    }

    public override void ForceEnter()
    {
        Prepare();
        foreach (var (image, color) in Targets()) (image.Color, image.Rect.LocalScale) = (color, new(look.Scale));
        FinishEnter();
    }

    public abstract void ButtonPressed();

    protected void Switch(bool on)
    {
        button.parentAnatomyFilter?.UpdateFilter(button.system, on);
        if (on) button.GoToOnState();
        else button.GoToOffState();
    }

    private Clip Prepare()
    {
        button.button.Interactable = this is not (FilterSystemButtonUnavailableState or FilterSystemButtonDisabledState);
        return button.animation.Clear();
    }

    private (Graphic Image, Color Color)[] Targets()
    {
        Color off = ColorManager.GetColor(button.offColorID), main = look.InOnColor ? ColorManager.GetColor(button.onColorID) : off;

        // Only their colours tell the icons of arteries and veins apart.
        if (SystemIcons.HasOwnColors(button.system)) off = main = Color.White;
        return
        [
            (button.mainImage, main.WithAlpha(main.A * look.Icon)),
            (button.disabledImage, off.WithAlpha(look.DisabledIcon)),
            (button.overlayImage, ColorManager.GetColor(look.InOnColor ? "filter_tile_on" : "filter_tile").WithAlpha(look.Overlay)),
        ];
    }
}

public sealed class FilterSystemButtonOffNormalState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(false, 1, 0.25f))
{
    public override void ButtonPressed() => Switch(on: true);
}

/// <summary>A pressed button shows the colour that the click will give it.</summary>
public sealed class FilterSystemButtonOffPressedState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(true, 1, 0.625f, 0.8f))
{
    public override void ButtonPressed() => Switch(on: true);
}

public sealed class FilterSystemButtonOnNormalState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(true, 1, 0.625f))
{
    public override void ButtonPressed() => Switch(on: false);
}

public sealed class FilterSystemButtonOnPressedState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(false, 1, 0.25f, 0.8f))
{
    public override void ButtonPressed() => Switch(on: false);
}

/// <summary>Filtering is switched off.</summary>
public sealed class FilterSystemButtonUnavailableState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(false, 0.15f, 0.15f))
{
    public override void ButtonPressed() => Log.Message("FilterSystemButtonUnavailableState - ButtonPressed: system: " + button.system);
}

/// <summary>The search has no hit in this system.</summary>
public sealed class FilterSystemButtonDisabledState(FilterSystemButton owner)
    : FilterSystemButtonState(owner, new(false, 0, 0, DisabledIcon: 1))
{
    public override void ButtonPressed() { }
}
