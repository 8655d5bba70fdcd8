namespace Veltis.Ui;

/// <summary>A toggle whose labels take the tint of its state.</summary>
public class PemrodToggleCS : Toggle
{
    public UITextCS? uiText, uiText2;

    protected override void OnStateChanged(ControlState state)
    {
        base.OnStateChanged(state);
        var tint = Tints.For(state is ControlState.Pressed or ControlState.Disabled ? state : ControlState.Normal);
        uiText?.UpdateTextColor(tint);
        uiText2?.UpdateTextColor(tint);
    }
}
