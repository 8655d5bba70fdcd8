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
            let islands = pair.One.IslandsLeftBy(pair.Other, Seam).Where(island => island.Area > Islet).ToArray()
            where islands.Length > 0
            select $"{pair.One.Part.Label} is cut by {pair.Other.Part.Label}; {islands[0].Area:0} mm2 are parted off around {islands[0].Middle.Text()}");
    }

    [Fact]
    public void NoMuscleIsSunkInItsBones()
    {
        const float Most = 0.1f;
        Solid[] bones = Array.FindAll(Whole.Value, solid => solid.Part.Tissue is "bone" or "cartilage");
        AssertNone(
            from muscle in Whole.Value.Where(solid => solid.Part.Tissue == "muscle").AsParallel().AsOrdered()
            from sex in new[] { "male", "female" }
            where muscle.Part.Sex == BodyPart.BothSexes || muscle.Part.Sex == sex
            let near = Array.FindAll(bones, bone => (bone.Part.Sex == BodyPart.BothSexes || bone.Part.Sex == sex)
                && bone.Shape.Extent.Overlaps(muscle.Shape.Extent) && !IsSo(muscle, "sunk in", bone))
            let share = muscle.ShareDrownedIn(near, depth: 0.7f)
            where share > Most
            select $"{100 * share:0} % of {muscle.Part.Label} are sunk in the {sex} bones");
    }

    /// <summary>The two ends of each belly of muscles.tsv, whichever muscles around it are taken away.</summary>
    [Fact]
    public void NoBellyEndsInTheAir()
    {
        const float Reach = 4;
        Solid[] firm = Array.FindAll(Whole.Value, solid => solid.Part.Tissue is not ("muscle" or "gland" or "fat" or "gut" or "lung"));
        Dictionary<string, Solid> byId = Whole.Value.ToDictionary(solid => solid.Part.Id);
        AssertNone(
            from row in BodyTreeTests.Tables.Rows("muscles").AsParallel().AsOrdered()
            let words = Numbers.Parts(row["fibre"], ' ')
            where words[0] == "belly"
            let muscle = byId[row["id"]]
            from end in new[] { words[2], words[^1] }
            let place = Numbers.Groups([end], 5)[0].VectorAt(0)
            where !firm.Any(other => other.SharesABodyWith(muscle) && other.Shape.Extent.Grown(Reach).Contains(place)
                && (other.Inside(place) is not null || other.Distance(place, Reach) < Reach))
            where !muscle.Pieces().Any(piece => piece.Inside(place)?.Height < -Seam)
            where !SoInLife.Value["ends in"].Any(row => row.What.Contains(muscle.Part))
            select $"{row.Where}: {muscle.Part.Label} ends in the air at {place.Text()}");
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
