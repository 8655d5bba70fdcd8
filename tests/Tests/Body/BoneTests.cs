/*
 * Probes sculpted bones through their distance function, which is positive outside the bone and
 * negative within it, in millimetres. WayToBone walks along a line until it meets bone, and the
 * tests use it to prove canals open and to measure the pelvis. Joints are tested by the distance
 * of one bone's mesh points from its neighbour's sculpture. Work fetches the sculptures from the
 * tables that BodyTreeTests holds.
 */
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;

namespace Tests.Body;

/// <summary>What later strokes could spoil unseen: the ways through bones, the fit of joints, the sex of a pelvis.</summary>
public class BoneTests
{
    /// <summary>
    /// Measured ways are multiples of this, and the doubled widths of the pelvis go in steps of 0.5
    /// mm.
    /// </summary>
    private const float Step = 0.25f;

    [Theory]
    [InlineData("optic canal", "dry_skull", "19,-131,1525 17,-129,1526 9,-116,1529")]
    [InlineData("foramen rotundum", "dry_skull", "18,-112,1514.5 19,-127,1510")]
    [InlineData("foramen ovale", "dry_skull", "25,-104,1495 25,-104,1520")]
    [InlineData("foramen spinosum", "dry_skull", "32,-99,1495 32,-99,1520")]
    [InlineData("carotid canal", "dry_skull", "29,-85,1488 28,-86,1500 24,-90,1504 15,-96.5,1508 14.4,-99,1518")]
    [InlineData("jugular foramen", "dry_skull", "31,-75,1484 26,-72,1499 20,-68,1503")]
    [InlineData("hypoglossal canal", "dry_skull", "8.5,-70,1494.4 14.5,-72.5,1490.8 20.6,-75.2,1485.6")]
    [InlineData("cribriform plate", "400009", "2.9,-152,1535 2.9,-152,1526")]
    [InlineData("mandibular canal", "400015", "39.6,-107,1476 39.8,-111.5,1469 39,-119,1458 35,-132,1445 28,-146,1438 22.5,-155,1437.4 27,-162,1438.5")]
    public void AWayThroughABoneIsOpen(string name, string work, string course)
    {
        Vector3[] places = Array.ConvertAll(course.Split(' '), Numbers.Triple);
        // Three places give two legs. On a leg of 10 mm the samples from 0 to 10 must all be free
        // for the way to reach 10.25 and exceed it, so the far place must be open as well. Legs
        // have to stay under the 100 mm at which WayToBone gives up.
        foreach ((Vector3 from, Vector3 to) in places.Zip(places.Skip(1)))
            Assert.True(WayToBone(Work(work), from, to - from) > Vector3.Distance(from, to), $"The {name} is shut after {from}.");
    }

    [Theory]
    [InlineData("400007 400102 400103 400104 400105 400106 400107 400108 400115")]
    [InlineData("400115 400116 400117 400118 400119 400120 400121 400122 400123 400124 400125 400126")]
    [InlineData("400126 400139 400140 400141 400142 400143 001242 400497")]
    [InlineData("400143 301827 301818")]
    [InlineData("400119 400186 400120")] // the sixth rib between its two vertebrae
    [InlineData("000923 400343 400342")]
    [InlineData("400030 400011")] // a molar in its socket
    [InlineData("510003 400015")]
    public void NeighbouringBonesMeetWithoutOverlapping(string chain)
    {
        string[] ids = chain.Split(' ');
        foreach ((string one, string other) in ids.Zip(ids.Skip(1)))
        {
            Sculpture neighbour = Work(other);
            // The first id of a chain needs only a shape and the last only a sculpture, while
            // those between need both. A negative gap is an overlap, of which less than 0.8 mm is
            // tolerated.
            float gap = ShapedBody.Of(one).Points.Min(point => neighbour.Distance(point.Position));
            Assert.True(gap is > -0.8f and < 1.5f, $"{one} stands {gap:0.0} mm from {other}.");
        }
    }

    [Theory]
    [InlineData("inlet", "0,-74,858", 12)]
    [InlineData("pubic arch", "0,-85,768", 12)]
    [InlineData("outlet", "0,-50,772", 12)]
    public void TheWomansPelvisIsWider(string level, string middle, float byAtLeast)
    {
        // Measures from the middle line toward plus x and doubles it, taking both halves as equal.
        float Width(string work) => 2 * WayToBone(Work(work), Numbers.Triple(middle), Vector3.UnitX);
        (float woman, float man) = (Width("woman_hip"), Width("man_hip"));
        // If the ray misses her bone the width comes out as 200, which the limit of 150 catches.
        Assert.True(woman - man >= byAtLeast && woman < 150, $"The {level} is {woman} mm wide in her and {man} mm in him.");
    }

    private static Sculpture Work(string name) => BodyTreeTests.Tables.Works[name];

    /// <summary>
    /// Returns 0 if the start is already in bone and Farthest if none is met. The direction may
    /// have any length but zero.
    /// </summary>
    private static float WayToBone(Form bone, Vector3 from, Vector3 direction)
    {
        const float Farthest = 100;
        float way = 0;
        while (way < Farthest && bone.Distance(from + Vector3.Normalize(direction) * way) > 0)
            way += Step;
        return way;
    }
}
