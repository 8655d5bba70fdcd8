namespace Engine.Canvas;

/// <summary>A control that a click switches on and off.</summary>
public class Toggle : Selectable, IPointerClick
{
    private bool isOn;

    /// <summary>Raised on every change, by the user or by code, except through <see cref="SetWithoutNotify"/>.</summary>
    public Signal<bool> ValueChanged { get; } = new();

    /// <summary>Raised on every change without exception: for what shows the value.</summary>
    public Signal<bool> LookChanged { get; } = new();

    public bool IsOn { get => isOn; set => Set(value, notify: true); }

    /// <summary>Drawn only while the toggle is on.</summary>
    public Graphic? Check { get; set { field = value; value?.Enabled = isOn; } }

    public ToggleGroup? Group
    {
        get;
        set
        {
            field?.Members.Remove(this);
            field = value;
            value?.Members.Add(this);
            if (isOn) SwitchOthersOff(notify: false);
        }
    }

    public void SetWithoutNotify(bool on) => Set(on, notify: false);

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (AcceptsInput && (!isOn || Group is not { AllowSwitchOff: false })) IsOn = !isOn;
    }

    protected override void Removed() => Group = null;

    private void Set(bool on, bool notify)
    {
        if (on == isOn) return;
        isOn = on;
        Check?.Enabled = on;
        LookChanged.Raise(on);
        if (on) SwitchOthersOff(notify);
        if (notify) ValueChanged.Raise(on);
    }

    private void SwitchOthersOff(bool notify)
    {
        foreach (var other in Group?.Members.ToArray() ?? [])
            if (other != this) other.Set(false, notify);
    }
}
