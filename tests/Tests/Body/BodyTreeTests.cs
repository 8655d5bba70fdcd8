/*
 * Checks the loaded body scene against the tables it is built from. The constructor loads the
 * scene for each test, and the tests then go from a row of Tables to its object by name, with
 * MeshOf for the geometry and SexByTags for the sex. Positions here are world units with y upward,
 * not the millimetres of the sculpting code. Tables is static and also serves other test classes,
 * so tests should only read it.
 */
using System.Text.RegularExpressions;
using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>What an edit of the body's tables can break.</summary>
public class BodyTreeTests : WorldTest
{
    /// <summary>
    /// The joined entry "arteries|veins" is there for leaves, whose systems are compared as one
    /// whole string.
    /// </summary>
    private static readonly string[] Systems =
        ["skeletal", "ligaments", "arteries", "veins", "arteries|veins", "respiratory", "nervous", "muscular", "digestive", "urogenital", "lymphatic", "endocrine", "integumentary"];

    private static readonly string[] Regions = ["headneck", "thorax", "abdomen", "back", "shoulder_r", "shoulder_l", "pelvis", "leg_r", "leg_l"];

    private readonly SceneObject component;

    /// <summary>
    /// xUnit makes a new instance for each test, so this runs before each of them. The scene has to
    /// be registered before it is loaded by name, and component can be looked up only after that.
    /// </summary>
    public BodyTreeTests()
    {
        Scenes.Register(BodyScene.Name, BodyScene.Build);
        Scenes.Load(BodyScene.Name);
        Frames();
        component = World.Find("component")!;
    }

    public static BodyTables Tables { get; } = new(Path.Combine(ProjectRoot, "content/body"));

    [Fact]
    public void TheSceneHoldsEveryNameThatTheProgramLooksUp()
    {
        string[] names = [.. File.ReadAllLines(Path.Combine(ProjectRoot, "tests/Tests/Body/fixed-names.txt")), "Animation"];
        Assert.DoesNotContain(names, name => World.Find(name) == null);
        // The ids are the part of each name after the tilde. Ordinal order compares character by
        // character, which puts the seven-digit 1000276 last.
        Assert.Equal(
            ["000001", "000755", "001245", "001363", "001415", "001540", "001547", "001583", "001589", "001599", "1000276"],
            component.Children.Select(root => root.Name.Split('~')[1]).Order(StringComparer.Ordinal));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void AnObjectHasEitherChildrenOrAMesh() => Assert.All(component.SelfAndDescendants().Skip(1), part =>
    {
        // A name is a label, a hash, a tag that may be empty, a tilde and six or seven digits,
        // with an optional suffix of three digits, as in "a#b~000755_001".
        Assert.Matches(@"^[^#~|{}/]+#[^~|{}/]*~[0-9]{6,7}(_[0-9]{3})?$", part.Name);
        // Two truth values that must differ: an object with both children and triangles fails, and
        // so does one with neither.
        Assert.NotEqual(part.Children.Count > 0, part.Get<Renderer>()?.Mesh is { TriangleCount: > 0 });
    });

    [Fact]
    public void EveryRowHasItsPlaceSexSystemsAndRegions() => Assert.All(Tables.Parts, part =>
    {
        SceneObject found = World.Find(part.ObjectName)!;
        // A row whose parent id is not in the tables must hang directly under component.
        Assert.Equal(Tables.ById.GetValueOrDefault(part.ParentId)?.ObjectName ?? "component", found.Parent!.Name);
        Assert.Equal(part.Sex, SexByTags(found));
        Assert.True(!part.IsLeaf || part.Sex == BodyPart.BothSexes || part.Tag.StartsWith(part.Sex, StringComparison.OrdinalIgnoreCase), part.ObjectName);
        // A parent may list several systems, so "skeletal|ligaments" passes for it but not for a
        // leaf. An empty entry fails for both, as the empty string is not in Systems.
        Assert.True(part.IsLeaf ? Systems.Contains(part.Systems) : part.Systems.Split('|').All(Systems.Contains), part.ObjectName);
        Assert.Empty(part.Regions.Split('|').Except(Regions));
    });

    [Fact]
    public void NoShapeOrFibreRowIsLeftWithoutALeaf()
    {
        // The pattern also fails on null, so an unknown id is caught together with rows that name
        // a parent or a mirrored part.
        Assert.All(Tables.Rows("figures").Concat(Tables.Rows("tubes")).Concat(Tables.Rows("near")), row =>
            Assert.True(Tables.ById.GetValueOrDefault(row["id"]) is { IsLeaf: true, MirrorOf: "" }, row.Where));
        Assert.Empty(Tables.Rows("fibres").Select(row => row["label"]).Except(Tables.Parts.Select(part => part.PlainLabel)));
    }

    /// <summary>Rows of one name are one work, so a name used in two tables would mix two sculptures unnoticed.</summary>
    [Fact]
    public void AWorkStandsInOneTable() => Assert.Empty(
        from path in Directory.GetFiles(Path.Combine(ProjectRoot, "content/body/sculpt"))
        from work in Table.Read(path).Rows.Select(row => row["work"]).Distinct()
        group path by work into tables
        where tables.Count() > 1
        select tables.Key);

    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void ABodyStandsAroundTheOriginWithinItsBudget(string sex)
    {
        Mesh[] meshes = [.. Tables.Parts.Where(part => part.IsLeaf && (part.Sex == sex || part.Sex == BodyPart.BothSexes)).Select(MeshOf)];
        Bounds whole = meshes.Aggregate(Bounds.Empty, (box, mesh) => box.Including(mesh.Bounds));
        // By the scale used in the skin test, 6.3 to 6.55 units are about 1692 to 1759 mm.
        Assert.InRange(whole.Size.Y, 6.3f, 6.55f);
        Assert.InRange(whole.Center.Length(), 0, 0.12f);
        Assert.InRange(meshes.Sum(mesh => mesh.TriangleCount), 400_000, 620_000);
    }

    [Theory]
    [InlineData("male")]
    [InlineData("female")]
    public void NothingShowsThroughTheSkin(string sex)
    {
        // World units in one millimetre, about 0.0037.
        const float Millimetre = 6.4f / 1719;
        BodyPart[] leaves = [.. Tables.Parts.Where(part => part.IsLeaf && (part.Sex == sex || part.Sex == BodyPart.BothSexes))];
        var cover = new Surface();
        foreach (BodyPart part in leaves.Where(part => part.IsMeantToShow))
            cover.Append(SurfaceOf(part));
        var tree = new RayTree(cover);
        Vector3[] ways = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];
        // A point is seen if a ray along one of the six axes gets 10 units far, which is more than
        // the body's height. The second ray, shifted by 0.03 mm on each axis, must get out too, so
        // that slipping through the seam between two triangles does not count.
        bool IsSeen(Vector3 point) => ways.Any(way => tree.Cast(point, way, 10) == 10 && tree.Cast(point + new Vector3(0.03f * Millimetre), way, 10) == 10);

        // Samples the corners and triangle centres of what should stay hidden. Parts listed in
        // Covers are exempt, as they are expected to reach through the skin.
        Assert.Empty(
            from part in leaves.AsParallel()
            where !part.IsMeantToShow && !Tables.Covers.Contains(part.Id)
            let surface = SurfaceOf(part)
            let seen = surface.Points.Select(point => point.Position).Concat(surface.Triangles.Select(surface.Centre)).Where(IsSeen).ToArray()
            where seen.Length > 0
            select $"{part.Label}: {seen.Length}, as at {(seen[0] - WorldFrame.ToWorld(default)) / Millimetre:F0}");
    }

    [Fact]
    public void WhatReachesThroughTheSkinNamesTheRegionOfEachSexThatStandsForIt() => Assert.All(Tables.Covers, leaf =>
    {
        Renderer[] covers = World.Find(Tables.ById[leaf.Key].ObjectName)!.Get<Renderer>()!.Covers;
        string sex = Tables.ById[leaf.Key].Sex;
        // A part of both sexes needs exactly one cover of each, and a part of one sex only its
        // own. Ordering makes the sequence of the covers irrelevant.
        Assert.Equal(sex == BodyPart.BothSexes ? ["female", "male"] : [sex], covers.Select(cover => SexByTags(cover.Object)).Order());
        Bounds skin = covers.Aggregate(Bounds.Empty, (box, cover) => box.Including(cover.Mesh!.Bounds));
        Assert.True(skin.Contains(MeshOf(Tables.ById[leaf.Key]).Bounds.Center), leaf.Key);
    });

    [Fact]
    public void TheBodyFacesTheCameraWithItsLeftTowardPlusX()
    {
        Assert.True(MeshOf(Tables.ById["400002"]).Bounds.Center.Z < MeshOf(Tables.ById["400007"]).Bounds.Center.Z, "The forehead is in front.");
        // The anchored pattern takes only parts that lie in a single limb region, because a part
        // that spans several has no one side to be tested.
        Assert.All(Tables.Parts.Where(part => part.IsLeaf && Regex.IsMatch(part.Regions, "^(shoulder|leg)_[lr]$")), part =>
            Assert.True(MeshOf(part).Bounds.Center.X > 0 == part.Regions.EndsWith('l'), part.ObjectName));
    }

    [Fact]
    public void TrianglesAndNormalsFaceTheSameWay() => Assert.All(Tables.Parts.Where(part => part.IsLeaf), part =>
    {
        Mesh mesh = MeshOf(part);
        float area = 0, agreeing = 0;
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
        {
            PackedVertex a = mesh.Vertices[mesh.Triangles[i]], b = mesh.Vertices[mesh.Triangles[i + 1]], c = mesh.Vertices[mesh.Triangles[i + 2]];
            // The length of this cross product is twice the triangle's area. Both sums carry the
            // factor, so it cancels in the comparison.
            Vector3 facing = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            area += facing.Length();
            agreeing += Vector3.Dot(facing, a.Normal + b.Normal + c.Normal) > 0 ? facing.Length() : 0;
        }
        // Weighing by area keeps slivers from deciding the result. A mesh without any area fails,
        // since 0 is not greater than 0.
        Assert.True(agreeing > 0.8f * area, $"{part.ObjectName}: {agreeing / area}");
    });

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheLabTableIsHiddenAndLiesJustBehindOrBeforeTheBody(bool faceUp)
    {
        TableObject lab = TableObject.Required;
        Assert.False(lab.table.ActiveInHierarchy);
        lab.Place(faceUp);
        Bounds top = lab.table.GetInChildren<Renderer>()!.Bounds;
        // The body faces minus z, so face up the table lies behind it at positive z, and face down
        // before it at negative z. The sign is turned so that one range fits both.
        Assert.InRange(faceUp ? top.Min.Z : -top.Max.Z, 0.45f, 0.55f);
        Assert.True(top.Size.Y > 6.4f);
    }

    /// <summary>
    /// Works only once the constructor has loaded the scene, and throws if the object, its renderer
    /// or its mesh is missing.
    /// </summary>
    private static Mesh MeshOf(BodyPart part) => World.Find(part.ObjectName)!.Get<Renderer>()!.Mesh!;

    /// <summary>
    /// Climbs from the part toward the root until a name carries a sex tag, so the nearest tag
    /// wins. Running out of parents means both sexes. The hash in the pattern keeps "male" from
    /// matching inside "#female".
    /// </summary>
    private static string SexByTags(SceneObject? part) => part == null ? BodyPart.BothSexes
        : Regex.Match(part.Name.ToLowerInvariant(), "#(male|female)") is { Success: true } tag ? tag.Groups[1].Value
        : SexByTags(part.Parent);

    /// <summary>
    /// Copies the vertices in their order so that the triangle indices stay valid. The normals are
    /// left at default, as the callers use positions and triangles only.
    /// </summary>
    private Surface SurfaceOf(BodyPart part)
    {
        Mesh mesh = MeshOf(part);
        var surface = new Surface();
        surface.Points.AddRange(mesh.Vertices.ToArray().Select(vertex => new SurfacePoint(vertex.Position, default)));
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
            surface.Triangles.Add(new Triangle(mesh.Triangles[i], mesh.Triangles[i + 1], mesh.Triangles[i + 2]));
        return surface;
    }
}
