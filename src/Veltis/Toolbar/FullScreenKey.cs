namespace Veltis.Toolbar;

/// <summary>F11 gives the program the whole monitor, and over the model does what the button does. Escape leads back.</summary>
internal sealed class FullScreenKey : Component
{
    private readonly BackStep leave = new("full_window", () => Host.Desktop.FillsMonitor = false);

    protected override void Step()
    {
        if (Inputs.WentDown(Key.F11)) Toggle(ToolBar.Current);
        leave.Hold(Host.Desktop.FillsMonitor && !ToolBar.Current.isInFullScreenMode());
    }

    private static void Toggle(ToolBar bar)
    {
        bool leaves = Host.Desktop.FillsMonitor, showsBars = !bar.isInFullScreenMode();
        if (leaves != showsBars && BarRules.FullScreen && Controls.AreControlsEnabled()) bar.FillMonitor();
        Host.Desktop.FillsMonitor = !leaves;
    }
}
