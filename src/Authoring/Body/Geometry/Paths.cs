/*
 * Turns the text of one structure into surfaces. Semicolons part its pieces and spaces the words
 * of a piece, so the numbers of one group are joined by commas alone. The first word picks the
 * form; a form that wraps another builds the inner surface through the same switch, then alters
 * it. Pieces are built lazily: a malformed one throws only when the result is enumerated.
 */
namespace Authoring.Body.Geometry;

/// <summary>Reads the tubes, bands and sheets of one structure.</summary>
public static class Paths
{
    /// <summary>Given a bed, bands are ligaments and are laid on it. What is <paramref name="fine"/> is looked at from near.</summary>
    public static IEnumerable<Surface> Build(string text, Bed? bed = null, bool fine = false) =>
        Numbers.Parts(text, ';').Select(part => BuildPart(part, bed, fine));

    /// <summary>
    /// The remaining words are joined again for the inner call, so "until" may stand before a pipe:
    /// its wall is made first, then dipped.
    /// </summary>
    private static Surface BuildPart(string text, Bed? bed, bool fine) => Numbers.Parts(text, ' ') switch
    {
        [("tube" or "fine") and string kind, .. string[] points] =>
            Tube(points, fine ? Nearness.Close : kind == "fine" ? Nearness.Near : Nearness.Far),
        ["until", string seam, .. string[] path] => Seam.Parse(seam).Dip(BuildPart(string.Join(' ', path), bed, fine)),
        [("pipe" or "sac") and string kind, string wall, .. string[] points] =>
            Pipe(BuildPart("fine " + string.Join(' ', points), bed, fine), Numbers.Single(wall), isClosed: kind == "sac"),
        ["band", string size, .. string[] points] => Band(new Vector2(Numbers.Group(size, 2)), points, bed, fine),
        ["web", string form, .. string[] points] => Spread(Numbers.Group(form, 2), points).LayOn(bed ?? new Bed([]), fine),
        ["sheet", string form, .. string[] points] => Plate(Numbers.Group(form, 2), points, fine),
        _ => throw new FormatException($"\"{text}\" is no tube, pipe, sac, band, web or sheet."),
    };

    /// <summary>
    /// The fourth number fills both half sizes, so it is a radius, not a width.
    /// </summary>
    public static Knot[] KnotsOf(string[] tube) => [.. Numbers.Groups(tube, 4).Select(n => new Knot(n.VectorAt(0), new Vector2(n[3])))];

    private static Surface Tube(string[] points, Nearness nearness) =>
        Strand.Sweep(KnotsOf(points), flat: false, nearness);

    /// <summary>The rounded ends of a tube are where its normals lean along it. A sac keeps its last one, toward which it may taper.</summary>
    private static Surface Pipe(Surface tube, float wall, bool isClosed)
    {
        // A lean of -0.2 counts for both kinds, one of 0.2 for a pipe only, which leaves a sac's
        // last end out.
        bool Leans(int vertex) => Vector3.Dot(tube.Points[vertex].Normal, tube.Points[vertex].Fibre) is var lean && (lean < -0.1f || lean > 0.1f && !isClosed);
        return Wall.Of(tube, wall, triangle => Leans(triangle.A) || Leans(triangle.B) || Leans(triangle.C));
    }

    private static Surface Band(Vector2 size, string[] points, Bed? bed, bool fine)
    {
        // Sizes are given in full but knots hold halves: 4,1 becomes 2 and 0.5.
        Knot[] knots = [.. Numbers.Groups(points, 6).Select(n => new Knot(n.VectorAt(0), size / 2, n.VectorAt(3)))];
        return bed is null ? Strand.Sweep(knots, flat: true, fine ? Nearness.Close : Nearness.Far) : Weaver.Band(knots).LayOn(bed, fine);
    }

    /// <summary>
    /// The count comes second in the text and loses any fraction.
    /// </summary>
    private static Web Spread(float[] form, string[] points) =>
        Weaver.Between(Array.ConvertAll(points, Numbers.Triple), (int)form[1], form[0]);

    private static Surface Plate(float[] form, string[] points, bool fine) =>
        Sheet.Thicken(Array.ConvertAll(points, Numbers.Triple), (int)form[1], form[0], fine);
}
