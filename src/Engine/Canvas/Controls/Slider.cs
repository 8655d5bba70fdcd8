namespace Engine.Canvas;

/// <summary>Picks a number by the pointer's place along a track. Fill and handle are moved by their anchors within their parents.</summary>
public class Slider : Selectable, IDragHandler
{
    private float value, grip;

    /// <summary>Raised on every change, by the user or by code, except through <see cref="SetWithoutNotify"/>.</summary>
    public Signal<float> ValueChanged { get; } = new();

    /// <summary>Raised by a press on the handle or the track, before it moves the handle.</summary>
    public Signal Grabbed { get; } = new();

    public Signal Released { get; } = new();

    public float Min { get; set { field = value; Show(); } }
    public float Max { get; set { field = value; Show(); } } = 1;
    public bool WholeNumbers { get; set; }

    /// <summary>Runs from the bottom up instead of left to right.</summary>
    public bool Vertical { get; set { field = value; Show(); } }

    public UiRect? Fill { get; set { field = value; Show(); } }
    public UiRect? Handle { get; set { field = value; Show(); } }

    public float Value
    {
        get => Allowed(value);
        set
        {
            float before = Value;
            SetWithoutNotify(value);
            if (Value != before) ValueChanged.Raise(Value);
        }
    }

    /// <summary>The value as 0 to 1.</summary>
    public float Normalized { get => Max > Min ? (Value - Min) / (Max - Min) : 0; set => Value = float.Lerp(Min, Max, value); }

    public bool UsesDragThreshold => false;

    private int Axis => Vertical ? 1 : 0;

    public void SetWithoutNotify(float number)
    {
        if (float.IsNaN(number)) return;
        value = Allowed(number);
        Show();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        Grabbed.Raise();
        base.OnPointerDown(pointer);
        // Taking the handle off its centre must not make it jump.
        grip = Handle?.ContainsScreenPoint(pointer.Position) == true ? ShareAt(pointer) - Normalized : 0;
        if (grip == 0) OnDrag(pointer);
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        Released.Raise();
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (AcceptsInput) Normalized = ShareAt(pointer) - grip;
    }

    private float ShareAt(PointerEvent pointer)
    {
        var track = (Handle ?? Fill)?.Parent ?? Rect;
        return track.ScreenToLocal(pointer.Position)[Axis] / Math.Max(1, track.Size[Axis]);
    }

    private float Allowed(float number) => Math.Clamp(WholeNumbers ? MathF.Round(number) : number, Min, Math.Max(Min, Max));

    private void Show()
    {
        Fill?.Span(Axis, 0, Normalized);
        Handle?.Span(Axis, Normalized, Normalized);
    }
}
