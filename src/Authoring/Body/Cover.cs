/*
 * Measures points against several skins at once by taking the largest of their distances, so that
 * a point is under only where it is under each skin, and draws points down by that measure.
 */
using System.Runtime.Intrinsics;

namespace Authoring.Body;

/// <summary>The skins that something stays under.</summary>
public sealed class Cover(IReadOnlyList<Form> skins)
{
    /// <summary>In millimetres over the nearest of them; negative under all.</summary>
    public float Height(Vector3 point)
    {
        // Without skins this stays the result, and Sunk then leaves its point where it is.
        float height = float.MinValue;
        foreach (Form skin in skins)
            height = MathF.Max(height, skin.Distance(point));
        return height;
    }

    public Vector128<float> Heights(in Quartet points)
    {
        Vector128<float> heights = Vector128.Create(float.MinValue);
        foreach (Form skin in skins)
            heights = Vector128.Max(heights, skin.Distances(points));
        return heights;
    }

    public List<float> HeightsOf(List<SurfacePoint> points)
    {
        List<float> heights = [];
        for (int first = 0; first < points.Count; first += Vector128<float>.Count)
        {
            // A last group that is not full repeats the last point: of five points, the second
            // group reads index 4 four times and keeps one height.
            Vector3 At(int next) => points[Math.Min(first + next, points.Count - 1)].Position;
            Vector128<float> four = Heights(new(At(0), At(1), At(2), At(3)));
            for (int next = 0; next < Vector128<float>.Count && first + next < points.Count; next++)
                heights.Add(four[next]);
        }
        return heights;
    }

    /// <summary>The point, or the place straight under it that is no higher than so.</summary>
    public Vector3 Sunk(Vector3 point, float height)
    {
        for (int step = 0; step < 12 && Height(point) - height is > 0.02f and float excess; step++)
        {
            // The topmost skin alone sets the height, and it may be another after each step.
            Vector3 place = point, slope = skins.MaxBy(skin => skin.Distance(place))!.Slope(point);
            // An excess of 3 on a slope of length 0.5 moves the point 3 / 0.7, about 4.3; the
            // floor and the cap of 8 keep a flat slope from flinging it away.
            point -= slope.Unit() * MathF.Min(excess / MathF.Max(slope.Length(), 0.7f), 8);
        }
        return point;
    }
}
