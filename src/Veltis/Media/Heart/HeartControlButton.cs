namespace Veltis.Media;

/// <summary>One of the heart panel's switches. A click does not switch it: the panel does, so the two never disagree.</summary>
public sealed class HeartControlButton(AnimatedButton button)
{
    public AnimatedButton animatedButton { get; } = button.Reflecting();

    /// <summary>For a button that changes its size, or has lines at its sides. Those on the panel's card have neither.</summary>
    public CustomAnimation? CustomAnimation { get; init; }
    public BorderController? borderController { get; init; }

    public void PlayAnimation(bool forward)
    {
        if (forward) CustomAnimation?.PlayForward(AnimationHelper.beatingHeartControlsAnimationDuration);
        else CustomAnimation?.PlayReverse(AnimationHelper.beatingHeartControlsAnimationDuration);
    }

    public void SetLeftBorder(bool isOn) => borderController?.SetLeftBorder(isOn);

    public void SetRightBorder(bool isOn) => borderController?.SetRightBorder(isOn);

    public void SetTopBorder(bool isOn) => borderController?.SetTopBorder(isOn);

    public void SetBottomBorder(bool isOn) => borderController?.SetBottomBorder(isOn);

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

/// <summary>The lines at the sides of a control, each of which it may lack.</summary>
public sealed class BorderController(UiRect? topBorder, UiRect? bottomBorder, UiRect? leftBorder, UiRect? rightBorder)
{
    public void SetTopBorder(bool isOn) => topBorder?.Object.SetActive(isOn);

    public void SetBottomBorder(bool isOn) => bottomBorder?.Object.SetActive(isOn);

    public void SetLeftBorder(bool isOn) => leftBorder?.Object.SetActive(isOn);

    public void SetRightBorder(bool isOn) => rightBorder?.Object.SetActive(isOn);
}
