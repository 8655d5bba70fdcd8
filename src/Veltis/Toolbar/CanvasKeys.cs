namespace Veltis.Toolbar;

/// <summary>
/// While no screen or card with keys of its own is in front, Tab moves a ring over all that the pointer could press, and Enter presses
/// what is in the ring.
/// </summary>
internal sealed class CanvasKeys : Component
{
    private readonly FocusRing ring = new();

    /// <summary>Made once, as every frame hands it on.</summary>
    private Func<Selectable?>? usual;

    protected override void Step()
    {
        bool listens = !Inputs.TextFocus && Modals.Front == null && SlidingScreens.Front == null;
        if (ring.Target is { } ringed && (!listens || Controls.IsPointerDown() || !IsReachable(ringed))) ring.MoveTo(null);
        if (!listens) return;
        if (ScreenKeys.AskForSearch && BarRules.Search)
        {
            SystemsTray.Required.GiveWay();
            AnatomySearchScreen.Required.Open();
        }
        if (Inputs.WentDown(Key.Tab)) ring.StepThrough(Reachable());
        else ring.PressOnEnter(usual ??= UsualForEnter);
    }

    /// <summary>What has scrolled out of a list's sight can be scrolled back.</summary>
    private static bool IsReachable(Selectable control)
    {
        if (!control.AcceptsInput) return false;
        var seen = control.Object.GetInParents<ScrollView>()?.Rect ?? control.Rect;
        return UiPointers.HitTest(seen.ScreenArea.Center)?.Object.IsWithin(seen.Object) == true;
    }

    private Selectable? UsualForEnter() => Reachable().Find(control => control.Get<TakesEnter>() != null);

    /// <summary>The bars first, and what has opened from the tool bar last, where Shift+Tab finds it at once.</summary>
    private List<Selectable> Reachable() =>
    [
        .. ScalingManager.Required.Object.GetAllInChildren<Selectable>().Where(control => control is IPointerClick && IsReachable(control))
            .OrderBy(PlaceOf),
    ];

    private int PlaceOf(Selectable control)
    {
        var bar = ToolBar.Current;
        return control.Object.IsWithin(bar.rect.Object) ? 0
            : bar.Companions.Exists(control.Object.IsWithin) ? 1
            : control.Object.IsWithin(Object) ? 3 : 2;
    }
}
