namespace Veltis.Media;

/// <summary>One of the heart panel's switches. A click does not switch it: the panel does, so the two never disagree.</summary>
public sealed class HeartControlButton(AnimatedButton button)
{
    public AnimatedButton animatedButton { get; } = button.Reflecting();

    public void SetButtonState(bool isOn)
    {
        if (animatedButton.IsActive()) animatedButton.Reflect(isOn);
    }

    public void SetButtonAvailability(bool isEnabled)
    {
        if (isEnabled) animatedButton.TurnOff(force: true);
        else animatedButton.Disable(force: true);
    }
}
