namespace Authoring.Body.Sculpting;

/// <summary>Those before <c>Move</c> change the distance to the work; the others act on the finished one.</summary>
public enum Tool { Add, Cut, Keep, Meet, Fit, Replace, Swell, Hollow, Roughen, Move, Crumple, Paint, Tone, Unmirror, Smooth, Neglect, Wall, Share, Lining }

/// <summary>One step of a sculptor's work. <c>Soft</c> is the width in millimetres over which it passes into what is there.</summary>
public sealed record Stroke(Tool Tool, Form Form, float Soft, Vector4 Amount, Form? Within, float Fade)
{
    /// <summary>The face of a joint from near. From afar its border would cost triangles, and a breath tells that the leaf is painted at all.</summary>
    private static readonly Vector4 Cartilage = new Vector4(0xC4, 0xDD, 0xF2, 0xE0) / 255, Breath = Cartilage with { W = 0.03f };

    /// <summary>Whether the form is another bone, with which the work has a joint.</summary>
    public bool IsJoint => Tool is Tool.Meet or Tool.Fit;

    /// <summary>What it paints on the finished work.</summary>
    public Vector4 PaintAt(Vector3 point, bool fromNear)
    {
        Vector4 paint = !IsJoint ? Amount : fromNear ? Cartilage : Breath;
        return paint with { W = paint.W * Strength(point) };
    }

    /// <summary>The distance to the work after this stroke, given that before it. What is larger than <paramref name="farthest"/> need not be true.</summary>
    public float Apply(Vector3 point, float before, float farthest = float.PositiveInfinity)
    {
        float share = Form.Clearance(point) is > 0 and float clearance && clearance > ReachAt(before) ? 0 : IsJoint ? 1 : Mask(point);
        if (share == 0)
            return before;
        float after = Tool switch
        {
            Tool.Add => SoftMin(before, Grown(point, MathF.Min(before, farthest) + Soft)),
            Tool.Cut or Tool.Fit => -SoftMin(-before, Grown(point, Soft - before)),
            Tool.Keep => -SoftMin(-before, -Grown(point, farthest)),
            Tool.Meet => -SoftMin(-before, (Grown(point, 2 * Soft - before) - before) / 2),
            Tool.Replace => Grown(point, farthest),
            Tool.Hollow => -SoftMin(-before, before + Amount.X),
            Tool.Roughen => before - Amount.X * Ripple(point * (MathF.Tau / Soft)),
            _ => before - Amount.X * Cover(Form, Soft, point),
        };
        return share == 1 ? after : float.Lerp(before, after, share);
    }

    /// <summary>How far outside the form the stroke still changes a work whose surface is so far away.</summary>
    public float ReachAt(float distance) => Tool switch
    {
        Tool.Add => distance + Soft + Amount.X,
        Tool.Cut or Tool.Fit => Soft - distance + Amount.X,
        Tool.Meet => 2 * Soft - distance + Amount.X,
        _ => float.PositiveInfinity,
    };

    /// <summary>1 inside the form, falling to 0 at <c>Soft</c> outside it.</summary>
    public float Strength(Vector3 point) => Cover(Form, Soft, point) is > 0 and float cover ? cover * Mask(point) : 0;

    /// <summary>How far a stroke that moves or crumples carries a point.</summary>
    public Vector3 Shift(Vector3 point)
    {
        if (Tool == Tool.Move)
            return Amount.AsVector3() * Strength(point);
        Vector3 phase = point * (MathF.Tau / Soft);
        return new Vector3(Ripple(new(phase.Y, phase.X, phase.Z)), Ripple(phase), Ripple(new(phase.Z, phase.X, phase.Y))) * (Amount.X * Mask(point));
    }

    private float Mask(Vector3 point) => Within is null ? 1 : Cover(Within, Fade, point);

    private float Grown(Vector3 point, float farthest) => Form.DistanceWithin(point, farthest + Amount.X) - Amount.X;

    private static float Cover(Form form, float soft, Vector3 point) =>
        form.Clearance(point) is var clearance && clearance > soft ? 0
        : Numbers.Ease(soft + 1e-3f, 0, MathF.Max(clearance, form.DistanceWithin(point, soft + 1e-3f)));

    /// <summary>Waves of unlike lengths and directions, which add up to no pattern that the eye finds. From -1 to 1.</summary>
    private static float Ripple(Vector3 p) =>
        (MathF.Sin(0.8f * p.X + 0.5f * p.Y + 0.3f * p.Z) + MathF.Sin(0.35f * p.X - 0.6f * p.Y + 0.25f * p.Z) + MathF.Sin(0.45f * p.X + 0.2f * p.Y - 1.1f * p.Z)) / 3;

    /// <summary>Cubic, so that highlights run over a joint without a kink.</summary>
    public static float SoftMin(float a, float b, float soft)
    {
        float overlap = MathF.Max(soft - MathF.Abs(a - b), 0) / (soft + 1e-6f);
        return MathF.Min(a, b) - overlap * overlap * overlap * soft / 6;
    }

    private float SoftMin(float a, float b) => SoftMin(a, b, Soft);
}
