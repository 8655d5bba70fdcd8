/*
 * Checks the courses of vessels, nerves and ducts against the shapes around them, in millimetres
 * with z upward. Most tests ask a checker such as Crossing, Burial or Relations for faults and
 * hand them to AssertNone, which lists them in its message. Others use Lay to make a course that
 * is wrong on purpose and expect the same checkers to find it, so that an empty list of faults
 * means something. The Anatomy objects are shared by the tests, and laid courses are not added to
 * them.
 */
using Courses;

namespace Tests.Body;

/// <summary>Where vessels, nerves and ducts run. After something has been reshaped, tools/ease moves them out of its way.</summary>
public class CourseTests : WorldTest
{
    /// <summary>
    /// Lazy puts off the reading until a test first needs the body and then keeps it for the
    /// others.
    /// </summary>
    private static readonly Lazy<Anatomy> Whole = new(() => new Anatomy(ProjectRoot)), FromNear = new(() => new Anatomy(ProjectRoot, isFromNear: true));

    private static Anatomy Seen(bool isFromNear) => (isFromNear ? FromNear : Whole).Value;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingCrossesWhatItDoesNotInLife(bool isFromNear)
    {
        Anatomy body = Seen(isFromNear);
        // Crossings that are listed as unmended are let through, and only others fail the test.
        var unmended = new Unmended(body);
        AssertNone(Crossing.FindAll(body).Where(crossing => !unmended.Has(crossing)).Select(crossing => $"{crossing}; run tools/ease"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatRunsUnderTheSkinHasNoMuscleOverIt(bool isFromNear) =>
        AssertNone(Burial.FindAll(Seen(isFromNear)).Select(burial => $"{burial}; run tools/ease"));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheRelationsThatCoursesExamineHold(bool isFromNear) => AssertNone(new Relations(Seen(isFromNear)).Broken());

    [Fact]
    public void BranchesSpringFromTheirTrunks() => AssertNone(Branching.WrongForks(Whole.Value).Concat(Branching.LooseTubes(Whole.Value)));

    /// <summary>A group of nodes is also looked at alone. What leads on to the next group belongs to the vessels.</summary>
    [Fact]
    public void TheLinksOfLymphNodesLeadFromNodeToNode()
    {
        // In millimetres: how near a link must come to a node to count as reaching it, and how
        // near two links must come to count as joined.
        const float node = 3.6f, joint = 0.3f;
        // Joins beads and courses by part, so each bead carries the links of its whole group.
        // Groups without links are left out.
        var groups = Whole.Value.Beads.Where(bead => bead.Part.Tissue == "lymph")
            .GroupJoin(Whole.Value.Courses, bead => bead.Part, course => course.Part, (bead, links) => (bead.Part, bead.Place, Links: links.ToArray()))
            .Where(bead => bead.Links.Length > 0).ToLookup(bead => bead.Part);
        // Without this the test would pass on an empty set if the join found nothing.
        Assert.True(groups.Count > 30);
        AssertNone(groups.SelectMany(group =>
        {
            // The links are the same for each bead of the group, so those of the first will do.
            Course[] links = group.First().Links;
            // An end is at fault only if no node of its group is near and it does not touch
            // another link either, so a link may fork off the middle of another.
            var ends = links.SelectMany(link => new[] { link.End(0).Place, link.End(1).Place }.Where(end =>
                !group.Any(bead => Vector3.Distance(bead.Place, end) < node) && !links.Any(other => other != link && other.At(end, node).Height < joint)));
            var loose = group.Select(bead => bead.Place).Where(place => !links.Any(link => link.At(place, node).Height < node));
            return ends.Select(end => $"{group.Key.Label}: a link ends in the air at {end.Text()}").Concat(loose.Select(place => $"{group.Key.Label}: no link leads to the node at {place.Text()}"));
        }));
    }

    /// <summary>The cord is shorter than its canal, so that the lower a root leaves the spine, the higher above its ganglion it begins.</summary>
    [Theory]
    [InlineData("C5", 5, "C04")]
    [InlineData("C8", 8, "C06")]
    [InlineData("T4", 12, "T02")]
    [InlineData("T6", 14, "T04")]
    [InlineData("T9", 17, "T07")]
    [InlineData("T12", 20, "T09")]
    [InlineData("L1", 21, "T10")]
    [InlineData("L3", 23, "T11")]
    [InlineData("L5", 25, "T12")]
    [InlineData("S1", 26, "T12")]
    [InlineData("S5", 30, "L01")]
    public void ARootLeavesTheCordAtItsVertebra(string segment, int ganglion, string vertebra)
    {
        // Allows for the disc above and below the vertebra, since a root may begin level with
        // either.
        const float disc = 8;
        // Ganglia are numbered from the neck down, 8 cervical, 12 thoracic, 5 lumbar and 5 sacral,
        // so L1 is 8 + 12 + 1 = 21. Index counts from 0, hence the minus one.
        Vector3 entrance = Whole.Value.Courses.Single(course => course.Part.Label == "Spinal ganglia, L" && course.Index == ganglion - 1).End(0).Place;
        Course[] roots = [.. Whole.Value.Courses.Where(course => course.Part.Label is "Dorsal roots, L" or "Cauda equina")];
        // The root that belongs to the ganglion is the one whose far end lies nearest to the
        // ganglion's start.
        Course root = roots.MinBy(course => Vector3.Distance(course.End(1).Place, entrance))!;

        // Beside the cord the lower roots are dorsal roots; below its end they go on as the cauda equina.
        root = Array.Find(roots, course => Vector3.Distance(course.End(1).Place, root.End(0).Place) < 0.1f) ?? root;
        // Takes the 200 points of lowest y, which is the front of the vertebra. Its processes at
        // the back slope away and would stretch the range of heights.
        float[] heights = [.. Whole.Value.Shapes.Single(shape => shape.Part.Label.StartsWith($"{vertebra} ")).Surface.Points.Select(point => point.Position)
            .OrderBy(place => place.Y).Chunk(200).First().Select(place => place.Z)];
        Assert.True(root.End(0).Place.Z > heights.Min() - disc && root.End(0).Place.Z < heights.Max() + disc,
            $"{segment} begins at z = {root.End(0).Place.Z:0}, and {vertebra} lies from {heights.Min():0} to {heights.Max():0}");
    }

    [Theory]
    [InlineData("Sciatic nerve, L", "tube 92,-48,700,2 92,-48,560,2", "Biceps femoris (long head)")]
    [InlineData("Palmar digital branches of ulnar nerve, L", "tube 232,-142,768,0.8 226.3,-142,751.4,0.8 223.5,-146.3,732.8,0.7", "Abductor digiti minimi (hand)")]
    [InlineData("Renal vein, L", "tube -14,-123,1015,2 7,-124,1015,2 30,-124,1015,2", "Aorta, descending (abdominal)")]
    [InlineData("Vagus nerve, L", "tube 6,-123,1285,1 12,-108,1304,1 19,-88,1305,1", "Aortic arch")]
    [InlineData("Pudendal nerve, L", "tube 42,-45,822,1 42,-15,822,1", "Sacrospinous ligament")]
    [InlineData("Round ligament of uterus, L", "tube 32,-108,839,1.9 53.8,-117.7,845.5,1.7 74,-129,843,1.6", "External iliac artery")]
    [InlineData("Recurrent branch of median nerve, L", "tube 250,-152,769.6,0.5 250,-143,769.6,0.5 250,-134,769.6,0.5", "Superficial palmar arch")]
    [InlineData("Lymph vessels of hand, L", "tube 274,-124,790,0.8 274,-105.7,796.7,0.8", "Cephalic vein")]
    [InlineData("Pancreatic arteries", "tube 10.6,-128.5,1073.5,0.76 9.1,-127.2,1069.8,0.75 7.1,-123.9,1065.8,0.72 5.4,-123.1,1058.5,0.67 6.6,-124.2,1051.5,0.62 9,-124.3,1048.6,0.6", "Splenic vein")]
    [InlineData("Pancreatic arteries", "tube 10.6,-128.5,1073.5,0.76 9.1,-127.2,1069.8,0.75 7.1,-123.9,1065.8,0.72 5.4,-123.1,1058.5,0.67 6.6,-124.2,1051.5,0.62 9,-124.3,1048.6,0.6", "Superior mesenteric artery")]
    public void ATubeLaidThroughSomethingIsFound(string label, string path, string crossed) =>
        Assert.Contains(crossed, Crossed(Lay(label, path)));

    /// <summary>
    /// Crossing does not come into this: the vein need not touch the cover, it only has to run
    /// beneath it.
    /// </summary>
    [Theory]
    [InlineData("Great saphenous vein, L", "tube 31,-75,470,1.5 31,-75,435,1.5", "Gracilis")]
    [InlineData("Basilic vein, L", "tube 236,-105,835,1.3 236,-105,800,1.3", "Extensor retinaculum")]
    public void ASkinVeinLaidUnderAMuscleOrRetinaculumIsFound(string label, string path, string cover) =>
        Assert.Contains(cover, Burial.Of(Lay(label, path), Whole.Value).Select(burial => burial.Over.Part.PlainLabel));

    [Fact]
    public void ANerveSunkInAMuscleIsEasedOutOfIt()
    {
        Course nerve = Lay("Sciatic nerve, L", "tube 86,-64,740,2 84,-46,690,2 86,-62,645,2");
        // Shows that the nerve really is sunk to begin with, or the empty result at the end would
        // prove nothing.
        Assert.Contains("Biceps femoris (long head)", Crossed(nerve));
        // Changes only the course laid here. If no detour is found the test fails at this step.
        nerve.Move(new Detour(nerve, Whole.Value, rightOfWay: false, firmness: 1).Find()!);
        Assert.Empty(Crossed(nerve));
    }

    /// <summary>
    /// Single throws unless exactly one part bears the label, so labels need their side, as in
    /// "Renal vein, L".
    /// </summary>
    private static Course Lay(string label, string path) => Course.Parse(Whole.Value.Tables.Parts.Single(part => part.Label == label), 0, path)!;

    /// <summary>
    /// Find gives null for a neighbour that is not crossed, and OfType drops those.
    /// </summary>
    private static IEnumerable<string> Crossed(Course course) =>
        Neighbour.Of(course, Whole.Value, 0).Select(Crossing.Find).OfType<Crossing>().Select(crossing => crossing.Names.Other);

    /// <summary>
    /// Joins the faults into one text so that a failure shows them together and not just the first.
    /// No faults give an empty text.
    /// </summary>
    private static void AssertNone(IEnumerable<string> faults)
    {
        string all = string.Join('\n', faults);
        Assert.True(all == "", all);
    }
}
