using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>
/// Where a stroke may change a work. Of the many strokes of a large one nearly all leave a point as it is, and a row of these tells so in a
/// fraction of the time in which the strokes themselves would.
/// </summary>
internal readonly struct Reach
{
    private readonly Vector3 min, max;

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
        margin = isMasked ? stroke.Fade : stroke.Tool == Tool.Swell ? stroke.Soft : stroke.ReachAt(default)[0];
        Bounds box = (isMasked ? stroke.Within! : stroke.Form).WholeExtent;
        (min, max) = (box.Min, box.Max);
    }

    /// <summary>Where a form leaves its mark in part or whole.</summary>
    public Reach(Form form, float fade)
    {
        (min, max) = (form.WholeExtent.Min, form.WholeExtent.Max);
        margin = fade;
    }

    public Vector128<float> Holds(in Quartet points, Vector128<float> distances)
    {
        Vector128<float> farthest = Vector128.MaxNative(share * distances + Vector128.Create(margin), default);
        return Vector128.LessThanOrEqual((points - points.Within(min, max)).LengthSquared(), farthest * farthest);
    }
}
