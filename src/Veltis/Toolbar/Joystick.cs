/*
 * Turns held buttons and a dragged knob into motion of the camera and the body. Pointer events
 * only record what is held, in heldArrows and grip; Step reads both, so motion lasts as long as
 * the hold. The slider works at once instead: it places the camera, and the camera's zoomChanged
 * moves the slider in return. Each start event sent to Controls is matched by one end event, even
 * if the controls are hidden in the middle of a hold.
 */
namespace Veltis.Toolbar;

/// <summary>For those who prefer buttons to gestures: a knob that turns the body, arrows that move it and a slider that zooms.</summary>
public sealed class Joystick : Singleton<Joystick>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Joystick", PreferenceKey = "joystick_on";

    /// <summary>The knob's reach, in pixels of the pointer's way.</summary>
    public const float maxDistance = 48;

    /// <summary>On the tablet it stands above the panels of the bar.</summary>
    private const float TabletLift = 360;

    /// <summary>
    /// The keys serve three ends: they name the arrow objects, complete the "chevron_" icon names
    /// and are what heldArrows stores. Way has Y pointing up.
    /// </summary>
    private static readonly Dictionary<string, (Vector2 Way, Align Place)> Arrows = new()
    {
        ["left"] = (-Vector2.UnitX, Align.Left),
        ["right"] = (Vector2.UnitX, Align.Right),
        ["up"] = (Vector2.UnitY, Align.Top),
        ["down"] = (-Vector2.UnitY, Align.Bottom),
    };

    private readonly HashSet<string> heldArrows = [];
    private readonly UiRect container, joystickTrans;

    // The pointer that holds the knob.
    private PointerEvent? grip;

    private Joystick(UiRect root)
    {
        float key = UniversalAppMaster.IsIPhone() ? 62 : Metrics.Touch;
        container = root.AddPanel("Controls", "bg_trans").Column(0, Space.XS).FitWidth().FitHeight().Hidden().Rect;
        var pad = container.AddChild("Pad").Sized(3 * key);
        foreach (var (direction, (_, place)) in Arrows)
        {
            var arrow = BottomBarButton.AddTo(pad, "Pan " + direction, "chevron_" + direction).At(place).Sized(key);
            OnHold(arrow, _ => ArrowPressed(direction), () => ArrowReleased(direction));
        }
        joystickTrans = pad.AddFill("Knob", "accent_fill").Sized(key).Rounded(Corners.Full).Raised(3).Rect;
        OnHold(joystickTrans, OnPointerDown, OnPointerUp);
        zoomSlider = container.AddSlider("Zoom", UpdateZoomScale);
    }

    public Slider zoomSlider { get; }

    /// <summary>It shows only while the preference allows it.</summary>
    public new bool Enabled
    {
        get => container.Object.ActiveSelf;
        set
        {
            // The preference can overrule the value, so Enabled may still read false after it was
            // set to true. Step therefore reads it back instead of trusting what it assigned.
            bool shows = value && Preferences.GetInt(PreferenceKey) == 1;
            // Step assigns this each time it runs. Without the early return the camera would be
            // placed again and again, or the hold let go over and over.
            if (shows == Enabled) return;
            container.Object.SetActive(shows);
            // A placement that changes nothing tells the slider where the camera is.
            if (shows) Orbit.UpdateCamera(Orbit.Pose);
            else LetGo();
        }
    }

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    /// <summary>
    /// Setting the value without notice keeps the slider from calling UpdateZoomScale, which would
    /// move the camera in answer to its own report.
    /// </summary>
    public void UpdateZoomSlider(float val) => zoomSlider.SetWithoutNotify(val);

    /// <summary>
    /// The slider runs from far to near: 0 gives MaxDistanceFromPivot and 1 a point beyond the
    /// pivot. With limits of 10 and 2, a value of 0.5 gives 10 + (-2 - 10) * 0.5 = 4.
    /// </summary>
    public void UpdateZoomScale(float val) => Orbit.UpdateCamera(
        float.Lerp(Orbit.MaxDistanceFromPivot, -Orbit.MaxDistancePastPivot, val), ignoreJoystickUpdate: true);

    public void OnPointerDown(PointerEvent pointer)
    {
        // A second pointer takes over the grip without a second start event, so the one end event
        // in OnPointerUp still balances.
        if (grip == null) Controls.StartRotateEvent();
        grip = pointer;
    }

    public void OnPointerUp()
    {
        if (grip != null) Controls.EndRotateEvent();
        (grip, joystickTrans.AnchoredPosition) = (null, Vector2.Zero);
    }

    public void ArrowPressed(string direction)
    {
        // Unknown names are turned away here because Pan looks each held name up in Arrows. Add
        // answers false for an arrow that is already held, so a repeated press starts nothing.
        if (Arrows.ContainsKey(direction) && heldArrows.Add(direction)) Controls.StartPanEvent();
    }

    public void ArrowReleased(string direction)
    {
        if (heldArrows.Remove(direction)) Controls.EndPanEvent();
    }

    public void Pan()
    {
        var pan = Vector2.Zero;
        // Held arrows add up: left with right cancels to zero and drags nothing, while up with
        // right moves at full speed along both axes.
        foreach (string direction in heldArrows) pan += Arrows[direction].Way * Controls.GetPanSpeed() * ControlValues.JoyStickPanModifier;
        if (pan != Vector2.Zero) GUIFunctions.Required.dragBody(pan.X, pan.Y);
    }

    protected override void Begin()
    {
        Orbit.zoomChanged.Add(this, UpdateZoomSlider);
        ToolBar.Current.hiddenForCapture.Add(this, hidden => container.Faded(hidden ? 0 : 1));
    }

    protected override void Step()
    {
        Enabled = !ContentModes.Has(ModeTraits.Annotates);
        if (!Enabled) return;
        var taken = ScreenRoom.Taken;
        container.At(Align.BottomLeft, taken.Left + Space.XS, taken.Bottom + (UniversalAppMaster.IsIPad() ? TabletLift : Space.XS));
        Pan();
        // The offset counts from where the pointer came down, not from the knob's centre, so a
        // press near the rim turns nothing until the pointer moves.
        if (grip != null) Turn(grip.Position - grip.PressPosition);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Stage + 1)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Joystick").AsUi().Stretch();
        return root.Object.Add(new Joystick(root)).Object;
    }

    private static void OnHold(UiComponent control, Action<PointerEvent> press, Action release)
    {
        var detector = control.Object.Add<InputDetector>();
        detector.OnPointerDownEvent += press;
        detector.OnPointerUpEvent += _ => release();
    }

    /// <summary>The knob sets how fast the body turns, not how far.</summary>
    private void Turn(Vector2 offset)
    {
        // Shortens the offset but keeps its direction: (60, 80) is 100 long, so it is multiplied
        // by 0.48 and becomes (28.8, 38.4), which is 48 long. A zero offset never reaches the
        // division.
        if (offset.Length() > maxDistance) offset *= maxDistance / offset.Length();
        joystickTrans.AnchoredPosition = offset;
        var rate = offset * Controls.GetRotateSpeed();
        if (rate != Vector2.Zero) Orbit.JoystickUpdate(rate.X, -rate.Y);
    }

    /// <summary>
    /// Hidden controls may get no release, so this ends what is held. It goes through the fixed
    /// table because ArrowReleased takes names out of heldArrows; arrows that are not held send no
    /// end event.
    /// </summary>
    private void LetGo()
    {
        OnPointerUp();
        foreach (string direction in Arrows.Keys) ArrowReleased(direction);
    }
}
