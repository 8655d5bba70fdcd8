namespace Engine.Canvas;

public enum FitMode { Unconstrained, Min, Preferred }

/// <summary>Sizes its rectangle to what the content asks for.</summary>
public class SizeFitter : UiComponent, ILayoutFitter
{
    public FitMode Horizontal { get; set => SetLayout(ref field, value); }
    public FitMode Vertical { get; set => SetLayout(ref field, value); }

    public void Fit(int axis)
    {
        var mode = axis == 0 ? Horizontal : Vertical;
        if (mode == FitMode.Unconstrained) return;
        var wish = Rect.Measure(axis);
        Rect.SetSize(axis, Limit(axis, mode == FitMode.Min ? wish.Min : wish.Preferred));
    }

    /// <summary>The size to take along an axis, given the one that the content asks for.</summary>
    protected virtual float Limit(int axis, float wanted) => wanted;
}
