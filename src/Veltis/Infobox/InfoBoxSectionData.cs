namespace Veltis.Infobox;

/// <summary>The height of one section of the info box. What does not fit into it is cut off, so a section folds as it shrinks.</summary>
public sealed class InfoBoxSectionData : UiComponent
{
    private readonly Tween height;

    public InfoBoxSectionData() => height = new(this, () => CurrentHeight, value => this.Prefer(height: value).Faded(value > 0 ? 1 : 0));

    /// <summary>The section's height when it is shown.</summary>
    public float DesiredHeight { get; set; }

    public float CurrentHeight => this.Element().PreferredHeight;

    /// <summary>The height that it has or is on its way to.</summary>
    public float TargetHeight { get; private set; }

    public void Show() => MoveTo(DesiredHeight, 0);

    public void Hide() => MoveTo(0, 0);

    /// <summary>While the box is out of sight this takes no time, so that it slides in complete.</summary>
    public void MoveTo(float target, float seconds, Action? whenArrived = null)
    {
        TargetHeight = target;
        if (seconds > 0 && InfoBoxPositioner.Required.IsInSight)
        {
            height.To(target, seconds, whenArrived);
            return;
        }
        height.Jump(target);
        whenArrived?.Invoke();
    }

    protected override void Wake() => this.Masked().Hide();
}
