/*
 * Checks on the finished body that organs which should meet do meet, and that some others keep
 * their distance. Most tests put one mesh in a RayTree and measure the other mesh's vertices
 * against it, so the two arguments do not play the same part. The stone test instead casts a duct
 * from the sculpting tables, and the ring test compares heights along a slanted direction. Parts
 * are given by label, or by id where a label would be ambiguous or the tables are read directly.
 */
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;

namespace Tests.Body;

public class OrganContactTests
{
    /// <summary>In millimetres: how wide a gap may be, and how deep one coarse mesh may sink into the other.</summary>
    private const float Slack = 2.5f;

    [Theory]
    [InlineData("Prostate", "Rectum")]
    [InlineData("Vagina", "Rectum")]
    [InlineData("Vagina", "484012")] // her urethra; his has the same label
    [InlineData("Spleen", "Kidney, L")]
    [InlineData("Spleen", "Diaphragm")]
    [InlineData("Tail of pancreas", "Spleen")]
    [InlineData("Lung, R", "Diaphragm")]
    [InlineData("Lung, L", "Diaphragm")]
    [InlineData("Lung, R", "Rib 04, R")]
    [InlineData("Lung, L", "Rib 04, L")]
    [InlineData("Lingula of lung, L", "Pericardium")]
    [InlineData("Pericardium", "Diaphragm")]
    [InlineData("Ventricular myocardium, diaphragmatic wall, R", "Pericardium")]
    [InlineData("Liver, segment VI", "Kidney, R")]
    [InlineData("Peritoneum", "Diaphragm")]
    [InlineData("Suspensory ligament of ovary, L", "External iliac artery, L")]
    [InlineData("Bladder, L half", "480104")] // his peritoneum
    [InlineData("Fundus of uterus", "480105")] // her peritoneum
    [InlineData("Ureteric branches, L", "Ureter, abdominal part, L")]
    [InlineData("Ureteric branches, R", "Ureter, abdominal part, R")]
    [InlineData("Fossa ovalis", "Interatrial septum")]
    [InlineData("Temporal pole, L", "Sphenoid")]
    [InlineData("Splenic flexure of the colon", "Spleen")]
    [InlineData("Fornix, L", "Corpus callosum")]
    [InlineData("^Hypothalamus, L", "Thalamus, L")]
    public void NeighboursTouchWithoutEnteringEachOther(string one, string other)
    {
        // Height is signed, with negative values inside the other organ. The search goes to twice
        // Slack so that a vertex 3 mm deep is still found and fails the range; with no vertex in
        // reach the result is infinity, which fails as well.
        var tree = new RayTree(ShapedBody.Of(other));
        float nearest = ShapedBody.Of(one).Points.Min(point => tree.Nearest(point.Position, 2 * Slack)?.Height ?? float.PositiveInfinity);
        Assert.InRange(nearest, -Slack, Slack);
    }

    [Theory]
    [InlineData("Common hepatic duct", "Bile duct (common bile duct)")]
    [InlineData("Cystic duct", "Bile duct (common bile duct)")]
    [InlineData("Bile duct (common bile duct)", "Duodenum, descending part")]
    [InlineData("Pancreatic ducts, main and accessory", "Duodenum, descending part")]
    [InlineData("Parotid duct, L", "Upper second molar, L")]
    [InlineData("Lacrimal canaliculi, L", "Lacrimal sac, L")]
    [InlineData("Nasolacrimal duct, L", "Inferior nasal concha, L")]
    [InlineData("Ureter, pelvic part, L", "Ureteral orifice, L")]
    [InlineData("Ductus deferens, L", "Ejaculatory duct, L")]
    [InlineData("Thoracic duct", "Subclavian vein, L")]
    [InlineData("Auditory tube, L", "Tympanic cavity, L")]
    [InlineData("Auditory tube, L", "Nasopharynx")]
    public void ADuctReachesThePlaceWhereItOpens(string duct, string opening)
    {
        var tree = new RayTree(ShapedBody.Of(opening));
        // One vertex within Slack is enough, but both the ordinary mesh and the one shown from
        // near must have it, since they may follow different paths.
        Assert.All([ShapedBody.Of(duct), ShapedBody.FromNear(duct)], mesh =>
            Assert.Contains(mesh.Points, point => tree.Nearest(point.Position, Slack) is not null));
    }

    [Theory]
    [InlineData("612019")]
    [InlineData("612022")]
    public void AStoneAtThePapillaBlocksBothDuctsThatOpenThere(string duct)
    {
        string models = Path.Combine(WorldTest.ProjectRoot, "content/models");
        // The gallstones tables are read together with the body's own sculpting, so that the ducts
        // and the stone's ends come from one set of works.
        SculptTable works = new BodyTables(Path.Combine(models, "gallstones"), SculptTable.Read(Path.Combine(models, "../body/sculpt"))).Works;
        Surface wall = new Casting(works[duct], 0.6f, Magnifier.None).Cast(works[duct].Extent, 5000);
        // Each duct must come within half a millimetre of both ends; reaching just one would leave
        // the other duct's blockage unproven.
        Assert.All((string[])["612021", "612025"], end => Assert.Contains(wall.Points, point => works[end].Distance(point.Position) < 0.5f));
    }

    [Fact]
    public void TheMembranousUrethraHasRoomBetweenProstateAndBulb()
    {
        var bulb = new RayTree(ShapedBody.Of("Corpus spongiosum of penis"));
        // The search limit of 20 lies above the allowed 15, so a gap of 17 is reported as such,
        // and one beyond 20 as infinity.
        float gap = ShapedBody.Of("Prostate").Points.Min(point => bulb.Nearest(point.Position, 20)?.Height ?? float.PositiveInfinity);
        Assert.InRange(gap, 10, 15);
    }

    /// <summary>What hangs below the ligament would lie in the thigh, where a femoral hernia comes out.</summary>
    [Theory]
    [InlineData("Deep inguinal ring, L", "Inguinal ligament, L")]
    [InlineData("Deep inguinal ring, R", "Inguinal ligament, R")]
    public void TheDeepInguinalRingOpensAboveTheLigament(string ring, string ligament)
    {
        Surface rim = ShapedBody.FromNear(ring), edge = ShapedBody.FromNear(ligament);
        // A direction in the frontal plane that points up and towards the midline, mirrored by the
        // side on which the ring lies. It stands at right angles to a line that rises 0.85 for
        // each 1 outwards, so a distance along it measures height above a ligament with that
        // slope, not plain height.
        var across = Vector3.Normalize(new(rim.Extent().Center.X > 0 ? -0.85f : 0.85f, 0, 1));
        // Takes the ligament's upper edge only where it is 60 to 90 from the midline. The inner
        // Abs makes the same strip serve left and right. Max throws if no vertex falls in it, so a
        // ligament that has moved away fails the test too.
        float top = edge.Points.Where(point => Math.Abs(Math.Abs(point.Position.X) - 75) < 15).Max(point => Vector3.Dot(point.Position, across));
        // The lowest point of the rim is what counts: the whole ring must clear the edge by at
        // least 0.5, and that point may be no more than 5 above it.
        Assert.InRange(rim.Points.Min(point => Vector3.Dot(point.Position, across)) - top, 0.5f, 5);
    }
}
