namespace Veltis.Toolbar;

/// <summary>The card at the left edge in which the user picks a region and switches its systems on and off.</summary>
public sealed partial class SystemsTray : SingleStateMachine<SystemsTray>
{
    private readonly BackStep back;
    private SystemsTrayState? lastState;
    private bool buttonsAreStale;

    public List<SystemButton> buttons { get; } = [];

    internal Clip animation { get; }

    private static InfoBoxPositioner Box => InfoBoxPositioner.Required;

    public bool IsActive() => IsOpen() || CurrentState is SystemsTrayClosedStateIPhone;

    public bool IsOpen() => CurrentState is SystemsTrayOpenStateIPad or SystemsTrayOpenStateIPhone;

    public bool ButtonsAnimating() => buttons.Exists(button => button.animation.IsPlaying);

    public void Open()
    {
        Log.Message("Systems Tray - Open");
        GoTo(UniversalAppMaster.IsIPad() ? new SystemsTrayOpenStateIPad(this) : new SystemsTrayOpenStateIPhone(this));
    }

    public void Close() => GoTo(UniversalAppMaster.IsIPad() ? new SystemsTrayInactiveState(this) : new SystemsTrayClosedStateIPhone(this));

    public void Toggle()
    {
        if (IsOpen()) Close();
        else Open();
    }

    public void Deactivate() => GoTo(new SystemsTrayInactiveState(this));

    /// <summary>Closes the tray where the screen has no room for both it and the info box.</summary>
    public void GiveWay()
    {
        if (IsOpen() && CheckForInfoBoxOverlap()) Close();
    }

    /// <summary>Comes by itself in every frame.</summary>
    public void DetermineActiveState()
    {
        if (CurrentState is not SystemsTrayInactiveState && !BarRules.Systems) Deactivate();
    }

    public void MoveOffScreen()
    {
        if (!IsActive()) return;
        var left = (SystemsTrayState)CurrentState!;
        GoTo(new SystemsTrayOffScreenState(this));
        lastState = left;
    }

    public void MoveOnScreen()
    {
        Log.Message("moving on screen");
        if (lastState != null) GoTo(lastState);
    }

    public void UpdateButtons()
    {
        if (!IsOpen()) return;
        buttonsAreStale = false;
        foreach (var button in buttons) button.UpdateState();
    }

    protected override void Wake()
    {
        base.Wake();
        void MarkStale() => buttonsAreStale = true;
        HistoryManager.Required.historyChanged.Add(this, MarkStale);
        TimelineManagerFunctions.Required.onInitTimeline.Add(this, MarkStale);
        ViewLoader.Required.viewChanged.Add(this, MarkStale);
        SystemAndRegionManager.Required.onSystemSwitched.Add(this, MarkStale);
        GenderController.Required.genderChangeEvent.Add(this, _ => MarkStale());
        ContentLauncher.Required.Opening.Add(this, () => RegionSelector.Required.Reset());
        // Who taps the body wants to read about it.
        Controls.OnClick.Add(this, position =>
        {
            if (UiPointers.HitTest(position) == null) GiveWay();
        });
    }

    protected override void LateStep()
    {
        DetermineActiveState();
        if (buttonsAreStale && !CameraFunctions.Required.animating) UpdateButtons();
    }

    private void GoTo(SystemsTrayState state)
    {
        lastState = null;
        if (state.GetType() == CurrentState!.GetType()) return;
        ChangeState(state, simultaneous: true);
        // Off screen it keeps its place among the steps back.
        if (state is not SystemsTrayOffScreenState) back.Hold(IsOpen());
        if (!IsOpen()) RegionTray.instance?.Close();
        ShareRoom();
        UpdateButtons();
    }

    /// <summary>Beside the info box if there is room for both and the body, else in its place.</summary>
    private void ShareRoom()
    {
        bool crowded = CheckForInfoBoxOverlap();
        if (IsOpen() && !crowded) ScreenRoom.Reserve(Rect, ScreenEdge.Left);
        else ScreenRoom.Release(Rect);

        if (InfoBoxPositioner.instance == null) return;
        if (IsOpen() && crowded) Box.MakeRoomForSystemsTray(force: false);
        else if (ToolBar.Current.isInFullScreenMode()) Box.ResetTrayReturn();
        else Box.ReturnInfoBoxToOriginalPosition();
    }
}
