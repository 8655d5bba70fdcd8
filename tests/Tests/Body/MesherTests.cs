/*
 * Tests how recipes, tubes, bands and sheets become closed surfaces, and how vessels, nerves,
 * muscles and skin are joined, shaded and tucked in. Most tests build a small shape from text,
 * whose right answer follows from plain geometry, and compare points, normals or volume with it.
 * Others draw vessels from the body's own tables. A few write a tiny model into the scratch folder
 * and run the whole shaper over it, with its cache beside it. The count of open edges serves many
 * of them as the test of a closed surface.
 */
using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;
using Authoring.Models;

namespace Tests.Body;

public class MesherTests : WorldTest
{
    private const string Ball = "0,0,0 10,10,10 0,0,0 1";

    /// <summary>
    /// The volumes come from geometry. The first is an ellipsoid, 4/3 π · 30 · 10 · 20 = 25133. The
    /// straight tube of radius 5 is a cylinder of 7854 with two half balls of 524 together, 8378 in
    /// all. The closed tube counts as a ring, 2π² · 30 · 3² = 5330, and the band as 10 · 2 · 100.
    /// </summary>
    [Theory]
    [InlineData("5,6,7 30,10,20 20,-35,50 1", "", 25133, 0.02f)]
    [InlineData("0,0,0 30,30,0.8 25,40,0 1", "", 3016, 0.12f)]
    [InlineData("", "tube 0,0,0,5 0,0,50,5 0,0,100,5", 8378, 0.06f)]
    [InlineData("", "tube 0,0,0,12 0,3,40,6 0,0,80,1", 13300, 0.2f)]
    [InlineData("", "fine 0,0,0,0.5 0,0,50,0.5 0,0,100,0.5", 79, 0.1f)]
    [InlineData("", "tube 30,0,0,3 21,21,0,3 0,30,0,3 -21,21,0,3 -30,0,0,3 -21,-21,0,3 0,-30,0,3 21,-21,0,3 30,0,0,3", 5330, 0.1f)]
    [InlineData("", "band 10,2 0,0,0,0,1,0 0,0,100,0,1,0", 2000, 0.02f)]
    [InlineData("", "sheet 2,2 0,0,0 50,0,0 0,0,40 50,0,40", 4000, 0.02f)]
    [InlineData("", "sheet 4,2 0,0,0 50,0,0 0,0,40 50,0,40", 8400, 0.03f)]
    public void AShapeIsClosedAndHoldsItsVolume(string lumps, string paths, float volume, float tolerance)
    {
        Surface shape = Recipe(lumps, paths).Build();
        Assert.Equal(0, OpenEdges(shape));
        Assert.InRange(shape.Volume() / volume, 1 - tolerance, 1 + tolerance);
        Assert.InRange(shape.Triangles.Count, 8, 400);
    }

    [Fact]
    public void ALumpIsTurnedAboutXThenYThenZAndItsNormalsComeFromTheField()
    {
        // The order of turns matters. The half axes 10, 30, 20 become 10, 20, 30 by the quarter
        // turn about X and then 20, 10, 30 by the one about Z. The other way round they would end
        // as 30, 20, 10.
        Surface egg = Recipe("0,0,0 10,30,20 90,0,90 1").Build();
        var halfAxes = new Vector3(20, 10, 30);
        Assert.All(egg.Points, point =>
        {
            Assert.InRange((point.Position / halfAxes).Length(), 0.97f, 1.03f);
            // The gradient of an ellipsoid's equation points along the position divided by the
            // squared half axes, so this is the true normal to compare with.
            Assert.True(Vector3.Dot(point.Normal, (point.Position / (halfAxes * halfAxes)).Unit()) > 0.995f);
        });
    }

    [Fact]
    public void FromNearALumpOnACoarseGridIsAsRoundAsDrawn()
    {
        Surface egg = (Recipe("0,0,0 2,3,4 0,0,0 1") with { FineTriangles = 1600 }).Finest().Build();
        Assert.All(egg.Points, point => Assert.InRange((point.Position / new Vector3(2, 3, 4)).Length(), 0.999f, 1.001f));
    }

    [Fact]
    public void FromNearATaperingTubeIsShadedAsItLeansAndARingMeetsItself()
    {
        // The radius grows by 3 over 6 mm, so the true normal leans back with a Z of about -0.45.
        // Normals that stood square to the axis would have 0 and fail.
        Surface spindle = Paths.Build("tube 0,0,0,1 0,0,6,4 0,0,12,1", fine: true).Single();
        Assert.All(spindle.Points.Where(point => point.Position.Z is > 1 and < 4), point => Assert.InRange(point.Normal.Z, -0.8f, -0.2f));

        // The first and last knot are the same place, which makes the tube a ring; its two ends
        // must leave no gap there.
        Surface ring = Paths.Build("tube 10,0,0,1 0,10,4,1 -10,0,0,1 0,-10,6,1 10,0,0,1", fine: true).Single();
        Assert.Equal(0, OpenEdges(ring));
    }

    [Fact]
    public void ACarvedPitIsDarkerThanTheOpenSurface()
    {
        // The lump of negative weight carves a pit from above that reaches down to about Z = 3.
        // The surface point nearest the centre is therefore the floor of the pit, and the lowest
        // point lies on the untouched far side.
        Surface bone = Recipe(Ball + "; 0,0,9 2,2,6 0,0,0 -3").Build();
        byte[] open = Openness.Measure(bone, new RayTree(bone), new RayTree(new Surface()), evenOut: true);
        Assert.InRange(open[bone.Points.Index().MinBy(point => point.Item.Position.Length()).Index], 0, 130);
        Assert.InRange(open[bone.Points.Index().MinBy(point => point.Item.Position.Z).Index], 250, 255);
    }

    [Fact]
    public void ALinkBetweenNodesIsNoDarkerThanThey()
    {
        Surface chain = Recipe("-20,0,0 8,8,8 0,0,0 1; 20,0,0 8,8,8 0,0,0 1", "tube -20,0,0,2 20,0,0,2").Build();
        byte[] open = Openness.Measure(chain, new RayTree(chain), null, evenOut: true);
        // Points within 2.5 mm of the axis are those of the link, whose radius is 2, and the outer
        // tips of the two balls.
        Assert.All(chain.Points.Index().Where(point => new Vector2(point.Item.Position.Y, point.Item.Position.Z).Length() < 2.5f), point =>
            Assert.InRange(open[point.Index], 200, 255));
    }

    [Fact]
    public void ANerveIsAsBrightAsTheOneItGoesOnAs()
    {
        // The next nerve is wider and begins 2 mm before this one ends, so it wraps the last
        // stretch. Without regard to that, the end would count as covered and come out dark.
        Surface nerve = Paths.Build("tube 0,0,0,2 0,0,20,2").Single(), next = Paths.Build("tube 0,0,18,2.3 0,0,40,2.3").Single();
        byte[] open = Openness.Measure(nerve, new RayTree(nerve), new RayTree(Surface.Join([nerve, next])), evenOut: true, goesOn: true);
        Assert.All(open, value => Assert.InRange(value, 235, 255));
    }

    [Fact]
    public void TheStreaksOfANerveRunOnInTheNext()
    {
        (Knot end, Knot next) = (new Knot(new(0, 1, 30), new(2), Vector3.UnitZ), new Knot(new(0, 1, 30.5f), new(2), -Vector3.UnitZ));
        // The seam writes itself into the text of the path. Swapping the two knots gives the same
        // border seen from the other side, which is why each tube passes its own end first.
        TubePath Drawn(Knot from, Knot to, string knots) => TubePath.Parse($"until {Seam.Between(from, to)} tube {knots}")!.Value;
        var nerve = new Streaks([Drawn(end, next, "9,1,-20,2 4,1,0,2 0,1,30,2")]);
        var onward = new Streaks([Drawn(next, end, "0,1,30.5,2 0,1,50,2 7,9,80,2")]);
        foreach (float angle in new[] { 0, 1, 2.5f, 4 })
        {
            // The places lie on a circle of radius 2 around the shared axis, halfway between the
            // ends at 30 and 30.5. Both tubes must give nearly the same streak there, although
            // they bend away differently.
            var place = new Vector3(2 * MathF.Cos(angle), 1 + 2 * MathF.Sin(angle), 30.25f);
            Assert.InRange(Vector3.Distance(nerve.At(place), onward.At(place)), 0, 0.1f);
        }
    }

    [Fact]
    public void FromNearABranchWidensOntoItsStem()
    {
        BodyPart branch = BodyTreeTests.Tables.Parts.Single(part => part.Label == "Internal thoracic artery, R");
        Surface drawn = Surface.Join(Paths.Build(BodyTreeTests.Tables.PathsOf(branch.Id), fine: true));
        Surface rounded = new Forks(BodyTreeTests.Tables).Round(branch, drawn);
        Assert.Equal(0, OpenEdges(rounded));
        AxisLine line = AxisLine.Of(TubePath.Parse(Numbers.Parts(BodyTreeTests.Tables.PathsOf(branch.Id), ';')[0])!.Value.Knots);
        // The widest point, measured as a multiple of the drawn radius at the nearest step of the
        // axis. A plain tube gives about 1, so the flare at the stem shows as a clearly larger
        // value. The pattern only names the step and matches whatever it is.
        float Girth(Surface surface) => surface.Points.Max(point => line.Steps[line.NearestTo(point.Position)] is var step ? Vector3.Distance(step.Place, point.Position) / step.HalfSize.X : 0);
        Assert.True(Girth(rounded) > 1.25f * Girth(drawn), $"{Girth(rounded)} {Girth(drawn)}");
    }

    [Theory]
    [InlineData(0, 2)]
    [InlineData(14, 2)]
    [InlineData(0, 3.9f)]
    public void ABranchPassesIntoItsStemWithoutAnEdgeAndStaysApartWhereItOnlyComesByAgain(float aslant, float radius)
    {
        Surface stem = Paths.Build("tube 0,0,-40,4 0,0,0,4 0,0,80,4", fine: true).Single();
        // The course starts on the stem's axis, swings out and returns to graze the stem: at X = 4
        // + radius the two walls just touch. The weld must join the first meeting and leave the
        // second alone. Invariant formatting keeps the decimal point, since a comma parts the
        // numbers.
        string path = FormattableString.Invariant($"tube 0,0,0,{radius} 14,0,{aslant},{radius} 28,0,{aslant + 14},{radius} 14,0,{aslant + 36},{radius} {4 + radius},0,{aslant + 46},{radius} 14,0,{aslant + 56},{radius}");
        Surface branch = Paths.Build(path, fine: true).Single();
        Knot[] course = AxisLine.Of(TubePath.Parse(path)!.Value.Knots).Steps;
        var hull = new Welds.Hull(stem, 0);
        // The joint is given the direction back into the stem and the first step of the course
        // that lies outside the hull. That step marks where the branch comes free.
        var joint = new Welds.Joint(course, (course[0].Place - course[1].Place).Unit(), 0, course.First(step => hull.At(step.Place).Height > 0), 0.6f * radius, [new(4, [hull])]);
        Surface root = new WeldedRoot(joint).Of(branch)!;

        Assert.Empty(Holes.Rims(root));
        // Border points lie on the stem's wall within 2 % of the radius. The limit on Z leaves out
        // the place further up where the branch comes by again.
        SurfacePoint[] border = [.. root.Points.Where(point => point.Shadow == 0 && point.Position.Z < aslant + 20 && MathF.Abs(hull.At(point.Position).Height) < 0.02f * radius)];
        Assert.InRange(border.Length, 20, 400);
        // At the border the branch must take over the stem's normal, or the light would break
        // there and draw an edge.
        Assert.All(border, point => Assert.InRange(Vector3.Dot(point.Normal, hull.At(point.Position).Outward), 0.88f, 1.001f));
        // Faces have to agree with the normals they are shaded by. Slivers are left out, because
        // the direction of a tiny triangle says little.
        Assert.All(root.Triangles.Where(triangle => root.Points[triangle.A].Shadow == 0 && hull.At(root.Centre(triangle)).Height > 0.05f * radius && root.AreaNormal(triangle).Length() > 0.01f * radius * radius), triangle =>
            Assert.InRange(Vector3.Dot(root.AreaNormal(triangle).Unit(), root.Points[triangle.A].Normal), 0.75f, 1.001f));
        // All points beyond this height, with the grazing place among them, must come through the
        // weld unchanged.
        Assert.Empty(branch.Points.Where(IsBeyond).Except(root.Points));

        // What shows once the stem is hidden is an open mouth that ends with the wall, and lies within the branch.
        Assert.All(root.Points, point => Assert.InRange(hull.At(point.Position).Height, -0.7f * radius, float.MaxValue));
        // Shadow above 0 marks the inner wall of the mouth. It has to stay closer to the course
        // than the branch's radius, or it would stick out through the branch.
        SurfacePoint[] lumen = [.. root.Points.Where(point => point.Shadow > 0)];
        Assert.NotEmpty(lumen);
        Assert.All(lumen, point => Assert.InRange(course.Min(step => Vector3.Distance(step.Place, point.Position)), 0, 0.95f * radius));

        bool IsBeyond(SurfacePoint point) => point.Position.Z > aslant + 30;
    }

    [Fact]
    public void WhereATubeGoesOnAsAnotherBothFaceTheSameWayAndAreAsDark()
    {
        const string Course = "tube 0,0,-30,2 0,0,0,2.2", Onward = "tube 0,0,0,2 0.6,0,2,2 2.4,0,3.8,2 5,0,4.2,2 40,0,4,2";
        // The radius is the mean of the two ends, 2.2 and 2. The second tube gets the same seam
        // with both directions turned round, since it arrives from the other side.
        var seam = new Seam(default, 2.1f, Vector3.UnitZ, Vector3.UnitZ);
        SurfacePoint[][] rings = [.. new[] { (Course, seam), (Onward, seam with { Way = -Vector3.UnitZ, Heading = -Vector3.UnitZ }) }.Select(end =>
        {
            Surface tube = Paths.Build($"until {end.Item2} {end.Item1}", fine: true).Single();
            SurfacePoint[] far = [.. tube.Points.Where(point => point.Position.Length() > 10)];
            Borders.Meet(tube, end.Item2, _ => 0.3f);
            Assert.Empty(far.Except(tube.Points));
            // Keeps the points in the plane of the border and at about the tube's radius, so that
            // others in that plane are left out.
            return tube.Points.Where(point => MathF.Abs(point.Position.Z) < 0.01f && point.Position.Length() is > 1.5f and < 3).ToArray();
        })];

        // Assert.All passes on an empty list, so the length is tested before the points are.
        Assert.All(rings, ring => Assert.InRange(ring.Length, 10, 200));
        Assert.All(rings.SelectMany(ring => ring), point =>
        {
            // The shared rim stands 2 % outside the seam's radius, at 2.142 mm, and both tubes
            // must reach it with radial normals and the same shadow.
            Assert.Equal(1.02f * 2.1f, point.Position.Length(), 0.01f);
            Assert.InRange(Vector3.Dot(point.Normal, point.Position.Unit()), 0.999f, 1.001f);
            Assert.Equal(0.3f, point.Shadow, 0.001f);
        });
    }

    [Fact]
    public void FromNearATubeTurnsInABend()
    {
        Surface tube = Paths.Build("tube 0,0,0,2 0,0,30,2 30,0,30,2", fine: true).Single();
        // The fibre turns from Z to X in the bend, so a middling X picks just the triangles of the
        // bend itself.
        Assert.All(tube.Triangles.Where(triangle => MathF.Abs(tube.Points[triangle.A].Fibre.X) is > 0.1f and < 0.9f), triangle =>
            Assert.InRange(Vector3.Dot(tube.AreaNormal(triangle).Unit(), tube.Points[triangle.A].Normal), 0.85f, 1.01f));
    }

    [Fact]
    public void ABranchGrowsOutOfItsStemAndOnlyWhatMeetsNothingThinsOut()
    {
        Knot[] stem = [.. new float[] { 0, 30, 60 }.Select(z => new Knot(new(0, 0, z), new(1)))];
        // The branch is drawn wider than its stem and starts beyond the stem's axis. Only the two
        // ends of the stem are passed as places that meet something, so the far end of the branch
        // counts as free and has to thin out.
        Knot[] branch = [new(new(-0.8f, 0, 30), new(1.2f)), new(new(10, 0, 32), new(1.2f)), new(new(20, 0, 32), new(1.2f))];
        Knot[][] grown = new Offshoots([stem[0], stem[^1]], _ => false).Join([stem, branch]);

        Assert.All(grown[0], knot => Assert.Equal((0, 0, new Vector2(1)), (knot.Place.X, knot.Place.Y, knot.HalfSize)));
        // Distance from the axis plus radius stays within the stem's radius of 1, so the root is
        // hidden whole.
        Assert.InRange(new Vector2(grown[1][0].Place.X, grown[1][0].Place.Y).Length() + grown[1][0].HalfSize.X, 0, 1);
        // The root moves back from Z = 30, so that the branch leaves its stem aslant.
        Assert.InRange(grown[1][0].Place.Z, 20, 29);
        Assert.All(grown[1], knot => Assert.InRange(knot.HalfSize.X, 0, 1));
        Assert.Equal(branch[^1].Place, grown[1][^1].Place);
        Assert.InRange(grown[1][^1].HalfSize.X, 0.1f, 0.6f);
    }

    [Fact]
    public void AVesselEndsInTwigsThatSpringFromItAndStayOnWhatItLiesOn()
    {
        // Half a circle of radius 30 in steps of 15 degrees. Only the knots are passed on, so the
        // round that the twigs must follow has to come from the curve of the vessel.
        Knot[] round = [.. Enumerable.Range(0, 13).Select(i => MathF.PI * i / 12).Select(angle => new Knot(30 * new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0), new(0.5f)))];
        Knot[][] twigs = [.. Twigs.Of(round)];
        Assert.Equal(3, twigs.Length);
        AxisLine stem = AxisLine.Of(round);
        Assert.All(twigs, twig =>
        {
            Assert.InRange(Vector3.Distance(stem.Steps[stem.NearestTo(twig[0].Place)].Place, twig[0].Place) + twig[0].HalfSize.X, 0, 0.5f);
            // The tips leave the plane of the arc to either side but stay about 30 mm from the
            // centre. A twig that ran straight on would lift off.
            Assert.InRange(MathF.Abs(twig[^1].Place.Z), 2, 10);
            Assert.InRange(twig[^1].Place.Length(), 29, 32);
        });
        // A vessel only 4 mm long with a radius of 1 gets no twigs.
        Assert.Empty(Twigs.Of([new(default, new(1)), new(new(0, 0, 4), new(1))]));
    }

    [Fact]
    public void PiecesOfOneVesselRunOnIntoEachOtherAndCarryTheirBranchesRoundACorner()
    {
        // Three pieces meet at (40, 0), and the second is listed toward that point where the third
        // is listed away from it. Two of them must become one tube, and the remaining one a
        // branch.
        Knot[][] pieces = [[At(0, 0), At(40, 0)], [At(40, 40), At(40, 0)], [At(40, 0), At(70, -5)]];
        Knot[][] grown = new Offshoots([], _ => false).Join(pieces);

        Assert.Equal(2, grown.Length);
        // A dot product of 0.8 allows about 37 degrees between neighbouring steps, so a
        // right-angled corner has to be rounded over several knots.
        Assert.All(grown, tube => Assert.All(Enumerable.Range(1, tube.Length - 2), i =>
            Assert.InRange(Vector3.Dot((tube[i].Place - tube[i - 1].Place).Unit(), (tube[i + 1].Place - tube[i].Place).Unit()), 0.8f, 1.01f)));
        Knot root = grown.Single(tube => tube.Any(knot => knot.Place.Z > 39)).MinBy(knot => knot.Place.Z);
        // The corner is rounded away from where the pieces met, so the branch's root has to move
        // with it and still lie on the other tube.
        Assert.InRange(grown.Single(tube => tube.Any(knot => knot.Place.X > 69)).Min(knot => Vector3.Distance(knot.Place, root.Place)), 0, 1);

        static Knot At(float x, float z) => new(new(x, 0, z), new(0.8f));
    }

    /// <summary>Where both had one surface, scraps of the other would show in the one that is selected; where one were wider, a ring.</summary>
    [Theory]
    [InlineData(0, 2.1f)]
    [InlineData(0.4f, 1.8f)]
    public void TwoTubesThatGoOnIntoEachOtherMeetAtOneRimAndDipUnderEachOther(float aside, float radius)
    {
        Knot end = new(new(0, 0, 30), new(2), Vector3.UnitZ), next = new(new(aside, 0, 29.5f), new(radius), -Vector3.UnitZ);
        Surface tube = Dipped(Seam.Between(end, next), "0,0,0,2 0,0,30,2"), other = Dipped(Seam.Between(next, end), FormattableString.Invariant($"{aside},0,60,{radius} {aside},0,29.5,{radius}"));
        // The ends overlap by half a millimetre, and the border lies halfway, at 29.75. Axis and
        // radius are means as well: radii of 2 and 2.1 give 2.05, and the rim stands about 2 %
        // outside that.
        float border = (end.Place.Z + next.Place.Z) / 2, axis = aside / 2, common = (2 + radius) / 2;
        foreach (Surface one in new[] { tube, other })
        {
            SurfacePoint[] rim = [.. one.Points.Where(point => MathF.Abs(point.Position.Z - border) < 0.01f)];
            Assert.InRange(rim.Length, 24, 100);
            Assert.All(rim, point => Assert.InRange(Girth(point) / common, 1.01f, 1.03f));
            Assert.All(rim, point => Assert.Equal(0, point.Normal.Z, 0.01f));
            Assert.Equal(0, OpenEdges(one));
        }
        // Past the border a tube narrows to less than the common radius, so that it stays hidden
        // under the other one.
        Assert.All(tube.Points.Where(point => point.Position.Z > border + 0.05f), point => Assert.InRange(Girth(point), 0, 0.95f * common));

        // No seam arises between ends that differ too much in width, here 2 against 1, or that lie
        // too far apart, here 2 mm aside.
        Assert.Null(Seam.Between(end, next with { HalfSize = new(1) }));
        Assert.Null(Seam.Between(end, next with { Place = new(2, 0, 30) }));

        static Surface Dipped(Seam? seam, string knots) => Paths.Build($"until {seam} tube {knots}", fine: true).Single();
        float Girth(SurfacePoint point) => new Vector2(point.Position.X - axis, point.Position.Y).Length();
    }

    [Theory]
    [InlineData("^Common carotid artery, lower part, R", "^Common carotid artery, upper part, R")]
    [InlineData("Transverse sinus, R", "Sigmoid sinus, R")]
    [InlineData("Subclavian artery, R", "Axillary artery, R")]
    [InlineData("Middle cerebral artery, sphenoidal part (M1), R", "Middle cerebral artery, insular part (M2), R")]
    public void TwoVesselsThatGoOnIntoEachOtherShareABorderAndEndThereAsWide(string one, string other)
    {
        // The three functions hand their input back as it is, so the paths are tested without what
        // those steps might change.
        var branching = new Branching(BodyTreeTests.Tables, (_, paths) => paths, (_, twig) => twig, (_, tube) => tube);
        TubePath[] Drawn(string label) =>
            [.. branching.PathsOf(BodyTreeTests.Tables.Parts.Single(part => part.Label == label))!.Split(';').Select(TubePath.Parse).OfType<TubePath>()];
        (TubePath Tube, Seam Seam)[] SeamsOf(string label) => [.. Drawn(label).SelectMany(tube => tube.Seams.Select(seam => (tube, seam)))];
        // Seams are matched by exactly equal places, which holds only if both vessels derive the
        // border alike. Just one such pair may exist.
        var joints = from here in SeamsOf(one) from there in SeamsOf(other) where here.Seam.Place == there.Seam.Place select (here, there);
        (var left, var right) = Assert.Single(joints);
        // Each side looks across the border in the opposite direction, and both must have settled
        // on one radius.
        Assert.Equal((-left.Seam.Way, left.Seam.Radius), (right.Seam.Way, right.Seam.Radius));
        foreach ((TubePath tube, Seam seam) in new[] { left, right })
        {
            Knot end = new[] { tube.Knots[0], tube.Knots[^1] }.MinBy(knot => Vector3.Distance(knot.Place, seam.Place));
            Assert.InRange(Vector3.Distance(end.Place, seam.Place), 0, 0.01f);
            Assert.Equal(seam.Radius, end.HalfSize.X, 0.01f);
        }
    }

    [Theory]
    [InlineData("Lingual artery, L", "External carotid artery, L")]
    [InlineData("Fibular (peroneal) artery, R", "Posterior tibial artery, R")]
    public void FromNearAVesselBeginsWithinTheOneItComesFrom(string branch, string stem)
    {
        var branching = new Branching(BodyTreeTests.Tables, (_, paths) => paths, (_, twig) => twig, (_, tube) => tube);
        // Takes the first tube alone and drops whatever stands before the word "tube", such as a
        // seam. Each knot is then four numbers, a place and a radius.
        Knot[] KnotsOf(string label) => [.. branching.PathsOf(BodyTreeTests.Tables.Parts.Single(part => part.Label == label))!.Split(';')[0].Split("tube ")[1].Split(' ')
            .Select(text => Numbers.Group(text, 4)).Select(n => new Knot(n.VectorAt(0), new(n[3])))];
        Knot root = KnotsOf(branch)[0];
        AxisLine line = AxisLine.Of(KnotsOf(stem));
        Knot nearest = line.Steps[line.NearestTo(root.Place)];
        // The root's distance from the stem's axis plus its own radius must not exceed the stem's
        // radius, or its end would show.
        Assert.InRange(Vector3.Distance(nearest.Place, root.Place) + root.HalfSize.X, 0, nearest.HalfSize.X);
    }

    [Fact]
    public void AVesselThatIsDrawnOnTheWallOfASculptedOneGrowsOutOfIt()
    {
        // Any two arteries will do; they only lend their identity to the made-up shapes.
        BodyPart[] arteries = [.. BodyTreeTests.Tables.Parts.Where(part => part.Tissue == "artery").Take(2)];
        Surface trunk = Figure.Parse("0,0,0 10,10,50 0,0,0 1").ToSurface(new Bounds(new Vector3(-60), new Vector3(60)), 1, 8000);
        Knot[] branch = [new(new(10, 0, 0), new(1.5f)), new(new(30, 0, 3), new(1.5f)), new(new(60, 0, 5), new(1.5f))];
        Knot[] rooted = new Trunks([new Shape(arteries[0], trunk, "")], _ => true, _ => null).Root(arteries[1], branch);
        Assert.InRange(rooted[0].Place.X + rooted[0].HalfSize.X, 0, 10);
        // The trunk's wall is at X = 10. There the branch must have flared from 1.5 to between
        // 1.875 and 2.25 mm, while its far end stays as drawn.
        Assert.InRange(rooted.MinBy(knot => MathF.Abs(knot.Place.X - 10)).HalfSize.X, 1.25f * 1.5f, 1.5f * 1.5f);
        Assert.Equal(branch[^1], rooted[^1]);
    }

    [Theory]
    [InlineData(4, 0)] // a plate, which it would run through
    [InlineData(40, 30)] // a thick one, in which it ends anyway
    public void ATwigEndsInWhatItEnters(float thickness, float reach)
    {
        BodyPart artery = BodyTreeTests.Tables.Parts.First(part => part.Tissue == "artery"), bone = BodyTreeTests.Tables.Parts.First(part => part.Tissue == "bone");
        Surface plate = Figure.Parse($"0,0,0 60,60,{thickness} 0,0,0 1").ToSurface(new Bounds(new Vector3(-70), new Vector3(70)), 1, 4000);
        Knot[] twig = [new(new(0, 0, -60), new(0.4f)), new(new(1, 0, -20), new(0.3f)), new(new(0, 0, 30), new(0.2f))];
        Knot[] stopped = new Barriers([new Shape(bone, plate, "")]).Stop(artery, twig);
        Assert.Equal(twig[0], stopped[0]);
        // The numbers of the figure are half axes. The plate reaches from -4 to 4 and the twig
        // would leave it at the far side, so it is stopped near the middle. The thick one reaches
        // to 40, beyond the twig's end at 30, which therefore stays.
        Assert.InRange(stopped[^1].Place.Z, reach - 1, reach + 1);
    }

    [Fact]
    public void AMuscleRunsLengthwiseAndThinsIntoTendon()
    {
        Surface muscle = (Recipe("0,0,0 15,15,60 0,0,0 1; 0,0,-80 3,3,60 0,0,0 1") with { Fibres = new FibrePlan("", "") }).Build();
        SurfacePoint[] belly = [.. muscle.Points.Where(point => MathF.Abs(point.Position.Z) < 25)];
        Assert.All(belly, point => Assert.True(point.Tendon == 0 && MathF.Abs(point.Fibre.Z) > 0.95f));
        // The least value is 1, so every point of the thin lower part is wholly tendon.
        Assert.Equal(1, muscle.Points.Where(point => point.Position.Z < -80).Min(point => point.Tendon));
    }

    [Fact]
    public void TheRegionsOfASkinCloseWithoutACrackAndHideWhatPokedThrough()
    {
        // The first ball reaches out to X = 35, past the trunk's radius of 30, and the second lies
        // well inside. The leaves are listed in the order in which the shapes are later picked by
        // index.
        WriteModel("poking\t25,0,-10 10,10,10 0,0,0 1\ndeep\t" + Ball, "upper", "lower", "poking", "deep");
        SafeFile.Write(Path.Combine(Scratch, "model/sculpt/skin.tsv"),
            "work\ttool\tform\tsoft\tamount\twithin\tfade\ntrunk\tadd\tlimb 0,0,-30,30 0,0,50,30\ncap\tadd\tball 0,0,80 40,40,40");
        SafeFile.Write(Path.Combine(Scratch, "model/skin.tsv"), string.Join('\n',
            "skin\twhat\tsubject\tvalue", "s\tmesh\ttrunk\t2,800", "s\tmagnify\t2\t0,0,0", "s\tregion\tupper\tcap;1,1,0,5", "s\tregion\tlower\t"));
        var whole = new Surface();
        IReadOnlyList<Shape> shapes = ShapeModel();
        foreach (Shape region in shapes.Take(2)) whole.Append(region.Surface);
        // Each region alone is open along their common border. Only joined can the two close,
        // which needs the same places on both sides of it.
        Assert.Equal(0, OpenEdges(whole));
        // The trunk's round end tops out at 50 + 30 = 80. The cap reaches higher, so this also
        // shows that it only marks off a region and adds nothing to the skin.
        Assert.Equal(80, whole.Extent().Max.Z, 1f);
        Assert.Equal(0, OpenEdges(shapes[2].Surface));
        // The poking shape is drawn back from 35 to just under the skin and stays closed, while
        // the deep one keeps its size.
        Assert.InRange(shapes[2].Extent.Max.X, 28, 29.2f);
        Assert.Equal(10, shapes[3].Extent.Max.X, 0.3f);
    }

    [Fact]
    public void AnEditRemakesOnlyWhatItTouchesAndADamagedEntryIsMadeAgain()
    {
        string cache = Path.Combine(Scratch, "cache");
        WriteModel($"a\t{Ball}\nb\t{Ball}", "a", "b");
        ShapeModel();
        // Two leaves with the same figure share one entry, so the cache goes by what is made and
        // not by the id.
        string entry = Assert.Single(Directory.GetFiles(cache));

        // Cutting the entry short forces a to be made anew. The edit of b gives it a second entry,
        // and the repaired one makes two.
        File.WriteAllBytes(entry, File.ReadAllBytes(entry)[..100]);
        WriteModel($"a\t{Ball}\nb\t0,0,0 20,10,10 0,0,0 1", "a", "b");
        Assert.Equal([10, 20], ShapeModel().Select(shape => MathF.Round(shape.Extent.Max.X)));
        Assert.Equal(2, Directory.GetFiles(cache).Length);
    }

    [Theory]
    [InlineData("0,0,0 10,10 0,0,0 1", "should hold 10 numbers")]
    [InlineData("0,0,0 10,10,0 0,0,0 1", "not positive")]
    [InlineData("0,0,0 10,10,10 0,0,0 0.1", "no shape")]
    [InlineData("0,0,0 10,10,10 0,0,0 -1", "no shape")]
    public void AFaultyFigureIsNamed(string lumps, string message)
    {
        WriteModel($"a\t{lumps}", "a");
        Assert.Matches($"body.tsv:2: Thing#~a: .*{message}", Assert.Throws<FormatException>(ShapeModel).Message);
    }

    [Fact]
    public void AVesselThatReachesTheSkinIsLedUnderItAndStaysRound()
    {
        // The first tube lies deep within the globe and must come back letter for letter. The
        // second has its middle knot at 41, outside the skin at 40, and has to be led under it.
        const string Deep = "tube -20,0,0,1.5 20,0,0,1.5", High = "tube -28,0,27,1.5 0,0,41,1.5 28,0,27,1.5";
        var skin = new Globe(40);
        string[] led = new TubeTucking(new Cover([skin])).Tuck($"{Deep}; {High}").Split("; ");
        Surface vessel = Recipe("", led[1].Replace("tube", "fine")).Build();
        Assert.Equal(Deep, led[0]);
        Assert.InRange(vessel.Points.Max(point => skin.Distance(point.Position)), -1.2f, -0.5f);
        // Nearly the same volume as before shows that the vessel was moved and not pressed flat.
        Assert.InRange(vessel.Volume() / Recipe("", High.Replace("tube", "fine")).Build().Volume(), 0.9f, 1.1f);
    }

    [Fact]
    public void TheNearestFaceIsFoundFromAnywhere()
    {
        Surface pair = Recipe("0,0,0 4,5,30 20,35,0 1;25,0,0 6,3,9 0,0,0 1").Build();
        Facet[] facets = [.. pair.Triangles.Select(triangle => new Facet(pair, triangle))];
        var tree = new RayTree(pair);
        // The fixed seed gives the same places in each run, so a failure can be repeated.
        var random = new Random(3);
        for (int i = 0; i < 500; i++)
        {
            Vector3 place = new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 80 - new Vector3(40);
            // Measures against every facet in turn, as a slow but simple yardstick for the tree.
            // The tree's height carries a sign for inside and outside, hence the absolute value
            // below.
            float nearest = facets.Min(facet => Vector3.Distance(place, facet.At(facet.SharesNearest(place))));
            Assert.Equal(nearest, MathF.Abs(tree.Nearest(place, 200)!.Value.Height), 0.002f);
            // A reach just short of the nearest face must find nothing, which tests that the limit
            // is kept.
            Assert.Null(tree.Nearest(place, nearest - 0.01f));
        }
    }

    private static ShapeRecipe Recipe(string lumps, string paths = "") => new(lumps, null, 0.7f, 400, paths, null);

    /// <summary>Edges that no other triangle runs along the other way, going by place so that separate pieces can close each other.</summary>
    public static int OpenEdges(Surface surface)
    {
        // Rounds to a thousandth of a millimetre, so that vertices of separate pieces fall
        // together in spite of small errors. Adding zero turns a negative zero into a plain one,
        // which gives each place one form.
        Vector3 Place(int vertex) => Vector3.Round(surface.At(vertex) * 1000) + Vector3.Zero;
        var edges = surface.Triangles.SelectMany(t => new[] { (Place(t.A), Place(t.B)), (Place(t.B), Place(t.C)), (Place(t.C), Place(t.A)) }).ToHashSet();
        // In a closed surface with consistent winding, a neighbour runs along each edge the other
        // way. A lone triangle gives 3 and a closed box 0. Equal edges collapse in the set and
        // count once.
        return edges.Count(edge => !edges.Contains((edge.Item2, edge.Item1)));
    }

    private void WriteModel(string figures, params string[] leaves)
    {
        const string Header = "id\tlabel\tkind\tcell_mm\ttriangles\ttag\tparent\tsex\tsystems\tregions\tlatin\twords\ttissue\tmirror_of\tmin_x\n";
        // The rows fill only the first five columns: id, label, kind, cell size and number of
        // triangles. The rest of the header stays without values.
        SafeFile.Write(Path.Combine(Scratch, "model/body.tsv"), Header + string.Concat(leaves.Select(id => $"{id}\tThing\tleaf\t1\t200\n")));
        SafeFile.Write(Path.Combine(Scratch, "model/figures.tsv"), "id\tlumps\n" + figures);
    }

    /// <summary>
    /// Builds new tables and a new shaper at each call, so that edits to the files are read and
    /// only the cache on disk carries over between calls.
    /// </summary>
    private IReadOnlyList<Shape> ShapeModel() =>
        new Shaper(new BodyTables(Path.Combine(Scratch, "model")), new BuildCache(Path.Combine(Scratch, "cache"), "mesher"))
            .ShapeAll(new BuildContext(Scratch, Scratch, Scratch));

    private sealed class Globe(float radius) : Form
    {
        /// <summary>
        /// The exact distance to a ball around the origin, negative inside. Comparing with 0 thus
        /// tells whether a point is under the skin.
        /// </summary>
        public override float Distance(Vector3 point) => point.Length() - radius;
    }
}
