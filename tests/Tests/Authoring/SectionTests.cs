using Authoring.Sections;

namespace Tests.Authoring;

public sealed class SectionTests
{
    private const float Mm = global::Authoring.Body.WorldFrame.UnitsPerMillimetre;

    private static readonly SectionPlane Plane = new(Orientation.All[0], new(0, 0.3f * Mm, 0), 200);

    [Fact]
    public void BetweenTheStructuresIsFatABoneHasAShellAndTheInnerOfTwoWins()
    {
        string folder = Path.Combine(WorldTest.ProjectRoot, "content/sections");
        var tissues = new TissueTable(Table.Read($"{folder}/matter.tsv"), Table.Read($"{folder}/tissues.tsv"));
        var map = new SectionMap(Plane,
            [Ball("kidney", "Renal pyramids", 8), Ball("skin", "", 90), Ball("kidney", "", 20), Ball("bone", "", 15, 50)],
            tissues, default);
        string At(float x) => map.Matter[Masks.PixelAt(Plane.ToPixels(new(x * Mm, 0, 0)).AsVector2())].Name;
        Assert.Equal(["renal_medulla", "renal_cortex", "fat", "spongy", "air"], ((float[])[0, 14, 28, 50, 96]).Select(At));
        Assert.Contains("compact", Enumerable.Range(64, 12).Select(step => At(step / 2f)));
    }

    [Fact]
    public void ARowThatSlipsThroughAGapDoesNotRunAcrossThePicture()
    {
        Segment[] closed = Ball("bone", "", 40).Segments;
        Segment[] open = [.. closed.Where(line => line.From.X < 550)];
        Assert.InRange(Cut.Fill(closed).Count / (MathF.PI * 160 * 160), 0.97f, 1);
        Assert.Empty(Cut.Fill(open).Except(Cut.Fill(closed)));
    }

    [Fact]
    public void TheFaceOfARegionCoversItAndSparesItsHoles()
    {
        bool IsInside(int pixel) =>
            Vector2.Distance(Masks.PlaceOf(pixel), new(780, 400)) is > 30 and < 90 || pixel / Masks.Side is > 100 and < 120;
        List<int> pixels = Masks.Where(IsInside);
        float area = Outlines.Trapezoids(Outlines.Around(pixels, IsInside))
            .Sum(corner => (corner[1].X - corner[0].X + corner[2].X - corner[3].X) / 2 * (corner[2].Y - corner[1].Y));
        Assert.InRange(area / pixels.Count, 1, 1.05f);
    }

    private static Cut Ball(string tissue, string label, float radiusMm, float leftMm = 0)
    {
        Mesh ball = Shapes.Sphere(radiusMm * Mm);
        return Cut.Through(new Leaf(tissue + label, label, tissue, ball.Bounds), ball,
            Plane with { Centre = Plane.Centre with { X = -leftMm * Mm } });
    }
}
