namespace Veltis.Toolbar;

/// <summary>Tab moves a ring over the buttons of the bars, their panels and the tray; Enter presses the one in the ring.</summary>
internal sealed class BarKeys : Component
{
    private readonly FocusRing ring = new();

    protected override void Step()
    {
        bool listens = Controls.AreControlsEnabled() && !Inputs.TextFocus && Modals.Front == null;
        if (ring.Target is { } ringed && (!listens || Controls.IsPointerDown() || !IsReachable(ringed))) ring.MoveTo(null);
        if (!listens) return;
        if (Inputs.WentDown(Key.Tab)) ring.StepThrough(Reachable());
        else ring.PressOnEnter();
    }

    private static bool IsReachable(Selectable button) => button.AcceptsInput && Screen.SafeArea.Contains(button.Rect.ScreenArea.Center);

    /// <summary>The tool bar first, then the other bars and what has opened from it.</summary>
    private List<Selectable> Reachable()
    {
        var bar = ToolBar.Current;
        return
        [
            .. bar.Companions.Append(Object).SelectMany(root => root.GetAllInChildren<Button>()).Where(IsReachable)
                .OrderBy(button => !button.Object.IsWithin(bar.rect.Object)),
        ];
    }
}
