using static Veltis.Body.SystemAndRegionManager;

namespace Veltis.Toolbar;

/// <summary>A look of a <see cref="SystemButton"/>, and what a click does in it. Pressed, it shows what the click will make it.</summary>
/// <param name="status">Of the system in the region; null where the region has nothing of it.</param>
public abstract class SystemButtonState(SystemButton button, int? status, bool pressed = false)
    : SystemTileState(button, takesClicks: status != null)
{
    public void ButtonPressed(string region)
    {
        if (status == On)
        {
            SystemAndRegionManager.Required.TurnSystemOff(button.system, region);
            button.GoToOffState();
        }
        else if (status != null)
        {
            SystemAndRegionManager.Required.TurnSystemOn(button.system, region);
            button.GoToOnState();
        }
    }

    /// <summary>The state of the same status with or without a finger on it.</summary>
    public SystemButtonState Twin(bool pressed) => status switch
    {
        On => pressed ? new SystemButtonOnPressedState(button) : new SystemButtonOnNormalState(button),
        Off => pressed ? new SystemButtonOffPressedState(button) : new SystemButtonOffNormalState(button),
        PartlyOn => pressed ? new SystemButtonPartiallyOnPressedState(button) : new SystemButtonPartiallyOnNormalState(button),
        _ => this,
    };

    protected override (Graphic, Color, float)[] Targets()
    {
        bool looksOn = status == On != pressed;
        float strength = status == null ? Faint : 1;
        return
        [
            (button.mainImage, IconColor(looksOn).WithAlpha(strength), pressed ? PressedScale : 1),
            (button.caption, Ink(looksOn).WithAlpha(strength), 1),
            (button.partialImage, ColorManager.GetColor("accent").WithAlpha(status == PartlyOn && !pressed ? 1 : 0), 1),
            (button.overlayImage, Ground(looksOn, looksOn ? Strong : Faint), 1),
        ];
    }
}

public sealed class SystemButtonOffNormalState(SystemButton owner) : SystemButtonState(owner, Off);

public sealed class SystemButtonOffPressedState(SystemButton owner) : SystemButtonState(owner, Off, pressed: true);

public sealed class SystemButtonOnNormalState(SystemButton owner) : SystemButtonState(owner, On);

public sealed class SystemButtonOnPressedState(SystemButton owner) : SystemButtonState(owner, On, pressed: true);

public sealed class SystemButtonPartiallyOnNormalState(SystemButton owner) : SystemButtonState(owner, PartlyOn);

public sealed class SystemButtonPartiallyOnPressedState(SystemButton owner) : SystemButtonState(owner, PartlyOn, pressed: true);

public sealed class SystemButtonDisabledState(SystemButton owner) : SystemButtonState(owner, null);
