using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;
using Courses;

namespace Tests.Body;

/// <summary>
/// What a student finds who takes the body apart, over both sexes. Vessels, nerves and ducts have tests of their own in <see cref="CourseTests"/>.
/// </summary>
public class DissectionTests : WorldTest
{
    /// <summary>In millimetres: neighbours that lie tight on each other may be drawn into each other as deep as this.</summary>
    private const float Seam = 1;

    private static readonly Lazy<Solid[]> Whole = new(() => [.. ShapedBody.Shapes
        .Where(shape => !shape.IsOpen && shape.Part.Tissue is not ("skin" or "hair" or "nail" or "sulcus" or "artery" or "vein" or "nerve" or "lymph"))
        .Select(shape => new Solid(shape))]);

    private static readonly Lazy<Solid[]> Firm = new(() =>
        Array.FindAll(Whole.Value, solid => solid.Part.Tissue is not ("muscle" or "gland" or "fat" or "gut" or "lung")));

    private static readonly Lazy<ILookup<string, (HashSet<BodyPart> What, HashSet<BodyPart> Other)>> SoInLife = new(() =>
        Table.Read(Path.Combine(ProjectRoot, "tests/Tests/Body/dissection.tsv")).Rows
            .ToLookup(row => row["how"], row => (BodyTreeTests.Tables.Leaves(row["what"]), BodyTreeTests.Tables.Leaves(row["other"]))));

    /// <summary>A muscle that passes through its neighbour in place of over or under it, or an organ whose half comes out on the far side of another.</summary>
    [Fact]
    public void NothingIsCutInTwo()
    {
        const float Islet = 50;
        AssertNone(
            from pair in Whole.Value.Where(IsSoft).AsParallel().AsOrdered().SelectMany(one => Whole.Value, (one, other) => (One: one, Other: other))
            where pair.One != pair.Other && pair.One.SharesABodyWith(pair.Other) && pair.One.Shape.Extent.Overlaps(pair.Other.Shape.Extent)
                && (pair.One.Part.MirrorOf == "" || pair.Other.Part.MirrorOf == "") && !IsSo(pair.One, "cut by", pair.Other)
            let islands = pair.One.IslandsLeftBy(Seam, pair.Other).Where(island => island.Area > Islet).ToArray()
            where islands.Length > 0
            select $"{pair.One.Part.Label} is cut by {pair.Other.Part.Label}; {islands[0].Area:0} mm2 are parted off around {islands[0].Middle.Text()}");
    }

    /// <summary>
    /// What lies under a thin sheet shows through it as shards when it comes near its outer face. Wherever one covers the other, it covers it whole.
    /// </summary>
    [Theory]
    [InlineData("External oblique, L", "Internal oblique, L")]
    [InlineData("Internal oblique, L", "Transversus abdominis, L")]
    [InlineData("Internal oblique, L", "Costal cartilage 09, L|Costal cartilage 10, L")]
    public void TheLayersOfTheBellyWallLieInOrder(string outer, string inner)
    {
        const float Least = 0.2f, Reach = 20;
        var axis = new Vector3(0, -90, 0);
        var cover = new RayTree(ShapedBody.Of(outer));
        Surface covered = ShapedBody.Of(inner);
        AssertNone(
            from triangle in covered.Triangles
            let outward = ((covered.Centre(triangle) - axis) * new Vector3(1, 1, 0)).Unit()
            where Vector3.Dot(covered.AreaNormal(triangle).Unit(), outward) > 0.3f
            from place in PlacesIn(covered, triangle)
            let height = Reach - cover.Cast(place + outward * Reach, -outward, 2 * Reach)
            where height < Least && height > -Reach
            select $"{inner} lies only {height:0.0} mm under the face of {outer} at {place.Text()}");
    }

    /// <summary>A muscle that has grown through a capsule lies red on the surfaces of the opened joint. Only the tendons that run through a joint may come near them.</summary>
    [Theory]
    [InlineData("Articular capsule, L")]
    [InlineData("Articular capsule of the elbow, L")]
    [InlineData("Articular capsule of the hip, L")]
    [InlineData("Articular capsule of the knee, L")]
    [InlineData("Articular capsule of the jaw joint, L")]
    public void NoMuscleGrowsIntoAJoint(string label)
    {
        const float Deep = 6, Reach = 30;
        Surface capsule = ShapedBody.Of(label);
        Bounds room = capsule.Extent();
        Vector3 middle = (room.Min + room.Max) / 2;
        var wall = new RayTree(capsule);
        AssertNone(
            from muscle in Whole.Value
            where muscle.Part.Tissue == "muscle" && muscle.Shape.Extent.Overlaps(room)
            let surface = muscle.Shape.Surface
            from triangle in surface.Triangles
            from place in PlacesIn(surface, triangle)
            where room.Contains(place)
            let depth = wall.Cast(place, (place - middle).Unit(), Reach)
            where depth is > Deep and < Reach
            select $"{muscle.Part.Label} lies {depth:0.0} mm within {label} at {place.Text()}");
    }

    /// <summary>They glide on each other in life. Where one has grown into the other, patches of it show as soon as the bone behind them is hidden.</summary>
    [Theory]
    [InlineData("Subscapularis, L", "Serratus anterior, L")]
    [InlineData("Serratus anterior, L", "Subscapularis, L")]
    public void MusclesThatGlideStayApart(string one, string other)
    {
        Surface surface = ShapedBody.Of(one);
        Solid neighbour = Whole.Value.Single(solid => solid.Part.Label == other);
        AssertNone(
            from triangle in surface.Triangles
            from place in PlacesIn(surface, triangle)
            let height = neighbour.Inside(place)?.Height
            where height < -Seam
            select $"{one} lies {-height:0.0} mm deep in {other} at {place.Text()}");
    }

    private static IEnumerable<Vector3> PlacesIn(Surface surface, Triangle triangle)
    {
        const float Step = 3;
        Vector3 a = surface.At(triangle.A), b = surface.At(triangle.B), c = surface.At(triangle.C);
        int count = 1 + (int)(MathF.Max(Vector3.Distance(a, b), Vector3.Distance(a, c)) / Step);
        return
            from i in Enumerable.Range(0, count)
            from j in Enumerable.Range(0, count - i)
            select a + (b - a) * ((i + 1 / 3f) / count) + (c - a) * ((j + 1 / 3f) / count);
    }

    /// <summary>A lobe that is cut smaller than its own bronchi and vessels spread would say that they serve its neighbour.</summary>
    [Theory]
    [InlineData("Lingula of lung, L", "482039|482040|440077|440078|440103|440104")]
    [InlineData("Middle lobe of lung, R", "482028|482029|440066|440067|440090|440091")]
    public void ALobeHoldsTheBranchesThatServeIt(string lobe, string branches)
    {
        const float Least = 0.75f; // They come from the root of the lung.
        Solid room = Whole.Value.Single(solid => solid.Part.Label == lobe);
        Assert.All(branches.Split('|'), branch =>
            Assert.InRange(ShapedBody.Of(branch).Points.Average(point => room.Inside(point.Position) is null ? 0f : 1), Least, 1));
    }

    /// <summary>Lumps that nearly melt together leave a crumb beside the rest, and the camera frames both.</summary>
    [Fact]
    public void NoCrumbFloatsBesideAStructure()
    {
        const float Crumb = 0.2f;
        AssertNone(
            from lumpy in Whole.Value.Where(solid => solid.Part is { Tissue: "muscle" or "ligament", MirrorOf: "" } && BodyTreeTests.Tables.LumpsOf(solid.Part.Id) != "")
            let sizes = lumpy.Pieces().Select(piece => piece.Shape.Extent.Size.Length()).ToArray()
            where sizes.Min() < sizes.Max() * Crumb
            select $"{lumpy.Part.Label} has a loose crumb of {sizes.Min():0.0} mm");
    }

    /// <summary>The tube that rounds off the cut through the stomach has to move with it, or stands in the air.</summary>
    [Fact]
    public void TheRimOfTheOpenedStomachLiesInItsWall()
    {
        Form stomach = BodyTreeTests.Tables.Works["stomach"];
        string[] rim = Numbers.Parts(BodyTreeTests.Tables.PathsOf("480010"), ' ')[1..];
        Assert.All(Numbers.Groups(rim, 4), point => Assert.InRange(-stomach.Distance(point.VectorAt(0)), 0.5f, 2.5f));
    }

    /// <summary>Some bones are cast anew for a look from near, and where the skin is thin that shape comes through it first.</summary>
    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void NoBoneComesThroughTheSkinFromNear(string sex)
    {
        const float Least = 0.3f;
        const int Every = 5;
        Form skin = BodyTreeTests.Tables.Works[$"skin_{sex}"];
        OrderedDictionary<string, Mesh> near = new FinishedModel(FinishedBody.Build).NearMeshes.Value;
        Vector3 origin = WorldFrame.ToWorld(Vector3.Zero);
        AssertNone(
            from part in BodyTreeTests.Tables.Parts.AsParallel().AsOrdered()
            where part is { IsLeaf: true, Tissue: "bone", MirrorOf: "" } && (part.Sex == sex || part.Sex == BodyPart.BothSexes)
            let places = near[part.Id].Vertices.ToArray().Where((_, i) => i % Every == 0)
                .Select(vertex => WorldFrame.Turn(vertex.Position - origin) / WorldFrame.UnitsPerMillimetre)
            let highest = places.MaxBy(place => skin.DistanceWithin(place, 3))
            let depth = -skin.Distance(highest)
            where depth < Least
            select $"{part.Label} lies only {depth:0.0} mm under the {sex} skin at {highest.Text()}");
    }

    /// <summary>What shows behind a bone, or in the joint beyond it, has run through it, however small it is.</summary>
    [Fact]
    public void NoMuscleRunsThroughABone()
    {
        const float Depth = 0.5f, Islet = 2;
        AssertNone(
            from muscle in Whole.Value.Where(solid => solid.Part is { Tissue: "muscle" or "tendon", MirrorOf: "" }).AsParallel().AsOrdered()
            from sex in new[] { "male", "female" }
            where muscle.IsOf(sex)
            let bones = BonesNear(muscle, sex, "runs through")
            from island in muscle.IslandsLeftBy(Depth, bones)
            where island.Area > Islet
            select $"{muscle.Part.Label} runs through a {sex} bone; {island.Area:0} mm2 show again around {island.Middle.Text()}");
    }

    /// <summary>The vault is so thin that what comes out on its inner face was never deep in bone.</summary>
    [Fact]
    public void NoMuscleShowsInTheBraincase()
    {
        const float Depth = 0.3f;
        Form braincase = BodyTreeTests.Tables.Works["cranial_cavity"];
        AssertNone(
            from muscle in Whole.Value.AsParallel().AsOrdered()
            where muscle.Part is { Tissue: "muscle" or "tendon", MirrorOf: "" } && muscle.Shape.Extent.Overlaps(braincase.WholeExtent)
            let deepest = muscle.Shape.Surface.Points.Select(point => point.Position).MinBy(braincase.Distance)
            where braincase.Distance(deepest) < -Depth
            select $"{muscle.Part.Label} comes out inside the skull at {deepest.Text()}");
    }

    [Fact]
    public void NoMuscleIsSunkInItsBones()
    {
        const float Most = 0.1f;
        AssertNone(
            from muscle in Whole.Value.Where(solid => solid.Part.Tissue == "muscle").AsParallel().AsOrdered()
            from sex in new[] { "male", "female" }
            where muscle.IsOf(sex)
            let share = muscle.ShareDrownedIn(BonesNear(muscle, sex, "sunk in"), depth: 0.7f)
            where share > Most
            select $"{100 * share:0} % of {muscle.Part.Label} are sunk in the {sex} bones");
    }

    /// <summary>The corners of both ends of each belly of muscles.tsv, whichever muscles around it are taken away.</summary>
    [Fact]
    public void NoBellyEndsInTheAir()
    {
        const float Reach = 4;
        Dictionary<string, Solid> byId = Whole.Value.ToDictionary(solid => solid.Part.Id);
        AssertNone(
            from row in BodyTreeTests.Tables.Rows("muscles").AsParallel().AsOrdered()
            let words = Numbers.Parts(row["fibre"], ' ')
            where words[0] == "belly"
            let muscle = byId[row["id"]]
            let line = Numbers.Groups(words[2..], 5)
            from end in new[] { (Tip: line[0], Before: line[1]), (Tip: line[^1], Before: line[^2]) }
            let wide = Numbers.Triple(words[1]).Across((end.Tip.VectorAt(0) - end.Before.VectorAt(0)).Unit()).Unit()
            from side in new[] { -1, 1 }
            let corner = end.Tip.VectorAt(0) + wide * (side * MathF.Max(0, end.Tip[3] - Seam))
            where IsInTheAir(muscle, corner, Reach)
            select $"{row.Where}: {muscle.Part.Label} ends in the air at {corner.Text()}");
    }

    /// <summary>The two far ends of each piece of the small muscles of figures.tsv, which are thin, so that a narrow gap shows.</summary>
    [Fact]
    public void NoSmallMuscleEndsInTheAir()
    {
        const float Reach = 2.5f;
        AssertNone(
            from muscle in Whole.Value.AsParallel().AsOrdered()
            where muscle.Part is { Tissue: "muscle", MirrorOf: "" } && BodyTreeTests.Tables.LumpsOf(muscle.Part.Id) != ""
            from piece in muscle.Pieces()
            let places = piece.Shape.Surface.Points.Select(point => point.Position).ToArray()
            let one = places.MaxBy(place => Vector3.Distance(place, piece.Shape.Extent.Center))
            from end in new[] { one, places.MaxBy(place => Vector3.Distance(place, one)) }
            where IsInTheAir(muscle, end, Reach)
            select $"{muscle.Part.Label} ends in the air at {end.Text()}");
    }

    /// <summary>What has entered its organ branches there and does not come out again.</summary>
    [Fact]
    public void WhatBelongsInAnOrganStaysInIt()
    {
        const float Entered = 3;
        Dictionary<string, Solid> byId = Whole.Value.ToDictionary(solid => solid.Part.Id);
        AssertNone(
            from row in SoInLife.Value["stays in"].AsParallel().AsOrdered()
            let organ = row.Other.Select(part => byId[part.Id]).ToArray()
            from part in row.What
            from tube in TubesOf(part)
            let depths = tube.Stations.Select(station => organ.Max(solid => -(solid.Inside(station.Place)?.Height ?? solid.Distance(station.Place, 20)))).ToArray()
            let within = depths.SkipWhile(depth => depth < Entered).ToArray()
            where within.Length > 0 && within.Min() < 0
            select $"{part.Label} comes out of its organ by {-within.Min():0.0} mm at {tube.Stations[^(within.Length - Array.IndexOf(within, within.Min()))].Place.Text()}");
    }

    /// <summary>Also in its whole thickness: a vein that lies half in the face toward the heart sticks out of it like a thorn.</summary>
    [Theory]
    [InlineData("right_lung", "Pulmonary veins, R")]
    [InlineData("left_lung", "Pulmonary veins, L")]
    public void NoVeinOfALungShowsOnItsFace(string lung, string veins)
    {
        const float Slack = 1;
        Form whole = BodyTreeTests.Tables.Works[lung];
        AssertNone(
            from part in BodyTreeTests.Tables.Leaves(veins)
            from tube in TubesOf(part)
            from station in tube.Stations.SkipWhile(station => whole.Distance(station.Place) + station.Radius > 0)
            let height = whole.Distance(station.Place) + station.Radius
            where height > Slack
            select $"{part.Label} stands out of the lung by {height:0.0} mm at {station.Place.Text()}");
    }

    /// <summary>They run on these sacs, and whoever opens one finds its own organ alone.</summary>
    [Theory]
    [InlineData("520020", "Phrenic nerve*|Vagus nerve*|Esophageal plexus")]
    [InlineData("520025", "Phrenic nerve*, L|Vagus nerve*, L|Sympathetic trunk*, L|Intercostal nerve*, L|Intercostal veins, L|Superior intercostal vein, L|Hemiazygos vein")]
    [InlineData("520024", "Phrenic nerve*, R|Vagus nerve*, R|Sympathetic trunk*, R|Intercostal nerve*, R|Intercostal veins, R|Superior intercostal vein, R|Azygos vein")]
    public void WhatRunsOnASacStaysOutOfIt(string sac, string what)
    {
        const float Pressed = 2;
        Form room = BodyTreeTests.Tables.Works[sac];
        AssertNone(
            from part in BodyTreeTests.Tables.Leaves(what)
            from tube in TubesOf(part)
            from station in tube.Stations
            let depth = -room.Distance(station.Place)
            where depth > Pressed
            select $"{part.Label} lies {depth:0.0} mm deep in {BodyTreeTests.Tables.ById[sac].Label} at {station.Place.Text()}");
    }

    /// <summary>Without those of which the list says so.</summary>
    private static Solid[] BonesNear(Solid muscle, string sex, string how) => Array.FindAll(Whole.Value, solid => solid.Part.Tissue is "bone" or "cartilage"
        && solid.IsOf(sex) && solid.Shape.Extent.Overlaps(muscle.Shape.Extent) && !IsSo(muscle, how, solid));

    /// <summary>Far from all that a muscle can hold on to, and in no other piece of its own.</summary>
    private static bool IsInTheAir(Solid muscle, Vector3 end, float reach) =>
        !Firm.Value.Any(other => other.SharesABodyWith(muscle) && other.Shape.Extent.Grown(reach).Contains(end)
            && (other.Inside(end) is not null || other.Distance(end, reach) < reach))
        && !muscle.Pieces().Any(piece => piece.Inside(end)?.Height < -Seam)
        && !SoInLife.Value["ends in"].Any(row => row.What.Contains(muscle.Part));

    private static bool IsSoft(Solid solid) => solid.Part.Tissue is not ("bone" or "tooth" or "cartilage" or "ligament" or "membrane" or "dura" or "brain" or "eye");

    private static bool IsSo(Solid one, string how, Solid other) =>
        SoInLife.Value[how].Any(row => row.What.Contains(one.Part) && row.Other.Contains(other.Part));

    private static IEnumerable<Course> TubesOf(BodyPart part)
    {
        BodyPart original = BodyTreeTests.Tables.ById.GetValueOrDefault(part.MirrorOf, part);
        IEnumerable<Course> tubes = Numbers.Parts(BodyTreeTests.Tables.PathsOf(original.Id), ';').Select((text, index) => Course.Parse(original, index, text)).OfType<Course>();
        return original == part ? tubes : tubes.Select(tube => tube.MirrorAs(part));
    }

    private static void AssertNone(IEnumerable<string> faults)
    {
        string all = string.Join('\n', faults);
        Assert.True(all == "", all);
    }
}
