namespace Veltis.Toolbar;

/// <summary>Tab moves a ring over the buttons of the bar, its panels and the tray; Enter presses the one in the ring.</summary>
internal sealed class BarKeys : Component
{
    private const float RingWidth = 4;

    private Button? ringed;
    private PemrodImageCS? ring;

    protected override void Step()
    {
        bool listens = Controls.AreControlsEnabled() && !Inputs.TextFocus && Modals.Front == null;
        if (ring != null && (!listens || Controls.IsPointerDown() || !IsReachable(ringed!))) RemoveRing();
        if (!listens) return;
        if (Inputs.WentDown(Key.Tab)) MoveRing(Inputs.Modifiers.HasFlag(KeyModifiers.Shift) ? -1 : 1);
        // On release, or the field that the press brings up would take the same key.
        else if (ring != null && (Inputs.WentUp(Key.Enter) || Inputs.WentUp(Key.KeypadEnter))) ringed!.OnPointerClick(new PointerEvent());
    }

    private static bool IsReachable(Button button) => button.AcceptsInput && Screen.SafeArea.Contains(button.Rect.ScreenArea.Center);

    private void MoveRing(int direction)
    {
        // The bar first, then what has opened from it.
        var bar = ToolBar.Current.rect.Object;
        List<Button> all = [.. Object.GetAllInChildren<Button>().Where(IsReachable).OrderBy(button => !button.Object.IsWithin(bar))];
        if (all.Count == 0) return;
        int now = ringed == null ? -1 : all.IndexOf(ringed);
        RemoveRing();
        ringed = all[now < 0 && direction < 0 ? all.Count - 1 : (now + direction + all.Count) % all.Count];
        ring = ringed.AddFill("Focus Ring", "clear").Floating().Stretch().Passive().Rounded(Metrics.Radius).Outlined("accent", RingWidth);
    }

    private void RemoveRing()
    {
        ring?.Object.DestroyNow();
        ring = null;
    }
}
