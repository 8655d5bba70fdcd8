/*
 * Compares the English definitions with the shaped body: where a text names a bone's landmark as
 * an end of a muscle, tendon or ligament, the mesh must come within Reach of it. The test first
 * prepares the bones with their landmark territories and the list of landmark names. For each
 * definition it then cuts out the phrases about ends, finds the names in them, and asks Touched
 * which landmarks the shapes meet. Pairs listed in named-attachments.tsv are excused. Shapes of
 * side R are left out among both bones and soft parts.
 */
using System.Text.RegularExpressions;
using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Landmarks;
using Authoring.Records;
using Authoring.Texts;

namespace Tests.Body;

/// <summary>What a definition says of the ends of a muscle, tendon or ligament must be true of its shape, to the very landmark of the bone.</summary>
public partial class NamedAttachmentTests : WorldTest
{
    /// <summary>In millimetres. The border of a landmark is less sharp than the end of a muscle.</summary>
    private const float Reach = 4;

    [Fact]
    public void EveryEndReachesTheLandmarkThatItsDefinitionNames()
    {
        string Folder(string path) => Path.Combine(ProjectRoot, path);
        var build = new BuildContext(Folder("content"), Folder("build/resources"), Folder("build/cache"));
        var structures = new Structures(build);
        LandmarkPlan[] plans = [.. new LandmarkPlans(build, structures).All.Where(plan => plan is { Kind: LandmarkPlan.Bone, Scene: "" })];
        // A plan's owner may be a group, so a bone belongs to the plan if the bone itself or
        // anything above it is an owner. The parallel query below shares these objects between
        // threads, so looking something up in them must not change them.
        Ground[] grounds = [.. from plan in plans
                               from shape in ShapedBody.Shapes
                               where shape.Part.Side != "R" && Above(shape.Part, structures).Any(plan.Owners.Contains)
                               select new Ground(plan, shape, new RayTree(shape.Surface), new Territory(plan.Regions, shape.Part, structures.Body.Works, isMirrored: true))];
        string[] landmarks = [.. plans.SelectMany(plan => plan.Landmarks).Select(NameOf).Distinct()];
        // Pairs are compared exactly, so a landmark must be written here as NameOf gives it: in
        // lower case and without brackets.
        HashSet<(string What, string Landmark)> soInLife = [.. Table.Read(Folder("tests/Tests/Body/named-attachments.tsv")).Rows
            .SelectMany(row => row.List("landmarks"), (row, landmark) => (row["definition"], landmark))];

        // A name counts only where it is the attachment itself: "above the X" does not ask for X.
        // If a longer name that contains a shorter one is also found, the shorter is dropped. In
        // the other direction, touching a landmark whose longer name contains the wanted one is
        // enough. AsOrdered keeps the faults in the order of the definitions.
        string[] faults = [..
            from definition in Block.Read(build.Files("definitions", "*.txt")).AsParallel().AsOrdered()
            let ends = string.Concat(Ends().Matches(definition.Text(Language.English).Value).Select(match => match.Groups["places"].Value + ". ")).ToLowerInvariant()
            where ends != ""
            let parts = structures.IdsIn(definition.Head, definition)
            let shapes = ShapedBody.Shapes.Where(shape => shape.Part is { Side: not "R", Tissue: "muscle" or "tendon" or "ligament" }
                && parts.Contains(shape.Part.Id)).ToArray()
            where shapes.Length > 0
            let names = landmarks.Where(name => Regex.IsMatch(ends, $@"(?<!\b(crest of|in front of|above|below|beside|between) the ){Regex.Escape(name)}\b")).ToArray()
            let wanted = names.Where(name => !names.Any(longer => longer.Length > name.Length && longer.Contains(name))).ToArray()
            where wanted.Length > 0
            let touched = shapes.SelectMany(shape => Touched(shape, grounds)).Distinct().ToArray()
            from name in wanted
            where !touched.Any(landmark => landmark.Contains(name)) && !soInLife.Contains((definition.Key, name))
            select $"{definition.Key} does not reach the {name}"];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Samples the corners and the triangle centres, so that a contact in the middle of a large
    /// triangle counts too. The bounds are compared first to spare the search on distant bones.
    /// Parcel numbers start at 1, and 0 means that the spot belongs to no landmark, hence the
    /// filter and the - 1.
    /// </summary>
    private static IEnumerable<string> Touched(Shape shape, Ground[] grounds) =>
        from ground in grounds
        where ground.Bone.Extent.Grown(Reach).Overlaps(shape.Extent)
        from place in shape.Surface.Points.Select(point => point.Position).Concat(shape.Surface.Triangles.Select(shape.Surface.Centre))
        let footing = ground.Tree.Nearest(place, Reach)
        where footing is not null
        let facet = footing.Value.Facet
        let parcel = ground.Territory.ParcelAt(facet.At(facet.SharesNearest(place)), footing.Value.Outward)
        where parcel > 0
        select NameOf(ground.Plan.Landmarks[parcel - 1]);

    /// <summary>
    /// Yields the leaf's own entry first, then its parents, and stops at a parent id that has no
    /// entry.
    /// </summary>
    private static IEnumerable<BodyPart> Above(BodyPart leaf, Structures structures)
    {
        for (BodyPart? part = structures.ById[leaf.Id]; part is not null; part = structures.ById.GetValueOrDefault(part.ParentId))
            yield return part;
    }

    private static string NameOf(Landmark landmark) => Regex.Replace(landmark.Name(Language.English), @" ?\([^)]*\)", "").ToLowerInvariant();

    /// <summary>
    /// Both alternatives fill the group "places". The first runs up to the next "[" or the end of
    /// the text; the second needs a "to" within one sentence, so "From the rib to the ilium." gives
    /// "rib to the ilium". Case matters here, as the text is lowered only after the match.
    /// </summary>
    [GeneratedRegex(@"(Origin|Insertion): (?<places>[^\[]*)|\b[Ff]rom the (?<places>[^.]* to [^.]*)\.")]
    private static partial Regex Ends();

    private sealed record Ground(LandmarkPlan Plan, Shape Bone, RayTree Tree, Territory Territory);
}
