/*
 * Shapes the exploded skull from its own tables and the works of the whole body, then plays its
 * motion in ten steps to find bones that run into each other.
 */
using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

public class ExplodedSkullTests
{
    /// <summary>In millimetres. The teeth of a suture, and the lacrimal bone in its notch, graze by less as they come free.</summary>
    private const float Depth = 2;

    [Fact]
    public void NoBonePassesThroughAnother()
    {
        string Folder(string path) => Path.Combine(WorldTest.ProjectRoot, path);
        var build = new BuildContext(Folder("content"), Folder("build/resources"), Folder("build/cache"));
        var tables = new BodyTables(build.Content("models/skull_exploded"), BodyTreeTests.Tables.Works);
        var shapes = new Shaper(tables, build.Cache("shapes", Shaper.Makers)).ShapeAll(build);

        // All bones leave and arrive at once, each along a straight line.
        Vector3 Home(Shape shape) =>
            tables.Rows("motion").FirstOrDefault(row => row["id"] == shape.Part.Id) is { } key ? Numbers.Triple(key["move"]) : default;
        // Motion is taken relative to the bone, whose distance field thus stays put. With moves of
        // 10 for the other and 4 for the bone, the way is 6, and at 0.5 its points shift by 3. At
        // 0 all lie as shaped. Every third point is tried; where none falls within the bone's
        // extent, DefaultIfEmpty yields 0, which passes.
        var faults =
            from bone in shapes.AsParallel()
            where bone.Part is { Tissue: "bone", MirrorOf: "" }
            let work = tables.Works[bone.Part.Id]
            from other in shapes
            where other != bone
            let way = Home(other) - Home(bone)
            from together in new[] { 0.95f, 0.9f, 0.85f, 0.8f, 0.7f, 0.6f, 0.5f, 0.35f, 0.2f, 0 }
            let deepest = other.Surface.Points.Where((_, i) => i % 3 == 0).Select(point => point.Position + way * together)
                .Where(place => bone.Extent.Overlaps(new Bounds(place, place)))
                .Select(place => -work.Distance(place)).DefaultIfEmpty().Max()
            where deepest > Depth
            select $"{other.Part.Label} is {deepest:0.0} mm in {bone.Part.Label} at {together}";
        string[] found = [.. faults];
        Assert.True(found.Length == 0, string.Join('\n', found.Order()));
    }
}
