namespace Authoring.Body.Sculpting;

/// <summary>
/// Where a stroke may change a work. Of the many strokes of a large one nearly all leave a point as it is, and a row of these tells so in a
/// fraction of the time in which the strokes themselves would.
/// </summary>
internal readonly struct Reach
{
    private readonly Vector4 min, max;

    /// <summary>It ends at <c>share</c> of the distance to the work, and <c>margin</c>, from the box.</summary>
    private readonly float share, margin;

    public Reach(Stroke stroke)
    {
        share = stroke.Tool switch
        {
            Tool.Add => 1,
            Tool.Cut or Tool.Meet or Tool.Fit => -1,
            _ => 0,
        };
        bool isMasked = share == 0 && stroke.Within is not null;
        margin = isMasked ? stroke.Fade : stroke.Tool == Tool.Swell ? stroke.Soft : stroke.ReachAt(0);
        Bounds box = (isMasked ? stroke.Within! : stroke.Form).WholeExtent;
        (min, max) = (box.Min.AsVector4(), box.Max.AsVector4());
    }

    /// <summary>Where a form leaves its mark in part or whole.</summary>
    public Reach(Form form, float fade)
    {
        (min, max) = (form.WholeExtent.Min.AsVector4(), form.WholeExtent.Max.AsVector4());
        margin = fade;
    }

    public bool Holds(Vector4 point, float distance)
    {
        float farthest = MathF.Max(0, share * distance + margin);
        return (point - Vector4.ClampNative(point, min, max)).LengthSquared() <= farthest * farthest;
    }
}
