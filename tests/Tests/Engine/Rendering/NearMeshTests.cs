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
        Assert.Equal(Rgb.White, Camera.Pick(Over(0.6f)));

        Bounds all = Bounds.Around(default, new Vector3(10));
        square.Warp = new Warp([new Warp.Squeeze(all, all.Grown(1), default, default, new Vector3(6, 6, 1))]);
        AssertMostly(Red, Seen(Over(0.6f)));
        Assert.Equal(square.PickColor, Camera.Pick(Over(0.6f)));
    }

    [Fact]
    public void ACutFileOfFinerMeshesIsOneWarningAndTheCoarseMeshServes()
    {
        SquareWithSmallerTwin(bytes => bytes[..^20]);
        Camera.FieldOfView = 35;

        AssertMostly(Red, Seen(Middle));
        Camera.Object.Position += Vector3.UnitX / 10;
        AssertMostly(Red, Seen(Middle));
        Assert.Contains("cannot be read", Assert.Single(Complaints));
    }

    [Fact]
    public void RoundingBringsACoarseBallToItsSphereAndLeavesNoCrack()
    {
        Mesh coarse = Shapes.Sphere(1, 8), round = Rounding.Of(coarse, tolerance: 0.002f, most: 1);
        static IEnumerable<Vector3[]> Corners(Mesh mesh) => mesh.Triangles.ToArray().Select(i => mesh.Vertices[i].Position).Chunk(3);
        static float Deepest(Mesh mesh) => Corners(mesh).Max(corners => 1 - ((corners[0] + corners[1] + corners[2]) / 3).Length());
        static Vector3 Snapped(Vector3 place) => Vector3.Round(place * 2000) + Vector3.Zero;

        Assert.InRange(Deepest(round), 0, Deepest(coarse) / 3);
        var edges = Corners(round)
            .SelectMany(corners => corners.Select((corner, i) => (From: Snapped(corner), To: Snapped(corners[(i + 1) % 3])))).ToHashSet();
        Assert.DoesNotContain(edges, edge => !edges.Contains((edge.To, edge.From)));
    }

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
