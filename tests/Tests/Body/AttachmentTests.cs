/*
 * Measures the modelled muscles against the shapes around them, in millimetres with z upward.
 * Called picks shapes out of ShapedBody.Shapes by label pattern, sex and tissue, leaving out those
 * of side R. The tests then turn one of the surfaces into a RayTree and ask it how near a point
 * lies or how far a ray runs. Gap and Height do this for attachments, MiddleAt and IsRinged for
 * the openings of the diaphragm.
 */
using System.IO.Enumeration;
using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>Muscles and ligaments against what they arise from, insert into and let through, on the left side.</summary>
public class AttachmentTests
{
    /// <summary>In millimetres.</summary>
    private const float LargestGap = 2, Reach = 20;

    /// <summary>Most muscles are the same objects in both sexes, but hip bone, sacrum and femur are not.</summary>
    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void EveryMuscleAndLigamentReachesBothItsEnds(string sex)
    {
        Table table = Table.Read(Path.Combine(WorldTest.ProjectRoot, "tests/Tests/Body/attachments.tsv"));
        // An end may match several shapes, and the nearest one counts. Gap stops at Reach, so a
        // reported 20.0 mm means 20 or more. An end without a match in the female body is passed
        // over.
        string[] faults = [..
            from row in table.Rows
            from part in Called(row["what"], sex, "muscle", "tendon", "ligament")
            from end in row.List("reaches")
            let ends = sex == "female" && end == "Hip bone*" ? HerHipBone : Called(end, sex)
            where ends.Length > 0
            let gap = ends.Min(shape => Gap(part, shape))
            where gap > LargestGap
            select $"{part.Part.PlainLabel} ends {gap:0.0} mm from {end}"];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Theory]
    [InlineData("Inferior vena cava*", "T08-T09 Intervertebral disc")]
    [InlineData("Esophagus (oesophagus)", "T10 Thoracic vertebra")]
    [InlineData("Aorta, descending*", "T12 Thoracic vertebra")]
    public void TheDiaphragmHasAnOpeningAtTheUsualLevel(string passenger, string vertebra)
    {
        Surface tube = Surface.Join(Called(passenger).Select(shape => shape.Surface));
        var diaphragm = new RayTree(ShapedBody.Of("Diaphragm"));
        Bounds level = Called(vertebra).Single().Extent.Grown(4);

        // The middle line of the tube never meets the diaphragm, and its wall all but touches it beside the vertebra.
        Vector3[] line = [.. Enumerable.Range(0, 40).Select(i => MiddleAt(tube, 1050 + 4 * i)).OfType<Vector3>()];
        // Cast gives back the length it was allowed when it hits nothing, so equality means that
        // the step between two middles is free.
        Assert.All(line.Zip(line.Skip(1)), step => Assert.Equal(
            Vector3.Distance(step.First, step.Second), diaphragm.Cast(step.First, (step.Second - step.First).Unit(), Vector3.Distance(step.First, step.Second))));
        Assert.All(line, middle => Assert.True(diaphragm.Nearest(middle, 4) is null, $"The diaphragm is in the way at {middle}."));
        Assert.Contains(line, middle => middle.Z > level.Min.Z && middle.Z < level.Max.Z && IsRinged(diaphragm, middle));
    }

    [Fact]
    public void TheEyeMusclesLieOnTheScleraAndNotInIt()
    {
        Bounds globe = Called("Sclera").Single().Extent;
        float radius = globe.Size.Z / 2;
        // The radius comes from the height of the box, and the centre lies one radius in from its
        // greatest y, so the depth of the box has no say.
        Vector3 centre = globe.Center with { Y = globe.Max.Y - radius };
        Assert.All(ShapedBody.Of("Extraocular, L").Points, point => Assert.True(Vector3.Distance(point.Position, centre) > radius - 0.5f, $"{point.Position} is sunk."));
    }

    /// <summary>With the sheet close by on the left and on the right, level or a little lower.</summary>
    private static bool IsRinged(RayTree sheet, Vector3 middle) =>
        new[] { 1, -1 }.All(side => new[] { 0, -0.3f, -0.6f }.Any(slope => sheet.Cast(middle, new Vector3(side, 0, slope).Unit(), Reach) < Reach));

    private static Vector3? MiddleAt(Surface tube, float height)
    {
        // Takes only edges that rise through the height. That keeps b.Z above a.Z, so the divisor
        // is never zero. An edge from 1048 to 1056 is cut for height 1050 at a quarter of its
        // length.
        Bounds cut = (
            from triangle in tube.Triangles
            from corner in Enumerable.Range(0, 3)
            let a = tube.At(triangle[corner])
            let b = tube.At(triangle[(corner + 1) % 3])
            where a.Z < height && b.Z >= height
            select Vector3.Lerp(a, b, (height - a.Z) / (b.Z - a.Z))).Aggregate(Bounds.Empty, (box, point) => box.Including(point));
        return cut.IsEmpty ? null : cut.Center;
    }

    private static Shape[] HerHipBone => [.. new[] { "Ilium", "Ischium", "Pubis" }.SelectMany(part => Called(part, "female"))];

    /// <summary>She has no counterpart to a few of his structures.</summary>
    private static Shape[] Called(string pattern, string sex = "male", params string[] tissues)
    {
        Shape[] found = [.. ShapedBody.Shapes.Where(shape => shape.Part.Side != "R" && (shape.Part.Sex == "both" || shape.Part.Sex == sex)
            && (tissues.Length == 0 ? shape.Part.Tissue is not ("nerve" or "lymph") : tissues.Contains(shape.Part.Tissue))
            && FileSystemName.MatchesSimpleExpression(pattern, shape.Part.PlainLabel, ignoreCase: false))];
        // For him an unmatched pattern throws, so a misspelt name cannot pass as a row with
        // nothing to check.
        return found.Length > 0 || sex == "female" ? found : throw new ArgumentException($"Nothing is called \"{pattern}\".");
    }

    /// <summary>
    /// Comparing the boxes first spares building two trees for shapes far apart. Both directions
    /// are measured because only corners and triangle centres are sampled, and a coarse shape may
    /// have none near the contact.
    /// </summary>
    private static float Gap(Shape one, Shape other) => one.Extent.Grown(Reach).Overlaps(other.Extent) ? MathF.Min(Height(one, other), Height(other, one)) : Reach;

    private static float Height(Shape shape, Shape over)
    {
        var tree = new RayTree(over.Surface);
        Surface surface = shape.Surface;
        // The least height so far becomes the next search limit, so the search narrows as it goes
        // and the result never exceeds Reach.
        return surface.Points.Select(point => point.Position).Concat(surface.Triangles.Select(surface.Centre))
            .Aggregate(Reach, (least, point) => tree.Nearest(point, least) is { } footing ? MathF.Abs(footing.Height) : least);
    }
}
