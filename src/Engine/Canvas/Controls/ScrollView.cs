namespace Engine.Canvas;

/// <summary>
/// Moves its content inside its own rectangle by drag, inertia and wheel. A drag or a wheel turn across its direction goes to
/// the view round it.
/// </summary>
public class ScrollView : UiComponent, IDragHandler, IScrollHandler
{
    private const float UnitsPerNotch = 150, RestSpeed = 8, RacingSpeed = 200, SpringRate = 14, SpeedKeptPerSecond = 0.135f;

    private Vector2 grabbedAt, grabbedPosition, lastPosition, lastRange;
    private int draggingId;

    /// <summary>Raised with <see cref="Normalized"/> in every frame in which the content moved or changed size, also by code.</summary>
    public Signal<Vector2> ValueChanged { get; } = new();

    /// <summary>The child that is moved, by its anchored position.</summary>
    public UiRect? Content { get; set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content can be pulled past its ends and springs back; otherwise it stops there.</summary>
    public bool Elastic { get; set; } = true;
    public bool Inertia { get; set; } = true;

    /// <summary>Units per second.</summary>
    public Vector2 Velocity { get; set; }

    public bool IsDragging { get; private set; }

    /// <summary>How much larger the content is than the view.</summary>
    public Vector2 Range => Content == null ? default : Vector2.Max(Content.Size - Rect.Size, default);

    /// <summary>0 at the left end, 1 at the right.</summary>
    public float HorizontalPosition { get => Normalized.X; set => ScrollTo(0, value); }

    /// <summary>1 at the top, 0 at the bottom.</summary>
    public float VerticalPosition { get => Normalized.Y; set => ScrollTo(1, value); }

    public Vector2 Normalized
    {
        get
        {
            Vector2 range = Range, hidden = Limits.Max - Position;
            return new(range.X > 0 ? hidden.X / range.X : 0, range.Y > 0 ? hidden.Y / range.Y : 1);
        }
    }

    private Vector2 Position { get => Content?.AnchoredPosition ?? default; set => Content?.AnchoredPosition = value; }

    private Vector2 Axes => new(Horizontal ? 1 : 0, Vertical ? 1 : 0);

    /// <summary>The anchored positions at which no gap shows. Content smaller than the view rests by its pivot.</summary>
    private Rect Limits
    {
        get
        {
            if (Content == null) return default;
            var view = Rect.Size;
            var corner = view * Content.AnchorMin - Content.SizeDelta * Content.Pivot;
            var max = Vector2.Max(view - Content.Size, default) * Content.Pivot - corner;
            return Scene.Rect.Between(max - Range, max);
        }
    }

    public void StopMovement() => Velocity = default;

    /// <summary>Goes to a normalised position along an axis, after any layout that is due.</summary>
    public void ScrollTo(int axis, float normalized, bool notify = true)
    {
        LayOut();
        Position = Position.WithElement(axis, Limits.Max[axis] - normalized * Range[axis]);
        Velocity = Velocity.WithElement(axis, 0);
        if (!notify) (lastPosition, lastRange) = (Position, Range);
    }

    /// <summary>Moves as little as it takes to bring a rectangle of the content into view.</summary>
    public void Reveal(UiRect target)
    {
        LayOut();
        var area = target.ScreenArea;
        Vector2 min = Rect.ScreenToLocal(area.Min), max = Rect.ScreenToLocal(area.Max);
        MoveWithinLimits(Vector2.Max(-min, default) + Vector2.Min(Rect.Size - max, default));
    }

    public bool WantsDrag(PointerEvent pointer) => Horizontal && pointer.RunsAlong(0) || Vertical && pointer.RunsAlong(1);

    public bool WantsScroll(PointerEvent pointer) => pointer.Scroll * Axes * Range != default;

    public void OnDragPossible(PointerEvent pointer)
    {
        // Whoever stops a racing list did not aim at the row that happened to be there.
        if (Velocity.Length() > RacingSpeed) pointer.MayClick = false;
        StopMovement();
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        if (!IsRunning || IsDragging) return;
        (IsDragging, draggingId) = (true, pointer.Id);
        (grabbedAt, grabbedPosition) = (Rect.ScreenToLocal(pointer.Position - pointer.Delta), Position);
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!IsDragging || pointer.Id != draggingId) return;
        var wanted = grabbedPosition + (Rect.ScreenToLocal(pointer.Position) - grabbedAt) * Axes;
        var beyond = Beyond(wanted);
        // The further it is pulled, the less it follows, and never by more than the view's size.
        var give = Elastic ? beyond * 0.55f / (Vector2.Abs(beyond) * 0.55f / Vector2.Max(Rect.Size, Vector2.One) + Vector2.One) : default;
        Position = wanted - beyond + give;
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (pointer.Id == draggingId) IsDragging = false;
    }

    public virtual void OnScroll(PointerEvent pointer)
    {
        // Most mice have one wheel, so it also serves a view that only runs sideways.
        var notches = Vertical || pointer.Scroll.X != 0 ? pointer.Scroll : new(-pointer.Scroll.Y, 0);
        MoveWithinLimits(-notches * UnitsPerNotch);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        (IsDragging, Velocity) = (false, default);
    }

    protected internal override void LateStep()
    {
        if (Content == null) return;
        UiCanvas.UpdateLayout();
        float seconds = Clock.Delta;
        if (!IsDragging) Coast(seconds);
        else if (Inertia && seconds > 0) Velocity = Vector2.Lerp(Velocity, (Position - lastPosition) / seconds, Math.Min(1, seconds * 20));

        if (Position == lastPosition && Range == lastRange) return;
        (lastPosition, lastRange) = (Position, Range);
        ValueChanged.Raise(Normalized);
    }

    private void LayOut()
    {
        UiCanvas.UpdateLayout();
        LayoutPass.Run(Rect);
    }

    private void MoveWithinLimits(Vector2 by)
    {
        var wanted = Position + by * Axes;
        Position = wanted - Beyond(wanted);
        StopMovement();
    }

    private Vector2 Beyond(Vector2 position)
    {
        var limits = Limits;
        return (position - Vector2.Clamp(position, limits.Min, limits.Max)) * Axes;
    }

    private void Coast(float seconds)
    {
        var velocity = Inertia ? Velocity * Axes * MathF.Pow(SpeedKeptPerSecond, seconds) : default;
        var position = Position + velocity * seconds;
        var beyond = Beyond(position);
        for (int axis = 0; axis < 2; axis++)
        {
            if (beyond[axis] != 0)
            {
                float kept = Elastic && Math.Abs(beyond[axis]) > 0.5f ? MathF.Exp(-SpringRate * seconds) : 0;
                position[axis] -= beyond[axis] * (1 - kept);
                velocity[axis] *= kept * kept;
            }
            if (Math.Abs(velocity[axis]) < RestSpeed) velocity[axis] = 0;
        }
        Velocity = velocity;
        if (Vector2.DistanceSquared(position, Position) > 1e-6f) Position = position;
    }
}
