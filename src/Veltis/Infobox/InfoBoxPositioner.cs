namespace Veltis.Infobox;

/// <summary>
/// Moves the frame that carries the info box along the right edge of the screen. At x = 0 the box is open; at x = its width
/// it is just off screen.
/// </summary>
public sealed partial class InfoBoxPositioner : SingleStateMachine<InfoBoxPositioner>, IDragHandler
{
    /// <summary>How much of the box is beyond the edge when it is put aside.</summary>
    private const float MinimizedShare = 0.75f;

    /// <summary>Of the way aside: a finger that has slipped so far on a button did not mean to move the box.</summary>
    private const float Slip = 0.15f;

    private readonly UiRect card;
    private readonly Tween slide;
    private bool canBeDragged, isHeld, boxPositionIsSet, movedForSystemTray;
    private float reopenReturnPositionX, grabOffset;
    private float? placeBefore;

    /// <summary>Where the user has put the box: 0 is open, 1 minimised. It outlasts a turn of the screen.</summary>
    private float normalizedPosition;

    public InfoBoxPositioner(UiRect card) => (this.card, slide) = (card, new(this, () => Rect.X, MoveTo));

    /// <summary>Raised with 0 for the open position, up to 1 for the minimised one and beyond.</summary>
    public Signal<float> moved { get; } = new();

    public bool IsInSight => Rect.X < GetOffScreenPosition();

    /// <summary>It is kept away, whatever is selected.</summary>
    public bool IsHidden => CurrentState is InfoBoxPositionerHideMenuState;

    /// <summary>So far that a press fetches it back.</summary>
    public bool IsAside => Math.Abs(Rect.X - GetOpenPosition()) >= Math.Abs(Rect.X - GetClosedPosition());

    internal void FitWidth()
    {
        Rect.Wide(InfoBoxRoom.Width);
        card.Wide(InfoBoxRoom.Width - 2 * InfoBoxRoom.Margin);
    }

    public float GetOpenPosition() => -ScreenRoom.Taken.Right;

    public float GetClosedPosition() => Rect.Width + GetOpenPosition();

    public float GetOffScreenPosition() => Rect.Width;

    public float GetMinimumOpenScreenPosition() => MinimizedShare * Rect.Width + GetOpenPosition();

    public float GetInfoBoxLeftmostEdgePosition() => LeftEdgeAt(GetOpenPosition());

    public float GetInfoBoxCurrentLeftEdgePosition() => LeftEdgeAt(Rect.X);

    public float GetReopenReturnPositionX() => reopenReturnPositionX;

    public bool GetBoxPositionIsSet() => boxPositionIsSet;

    public bool ShouldForceInfoBoxUpdate() => CurrentState is not InfoBoxPositionerOpenedState;

    /// <summary>Opens the box fully, wherever the user left it.</summary>
    public void Open()
    {
        boxPositionIsSet = false;
        ChangeState(new InfoBoxPositionerOpenedState(this), skipIfSame: false);
    }

    public void MoveOnScreen()
    {
        if (!IsHidden) ChangeState(new InfoBoxPositionerOpenedState(this));
    }

    public void MoveOffScreen()
    {
        if (!IsHidden) ChangeState(new InfoBoxPositionerOffScreenState(this));
    }

    public void MakeAlwaysAvailable()
    {
        if (CurrentState is InfoBoxPositionerOffScreenState) Open();
    }

    /// <summary>Keeps the box away, whatever is selected, until <see cref="UnhideBox"/> or <see cref="Open"/>.</summary>
    public void HideBox(bool force)
    {
        if (force) ForceState(new InfoBoxPositionerHideMenuState(this));
        else ChangeState(new InfoBoxPositionerHideMenuState(this));
    }

    public void UnhideBox()
    {
        bool opens = InfoBoxModes.InStory || InfoBoxModes.Selected != null || InfoBoxModes.Has(InfoBoxTraits.HasControls);
        if (!InfoBoxModes.InStory) Log.Message(opens ? "Positioner - Unhide, Open" : "Positioner - Unhide, Move Off Screen");
        ChangeState(opens ? new InfoBoxPositionerOpenedState(this) : new InfoBoxPositionerOffScreenState(this));
    }

    /// <summary>On a narrow screen even a box that is put aside would leave no room for the body beside the tray, so it goes.</summary>
    public void MakeRoomForSystemsTray(bool force)
    {
        movedForSystemTray = true;
        HideBox(force);
    }

    public void ReturnInfoBoxToOriginalPosition()
    {
        if (movedForSystemTray) UnhideBox();
        ResetTrayReturn();
    }

    /// <summary>The tray is open on a screen that has no room for it, the body and the box.</summary>
    public static bool CheckForSystemTrayOverlap() => SystemsTray.instance is { } tray && tray.IsOpen() && tray.CheckForInfoBoxOverlap();

    public void ResetTrayReturn() => movedForSystemTray = false;

    /// <summary>Puts an open box aside, and opens one that is aside.</summary>
    public void AdjustBoxDragPosition()
    {
        // A box on its way out must not be caught half way with nothing to show.
        if (CurrentState is not InfoBoxPositionerOpenedState opened) return;
        bool opens = IsAside;
        (boxPositionIsSet, reopenReturnPositionX) = (false, opens ? GetOpenPosition() : GetMinimumOpenScreenPosition());
        placeBefore = null;
        SlideTo(reopenReturnPositionX, opened.defaultAnimationSpeed, opened.FinishEnter);
    }

    /// <summary>Until <see cref="BringBack"/>, for something else that needs the room.</summary>
    public void MinimizeInfoBox()
    {
        if (CurrentState is not InfoBoxPositionerOpenedState opened) return;
        placeBefore ??= WithinReach(Rect.X);
        SlideTo(GetMinimumOpenScreenPosition(), opened.defaultAnimationSpeed, opened.FinishEnter);
    }

    /// <summary>Unless the user has put it elsewhere meanwhile.</summary>
    public void BringBack()
    {
        if (placeBefore is { } place && CurrentState is InfoBoxPositionerOpenedState opened)
            SlideTo(place, opened.defaultAnimationSpeed, opened.FinishEnter);
        placeBefore = null;
    }

    public void EnableInfoBoxDrag(bool enabledVal) => canBeDragged = enabledVal;

    public void UpdateFromRotation(bool newValue)
    {
        if (Reframing.IsPlaying) Reframing.Finish();
        (framingShift, viewZoom) = (Camera.Framing.ShiftHere, Camera.Framing.ZoomHere);
        (Rect.Y, Rect.Height) = (ScalingManager.ScaledScreenHeight() - ScreenRoom.Taken.Top, InfoBoxRoom.Height);
        if (CurrentState is InfoBoxPositionerOpenedState && !slide.IsPlaying)
            MoveTo(float.Lerp(GetOpenPosition(), GetMinimumOpenScreenPosition(), normalizedPosition));
    }

    // Lists inside the box keep the drags that run up and down, and hand the others to it.
    public bool WantsDrag(PointerEvent pointer) => pointer.RunsAlong(0);

    public void OnBeginDrag(PointerEvent pointer) =>
        (isHeld, grabOffset) = (pointer.IsAlone, Rect.X - pointer.PressPosition.X / PixelsPerUnit);

    public void OnDrag(PointerEvent pointer)
    {
        isHeld &= pointer.IsAlone;
        if (!isHeld) return;
        if (canBeDragged) SlideTo(WithinReach(grabOffset + pointer.Position.X / PixelsPerUnit), 0);
        else grabOffset = Rect.X - pointer.Position.X / PixelsPerUnit;
    }

    // The box may have left meanwhile; it must not come back to a place off screen.
    public void OnEndDrag(PointerEvent pointer)
    {
        (reopenReturnPositionX, boxPositionIsSet, placeBefore) = (WithinReach(Rect.X), true, null);
        if (CurrentState is not InfoBoxPositionerOpenedState opened || NormalizedAt(reopenReturnPositionX) > Slip) return;
        (reopenReturnPositionX, boxPositionIsSet) = (GetOpenPosition(), false);
        SlideTo(reopenReturnPositionX, opened.defaultAnimationSpeed);
    }

    internal float LeftEdgeAt(float x) => ScalingManager.ScaledScreenWidth() - (Rect.Width - x);

    internal float GetReopenPosition() => boxPositionIsSet ? WithinReach(reopenReturnPositionX) : GetOpenPosition();

    internal void SlideTo(float x, float seconds, Action? whenArrived = null)
    {
        normalizedPosition = NormalizedAt(WithinReach(x));
        if (seconds <= 0) slide.Jump(x);
        else if (AwaitsSecondTap) slide.To(Rect.X, ControlValues.DoubleTapWait, () => slide.To(x, seconds, whenArrived));
        else slide.To(x, seconds, whenArrived);
    }

    protected override void Wake()
    {
        base.Wake();
        StandAt(Align.Top);
        ScreenRoom.Float(card);
        ForceState(new InfoBoxPositionerOffScreenState(this));
        UpdateFromRotation(false);
        OrientationManager.Required.onOrientationChange.Add(this, UpdateFromRotation);
        Controls.OnClick.Add(this, NoteTap);
        Camera.reframed.Add(this, FollowFraming);
        ViewLoader.Required.viewChanged.Add(this, () => viewIsNew = true);
    }

    private void MoveTo(float x)
    {
        Rect.X = x;
        // Or its shadow would lie on the edge of the screen.
        this.Faded(IsInSight ? 1 : 0);
        LetGoOfFraming();
        ShiftBody();
        moved.Raise(NormalizedAt(x));
    }

    /// <summary>The next structure is tapped where it lies without the box, and the box that comes with it must not push it away.</summary>
    private void LetGoOfFraming()
    {
        if (!IsInSight && !keepsRoom && CurrentState is InfoBoxPositionerOffScreenState)
            Camera.Framing = Camera.Framing with { Shift = null };
    }

    private float NormalizedAt(float x) => (x - GetOpenPosition()) / (MinimizedShare * Rect.Width);

    private float WithinReach(float x) => Math.Clamp(x, GetOpenPosition(), GetMinimumOpenScreenPosition());
}
