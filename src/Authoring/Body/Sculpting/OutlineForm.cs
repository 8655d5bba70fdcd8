/*
 * Treats a closed curve, drawn in the plane square to one axis, as a prism between two depths on
 * that axis. The constructor smooths the line, drops points that add no bend and keeps the rest as
 * a Polygon, which Distance joins with the two end faces.
 */
namespace Authoring.Body.Sculpting;

/// <summary>What lies behind a smooth closed line drawn along one axis: the opening of the lids, a hairline. A point given twice is a corner.</summary>
public sealed class OutlineForm : Form
{
    private const int StepsInSpan = 5;

    private readonly int axis, across, up;
    private readonly float from, to;
    private readonly Polygon outline;

    public OutlineForm(int axis, float from, float to, float[][] points)
    {
        (this.axis, this.from, this.to) = (axis, from, to);
        (across, up) = (axis == 0 ? 1 : 0, axis == 2 ? 1 : 2);
        Vector2[] line = Array.ConvertAll(Numbers.Curve([.. points.Select(point => new Vector3(new Vector2(point), 0))], StepsInSpan, closed: true), Vector.AsVector2);
        if (line.Length < 3 * StepsInSpan)
            throw new FormatException("An outline needs three points.");
        // At a doubled point the direction has no length, so the comparison is with NaN and fails,
        // which keeps the corner.
        outline = new Polygon([.. line.Where((point, i) => !IsOnTheWay(line[(i + line.Length - 1) % line.Length], point, line[(i + 1) % line.Length]))]);
        Vector3 Place(Vector2 drawn, float depth) => Vector3.Zero.WithElement(axis, depth).WithElement(across, drawn.X).WithElement(up, drawn.Y);
        Extent = line.Aggregate(Bounds.Empty, (box, point) => box.Including(Place(point, from)).Including(Place(point, to)));
    }

    /// <summary>
    /// The larger of the distances to the side and to the end faces is never too large, but falls
    /// short beyond a rim: 3 outside the line and 4 past the face gives 4, not 5.
    /// </summary>
    public override float Distance(Vector3 point) =>
        MathF.Max(outline.Distance(new(point[across], point[up])), MathF.Max(from - point[axis], point[axis] - to));

    private static bool IsOnTheWay(Vector2 last, Vector2 point, Vector2 next) => Vector2.Dot(Vector2.Normalize(point - last), Vector2.Normalize(next - point)) > 0.999999f;
}
