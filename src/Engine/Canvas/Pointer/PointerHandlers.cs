namespace Engine.Canvas;

// Enter and exit reach the object under the pointer and every object above it. The other events go to the nearest of these
// that handles them. On that object every enabled component is called, in the order in which they were added.

public interface IPointerEnter { void OnPointerEnter(PointerEvent pointer); }

public interface IPointerExit { void OnPointerExit(PointerEvent pointer); }

public interface IPointerDown { void OnPointerDown(PointerEvent pointer); }

/// <summary>Told when the press ends, wherever that is, or as soon as another object takes it over as a drag.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent pointer); }

/// <summary>Told after <see cref="IPointerUp"/> when the press ends on the object on which it began.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent pointer); }

public interface IDragHandler
{
    /// <summary>False starts the drag with the first movement, not after a few pixels.</summary>
    bool UsesDragThreshold => true;

    /// <summary>False offers a drag that is about to begin to the objects above; it comes back when none of them wants it.</summary>
    bool WantsDrag(PointerEvent pointer) => true;

    /// <summary>A press that may become a drag of this object.</summary>
    void OnDragPossible(PointerEvent pointer) { }

    void OnBeginDrag(PointerEvent pointer) { }

    void OnDrag(PointerEvent pointer) { }

    void OnEndDrag(PointerEvent pointer) { }
}

public interface IScrollHandler
{
    /// <summary>False offers the wheel to the objects above; it comes back when none of them wants it.</summary>
    bool WantsScroll(PointerEvent pointer) => true;

    void OnScroll(PointerEvent pointer);
}
