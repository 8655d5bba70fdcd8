namespace Veltis.Ui;

/// <summary>
/// Asks before a mode ends, for a layout that keeps such a screen. Ours ask the same with popups, so their scenes hold none. Back and a tap
/// beside the card cancel.
/// </summary>
public abstract class LeaveWarningUIScreen<TSelf>(string titleTextID, string textID) : WarningUIScreen
    where TSelf : LeaveWarningUIScreen<TSelf>
{
    public static TSelf? instance { get => field.Alive() ? field : null; private set; }

    /// <summary>The mode stays on.</summary>
    public void CancelButtonPressed() => Close();

    public void OutsideSpacePressed() => CancelButtonPressed();

    protected override void Wake()
    {
        instance = (TSelf)this;
        OnBack = CancelButtonPressed;
        Ask(titleTextID, textID, OutsideSpacePressed);
    }
}
