using System.Runtime.Intrinsics;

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

    /// <summary>
    /// The distances to the work after this stroke, given those before it. What is larger than <paramref name="farthest"/> need not be true.
    /// </summary>
    public Vector128<float> Apply(in Quartet points, Vector128<float> before, Vector128<float> farthest)
    {
        Vector128<float> clearance = Form.Clearances(points);
        Vector128<float> asked = Vector128.AndNot(Quartet.IsAsked(farthest),
            Vector128.GreaterThan(clearance, default) & Vector128.GreaterThan(clearance, ReachAt(before)));
        Vector128<float> share = IsJoint || Within is null || asked == default ? Vector128<float>.One : Cover(Within, Fade, points, asked);
        asked = Vector128.AndNot(asked, Vector128.Equals(share, default));
        if (asked == default)
            return before;
        Vector128<float> soft = Vector128.Create(Soft), amount = Vector128.Create(Amount.X);
        Vector128<float> after = Tool switch
        {
            Tool.Add => SoftMin(before, Grown(points, Vector128.Min(before, farthest) + soft, asked), Soft),
            Tool.Cut or Tool.Fit => -SoftMin(-before, Grown(points, soft - before, asked), Soft),
            Tool.Keep => -SoftMin(-before, -Grown(points, farthest, asked), Soft),
            Tool.Meet => -SoftMin(-before, (Grown(points, 2 * soft - before, asked) - before) / 2, Soft),
            Tool.Replace => Grown(points, farthest, asked),
            Tool.Hollow => -SoftMin(-before, before + amount, Soft),
            Tool.Roughen => before - amount * Vector128.Create(RippleAt(points[0]), RippleAt(points[1]), RippleAt(points[2]), RippleAt(points[3])),
            _ => before - amount * Cover(Form, Soft, points, asked),
        };
        after = Vector128.ConditionalSelect(Vector128.Equals(share, Vector128<float>.One), after, Vector128.Lerp(before, after, share));
        return Vector128.ConditionalSelect(asked, after, before);
    }

    /// <summary>How far outside the form the stroke still changes a work whose surface is so far away.</summary>
    public Vector128<float> ReachAt(Vector128<float> distance) => Tool switch
    {
        Tool.Add => distance + Vector128.Create(Soft) + Vector128.Create(Amount.X),
        Tool.Cut or Tool.Fit => Vector128.Create(Soft) - distance + Vector128.Create(Amount.X),
        Tool.Meet => Vector128.Create(2 * Soft) - distance + Vector128.Create(Amount.X),
        _ => Vector128.Create(float.PositiveInfinity),
    };

    private Vector128<float> Grown(in Quartet points, Vector128<float> farthest, Vector128<float> asked) =>
        Form.DistancesWithin(points, Quartet.Asked(asked, farthest + Vector128.Create(Amount.X))) - Vector128.Create(Amount.X);

    private static Vector128<float> Cover(Form form, float soft, in Quartet points, Vector128<float> asked)
    {
        Vector128<float> clearance = form.Clearances(points), from = Vector128.Create(soft + 1e-3f);
        asked = Vector128.AndNot(asked, Vector128.GreaterThan(clearance, Vector128.Create(soft)));
        if (asked == default)
            return default;
        Vector128<float> distance = Vector128.Max(clearance, form.DistancesWithin(points, Quartet.Asked(asked, from)));
        Vector128<float> t = Vector128.Min(Vector128.Max((distance - from) / -from, default), Vector128<float>.One);
        return asked & (t * t * (Vector128.Create(3f) - 2 * t));
    }

    public static Vector128<float> SoftMin(Vector128<float> a, Vector128<float> b, float soft)
    {
        Vector128<float> overlap = Vector128.Max(Vector128.Create(soft) - Vector128.Abs(a - b), default) / (soft + 1e-6f);
        return Vector128.Min(a, b) - overlap * overlap * overlap * soft / 6;
    }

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

    private static float Cover(Form form, float soft, Vector3 point) => Cover(form, soft, new(point), Quartet.IsAsked(Quartet.Only(0)))[0];

    private float RippleAt(Vector3 point) => Ripple(point * (MathF.Tau / Soft));

    /// <summary>Waves of unlike lengths and directions, which add up to no pattern that the eye finds. From -1 to 1.</summary>
    private static float Ripple(Vector3 p) =>
        (MathF.Sin(0.8f * p.X + 0.5f * p.Y + 0.3f * p.Z) + MathF.Sin(0.35f * p.X - 0.6f * p.Y + 0.25f * p.Z) + MathF.Sin(0.45f * p.X + 0.2f * p.Y - 1.1f * p.Z)) / 3;

    /// <summary>Cubic, so that highlights run over a joint without a kink.</summary>
    public static float SoftMin(float a, float b, float soft)
    {
        float overlap = MathF.Max(soft - MathF.Abs(a - b), 0) / (soft + 1e-6f);
        return MathF.Min(a, b) - overlap * overlap * overlap * soft / 6;
    }
}
