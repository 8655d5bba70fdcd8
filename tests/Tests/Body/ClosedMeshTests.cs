/*
 * Checks that meshes and generated tubes are closed surfaces with the form their text asks for.
 * IsClosed counts edges in the finished packs, which must have been built beforehand, while the
 * other tests build small surfaces with Paths.Build and look for open rims with Holes.Rims. Rays
 * cast through a RayTree then tell an open lumen from a closed end: a ray that hits nothing
 * returns the full length it was given.
 */
using Authoring.Body.Geometry;
using Authoring.Models;

namespace Tests.Body;

public class ClosedMeshTests
{
    [Theory]
    [InlineData("full_body_meshes")]
    [InlineData("full_body_near")]
    public void EveryMeshButTheSkinsIsClosed(string pack)
    {
        // Shapes marked open have a border by design, so they are exempt. Meshes in a pack are
        // named by part id, which lets them be matched here.
        HashSet<string> skins = [.. ShapedBody.Shapes.Where(shape => shape.IsOpen).Select(shape => shape.Part.Id)];
        Assert.Empty(
            from mesh in MeshPack.Read(Path.Combine(WorldTest.ProjectRoot, $"build/resources/Models/{pack}.bin")).Values.AsParallel()
            where !skins.Contains(mesh.Name) && !IsClosed(mesh)
            select BodyTreeTests.Tables.ById[mesh.Name].ObjectName);
    }

    [Fact]
    public void APipeIsAWallAroundALumen()
    {
        Surface pipe = Paths.Build("pipe 2 0,0,0,10 0,0,100,10").Single();
        Assert.Empty(Holes.Rims(pipe));
        // A wall of 2 on a radius of 10 leaves a lumen of radius 8, so the expected volume is that
        // of a ring, pi times 36 times 100, or about 11310.
        Assert.InRange(pipe.Volume() / (MathF.PI * (10 * 10 - 8 * 8) * 100), 0.9f, 1.1f);
        // Triangles that face along the pipe are those of its two mouths. Their corner normals
        // must face the same way, or the rim would be shaded as if it were rounded.
        Triangle[] rim = [.. pipe.Triangles.Where(triangle => MathF.Abs(pipe.AreaNormal(triangle).Unit().Z) > 0.9f)];
        Assert.NotEmpty(rim);
        Assert.All(rim, triangle => Assert.InRange(Vector3.Dot(pipe.Points[triangle.A].Normal, pipe.AreaNormal(triangle).Unit()), 0.95f, 1.01f));
        Assert.Equal(200, new RayTree(pipe).Cast(new Vector3(1, 2, -50), Vector3.UnitZ, 200));
    }

    /// <summary>A pipe has an outer and an inner face and the rims of two mouths, which creases part. Where it breaks or has a hole there are more.</summary>
    [Theory]
    [InlineData("tubes")]
    [InlineData("near")]
    public void EveryPipeIsUnbroken(string table) => Assert.Empty(
        from row in BodyTreeTests.Tables.Rows(table)
        from path in Numbers.Parts(row["paths"], ';')
        where path.StartsWith("pipe ") && Paths.Build(path, fine: table == "near").Single().Pieces().Count != 4
        select BodyTreeTests.Tables.ById[row["id"]].ObjectName);

    [Theory]
    [InlineData("", false, 30.8f)]
    [InlineData("until 0,0,30,2,0,0,1,0,0,1 ", true, 30.1f)]
    public void FromNearAVesselEndsInAWallAroundALumen(string seam, bool isSeam, float rim)
    {
        Surface tube = Paths.Build($"{seam}tube 0,0,0,2 0,0,30,2", fine: true).Single();
        Surface cut = NearVessels.Cut(tube, new(new Vector3(0, 0, 30), Vector3.UnitZ, 2, isSeam));
        Assert.Empty(Holes.Rims(cut));
        var tree = new RayTree(cut);
        // The ray starts at z 40 close to the axis, so a hit after 11 to 14 lies at z 26 to 29:
        // the lumen is a hollow that ends below the mouth at 30.
        Assert.InRange(tree.Cast(new Vector3(0.1f, 0.2f, 40), -Vector3.UnitZ, 40), 11, 14);
        // Beside the axis, at 1.72 of the radius of 2, the ray lands on the wall itself. Its top
        // is at 30.8 for a free end and at 30.1 for a seam, which gives ways of 9.2 and 9.9.
        Assert.Equal(40 - rim, tree.Cast(new Vector3(1.72f, 0.1f, 40), -Vector3.UnitZ, 40), 0.15f);
    }

    [Fact]
    public void WhereALongFacetOfTheWallReachesTheBorderTheEndKeepsItsForm()
    {
        // The first four numbers repeat the place and radius of the tube's last point, so the seam
        // sits exactly at its end.
        const string seam = "30.916,-195.808,1046.982,0.58,-0.142,-0.088,0.986,-0.128,-0.087,0.988";
        Surface tube = Paths.Build($"until {seam} tube 32.489,-194.414,1030.358,0.643 32.395,-194.521,1031.547,0.639 32.297,-194.625,1032.735,0.634 "
            + "32.195,-194.727,1033.924,0.63 32.09,-194.827,1035.113,0.625 31.983,-194.925,1036.302,0.621 31.874,-195.023,1037.49,0.616 "
            + "31.763,-195.119,1038.679,0.612 31.652,-195.215,1039.868,0.607 31.54,-195.311,1041.056,0.603 31.428,-195.408,1042.245,0.598 "
            + "31.312,-195.505,1043.432,0.594 31.196,-195.603,1044.619,0.589 31.068,-195.704,1045.803,0.585 30.916,-195.808,1046.982,0.58", fine: true).Single();
        var end = Seam.Parse(seam);
        Surface cut = NearVessels.Cut(tube, new(end.Place, end.Way, end.Radius, IsSeam: true));
        // Measures how far each point lies from the axis of the end. With a radius of 0.58 a sound
        // wall stays well within 1.6, while a facet drawn out sideways would not.
        Assert.All(cut.Points, point => Assert.InRange((point.Position - end.Place).Across(end.Heading).Length(), 0, 1.6f));
    }

    [Fact]
    public void AnEndThatLeadsIntoAnotherVesselIsARoundDome()
    {
        Surface tube = Paths.Build("tube 0,0,0,2 0,0,30,2", fine: true).Single();
        Surface round = NearVessels.Cut(tube, new(new Vector3(0, 0, 30), Vector3.UnitZ, 2, IsSeam: false, IsRound: true));
        Assert.Empty(Holes.Rims(round));
        // The dome is a sphere of radius 2 around the end of the tube, so its points keep that
        // distance and its top reaches z 32.
        Assert.All(round.Points.Where(point => point.Position.Z > 30.2f), point => Assert.InRange(Vector3.Distance(point.Position, new Vector3(0, 0, 30)), 1.9f, 2.15f));
        Assert.Equal(32, round.Points.Max(point => point.Position.Z), 0.1f);
    }

    [Fact]
    public void ASacTapersToAClosedEnd()
    {
        Surface sac = Paths.Build("sac 1 0,0,0,10 0,0,60,8 0,0,80,3").Single();
        Assert.Empty(Holes.Rims(sac));
        var tree = new RayTree(sac);
        // Downward the ray leaves through the open mouth, and upward it strikes the closed end
        // near z 80. There are still no rims, because the wall has a thickness and closes on
        // itself.
        Assert.Equal(200, tree.Cast(new Vector3(1, 0, 30), -Vector3.UnitZ, 200));
        Assert.InRange(tree.Cast(new Vector3(1, 0, 30), Vector3.UnitZ, 200), 49, 53);
    }

    [Fact]
    public void ClosingAHoleGivesBackTheVolume()
    {
        Surface tube = Paths.Build("tube 0,0,0,10 0,0,100,10").Single();
        // Drops the triangles from z 100 on, which opens one end. Closing it does not rebuild what
        // stood out beyond, hence a volume of 90 to 97 percent.
        Surface cut = tube.Subset(tube.Triangles.Where(triangle => tube.Centre(triangle).Z < 100));
        Assert.NotEmpty(Holes.Rims(cut));
        Assert.InRange(Holes.Close(cut).Volume() / tube.Volume(), 0.9f, 0.97f);
    }

    /// <summary>Every edge is run along as often one way as the other.</summary>
    private static bool IsClosed(Mesh mesh)
    {
        // Keyed by position and not by index, so that faces still join where a crease has given
        // them separate vertices at one place.
        var surplus = new Dictionary<(Vector3, Vector3), int>();
        for (int i = 0; i < mesh.Triangles.Length; i++)
        {
            // The third corner leads back to the first: corners 0, 1 and 2 give the edges 0 to 1,
            // 1 to 2 and 2 to 0.
            Vector3 from = mesh.Vertices[mesh.Triangles[i]].Position, to = mesh.Vertices[mesh.Triangles[i % 3 == 2 ? i - 2 : i + 1]].Position;
            surplus[(from, to)] = surplus.GetValueOrDefault((from, to)) + 1;
        }
        // An edge that is never run the other way compares with 0 and fails, which is how a border
        // shows.
        return surplus.All(edge => edge.Value == surplus.GetValueOrDefault((edge.Key.Item2, edge.Key.Item1)));
    }
}
