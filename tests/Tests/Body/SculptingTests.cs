/*
 * Tests how a table of strokes becomes a distance function and then a mesh. Works reads rows into
 * a SculptTable, whose entries give the distance from any point to the form; Recipe and Cast make
 * a coarse surface of the work named "a". Some tests measure the mesh by volume, normals or paint,
 * others ask the form directly, and those of edge rounding hold one against the other. Rows are
 * applied from top to bottom, and a row may use another work by its name.
 */
using System.Runtime.Intrinsics;
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;

namespace Tests.Body;

public class SculptingTests
{
    /// <summary>
    /// A ball of radius 10, with a volume of 4/3 · π · 1000 = 4189. It ends in a line break so that
    /// further strokes can be put after it.
    /// </summary>
    private const string Ball = "a|add|||ball 30,0,0 10,10,10\n";

    /// <summary>
    /// The volumes come from geometry. The limb is a cylinder 40 long with two half balls: π · 25 ·
    /// 40 + 524 = 3665. "hollow" by 2 leaves a wall inside the ball, 4189 − 2145 = 2044, and
    /// "swell" by 2 gives radius 12, thus 7238. "cut" by −5 takes off the same ball shrunk to
    /// radius 5: 4189 − 524 = 3665. "fit" by 2 takes off the other ball grown to radius 12, an
    /// overlap of 1440, and leaves 2749.
    /// </summary>
    [Theory]
    [InlineData("a|add|||ball 30,0,0 20,5,10 10,20,30", 4189)]
    [InlineData("a|add|||limb 30,0,0,5 30,0,20,5\na||||30,0,40,5", 3665)]
    [InlineData("a|add|||outline y 0,5 20,0 20,0 40,0 40,0 40,10 40,10 20,10 20,10", 1000)]
    [InlineData("a|add|||shell 30,0,0,10 40,0,0 20,0,0 30,10,0 30,-10,0 30,0,10 30,0,-10", 4189)]
    [InlineData(Ball + "a|keep|||zone 0,0,1,0", 2094)]
    [InlineData(Ball + "a|meet||2|ball 42,0,0 10,10,10", 3570)]
    [InlineData(Ball + "a|fit||2|ball 42,0,0 10,10,10", 2749)]
    [InlineData(Ball + "a|hollow||2|", 2044)]
    [InlineData(Ball + "a|swell||2|", 7238)]
    [InlineData(Ball + "a|cut||-5|b\nb|add|||ball 30,0,0 10,10,10", 3665)]
    [InlineData(Ball + "a|cut||||zone 0,0,1,0", 2094)]
    [InlineData("a|add|||box 30,0,0 10,5,4 1 10,20,30", 1584)]
    [InlineData("a|add|||strap 0,1,0 30,0,0,6,2 30,0,40,6,2", 1709)]
    [InlineData("a|add|||plate 20,0,0,2 20,0,0,2 60,0,0,2 60,0,0,2 60,30,40,2 60,30,40,2 20,30,40,2 20,30,40,2 / 40,15,20,2", 7690)]
    [InlineData("a|add|||stack 30,0,60,5,5,0,0.1 50,0,0,15,15,40,0.1", 20420)]
    [InlineData("a|add|||lumps 30,0,0 10,10,10 0,0,0 1", 4189)]
    [InlineData(Ball + "a|keep|||wedge 30,0,0 40,0,0 38,6,0 36,8,0 30,10,0 30,8,6 30,6,8 30,0,10 36,0,8 38,0,6", 524)]
    [InlineData("a|add|||b at 50,0,0 0,90,0 1,1,2\nb|add|||ball 10,0,0 5,5,5", 2094)]
    [InlineData("a|unmirror\na|add|||ball 0,0,0 10,10,10\na|keep|||zone 1,0,0,0", 2094)]
    [InlineData(Ball + "a|keep|||b around c\nb|add|||c\nb|add|||ball 30,0,2 1,1,1\nc|add|||ball 30,0,8 1,1,1", 654)]
    public void AWorkHoldsItsVolume(string rows, float volume)
    {
        Surface shape = Cast(rows);
        // A mesh of about 600 triangles only comes near the true form, hence 7 percent either way.
        Assert.InRange(shape.Volume() / volume, 0.93f, 1.07f);
    }

    [Fact]
    public void RougheningRipplesBothWaysWithinItsHeight()
    {
        // Distances from the ball's centre, which would all be about 10 without the stroke. The
        // ranges demand ripples at least 0.5 deep on both sides, and bound them a little beyond
        // the height of 1.
        float[] radii = [.. Cast(Ball + "a|roughen|8|1|").Points.Select(point => Vector3.Distance(point.Position, new(30, 0, 0)))];
        Assert.InRange(radii.Min(), 8.8f, 9.5f);
        Assert.InRange(radii.Max(), 10.5f, 11.3f);
    }

    [Fact]
    public void CrumpledParcelsWindAndStillShareTheirBorder()
    {
        SculptTable works = Works("a|add|||b\na|add|||c\na|crumple|20|4|\nb|add|||ball 30,0,9 1,1,1\nc|add|||ball 30,0,-9 1,1,1");
        Form upper = works["a"].Around(works["b"]), lower = works["a"].Around(works["c"]);
        // The seeds lie at z 9 and −9, so an even border would run through z = 0 and all these
        // points would be at distance 0 from it. Crumpling must put some of them clearly outside
        // the upper parcel and others clearly inside.
        Vector3[] between = [.. Enumerable.Range(-10, 21).Select(y => new Vector3(30, y, 0))];
        Assert.Contains(between, point => upper.Distance(point) > 0.5f);
        Assert.Contains(between, point => upper.Distance(point) < -0.5f);
        // What is outside one parcel by some distance is inside the other by the same, so no gap
        // or overlap opens between them.
        Assert.All(between, point => Assert.Equal(-upper.Distance(point), lower.Distance(point), 0.01f));
    }

    [Fact]
    public void TheFacesOfABoxAreShadedFlatUpToTheirEdges()
    {
        Surface shape = Cast("a|add|||box 30,0,0 20,20,20 0");
        // Triangles of 20 or less in area are passed over, which leaves the large ones on the
        // faces. A corner's normal may lean from its face by about 14 degrees at most, even at an
        // edge.
        Assert.All(shape.Triangles.Where(t => shape.AreaNormal(t).Length() > 20), t =>
            Assert.InRange(Vector3.Dot(shape.Points[t.A].Normal, shape.AreaNormal(t).Unit()), 0.97f, 1.01f));
    }

    /// <summary>A cup, and the flat side of a lens that is shaded as smooth.</summary>
    [Theory]
    [InlineData("a|add|||ball 30,0,0 10,10,10\na|hollow||1|\na|keep|1.2||zone 0,0.2,-1,0")]
    [InlineData("a|smooth|||\na|add|||ball 30,0,0 10,10,10\na|keep|||zone 0,0.2,-1,3")]
    public void ARimNarrowerThanATriangleFollowsItsForm(string rows)
    {
        (Surface cast, Form form) = (Cast(rows), Works(rows)["a"]);
        Surface round = EdgeRounding.Of(cast, form, 0.5f);
        // Rounding may move points but must neither open the surface nor change its volume by more
        // than 2 percent, and it has to take away at least 40 percent of the wrong shading.
        Assert.Empty(Holes.Rims(round));
        Assert.Equal(cast.Volume(), round.Volume(), 0.02f * cast.Volume());
        Assert.InRange(Misshading(round, form) / Misshading(cast, form), 0, 0.6f);
    }

    [Fact]
    public void ASharpSheetIsNotRounded()
    {
        const string Sheet = "a|add|||box 30,0,0 12,12,1 0 20,35,50";
        Surface sheet = Cast(Sheet);
        // The very same object has to come back, not an equal copy.
        Assert.Same(sheet, EdgeRounding.Of(sheet, Works(Sheet)["a"], 0.5f));
    }

    /// <summary>The area that is shaded as if it faced elsewhere.</summary>
    private static float Misshading(Surface surface, Form form) => surface.Triangles.Sum(triangle =>
        surface.AreaNormal(triangle).Length() * (1 - Vector3.Dot(form.Slope(surface.Centre(triangle)).Unit(),
            (surface.Points[triangle.A].Normal + surface.Points[triangle.B].Normal + surface.Points[triangle.C].Normal).Unit())));

    [Fact]
    public void AnEdgeThatRunsAskewToTheGridIsStraight()
    {
        const string Box = "a|add|||box 30,0,0 12,9,7 0 20,35,50";
        (Surface shape, Form box) = (Cast(Box), Works(Box)["a"]);
        // Measures the middle of a side of each triangle. Corners can lie on the form even when an
        // edge runs in teeth, but the middles between them would then be off it.
        Assert.InRange(shape.Triangles.Average(t => MathF.Abs(box.Distance((shape.At(t.A) + shape.At(t.B)) / 2))), 0, 0.01f);
    }

    /// <summary>On both sides of the midplane, near the work and far from it.</summary>
    [Theory]
    [InlineData("a|unmirror\na|add|||b\nb|add|||ball 30,0,0 10,10,10")]
    [InlineData(Ball + "a|keep|2||ball 30,0,20 8,8,8|zone 0,0,1,8|3")]
    [InlineData(Ball + "a|add|6||limb 30,0,0,3 60,0,0,5\na|cut|4|1|ball 60,0,0 5,5,5\na|swell|9|3|ball 30,0,0 2,2,2\na|move|9|4,0,0|ball 60,0,0 5,5,5")]
    [InlineData(Ball + "a|replace|||ball 30,0,0 4,4,4|zone 0,1,0,0|12")]
    [InlineData("a|add|||b at -20,5,0 0,90,0 2,2,2\na|meet|2||c\nb|add|||ball 10,0,0 5,5,5\nc|add|||ball 25,0,0 9,9,9")]
    [InlineData(Ball + "a|cut|0.5|-0.9|c around d\nc|add|||d\nc|add|||e\nc|add|||f\nd|add|||ball 25,0,0 3,3,3\ne|add|||limb 36,0,0,3 36,9,0,2\nf|add|||ball 25,8,0 2,2,2")]
    public void ADistanceThatMattersOnlyUpToALimitIsTrueUpToThere(string rows)
    {
        Sculpture work = Works(rows)["a"];
        for (int i = 0; i < 4000; i++)
        {
            // Counts through a grid of 40 by 10 by 10 places, 4 apart: x from −80 to 76, y and z
            // from −20 to 16.
            var point = new Vector3(i % 40 * 4 - 80, i / 40 % 10 * 4 - 20, i / 400 * 4 - 20);
            float distance = work.DistanceWithin(point, float.PositiveInfinity);
            foreach (float limit in (float[])[-2, 1, 10])
            {
                float near = work.DistanceWithin(point, limit);
                // Beyond the limit a shortcut may return any value that is also beyond it. For a
                // distance of 7 and a limit of 1, an answer of 3 passes and 0.9 does not; up to
                // the limit the answer must be the true one.
                Assert.True(distance > limit ? near > limit : MathF.Abs(near - distance) < 0.001f, $"{point}: {near} for {distance} up to {limit}");
            }
        }
    }

    /// <summary>Also where one lies near the work and another far from it, and where works that it is made of have a part in common.</summary>
    [Fact]
    public void FourPointsAtOnceGetWhatEachGetsAlone()
    {
        Sculpture work = Works("""
            a|add|||b
            a|add|2|-1|c
            a|swell|9|3|ball 30,0,0 2,2,2|zone 0,0,1,0|3
            a|move|9|4,0,0|ball 60,0,0 5,5,5
            b|add|||d
            b|keep|2|1|e around f
            c|add|||d
            c|keep|1||e around g
            d|add|||strap 0,1,0 20,0,0,6,2 60,0,10,8,4
            e|add|||f
            e|add|||g
            e|crumple|20|4|
            f|add|||limb 20,0,0,1 30,0,9,2
            g|add|||ball 50,0,5 3,2,1 10,20,30
            """)["a"];
        for (int i = 0; i < 2000; i++)
        {
            // The four points stand 9 apart in x, and their z spreads as i grows: 0, 9, 18 and 27
            // in the last round. So one may need a stroke that another is too far away for.
            Vector3[] points = [.. Enumerable.Range(0, 4).Select(corner => new Vector3(i % 20 * 4 + corner * 9 - 10, i / 20 % 10 * 2 - 9, i / 200 * (corner + 1) - 9))];
            Vector128<float> distances = work.Distances(new(points[0], points[1], points[2], points[3]));
            // Equal without any tolerance: a change to the arithmetic of one way has to be made in
            // the other too.
            Assert.All(points, (point, corner) => Assert.Equal(work.Distance(point), distances[corner]));
        }
    }

    [Fact]
    public void ASmoothWorkIsNotPartedAtItsEdges() =>
        Assert.Single(Cast("a|smooth\na|add|||box 30,0,0 20,20,20 0").Pieces());

    [Fact]
    public void ANeglectedHalfGivesItsTrianglesToTheOther()
    {
        Surface shape = Cast(Ball + "a|neglect|||zone 0,0,1,0");
        // The share of triangles on the neglected side, z above 0. Even treatment would give a
        // half; it must be fewer, yet not so few that the form is lost.
        Assert.InRange(shape.Triangles.Average(t => shape.Centre(t).Z > 0 ? 1.0 : 0), 0.1, 0.4);
    }

    [Fact]
    public void APaintedSpotIsCrispAndMovesWithTheWork()
    {
        Surface shape = Cast(Ball + "a|paint|0.3|#000000FF|ball 30,-10,0 4,4,4\na|move||0,0,5|");
        // The painted area, each triangle counted by the mean opacity of its corners. A ball of
        // radius 4 centred on the surface marks out a cap of π · 16 = 50.
        float painted = shape.Triangles.Sum(t => shape.AreaNormal(t).Length() * (shape.Points[t.A].Paint.W + shape.Points[t.B].Paint.W + shape.Points[t.C].Paint.W) / 3);
        Assert.InRange(painted, 47, 60);
        // The spot was painted at z 0 and the later "move" carries it to z 5 along with the
        // surface.
        Assert.All(shape.Points.Where(point => point.Paint.W > 0), point => Assert.InRange(Vector3.Distance(point.Position, new(30, -10, 5)), 0, 4.4f));
    }

    [Theory]
    [InlineData("meet")]
    [InlineData("fit")]
    public void FromNearTheFaceOfAJointIsCartilageAsFarAsItIsConfined(string tool)
    {
        ShapeRecipe bone = Recipe(Ball + $"a|{tool}|1|0.4|ball 46,0,0 10,10,10|zone 0,0,1,0|0.5");
        // The coarse mesh has only a trace of the paint; the full cartilage belongs to the finest
        // one.
        Assert.InRange(bone.Build().Points.Max(point => point.Paint.W), 0.01f, 0.05f);
        Assert.All(bone.Finest().Build().Points, point =>
        {
            // The distance to the surface of the ball on the other side of the joint, negative
            // inside it.
            float gap = Vector3.Distance(point.Position, new(46, 0, 0)) - 10;
            Assert.InRange(point.Position.X, 0, 38.2f);
            // Close to the joint and within the zone the paint must be at least half; far from it
            // or well outside the zone it must be none. In the strip between, any value from 0 to
            // 1 passes.
            Assert.InRange(point.Paint.W, gap < 0.45f && point.Position.Z > 0 ? 0.5f : 0, gap > 1.1f || point.Position.Z < -0.6f ? 0 : 1);
        });
    }

    [Theory]
    [InlineData("a|chisel|||ball 0,0,0 1,1,1", "table:2: .*no tool")]
    [InlineData("a|add|||nothing", "table:2: There is no work")]
    [InlineData(Ball + "a|paint||red|", "table:3: .*colour")]
    [InlineData("a|add|||b\nb|add|||a", "made of itself")]
    [InlineData("a|add|||b around b\nb|add|||ball 0,0,0 1,1,1", "table:2: .*must be a part")]
    public void AFaultyStrokeIsNamed(string rows, string message) =>
        Assert.Matches(message, Assert.Throws<FormatException>(() => Works(rows).TextOf("a") + Works(rows)["a"]).Message);

    /// <summary>
    /// Every "|" becomes a tab, so no cell in these tests can hold one. Rows may end early, as
    /// "a|smooth" does.
    /// </summary>
    private static SculptTable Works(string rows) => new(new Table(("work|tool|soft|amount|form|within|fade\n" + rows).Replace('|', '\t')).Rows);

    /// <summary>
    /// Always casts the work "a", with 600 triangles at first and 2400 for the finest.
    /// </summary>
    private static ShapeRecipe Recipe(string rows) => new("", null, 0.5f, 600, "", null) { Work = new(Works(rows), "a"), FineTriangles = 2400 };

    private static Surface Cast(string rows) => Recipe(rows).Build();
}
