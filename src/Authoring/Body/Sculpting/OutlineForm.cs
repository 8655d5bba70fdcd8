namespace Authoring.Body.Sculpting;

/// <summary>What lies behind a smooth closed line drawn along one axis: the opening of the lids, a hairline. A point given twice is a corner.</summary>
public sealed class OutlineForm : Form
{
    private const int StepsInSpan = 5;

    private readonly int axis, across, up;
    private readonly float from, to;
    private readonly List<Vector2> line = [];

    public OutlineForm(int axis, float from, float to, float[][] points)
    {
        (this.axis, this.from, this.to) = (axis, from, to);
        (across, up) = (axis == 0 ? 1 : 0, axis == 2 ? 1 : 2);
        Vector3 At(int i) => new(new Vector2(points[(i + points.Length) % points.Length]), 0);
        for (int i = 0; i < points.Length; i++)
            for (float step = 0; step < StepsInSpan && At(i) != At(i + 1); step++)
                line.Add(Numbers.CatmullRom(At(i - 1), At(i), At(i + 1), At(i + 2), step / StepsInSpan).AsVector2());
        if (line.Count < 3 * StepsInSpan)
            throw new FormatException("An outline needs three points.");
        Vector3 Place(Vector2 drawn, float depth) => Vector3.Zero.WithElement(axis, depth).WithElement(across, drawn.X).WithElement(up, drawn.Y);
        Extent = line.Aggregate(Bounds.Empty, (box, point) => box.Including(Place(point, from)).Including(Place(point, to)));
    }

    public override float Distance(Vector3 point)
    {
        Vector2 drawn = new(point[across], point[up]), last = line[^1];
        float least = float.MaxValue, sign = 1;
        foreach (Vector2 next in line)
        {
            Vector2 span = next - last, offset = drawn - last;
            least = float.MinNative(least, (offset - span * Math.Clamp(Vector2.Dot(offset, span) / span.LengthSquared(), 0, 1)).LengthSquared());
            if (last.Y > drawn.Y != next.Y > drawn.Y && offset.X < span.X * offset.Y / span.Y)
                sign = -sign;
            last = next;
        }
        return MathF.Max(sign * MathF.Sqrt(least), MathF.Max(from - point[axis], point[axis] - to));
    }
}
