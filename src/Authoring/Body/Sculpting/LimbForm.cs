/*
 * Turns a few points with radii into a smooth chain of round cones and answers, for four places at
 * once, how far off the nearest cone is. The constructor works out the knots and one Cone for each
 * neighbouring pair; nothing changes after that. DistancesWithin runs through the cones with the
 * least distance so far, and MayBeNearer passes over those too far off to lower it before the
 * dearer Distance is asked.
 */
using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>A round limb of changing girth along a smooth curve: a finger, the rim of an ear, a crease.</summary>
public sealed class LimbForm : QuartetForm
{
    private const int StepsInSpan = 5;

    private const float Rounding = 1e-3f;

    private readonly Cone[] cones;

    /// <summary>Each point is x, y, z and a radius.</summary>
    public LimbForm(float[][] points)
    {
        if (points.Length < 2)
            throw new FormatException("A limb needs two points.");
        int steps = points.Length == 2 ? 1 : StepsInSpan;
        // The two indices are i / steps rounded down and up, so the last knot does not reach past
        // the array. With five steps, knot 7 lies 2/5 of the way from radius 1 to radius 2, and
        // knot 5 takes radius 1 alone.
        float Radius(int i) => float.Lerp(points[i / steps][3], points[(i + steps - 1) / steps][3], (float)(i % steps) / steps);
        (Vector3 Place, float Radius)[] knots =
            [.. Numbers.Curve(Array.ConvertAll(points, point => point.VectorAt(0)), steps, closed: false).Select((place, i) => (place, Radius(i)))];
        cones = [.. knots.Zip(knots.Skip(1), (from, to) => new Cone(from.Place, from.Radius, to.Place, to.Radius))];
        Extent = knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(new Bounds(knot.Place, knot.Place).Grown(knot.Radius)));
    }

    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest)
    {
        // Starting just above the limit keeps the answer larger than it where no cone comes
        // nearer. An unasked point starts at negative infinity, so no cone is worked out for its
        // sake.
        Vector128<float> least = farthest + Vector128.Create(Rounding);
        foreach (ref readonly Cone cone in cones.AsSpan())
            if (cone.MayBeNearer(points, least) is var nearer && nearer != default)
                least = Vector128.ConditionalSelect(nearer, Vector128.MinNative(least, cone.Distance(points)), least);
        return least;
    }

    /// <summary>The spheres between two knots. Forms are asked so often that all is worked out beforehand that does not depend on the point.</summary>
    private readonly struct Cone
    {
        private readonly Vector3 from, span, middle;
        private readonly float fromRadius, toRadius, length, taper, narrowing, reach;

        public Cone(Vector3 from, float fromRadius, Vector3 to, float toRadius)
        {
            (this.from, this.fromRadius, this.toRadius) = (from, fromRadius, toRadius);
            (span, middle) = (to - from, (from + to) / 2);
            length = span.Length();
            // The clamp keeps narrowing at 0.19 or more, as Distance divides by it.
            taper = Math.Clamp((toRadius - fromRadius) / length, -0.9f, 0.9f);
            narrowing = 1 - taper * taper;
            // A ball of this radius around the middle holds the whole cone.
            reach = length / 2 + MathF.Max(fromRadius, toRadius) + Rounding;
        }

        public Vector128<float> MayBeNearer(in Quartet points, Vector128<float> least)
        {
            Vector128<float> room = least + Vector128.Create(reach);
            // Squaring loses the sign, so a negative room is ruled out first: -6 would otherwise
            // let in a point 5 from the middle.
            return Vector128.GreaterThan(room, default) & Vector128.LessThan((points - middle).LengthSquared(), room * room);
        }

        public Vector128<float> Distance(in Quartet points)
        {
            Quartet offset = points - from;
            // This is the foot of the point on the axis. With a taper of 0.6, a point 4 off the
            // axis is then shifted by 0.6 * 4 / 0.8 = 3.
            Vector128<float> along = offset.Dot(span) / length;

            // The nearest of the spheres lies toward the thick end.
            along += taper * Vector128.Sqrt(Vector128.MaxNative(default, offset.LengthSquared() - along * along) / narrowing);
            Vector128<float> share = Vector128.MinNative(Vector128.MaxNative(along / length, default), Vector128<float>.One);
            return (offset - new Quartet(share * span.X, share * span.Y, share * span.Z)).Length()
                - Vector128.Lerp(Vector128.Create(fromRadius), Vector128.Create(toRadius), share);
        }
    }
}
