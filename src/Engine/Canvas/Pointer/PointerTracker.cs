/*
 * Turns one pointer's positions and button changes into calls on UI components. MoveTo comes first
 * in a frame, since it sets the position, the movement and the target that Press, Drag, Release
 * and Scroll rely on. Press picks the receivers of the press, the click and the drag, which may be
 * three different objects; they stay fixed until a drag begins or Release clears them. Hover works
 * apart from these, by comparing the chains of objects under the pointer.
 */
using static Engine.Canvas.PointerRouting;

namespace Engine.Canvas;

/// <summary>Follows one pointer through hover, press, drag and release.</summary>
internal sealed class PointerTracker(int id)
{
    private const float DoubleClickSeconds = 0.4f;

    /// <summary>
    /// Both run from the target up to the root; Hover swaps them, so the lists are reused.
    /// </summary>
    private List<UiRect> hovered = [], previous = [];
    private UiRect? pressed, clickable, dragged;
    /// <summary>
    /// The display list version of the last hit test; -1 forces a new one.
    /// </summary>
    private int testedVersion = -1;
    private double lastPressTime = double.NegativeInfinity;

    public PointerEvent Event { get; } = new() { Id = id };

    public bool IsOverUi { get; set; }

    /// <summary>Whether the press that is going on began on the UI.</summary>
    public bool PressedOnUi { get; private set; }

    /// <summary>The size in pixels that every control has at least for this pointer.</summary>
    public float Fingertip { get; set; }

    private static float DragThreshold => 8 * Screen.Density;

    public void MoveTo(Vector2 position, bool arrives = false)
    {
        // An arriving finger has no movement: the old position belongs to an earlier touch.
        Event.Delta = arrives ? default : position - Event.Position;
        Event.Position = position;
        DisplayList.Current();
        // A pointer at rest is tested again when the display list changed, so hover follows UI
        // that moves beneath it.
        if (!arrives && Event.Delta == default && testedVersion == DisplayList.Version) return;
        testedVersion = DisplayList.Version;
        Hover(UiPointers.HitTest(position, Fingertip));
    }

    public void Leave()
    {
        testedVersion = -1;
        Hover(null);
    }

    public void Press()
    {
        // An unfinished press ends without a click before its receivers are overwritten.
        if (PressedOnUi) Release(cancelled: true);
        // Compares with the press just before, so it must run before the next line stores the new
        // one. Presses at 0, 0.3 and 0.6 seconds in one spot count 1, 2, 3.
        bool again = Clock.Time - lastPressTime < DoubleClickSeconds
            && Vector2.Distance(Event.Position, Event.PressPosition) < DragThreshold;
        (Event.ClickCount, Event.PressPosition, lastPressTime) = (again ? Event.ClickCount + 1 : 1, Event.Position, Clock.Time);
        (Event.Delta, Event.MayClick) = (default, true);

        var target = Event.Target;
        PressedOnUi = target != null;
        clickable = Nearest<IPointerClick>(target, Event);
        // Any of the three handlers claims the press, so a control that only handles clicks keeps
        // its parent from getting the down event.
        pressed = Nearest<object>(target, Event, static (handler, _) => handler is IPointerDown or IPointerUp or IPointerClick);
        dragged = Nearest<IDragHandler>(target, Event);
        if (Nearest<Selectable>(target, Event) != UiFocus.Selected?.Rect) UiFocus.Clear();
        Send<IPointerDown>(pressed, Event, static (handler, pointer) => handler.OnPointerDown(pointer));
        for (var rect = dragged; rect != null; rect = Nearest<IDragHandler>(rect.Parent, Event))
            Send<IDragHandler>(rect, Event, static (handler, pointer) => handler.OnDragPossible(pointer));
    }

    public void Drag()
    {
        // Press zeroes the movement, so a drag cannot begin in the same frame.
        if (dragged == null || Event.Delta == default) return;
        if (!Event.IsDragging)
        {
            // The search may end at an object further up, hence the comparison with the dragged
            // one.
            bool eager = Nearest<IDragHandler>(dragged, Event, static (handler, _) => !handler.UsesDragThreshold) == dragged;
            if (!eager && Vector2.Distance(Event.Position, Event.PressPosition) < DragThreshold) return;
            BeginDrag();
        }
        Send<IDragHandler>(dragged, Event, static (handler, pointer) => handler.OnDrag(pointer));
    }

    public void Release(bool cancelled = false)
    {
        // Decided before the up handlers run; what they change in the event no longer affects the
        // click.
        bool clicks = !cancelled && Event.MayClick && (clickable == Nearest<IPointerClick>(Event.Target, Event) || HasSlipped());
        SendUp();
        if (clicks) Send<IPointerClick>(clickable, Event, static (handler, pointer) => handler.OnPointerClick(pointer));
        if (Event.IsDragging) EndDrag();
        (clickable, dragged, PressedOnUi) = (null, null, false);
    }

    public void Scroll(Vector2 notches)
    {
        Event.Scroll = notches;
        var target = Nearest<IScrollHandler>(Event.Target, Event, static (handler, pointer) => handler.WantsScroll(pointer))
            ?? Nearest<IScrollHandler>(Event.Target, Event);
        Send<IScrollHandler>(target, Event, static (handler, pointer) => handler.OnScroll(pointer));
    }

    /// <summary>No finger is still: it means what it came down on, though it leaves from the control beside that.</summary>
    private bool HasSlipped() => Fingertip > 0 && clickable != null && Vector2.Distance(Event.Position, Event.PressPosition) < DragThreshold
        && clickable == Nearest<IPointerClick>(UiPointers.HitTest(Event.PressPosition, Fingertip), Event);

    private void BeginDrag()
    {
        // The drag may pass to an object above, such as one that scrolls. The object that was
        // pressed then gets its up event early, and a click survives only on the object that is
        // dragged.
        dragged = Nearest<IDragHandler>(dragged, Event, static (handler, pointer) => handler.WantsDrag(pointer)) ?? dragged;
        Event.IsDragging = true;
        if (pressed != dragged) SendUp();
        if (clickable != dragged) clickable = null;
        Send<IDragHandler>(dragged, Event, static (handler, pointer) => handler.OnBeginDrag(pointer));
    }

    private void EndDrag()
    {
        Event.IsDragging = false;
        Send<IDragHandler>(dragged, Event, static (handler, pointer) => handler.OnEndDrag(pointer), evenHidden: true);
    }

    private void SendUp()
    {
        Send<IPointerUp>(pressed, Event, static (handler, pointer) => handler.OnPointerUp(pointer), evenHidden: true);
        // Forgetting the object keeps Release from sending a second up event after a drag took
        // over.
        pressed = null;
    }

    private void Hover(UiRect? target)
    {
        Event.Target = target;
        (previous, hovered) = (hovered, previous);
        hovered.Clear();
        // Objects on both chains hear nothing: going from one child to its sibling, the first
        // exits, the second enters and the parent stays hovered.
        for (var rect = target; rect != null; rect = rect.Parent) hovered.Add(rect);
        foreach (var rect in previous)
            if (!hovered.Contains(rect))
                Send<IPointerExit>(rect, Event, static (handler, pointer) => handler.OnPointerExit(pointer), evenHidden: true);
        foreach (var rect in hovered)
            if (!previous.Contains(rect)) Send<IPointerEnter>(rect, Event, static (handler, pointer) => handler.OnPointerEnter(pointer));
    }
}
