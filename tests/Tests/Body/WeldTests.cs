/*
 * Checks that tubes which meet agree on their common border and join without gaps. One test lets
 * Borders rewrite the drawn paths and compares the seams read back from them; another welds a
 * branch to a trunk and looks at the points along the joint; the last tries the blend of two walls
 * by numbers. Tables writes small tables to the scratch folder, from which the first two take
 * their parts.
 */
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Models;

namespace Tests.Body;

/// <summary>Where vessels and nerves come out of each other or go on as each other, as they are drawn from near.</summary>
public class WeldTests : WorldTest
{
    /// <summary>
    /// The two seams face each other and lie 0.4 apart in X, so an agreed border halfway has X =
    /// 30.2, and one where only the other side gives way has X = 30.
    /// </summary>
    private static readonly Seam Border = new(new(30, 5, 0), 2, Vector3.UnitZ, Vector3.UnitZ), Onward = Border with { Place = new(30.4f, 5, 0.2f), Way = -Vector3.UnitZ, Heading = -Vector3.UnitZ };

    [Theory]
    [InlineData("a/both/\nb/both/", "b", 30.2f)] // both give way
    [InlineData("a/both/\na2/both/a\nb/both/\nc/both/", "b", 30)] // goes on as another on the right than on the left
    [InlineData("a/both/\na2/both/a\nb/both/\nb2/both/b", "b", 30.2f)]
    [InlineData("a/both/\nb/male/\nc2/female/", "b c2", 30)]
    [InlineData("a/male/\nb/female/", "", 0)] // never meet
    public void WhatGoesOnAsAnotherDrawsTheSameBorderOnEitherSideAndInEitherSex(string leaves, string others, float x)
    {
        BodyTables tables = Tables(leaves, "");
        // The same seam on the other side of the body, mirrored in the plane X = 0.
        static Seam Image(Seam seam) => seam with { Place = seam.Place with { X = -seam.Place.X }, Way = seam.Way.Mirrored(), Heading = seam.Heading.Mirrored() };
        string Path(Seam seam) => $"until {seam} tube 0,0,0,2 0,0,9,2";
        // A part that mirrors another gets no path of its own. The part c is drawn on the far
        // side, so its seam is the image of Onward.
        var drawn = tables.Parts.Where(part => part.MirrorOf == "").ToDictionary(part => part.Id, part => Path(part.Id switch { "a" => Border, "c" => Image(Onward), _ => Onward }));
        var paths = new Dictionary<string, string>(drawn);
        // Agree changes the dictionary it is given, so drawn stays as the record of the paths
        // before.
        Borders.Agree(tables, paths);

        Seam SeamOf(string id) => TubePath.Parse(paths[id])!.Value.Seams[0];
        if (others == "")
            Assert.Equal(drawn, paths);
        Assert.All(Numbers.Parts(others, ' '), id =>
        {
            Assert.Equal(x, SeamOf(id).Place.X, 0.001f);
            // The place is shared and the ways are opposite, but the heading stays the one that
            // the part was drawn with.
            Assert.Equal((SeamOf("a").Place, -SeamOf("a").Way, Onward.Heading), (SeamOf(id).Place, SeamOf(id).Way, SeamOf(id).Heading));
        });
        if (paths.ContainsKey("c"))
            Assert.Equal(SeamOf("a").Place, Image(SeamOf("c")).Place);
    }

    [Theory]
    [InlineData("artery", "tube 0,0,-40,6 0,0,40,6")]
    [InlineData("vein", "pipe 1 0,0,-40,6 0,0,40,6")]
    public void ABranchLiesFlatOnTheSculptedTrunkFromWhichItComesWhateverElseIsNear(string tissue, string trunk)
    {
        BodyTables tables = Tables("branch/both/\ntrunk/both/\narch/both/", "branch\ttube 5,0,0,2 20,0,0,2 60,0,0,2", tissue);
        Shape ShapeOf(string id, string path) => new(tables.ById[id], Surface.Join(Paths.Build(path, fine: true)), id);

        // The branch comes out within the box around the arch, far from its wall.
        Shape[] shapes = [ShapeOf("branch", tables.PathsOf("branch")), ShapeOf("trunk", trunk), ShapeOf("arch", "tube -30,-30,0,6 0,-60,0,6 60,30,0,6")];
        var welds = new Welds(tables, shapes, _ => null, new Borders(tables, shapes), new Forks(tables));
        Surface root = welds.Weld(shapes[0].Part, shapes[0].Surface);

        Assert.Empty(Holes.Rims(root));
        // The trunk has a radius of 6 around the Z axis, so these are the points of the branch
        // that lie on or just off its wall.
        SurfacePoint[] rim = [.. root.Points.Where(point => point.Shadow == 0 && new Vector2(point.Position.X, point.Position.Y).Length() is > 5.95f and < 6.2f)];
        Assert.InRange(rim.Length, 16, 400);
        // Along the joint the normals must point away from the trunk's axis, as the trunk's own
        // do, and not from the branch's. The upper bound leaves room for rounding.
        Assert.All(rim, point => Assert.InRange(Vector3.Dot(point.Normal, (point.Position with { Z = 0 }).Unit()), 0.8f, 1.001f));
    }

    [Fact]
    public void TwoStemsPassIntoEachOtherAlongAParabolaAndStayAsTheyAreFartherOff()
    {
        const float Width = 2;
        Welds.Side Wall(float height, Vector3 outward) => new(height, outward, 0);
        // The heights run along the curve on which the roots of height / Width add up to 1. At
        // share 0.5 both walls are 0.5 away, and there the blended surface must pass, with height
        // 0.
        for (float share = 0; share <= 1; share += 0.125f)
        {
            (Welds.Side one, Welds.Side other) = (Wall(Width * share * share, Vector3.UnitX), Wall(Width * (1 - share) * (1 - share), Vector3.UnitY));
            Assert.Equal(0, one.With(other, Width).Height, 1e-4f);
            Assert.Equal(one.With(other, Width).Outward, other.With(one, Width).Outward);
        }
        // A wall 3.1 away is beyond the width of 2 and leaves the nearer one as it is. Walls that
        // face the same way are not blended either: the lower height wins.
        Assert.Equal(Wall(1, Vector3.UnitX), Wall(1, Vector3.UnitX).With(Wall(3.1f, Vector3.UnitY), Width));
        Assert.Equal(Wall(1, Vector3.UnitX), Wall(1.5f, Vector3.UnitX).With(Wall(1, Vector3.UnitX), Width));
    }

    /// <param name="leaves">Each as "id/sex/mirror_of".</param>
    private BodyTables Tables(string leaves, string paths, string tissue = "nerve")
    {
        // The slashes of a leaf become tabs and fill the first three columns, so a leaf without a
        // mirror must still end in a slash or the later columns would shift.
        SafeFile.Write(Path.Combine(Scratch, "model/body.tsv"), "id\tsex\tmirror_of\tlabel\tkind\ttissue\tparent\n"
            + string.Concat(leaves.Split('\n').Select(leaf => $"{leaf.Replace('/', '\t')}\tThing\tleaf\t{tissue}\t\n")));
        SafeFile.Write(Path.Combine(Scratch, "model/tubes.tsv"), "id\tpaths\n" + paths);
        return new BodyTables(Path.Combine(Scratch, "model"));
    }
}
