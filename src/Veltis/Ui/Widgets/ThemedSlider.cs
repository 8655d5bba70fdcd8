namespace Veltis.Ui;

/// <summary>A slider that turns grey while it is disabled. Faded, its track would show through its handle.</summary>
public sealed class ThemedSlider : Slider
{
    protected override void OnStateChanged(ControlState state)
    {
        base.OnStateChanged(state);
        bool disabled = state == ControlState.Disabled;
        string colorID = disabled ? "ink_disabled" : "accent_fill";
        Fill?.Get<PemrodImageCS>()?.colorID = colorID;
        if (Handle?.Get<PemrodImageCS>() is { } handle) (handle.colorID, handle.BorderID) = (disabled ? "panel" : "on_fill", colorID);
    }
}
