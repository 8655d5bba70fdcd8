using static Authoring.Body.Geometry.Numbers;

namespace Authoring.Heart;

/// <summary>
/// Where the beat carries each place of the body's heart, which is modelled with its ventricles full. Everything passes through this one
/// bending of space, so what is clear of a wall at rest stays clear of it. Lengths are millimetres.
/// </summary>
public sealed class Contraction(Heartbeat beat, Form ventricles)
{
    /// <summary>
    /// From the mitral ring to the apex; the left cavity's widest place, half its length, its radius there, and its wall.
    /// </summary>
    private const float Length = 83, Widest = 28, HalfCavity = 48, CavityRadius = 19.5f, Wall = 10.5f;

    /// <summary>Together these leave two fifths of the cavity.</summary>
    private const float Narrowing = 0.42f, Descent = 11;

    /// <summary>The share of the inner face's way that the outer face goes; the rest thickens the wall.</summary>
    private const float OuterShare = 0.44f;

    /// <summary>How far the right ventricle's free wall closes in on the septum, how thick it is, and by what share it thickens.</summary>
    private const float Bellows = 10, RightWall = 4.2f, RightThickening = 0.45f;

    private const float RingShare = 0.33f, TwistDegrees = 7, AtrialNarrowing = 0.2f;

    private static readonly Vector3 Mitral = new(28, -102, 1222), LongAxis = new Vector3(0.53f, -0.7f, -0.48f).Unit();
    private static readonly Vector3 Tricuspid = new(-6, -135, 1214), RightAxis = new Vector3(0.849f, -0.449f, -0.28f).Unit();
    private static readonly Vector3 Aortic = new(16, -119, 1245), Pulmonary = new(18, -151, 1259), CavalOpening = new(-14, -114, 1172);
    private static readonly Vector3 RightAtrium = new(-13, -123, 1224), LeftAtrium = new(17, -96, 1235);

    /// <summary>The step over which the effect on a normal is measured.</summary>
    private const float Probe = 0.4f;

    public Func<Vector3, Vector3> At(int frame)
    {
        float emptied = beat.Emptied[frame], atria = beat.AtrialSqueeze[frame];
        return place => place + VentricularShift(place) * emptied + AtrialShift(place) * atria;
    }

    /// <summary>A copy of the surface as it stands in a frame.</summary>
    public Surface Carry(Surface rest, int frame)
    {
        Func<Vector3, Vector3> carried = At(frame);
        Surface moved = Surface.Join([rest]);
        foreach (ref SurfacePoint point in moved.PointSpan)
        {
            Vector3 place = carried(point.Position), u = point.Normal.AnyPerpendicular(), v = Vector3.Cross(point.Normal, u);
            point.Normal = Vector3.Cross(carried(point.Position + u * Probe) - place, carried(point.Position + v * Probe) - place).Unit();
            point.Position = place;
        }
        return moved;
    }

    /// <summary>Negative above the rings of the two inflow valves.</summary>
    private static float DepthInVentricles(Vector3 place) =>
        Stroke.SoftMin(Vector3.Dot(place - Mitral, LongAxis), Vector3.Dot(place - Tricuspid, RightAxis), 10);

    private static float ClearOfArteries(Vector3 place) =>
        Ease(9, 26, Vector3.Distance(place, Aortic)) * Ease(10, 32, Vector3.Distance(place, Pulmonary));

    private static Vector3 AtrialShift(Vector3 place)
    {
        Vector3 Toward(Vector3 middle) => (middle - place) * Ease(52, 20, Vector3.Distance(place, middle));
        return (Toward(RightAtrium)
            + Toward(LeftAtrium)) * (AtrialNarrowing * Ease(2, -14, DepthInVentricles(place)) * ClearOfArteries(place));
    }

    private Vector3 VentricularShift(Vector3 place)
    {
        float along = Vector3.Dot(place - Mitral, LongAxis), depth = DepthInVentricles(place);
        Vector3 outward = (place - Mitral).Across(LongAxis);

        // The apex stays and the base comes down to it, stretching the atria. The veins and the arch hold the heart in place.
        float held = Ease(1300, 1232, place.Z) * Ease(8, 40, Vector3.Distance(place, CavalOpening));
        Vector3 descent = LongAxis * (Descent * held * Stroke.SoftMin(1 - along / Length, Ease(-40, 8, along), 0.3f));

        float share = float.Lerp(RingShare * Ease(-16, 0, depth), 1, Ease(-3, 17, depth));
        share *= ClearOfArteries(place) * Ease(1272, 1245, place.Z);
        if (share == 0)
            return descent;
        Vector3 twist = Vector3.Cross(outward, LongAxis) * (float.DegreesToRadians(TwistDegrees) * (along / Length - 0.25f));
        return descent + (twist - outward.Unit() * Inward(place, along, outward.Length())) * share;
    }

    private float Inward(Vector3 place, float along, float radius)
    {
        float fromWidest = (along - Widest) / HalfCavity;
        float inner = CavityRadius * MathF.Sqrt(-Stroke.SoftMin(-0.04f, fromWidest * fromWidest - 1, 0.3f)), outer = inner + Wall;
        float inWall = Narrowing * inner * float.Lerp(1, OuterShare, Ease(inner - 2, outer + 1, radius));
        float left = Stroke.SoftMin(Narrowing * radius, inWall, 1.5f) * Ease(0, 3, radius);
        if (radius < outer)
            return left;
        float inRightWall = RightWall * Ease(-1, RightWall + 1, -ventricles.Distance(place));
        return left + Bellows * Ease(outer, outer + 26, radius) + RightThickening * inRightWall * Ease(outer, outer + 12, radius);
    }
}
