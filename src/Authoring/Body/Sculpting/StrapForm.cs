namespace Authoring.Body.Sculpting;

/// <summary>A limb of oval section, such as a rib. Its width lies as nearly along one direction as its course allows.</summary>
public sealed class StrapForm : Form
{
    private const int StepsInSpan = 5;

    private readonly Piece[] pieces;

    /// <summary>Each point is x, y, z, half the width and half the thickness.</summary>
    public StrapForm(Vector3 wide, float[][] points)
    {
        if (points.Length < 2)
            throw new FormatException("A strap needs two points.");
        int steps = points.Length == 2 ? 1 : StepsInSpan;
        Vector3[] places = Numbers.Curve(Array.ConvertAll(points, point => point.VectorAt(0)), steps, closed: false);
        Vector2 Size(int i) => Vector2.Lerp(new(points[i / steps].AsSpan(3)), new(points[(i + steps - 1) / steps].AsSpan(3)), (float)(i % steps) / steps);
        pieces = [.. Enumerable.Range(0, places.Length - 1).Select(i => new Piece(places[i], places[i + 1], Size(i), Size(i + 1), wide))];
        Extent = pieces.Aggregate(Bounds.Empty, (box, piece) => box.Including(new Bounds(piece.Middle, piece.Middle).Grown(piece.Reach)));
    }

    public override float Distance(Vector3 point)
    {
        float least = float.MaxValue;
        foreach (Piece piece in pieces)
            if (Vector3.Distance(point, piece.Middle) - piece.Reach < least)
                least = float.MinNative(least, piece.Distance(point));
        return least;
    }

    private sealed class Piece(Vector3 from, Vector3 to, Vector2 fromSize, Vector2 toSize, Vector3 wide)
    {
        private readonly Vector3 along = (to - from).Unit(), across = wide.Across((to - from).Unit()).Unit();
        private readonly float length = Vector3.Distance(from, to);

        public Vector3 Middle { get; } = (from + to) / 2;
        public float Reach { get; } = Vector3.Distance(from, to) / 2 + MathF.Max(fromSize.Length(), toSize.Length());

        public float Distance(Vector3 point)
        {
            Vector3 offset = point - from;
            float ahead = Vector3.Dot(offset, along), within = Math.Clamp(ahead, 0, length);
            Vector2 size = Vector2.Lerp(fromSize, toSize, within / length);
            var local = new Vector3(Vector3.Dot(offset, across), Vector3.Dot(offset, Vector3.Cross(along, across)), ahead - within);
            return BallForm.Distance(local, new Vector3(size, (size.X + size.Y) / 2));
        }
    }
}
