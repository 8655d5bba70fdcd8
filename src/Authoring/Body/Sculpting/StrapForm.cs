/*
 * Turns a list of measured points into a chain of short straight pieces and answers for four
 * points at once with the distance to the nearest piece. The constructor lays a curve through the
 * points, gives each place on it a size and derives the extent from the pieces. A query then goes
 * through the pieces, skipping those whose bounding sphere shows that they can't lessen the
 * result.
 */
using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>A limb of oval section, such as a rib. Its width lies as nearly along one direction as its course allows.</summary>
public sealed class StrapForm : QuartetForm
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
        // Blends the sizes of the points before and after place i: with 5 steps, place 7 lies 0.4
        // of the way from point 1 to point 2. At a multiple of the steps both indices agree, so
        // the last place doesn't read past the end.
        Vector2 Size(int i) => Vector2.Lerp(new(points[i / steps].AsSpan(3)), new(points[(i + steps - 1) / steps].AsSpan(3)), (float)(i % steps) / steps);
        pieces = [.. Enumerable.Range(0, places.Length - 1).Select(i => new Piece(places[i], places[i + 1], Size(i), Size(i + 1), wide))];
        Extent = pieces.Aggregate(Bounds.Empty, (box, piece) => box.Including(new Bounds(piece.Middle, piece.Middle).Grown(piece.Reach)));
    }

    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest)
    {
        // The limit serves only to tell which lanes are asked; it doesn't cut a distance short.
        Vector128<float> least = Quartet.Asked(Quartet.IsAsked(farthest), Vector128.Create(float.MaxValue));
        foreach (Piece piece in pieces)
            if (Vector128.LessThan((points - piece.Middle).Length() - Vector128.Create(piece.Reach), least) is var nearer && nearer != default)
                least = Vector128.ConditionalSelect(nearer, Vector128.MinNative(least, piece.Distance(points)), least);
        return least;
    }

    private sealed class Piece(Vector3 from, Vector3 to, Vector2 fromSize, Vector2 toSize, Vector3 wide)
    {
        private readonly Vector3 along = (to - from).Unit(), across = wide.Across((to - from).Unit()).Unit();
        private readonly float length = Vector3.Distance(from, to);

        public Vector3 Middle { get; } = (from + to) / 2;
        /// <summary>
        /// Radius of a sphere round the middle that holds the whole piece, rounded ends included.
        /// </summary>
        public float Reach { get; } = Vector3.Distance(from, to) / 2 + MathF.Max(fromSize.Length(), toSize.Length());

        public Vector128<float> Distance(in Quartet points)
        {
            Quartet offset = points - from;
            Vector128<float> ahead = offset.Dot(along);
            Vector128<float> within = Vector128.MinNative(Vector128.MaxNative(ahead, default), Vector128.Create(length)), share = within / length;
            Vector128<float> width = Vector128.Lerp(Vector128.Create(fromSize.X), Vector128.Create(toSize.X), share);
            Vector128<float> thickness = Vector128.Lerp(Vector128.Create(fromSize.Y), Vector128.Create(toSize.Y), share);
            // The third coordinate is 0 alongside the piece and grows only beyond its ends: with
            // length 10, a point 13 ahead gets 3. This rounds the ends, which closes the bends
            // between pieces.
            var local = new Quartet(offset.Dot(across), offset.Dot(Vector3.Cross(along, across)), ahead - within);
            return BallForm.Distances(local, width, thickness, (width + thickness) / 2);
        }
    }
}
