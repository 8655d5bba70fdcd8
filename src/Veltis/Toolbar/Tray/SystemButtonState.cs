using static Veltis.Body.SystemAndRegionManager;

namespace Veltis.Toolbar;

/// <summary>A look of a <see cref="SystemButton"/>, and what a click does in it. Pressed, it shows what the click will make it.</summary>
/// <param name="status">Of the system in the region; null where the region has nothing of it.</param>
public abstract class SystemButtonState(SystemButton button, int? status, bool pressed = false) : State
{
    private const float Seconds = 0.25f, PressedScale = 0.8f, Faint = 0.25f, Strong = 0.625f;

    private Vector2 Scale => new(pressed ? PressedScale : 1);

    public override void BeginEnter()
    {
        base.BeginEnter();
        var (clip, icon) = (Prepare(), button.mainImage.Rect);
        foreach (var (graphic, color) in Targets()) clip.Add(graphic.Color, color, Seconds, value => graphic.Color = value);
        clip.Add(icon.LocalScale, Scale, Seconds, scale => icon.LocalScale = scale).Play(FinishEnter);
    }

    public override void ForceEnter()
    {
        Prepare();
        foreach (var (graphic, color) in Targets()) graphic.Color = color;
        button.mainImage.Rect.LocalScale = Scale;
        FinishEnter();
    }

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

    private Clip Prepare()
    {
        button.button.Interactable = status != null;
        return button.animation.Clear();
    }

    private (Graphic Graphic, Color Color)[] Targets()
    {
        bool looksOn = status == On != pressed;
        float strength = status == null ? Faint : 1;
        var ink = ColorManager.GetColor(looksOn ? button.onColorID : button.offColorID).WithAlpha(strength);
        return
        [
            (button.mainImage, SystemIcons.HasOwnColors(button.system) ? Color.White.WithAlpha(strength) : ink),
            (button.caption, ink),
            (button.partialImage, ColorManager.GetColor("accent").WithAlpha(status == PartlyOn && !pressed ? 1 : 0)),
            (button.overlayImage, ColorManager.GetColor(looksOn ? "filter_tile_on" : "filter_tile").WithAlpha(looksOn ? Strong : Faint)),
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
