/*
 * Checks how a cut through the body becomes a picture in which pixels have an owning structure and
 * a matter. Ball and Shell cut spheres into discs and rings, SectionMap settles who gets which
 * pixel using the project's own tissue tables, and the tests probe places at known distances from
 * the centre. Further tests look at filling, outlines, pins and tendons. The helpers take radii
 * and offsets in millimetres, and map.Pixels converts them for the probes.
 */
using Authoring.Sections;

namespace Tests.Authoring;

public sealed class SectionTests
{
    private const float Mm = global::Authoring.Body.WorldFrame.UnitsPerMillimetre;

    /// <summary>
    /// The picture shows 200 mm at four pixels to the millimetre, so its centre is at (400, 400)
    /// and its edge 100 mm away. The plane lies 0.3 mm off the middle of the balls.
    /// </summary>
    private static readonly SectionPlane Plane = new(Orientation.All[0], new(0, 0.3f * Mm, 0), 200);
    private static readonly string Folder = Path.Combine(WorldTest.ProjectRoot, "content/sections");
    private static readonly TissueTable Tissues = new(Table.Read($"{Folder}/matter.tsv"), Table.Read($"{Folder}/tissues.tsv"));

    [Fact]
    public void BetweenTheStructuresIsFatABoneHasAShellAndTheInnerOfTwoWins()
    {
        // The pyramid disc of 8 mm wins over the kidney of 20 mm although it is listed first. 28
        // mm is between kidney and bone, hence fat, and 96 mm is outside the skin of 90 mm, hence
        // air.
        var map = new SectionMap(Plane,
            [Ball("kidney", "Renal pyramids", 8), Ball("skin", "", 90), Ball("kidney", "", 20), Ball("bone", "", 15, 50)],
            Tissues, default);
        string At(float x) => map.Matter[Masks.PixelAt(Plane.ToPixels(new(x * Mm, 0, 0)).AsVector2())].Name;
        Assert.Equal(["renal_medulla", "renal_cortex", "fat", "spongy", "air"], ((float[])[0, 14, 28, 50, 96]).Select(At));
        // Searches 32 to 37.5 mm in half millimetres, around the near rim of the bone at 50 - 15 =
        // 35 mm, because the thin shell need not lie at an exact place.
        Assert.Contains("compact", Enumerable.Range(64, 12).Select(step => At(step / 2f)));
    }

    [Fact]
    public void ABranchThatBeginsInsideTheAortaLeavesNoFlapInIt()
    {
        // The branch covers 1 to 9 mm from the centre, within the aorta's hollow of 10 mm. Still,
        // all pixels nearer than 8 mm must be the aorta's blood.
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Shell("artery", "Aorta", 12, 10), Ball("artery", "Renal artery", 4, 5)],
            Tissues, default);
        Assert.All(Masks.Where(pixel => Vector2.Distance(Masks.PlaceOf(pixel), new(400)) < map.Pixels(8)),
            pixel => Assert.Equal(("Aorta", "arterial_blood"), (map.Owner[pixel]!.Cut.Leaf.Label, map.Matter[pixel].Name)));
    }

    [Theory]
    [InlineData("vein", "Hepatic portal vein", "venous_blood")]
    [InlineData("artery", "Common iliac artery", "arterial_blood")]
    public void AVesselIsFullOfBloodWhereItsEndShowsALumen(string tissue, string label, string matter)
    {
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Shell(tissue, label, 8, 6.5f)], Tissues, default);
        Assert.Equal((label, matter), (map.Owner[Masks.PixelAt(new(400))]?.Cut.Leaf.Label, map.Matter[Masks.PixelAt(new(400))].Name));
    }

    [Fact]
    public void AnEndThatReachesIntoTheNextLoopOfTheGutGoesByItsName()
    {
        // Normally the inner piece wins, but the small disc of End is a stray tip of the loop
        // whose main part lies at 60 mm, so the centre stays with Next.
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Ball("gut", "Next", 20), Ball("gut", "End", 3), Ball("gut", "End", 20, 60)],
            Tissues, default);
        string OwnerAt(float x) => map.Owner[Masks.PixelAt(new(400 + map.Pixels(x), 400))]!.Cut.Leaf.Label;
        Assert.Equal(("Next", "End"), (OwnerAt(0), OwnerAt(60)));
    }

    [Fact]
    public void ALoopThatThePictureCutsOffIsFull()
    {
        // The loop's middle is at 96 mm and its wall reaches 110 mm, past the edge at 100 mm. Its
        // ring is therefore open in the picture, yet its hollow must belong to it.
        var map = new SectionMap(Plane, [Ball("skin", "", 140), Shell("gut", "Ileum", 14, 10, 96)], Tissues, default);
        Assert.Equal("Ileum", map.Owner[Masks.PixelAt(new(400 + map.Pixels(96), 400))]?.Cut.Leaf.Label);
    }

    [Fact]
    public void OfALiftedArmNothingIsLeftInTheTrunk()
    {
        // The arm's skin reaches from 80 to 110 mm and so overlaps the trunk of 86 mm; that
        // overlap must vanish along with the rest.
        var map = new SectionMap(Plane,
            [Ball("skin", "Trunk", 86), Ball("skin", "Arm", 15, 95), Ball("muscle", "Arm", 13, 93)], Tissues, new(0, LiftsArms: true));
        Assert.Equal(["Trunk"], map.Owner.OfType<Piece>().Select(piece => piece.Cut.Leaf.Label).Distinct());
    }

    [Fact]
    public void AShavenScalpIsNoSkinOfTheFace()
    {
        var map = new SectionMap(Plane, [Ball("bone", "", 40), Ball("hair", "scalp", 80), Ball("skin", "Face", 10, 40)], Tissues, default);
        // Walks inward from 60 mm to 1 mm and answers the first owner it meets, skipping pixels
        // that have none. Both directions point away from the face, which lies towards +X.
        string SkinAt(Vector2 side) => Enumerable.Range(0, 60).Select(step => map.Owner[Masks.PixelAt(new Vector2(400) + map.Pixels(60 - step) * side)])
            .First(owner => owner is not null)!.Cut.Leaf.Label;
        Assert.Equal(("scalp", "scalp"), (SkinAt(-Vector2.UnitX), SkinAt(-Vector2.UnitY)));
    }

    [Fact]
    public void TheEndOfAFurrowGoesByTheGyrusThatItComesFrom()
    {
        // The ring of "Gyrus within" lies wholly inside the cerebrum segment, and no pixel may
        // keep its label.
        var map = new SectionMap(Plane, [Ball("skin", "", 95), Ball("brain", "Outer gyrus", 80), Ball("brain", "Cerebrum segment", 70),
            Shell("brain", "Gyrus within", 64, 56)], Tissues, default);
        Assert.Equal(["Cerebrum segment", "Outer gyrus"],
            map.Owner.OfType<Piece>().Select(piece => piece.Cut.Leaf).Where(leaf => leaf.Tissue == "brain").Select(leaf => leaf.Label).Distinct().Order());
    }

    [Theory]
    [InlineData("membrane", "Aortic valve", "arterial_blood")]
    [InlineData("artery", "Right coronary artery", "fat")]
    public void WhatTheHeartRingsIsBloodUnlessAnArteryRunsThere(string tissue, string label, string matter)
    {
        // The probe is in the middle of the chamber's hollow, 15 mm from the small disc, so it
        // shows what the hollow as a whole was taken for.
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Chamber("Left atrium"), Ball(tissue, label, 2, 15)], Tissues, default);
        Assert.Equal(matter, map.Matter[Masks.PixelAt(new(400))].Name);
    }

    [Fact]
    public void TheRightHeartHoldsBloodPoorInOxygenEvenBesideAWallOfTheLeft()
    {
        Cut wall = Ball("heart", "Ventricular myocardium, sternocostal wall, L", 4, 12);
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Chamber("Right atrium"), wall], Tissues, default);
        // 24 mm stays inside the chamber's hollow of 26 mm, so the only myocardium found here is
        // that of the added wall.
        List<int> around = Masks.Where(pixel => Vector2.Distance(Masks.PlaceOf(pixel), new(400)) < map.Pixels(24));
        Assert.Equal(["myocardium", "pulmonary_blood"], around.Select(pixel => map.Matter[pixel].Name).Distinct().Order());
    }

    [Theory]
    [InlineData("artery", "Aorta")]
    [InlineData("vein", "Superior pulmonary vein, R")]
    public void AVesselThatReachesIntoTheHeartKeepsItsBlood(string tissue, string label)
    {
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Chamber("Left atrium"), Shell(tissue, label, 9, 7)], Tissues, default);
        string OwnerAt(float x) => map.Owner[Masks.PixelAt(new Vector2(400 + map.Pixels(x), 400))]!.Cut.Leaf.Label;
        // 0 and 5 mm lie in the vessel's hollow of 7 mm, 15 mm in the chamber around it.
        Assert.Equal((label, label, "Left atrium"), (OwnerAt(0), OwnerAt(5), OwnerAt(15)));
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(27, 6.9f)]
    public void ATendonLooksTheWiderTheMoreItsFaceIsCutAtASlant(float above, float width)
    {
        Mesh ball = Shapes.Sphere(30 * Mm);
        // Blend is set to 1 on all vertices, which makes the whole surface of the muscle tendon.
        var dome = new Mesh("", [.. ball.Vertices.ToArray().Select(point => new Vertex(point.Position, point.Normal) { Blend = 1 })],
            ball.Triangles.ToArray());
        SectionPlane plane = Plane with { Centre = Plane.Centre + new Vector3(0, above * Mm, 0) };
        var map = new SectionMap(Plane, [Ball("skin", "", 90), Cut.Through(new Leaf("", "", "muscle", dome.Bounds), dome, plane)], Tissues, default);
        // Raising the cut by 27 mm leaves a disc of √(900 - 729) ≈ 13.1 mm whose surface slants
        // strongly. A tendon 3 mm thick then looks 3 × 30 / 13.1 ≈ 6.9 mm wide.
        float rim = MathF.Sqrt(30 * 30 - above * above);
        string At(float depth) => map.Matter[Masks.PixelAt(new Vector2(400 + map.Pixels(rim - depth), 400))].Name;
        Assert.Equal(("sinew", true), (At(width - 0.8f), At(width + 0.8f) != "sinew"));
    }

    [Fact]
    public void ARowThatSlipsThroughAGapDoesNotRunAcrossThePicture()
    {
        Segment[] closed = Ball("bone", "", 40).Segments;
        // The ring reaches x = 560, so dropping the lines that start at 550 or beyond opens its
        // right side. Pixels outside the closed shape would show a row running on through the gap.
        Segment[] open = [.. closed.Where(line => line.From.X < 550)];
        Assert.InRange(Cut.Fill(closed).Count / (MathF.PI * 160 * 160), 0.97f, 1);
        Assert.Empty(Cut.Fill(open).Except(Cut.Fill(closed)));
    }

    [Fact]
    public void TheFaceOfARegionCoversItAndSparesItsHoles()
    {
        // A ring that the right edge cuts off, with a hole of 30 pixels, and a separate band of
        // rows 101 to 119.
        bool IsInside(int pixel) =>
            Vector2.Distance(Masks.PlaceOf(pixel), new(780, 400)) is > 30 and < 90 || pixel / Masks.Side is > 100 and < 120;
        List<int> pixels = Masks.Where(IsInside);
        // Adds up each trapezoid as mean width times height. Corners 0 and 1 form one level side
        // and 3 and 2 the other, so another corner order would spoil the sum.
        float area = Outlines.Trapezoids(Outlines.Around(pixels, IsInside))
            .Sum(corner => (corner[1].X - corner[0].X + corner[2].X - corner[3].X) / 2 * (corner[2].Y - corner[1].Y));
        Assert.InRange(area / pixels.Count, 1, 1.05f);
    }

    [Theory]
    [InlineData(0.8f, false)]
    [InlineData(1.5f, true)]
    public void APinWantsAPieceThatCanBeMadeOutAndNotManySpecks(float radiusMm, bool isShown)
    {
        Cut artery = Ball("artery", "Jejunal arteries", radiusMm);
        // Five separate discs 10 mm apart, all belonging to one leaf.
        Segment[] row = [.. Enumerable.Range(0, 5).SelectMany(i => Ball("artery", "", radiusMm, 10 * i).Segments)];
        var map = new SectionMap(Plane, [Ball("skin", "", 90), artery with { Segments = row }], Tissues, default);
        List<int> pixels = Masks.Where(pixel => map.Owner[pixel]?.Cut.Leaf == artery.Leaf);
        // Even the small discs exceed 100 pixels together, so it is the size of the single piece
        // that denies them a pin, not the total.
        Assert.True(pixels.Count > 100);
        var pins = new Pins(map, new Dictionary<string, List<int>> { [artery.Leaf.Id] = pixels }, [[artery.Leaf.Id]]);
        Assert.Equal(isShown, pins.IsShown(artery.Leaf.Id));
    }

    [Fact]
    public void ATendonSeenAslantLooksThickerButReachesNoFartherAlongTheMuscle()
    {
        var surface = new Segment(new Vector2(300, 400), new Vector2(400, 400), Vector2.One);
        Vector2[] squarely = [.. surface.Tendon(5).Select(Masks.PlaceOf)];
        // The slant stretches the thickness by √37 / 6 × 6 ≈ 6.1, from 5 to about 30 pixels, hence
        // y near 430. Along the muscle the reach stays at 5 pixels.
        Vector2[] aslant = [.. surface.Facing(new Vector3(0, 1, 6)).Tendon(5).Select(Masks.PlaceOf)];
        Assert.InRange(squarely.Max(place => place.Y), 404, 405);
        Assert.InRange(aslant.Max(place => place.Y), 425, 435);
        Assert.InRange(aslant.Max(place => place.X), 404, 405);

        // Sinew falls from 1 at x = 300 to 0 at x = 400, so the tendon must end on the way.
        Segment ending = surface with { Sinew = new Vector2(1, 0) };
        Assert.DoesNotContain(ending.Tendon(5), pixel => Masks.PlaceOf(pixel).X > 360);
    }

    private static Cut Chamber(string label) => Shell("heart", label, 30, 26);

    private static Cut Shell(string tissue, string label, float radiusMm, float innerMm, float leftMm = 0)
    {
        Cut outer = Ball(tissue, label, radiusMm, leftMm);
        // The inner outline runs the opposite way round, which makes it the edge of a hole instead
        // of a second disc.
        Segment[] inner = [.. Ball(tissue, label, innerMm, leftMm).Segments.Select(line => new Segment(line.To, line.From, default))];
        return outer with { Segments = [.. outer.Segments, .. inner] };
    }

    /// <summary>
    /// The ball stays where it is and the plane's centre moves the other way, so the disc appears
    /// leftMm towards +X: 50 puts it 200 pixels right of the centre. The leaf keeps the bounds of
    /// the unmoved ball.
    /// </summary>
    private static Cut Ball(string tissue, string label, float radiusMm, float leftMm = 0)
    {
        Mesh ball = Shapes.Sphere(radiusMm * Mm);
        return Cut.Through(new Leaf(tissue + label, label, tissue, ball.Bounds), ball,
            Plane with { Centre = Plane.Centre with { X = -leftMm * Mm } });
    }
}
