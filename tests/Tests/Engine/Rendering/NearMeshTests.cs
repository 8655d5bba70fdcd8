/*
 * Checks when a finer mesh from a shelf replaces a renderer's own coarse mesh, and how rounding
 * refines a coarse mesh. The helpers write a pack below the scratch folder, open that folder as
 * resources and hand the squares a shelf that reads it. The finer mesh is deliberately a quarter
 * as wide, so a point beside the middle tells which one was drawn. The rounding tests need no
 * shelf and inspect the resulting triangles directly.
 */
namespace Tests.Engine.Rendering;

public class NearMeshTests : GraphicsTest
{
    [Theory]
    [InlineData(-5, true)]
    [InlineData(-12, false)]
    public void TheFinerMeshIsDrawnAndPickedOnlyFromNear(float cameraZ, bool isNear)
    {
        Renderer square = SquareWithSmallerTwin(bytes => bytes);
        (Camera.Object.Position, Camera.FieldOfView) = (new Vector3(0, 0, cameraZ), 35);

        AssertMostly(Red, Seen(Middle));
        // The coarse square reaches to 0.5 and its twin to 0.125, so at 0.33 red means coarse and
        // backdrop means fine.
        Assert.Equal(isNear, Seen(Over(0.33f)).R < 0.5f);
        Assert.Equal(isNear ? Rgb.White : square.PickColor, Camera.Pick(Over(0.33f)));
    }

    [Theory]
    [InlineData(-5)]
    [InlineData(-12)]
    public void AWarpBendsWhicheverMeshIsDrawnAndPicked(float cameraZ)
    {
        Renderer square = SquareWithSmallerTwin(bytes => bytes);
        (Camera.Object.Position, Camera.FieldOfView) = (new Vector3(0, 0, cameraZ), 35);
        // Before the warp, 0.6 lies outside both meshes.
        Assert.Equal(Rgb.White, Camera.Pick(Over(0.6f)));

        Bounds all = Bounds.Around(default, new Vector3(10));
        // Widened six times, even the small twin reaches from 0.125 to 0.75, so 0.6 is hit
        // whichever mesh is in use.
        square.Warp = new Warp([new Warp.Squeeze(all, all.Grown(1), default, default, new Vector3(6, 6, 1))]);
        AssertMostly(Red, Seen(Over(0.6f)));
        Assert.Equal(square.PickColor, Camera.Pick(Over(0.6f)));
    }

    /// <summary>Among hundreds of neighbours not every finer mesh has room.</summary>
    [Fact]
    public void AFinerMeshTooLargeToBeDrawnLeavesOthersTheirs()
    {
        Renderer square = SquareWithSmallerTwin(bytes => bytes), neighbour = Square(Green, x: 1, z: -1);
        // The neighbour stands nearer to the camera, but its 600,000 copies of the faces are too
        // many. It must be passed over without costing the square its own finer mesh.
        ShareShelf((square, 1, 1), (neighbour, 1, 600_000));
        Camera.FieldOfView = 35;

        AssertMostly(Red, Seen(Middle));
        Assert.InRange(Seen(Over(0.33f)).R, 0, 0.5f);
    }

    /// <summary>A gap would show where a fine piece meets a coarse one.</summary>
    [Fact]
    public void PiecesOfOneSheetAreFineTogetherOrNotAtAll()
    {
        Renderer square = SquareWithSmallerTwin(bytes => bytes), neighbour = Square(Green, x: 1, z: -1);
        ShareShelf((square, 1, 1), (neighbour, 1, 600_000));
        // Both pieces now belong to one whole. As the neighbour's finer mesh has no room, the
        // square has to stay coarse too, and 0.33 is red.
        foreach (Renderer piece in new[] { square, neighbour })
            (piece.Whole, piece.TwoSided) = ("skin", true);
        Camera.FieldOfView = 35;

        AssertMostly(Red, Seen(Over(0.33f)));
    }

    /// <summary>A long vessel that runs past it has larger faces, but is not what one came to see.</summary>
    [Fact]
    public void WhatThePictureIsFramedRoundIsTheFirstToBeFine()
    {
        Renderer square = SquareWithSmallerTwin(bytes => bytes), passing = Square(Green, x: 1.5f, z: 0.3f);
        // Together these ask for as many faces as the neighbour that found no room in the tests
        // above, so the order in which they are served matters. The passing one is four units wide
        // and lies slightly behind the square.
        ShareShelf((square, 1, 300_000), (passing, 4, 300_000));
        Camera.FieldOfView = 35;

        AssertMostly(Red, Seen(Middle));
        Assert.InRange(Seen(Over(0.33f)).R, 0, 0.5f);
    }

    [Fact]
    public void ACutFileOfFinerMeshesIsOneWarningAndTheCoarseMeshServes()
    {
        SquareWithSmallerTwin(bytes => bytes[..^20]);
        Camera.FieldOfView = 35;

        AssertMostly(Red, Seen(Middle));
        // Looking again from another place must not log the warning a second time.
        Camera.Object.Position += Vector3.UnitX / 10;
        AssertMostly(Red, Seen(Middle));
        Assert.Contains("cannot be read", Assert.Single(Complaints));
    }

    [Fact]
    public void RoundingBringsACoarseBallToItsSphereAndLeavesNoCrack()
    {
        Mesh coarse = Shapes.Sphere(1, 8), round = Rounding.Of(coarse, tolerance: 0.002f, most: 1);
        static IEnumerable<Vector3[]> Corners(Mesh mesh) => mesh.Triangles.ToArray().Select(i => mesh.Vertices[i].Position).Chunk(3);
        // The depth of the triangle centre that lies furthest below the unit sphere.
        static float Deepest(Mesh mesh) => Corners(mesh).Max(corners => 1 - ((corners[0] + corners[1] + corners[2]) / 3).Length());
        // Puts places on a grid of 1/2000, so that corners which differ by rounding error count as
        // one. Adding zero turns negative zero into positive zero.
        static Vector3 Snapped(Vector3 place) => Vector3.Round(place * 2000) + Vector3.Zero;

        Assert.InRange(Deepest(round), 0, Deepest(coarse) / 3);
        var edges = Corners(round)
            .SelectMany(corners => corners.Select((corner, i) => (From: Snapped(corner), To: Snapped(corners[(i + 1) % 3])))).ToHashSet();
        // In a closed surface, the triangle on the other side of an edge runs along it the
        // opposite way. An edge without its reverse is the rim of a crack.
        Assert.DoesNotContain(edges, edge => !edges.Contains((edge.To, edge.From)));
    }

    /// <summary>
    /// With 12 corners the rim turns by 30 degrees at each and counts as a curve. The middle of a
    /// straight edge would be only 0.966 from the centre, so 0.99 needs a bent rim. With 4 corners
    /// no vertex is added, and the corners are drawn in from 1 to between 0.8 and 0.85.
    /// </summary>
    [Theory]
    [InlineData(12, true, 0.99f)]
    [InlineData(4, false, 0.8f)]
    public void TheRimOfASheetBendsToItsCurveAndItsCornersAreBlunted(int corners, bool isRound, float nearest)
    {
        Vertex[] Face(float side) =>
        [
            .. Enumerable.Range(0, corners).Select(i => MathF.SinCos(MathF.Tau * i / corners)).Select(turn => new Vertex(new(turn.Cos, turn.Sin, 0), new(0, 0, side))),
            new(new(0, 0, side / 9), new(0, 0, side)),
        ];
        // The two faces share places on the rim but not vertices. With 12 corners the upper hub is
        // 12, the lower rim starts at 13 and the lower hub is 25. The first edge gives 12, 0, 1
        // and, wound the other way for the underside, 25, 14, 13.
        var triangles = Enumerable.Range(0, corners).Select(i => (Here: i, Next: (i + 1) % corners, Lower: corners + 1))
            .SelectMany(edge => new[] { corners, edge.Here, edge.Next, edge.Lower + corners, edge.Lower + edge.Next, edge.Lower + edge.Here });
        Mesh sheet = Rounding.Of(new Mesh("sheet", [.. Face(1), .. Face(-1)], [.. triangles]), tolerance: 0.001f, most: 0.1f);

        Assert.Equal(isRound, sheet.Vertices.Length > 2 * (corners + 1));
        Assert.All(sheet.Vertices.ToArray().Where(vertex => vertex.Position.Z == 0), vertex => Assert.InRange(vertex.Position.Length(), nearest, isRound ? 1.01f : 0.85f));
    }

    /// <summary>As at the end of a sheet that runs out to nothing.</summary>
    [Fact]
    public void AnEdgeOfNoLengthIsNoCrease()
    {
        // The first two corners share a place but have opposite normals, which on an edge with
        // length would look like a crease.
        var sliver = new Mesh("sliver", [new(default, Vector3.UnitZ), new(default, -Vector3.UnitZ), new(Vector3.UnitX, Vector3.UnitZ)], [0, 1, 2]);
        Assert.Equal(1, Rounding.Of(sliver, tolerance: 0.001f, most: 0.1f).TriangleCount);
    }

    /// <summary>Gives each square its size, and a finer mesh a quarter as wide whose faces are repeated so many times.</summary>
    private void ShareShelf(params (Renderer Of, float Size, int Times)[] owners)
    {
        int[] triangles = Shapes.Quad().Triangles.ToArray();
        static Vertex[] Corners(float size) => [.. Shapes.Quad().Vertices.ToArray().Select(vertex => new Vertex(vertex.Position * size, vertex.Normal))];
        // Repeated faces reuse the same corners, so they add to the load without changing the
        // look.
        SafeFile.Write(Path.Combine(Scratch, "resources/shared.bin"), MeshPack.Encode([.. owners.Select((owner, i) =>
            new Mesh($"{i}", Corners(owner.Size / 4), [.. Enumerable.Repeat(triangles, owner.Times).SelectMany(indices => indices)]))]));
        Resources.Open(Path.Combine(Scratch, "resources"));
        var shelf = new MeshShelf("shared");
        // The coarse mesh takes the same number as its name, since the shelf finds the finer mesh
        // by name.
        for (int i = 0; i < owners.Length; i++)
            (owners[i].Of.Mesh, owners[i].Of.Near) = (new Mesh($"{i}", Corners(owners[i].Size), triangles), shelf);
    }

    /// <summary>
    /// The damage is applied to the encoded bytes before they are written; passing them through
    /// unchanged gives a sound file.
    /// </summary>
    private Renderer SquareWithSmallerTwin(Func<byte[], byte[]> damage)
    {
        Renderer square = Square(Red);
        Mesh quad = square.Mesh!;
        Vertex[] smaller = [.. quad.Vertices.ToArray().Select(vertex => new Vertex(vertex.Position / 4, vertex.Normal))];
        SafeFile.Write(Path.Combine(Scratch, "resources/near.bin"),
            damage(MeshPack.Encode([new Mesh(quad.Name, smaller, quad.Triangles)])));
        Resources.Open(Path.Combine(Scratch, "resources"));
        square.Near = new MeshShelf("near");
        return square;
    }
}
