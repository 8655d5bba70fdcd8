namespace Veltis.Search;

/// <summary>The colour of the icon, and the strength of the icon, of its disabled twin and of the tile behind them.</summary>
public readonly record struct FilterButtonLook(bool InOnColor, float Icon, float Overlay, float Scale = 1, float DisabledIcon = 0);

/// <summary>A look of a <see cref="FilterSystemButton"/>, and what a click does in it.</summary>
public abstract class FilterSystemButtonState(FilterSystemButton owner, FilterButtonLook look, bool takesClicks = true)
    : SystemTileState(owner, takesClicks)
{
    protected FilterSystemButton button => owner;

    public abstract void ButtonPressed();

    protected void Switch(bool on)
    {
        button.parentAnatomyFilter?.UpdateFilter(button.system, on);
        if (on) button.GoToOnState();
        else button.GoToOffState();
    }

    protected override (Graphic, Color, float)[] Targets()
    {
        Color main = IconColor(look.InOnColor);
        return
        [
            (button.mainImage, main.WithAlpha(main.A * look.Icon), look.Scale),
            (button.disabledImage, IconColor(isLit: false).WithAlpha(look.DisabledIcon), look.Scale),
            (button.overlayImage, Ground(look.InOnColor, look.Overlay), look.Scale),
        ];
    }
}

public sealed class FilterSystemButtonOffNormalState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(false, 1, Faint))
{
    public override void ButtonPressed() => Switch(on: true);
}

/// <summary>A pressed button shows the colour that the click will give it.</summary>
public sealed class FilterSystemButtonOffPressedState(FilterSystemButton owner)
    : FilterSystemButtonState(owner, new(true, 1, Strong, PressedScale))
{
    public override void ButtonPressed() => Switch(on: true);
}

public sealed class FilterSystemButtonOnNormalState(FilterSystemButton owner) : FilterSystemButtonState(owner, new(true, 1, Strong))
{
    public override void ButtonPressed() => Switch(on: false);
}

public sealed class FilterSystemButtonOnPressedState(FilterSystemButton owner)
    : FilterSystemButtonState(owner, new(false, 1, Faint, PressedScale))
{
    public override void ButtonPressed() => Switch(on: false);
}

/// <summary>Filtering is switched off.</summary>
public sealed class FilterSystemButtonUnavailableState(FilterSystemButton owner)
    : FilterSystemButtonState(owner, new(false, 0.15f, 0.15f), takesClicks: false)
{
    public override void ButtonPressed() => Log.Message("FilterSystemButtonUnavailableState - ButtonPressed: system: " + button.system);
}

/// <summary>The search has no hit in this system.</summary>
public sealed class FilterSystemButtonDisabledState(FilterSystemButton owner)
    : FilterSystemButtonState(owner, new(false, 0, 0, DisabledIcon: 1), takesClicks: false)
{
    public override void ButtonPressed() { }
}
