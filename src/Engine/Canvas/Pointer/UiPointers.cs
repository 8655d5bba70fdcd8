namespace Engine.Canvas;

/// <summary>Turns the frame's mouse, fingers and pen into events for UI objects.</summary>
public static class UiPointers
{
    private const float FingertipPoints = 44;

    private static readonly List<PointerTracker> fingers = [];
    private static PointerTracker mouse = new(PointerEvent.MouseId);
    private static CursorShape cursor;

    static UiPointers() => World.OnReset(() =>
    {
        fingers.Clear();
        (mouse, cursor) = (new(PointerEvent.MouseId), CursorShape.Arrow);
    });

    /// <summary>Whether UI lies under a pointer in this frame; a finger still counts in the frame in which it is lifted.</summary>
    public static bool IsOverUi(int pointerId = PointerEvent.MouseId) => Tracker(pointerId)?.IsOverUi ?? false;

    /// <summary>Whether a pointer is held down and came down on the UI, wherever it is now.</summary>
    public static bool IsHeldByUi(int pointerId = PointerEvent.MouseId) => Tracker(pointerId)?.PressedOnUi ?? false;

    /// <summary>The frontmost object that stops the pointer at a screen point.</summary>
    /// <param name="fingertip">In pixels. Controls that are drawn smaller are hit as if they were of this size.</param>
    public static UiRect? HitTest(Vector2 point, float fingertip = 0)
    {
        var items = DisplayList.Current();
        (UiRect? Control, float Miss) near = (null, float.PositiveInfinity);
        for (int i = items.Count - 1; i >= 0; i--)
        {
            var rect = items[i].Graphic.Rect;
            if (items[i].IsHitBy(point)) return near.Control is { } control && Yields(rect, control) ? control : rect;
            if (fingertip > 0 && items[i].MissedBy(point, fingertip) is var miss && miss < near.Miss && rect.Get<Selectable>()?.AcceptsInput == true)
                near = (rect, miss);
        }
        return near.Control;
    }

    internal static void Process()
    {
        ProcessMouse();
        foreach (var finger in fingers) finger.IsOverUi = IsUi(finger.Event.Target);
        for (int i = 0; i < Inputs.Touches.Count; i++) ProcessTouch(Inputs.Touches[i]);
    }

    /// <summary>What takes presses itself gives them up only to a control that lies on it.</summary>
    private static bool Yields(UiRect hit, UiRect control) =>
        hit.Object.GetInParents<IPointerDown>() is not Component owner || control.Object.IsWithin(owner.Object);

    private static bool IsUi(UiRect? target) => target != null && target.Get<Graphic>() is not { CountsAsUi: false };

    private static PointerTracker? Tracker(int id) => id < 0 ? mouse : id < fingers.Count ? fingers[id] : null;

    private static void ProcessMouse()
    {
        if (Inputs.MouseInside || mouse.PressedOnUi) mouse.MoveTo(Inputs.MousePosition);
        else mouse.Leave();
        mouse.IsOverUi = IsUi(mouse.Event.Target);

        if (Inputs.WentDown(MouseButton.Left)) mouse.Press();
        mouse.Drag();
        if (Inputs.WentUp(MouseButton.Left)) mouse.Release();
        if (Inputs.Wheel != default) mouse.Scroll(Inputs.Wheel);

        var shape = mouse.Event.Target?.Object.GetInParents<Selectable>() is { AcceptsInput: true } control ? control.Cursor : default;
        if (shape != cursor) Host.Desktop.SetCursor(cursor = shape);
    }

    private static void ProcessTouch(Touch touch)
    {
        while (fingers.Count <= touch.Id) fingers.Add(new(fingers.Count));
        var finger = fingers[touch.Id];
        finger.Fingertip = touch.IsPen ? 0 : FingertipPoints * Screen.Density;
        finger.MoveTo(touch.Position, arrives: touch.Phase == TouchPhase.Began);
        finger.IsOverUi = IsUi(finger.Event.Target);

        if (touch.Phase == TouchPhase.Began) finger.Press();
        finger.Drag();
        if (!touch.IsLifted) return;
        finger.Release(cancelled: touch.Phase == TouchPhase.Canceled);
        finger.Leave();
    }
}
