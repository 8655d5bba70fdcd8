/*
 * Checks mesh packs, the detail coordinates that a grid gives its vertices and the range
 * allocator, without drawing anything. The pack test writes to the scratch folder and reads back,
 * while the damage test works on bytes in memory. The detail tests build grids whose grain follows
 * known fibres, then compare distances between detail coordinates with distances on the surface.
 * The allocator is driven by random requests and checked against a plain list of the ranges still
 * held.
 */
using System.Runtime.InteropServices;

namespace Tests.Engine.Rendering;

public class MeshTests : WorldTest
{
    [Fact]
    public void APackGivesBackItsMeshesSmallAndHuge()
    {
        Mesh[] meshes = [Shapes.Tube(0.1f, 2, name: "Röhre"), Shapes.Sphere(1, sides: 400), new("Nothing", [], [])];
        string path = Path.Combine(Scratch, "pack");
        MeshPack.Write(path, meshes);

        var read = MeshPack.Read(path);
        Assert.Equal(["Röhre", "Sphere", "Nothing"], read.Keys);
        foreach (Mesh mesh in meshes)
        {
            Assert.Equal(mesh.Bounds, read[mesh.Name].Bounds);
            Assert.True(mesh.Triangles.SequenceEqual(read[mesh.Name].Triangles));
            // Compared as raw bytes, so each packed field has to survive bit for bit.
            Assert.True(MemoryMarshal.AsBytes(mesh.Vertices).SequenceEqual(MemoryMarshal.AsBytes(read[mesh.Name].Vertices)));
        }
    }

    [Fact]
    public void ADamagedPackIsRefusedAndNeverPointsOutsideItsVertices()
    {
        byte[] whole = MeshPack.Encode([Shapes.Quad()]);
        for (int at = 0; at < whole.Length; at++)
        {
            // Each shorter piece, from no bytes up to one byte missing, has to be refused as a
            // whole.
            Assert.Null(MeshPack.Decode(whole[..at]));
            byte[] damaged = [.. whole];
            damaged[at] = 0xFF;
            // A pack with one changed byte may be refused or may still decode. If it decodes, its
            // indices must stay within its vertices.
            foreach (Mesh mesh in MeshPack.Decode(damaged)?.Values.ToArray() ?? [])
                Assert.All(mesh.Triangles.ToArray(), index => Assert.InRange(index, 0, mesh.Vertices.Length - 1));
        }

        Assert.Empty(MeshPack.Read(Path.Combine(Scratch, "missing")));
        // One complaint is allowed for the whole test, so the many refused decodes above must stay
        // silent.
        Assert.Single(Complaints);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.005f)] // as small as the smallest muscles
    public void TheDetailPatternIsDrawnOutAlongFibresThatFanOut(float size)
    {
        const int Cells = 12;
        Mesh fan = Shapes.Grid("Fan", Cells, Cells, (u, v) =>
        {
            var ray = new Vector3(MathF.Sin(u - 0.5f), MathF.Cos(u - 0.5f), 0);
            // Grain is an axis and not a direction, so flipping its sign from vertex to vertex
            // must not disturb the pattern.
            float anySign = MathF.Sin(u * 91 + v * 57) < 0 ? -1 : 1;
            return new Vertex(new Vector3(1, 2, 0) + ray * (0.3f + 0.5f * v) * size, -Vector3.UnitZ) { Grain = ray * anySign };
        });
        // Divided by the size, so that the same limits hold for both fans.
        float Apart(int a, int b) => Vector3.Distance(fan.Vertices[a].Detail, fan.Vertices[b].Detail) / size;

        for (int fibre = 0; fibre < Cells; fibre++)
        {
            // A row has 13 vertices, so the partner 156 further on is the far end of the same
            // fibre. The fibre is 0.5 long, yet the pattern may move by no more than 0.08.
            Assert.InRange(Apart(fibre, fibre + Cells * (Cells + 1)), 0, 0.08f);
            // Across the fibres the pattern keeps close to true scale: neighbours in the fan are
            // 0.025 apart at its narrow end and about 0.067 at its wide end.
            Assert.InRange(Apart(fibre, fibre + 1), 0.025f, 0.07f);
            Assert.InRange(Apart(fibre, fibre + Cells + 1), 0, 0.015f);
        }
    }

    [Fact]
    public void TheDetailPatternIsDrawnOutAlongTheFibresOfATwistedSheet()
    {
        const int Cells = 12;
        Mesh sheet = Shapes.Grid("Sheet", Cells, Cells, (u, v) =>
        {
            (float sine, float cosine) = MathF.SinCos(v * 1.5f);
            Vector3 across = new(cosine, 0, sine), turning = new(-sine, 0, cosine);
            // The grain is the derivative of the position by v: 2 upwards, plus the twist of 1.5
            // radians times the distance from the middle line.
            return new Vertex(across * (u - 0.5f) + Vector3.UnitY * (2 * v), turning) { Grain = Vector3.Normalize(Vector3.UnitY * 2 + turning * (1.5f * (u - 0.5f))) };
        });
        float Apart(int a, int b) => Vector3.Distance(sheet.Vertices[a].Detail, sheet.Vertices[b].Detail);

        for (int fibre = 0; fibre < Cells; fibre++)
        {
            Assert.InRange(Apart(fibre, fibre + Cells * (Cells + 1)), 0, 0.16f);
            Assert.InRange(Apart(fibre, fibre + 1), 0.06f, 0.11f);
        }
    }

    /// <summary>No flat triangle holds the fibres of a coarse, bulging muscle. Folded over its top, the pattern criss-crosses there.</summary>
    [Fact]
    public void TheDetailPatternIsDrawnOutAlongTheFibresOverABulge()
    {
        const int Cells = 4;
        Mesh muscle = Shapes.Grid("Muscle", Cells, Cells, (u, v) =>
        {
            float arch = 0.3f * MathF.Sin(u * MathF.PI), slope = arch * MathF.PI * MathF.Cos(v * MathF.PI);
            return new Vertex(new Vector3(u, v, -arch * MathF.Sin(v * MathF.PI)), -Vector3.UnitZ) { Grain = Vector3.Normalize(new Vector3(0, 1, -slope)) };
        });

        // Stops before the last row, which has no vertex further along the fibre.
        for (int start = 0; start < Cells * (Cells + 1); start++)
        {
            (PackedVertex from, PackedVertex to) = (muscle.Vertices[start], muscle.Vertices[start + Cells + 1]);
            Assert.InRange(Vector3.Distance(from.Detail, to.Detail) / Vector3.Distance(from.Position, to.Position), 0, 0.1f);
        }
    }

    [Fact]
    public void FreedRoomIsUsedAgainAndNeverGivenTwice()
    {
        var (room, random, held) = (new RangeAllocator(), new Random(5), new List<(int Start, int Length)>());
        for (int round = 0; round < 2000; round++)
        {
            int length = random.Next(1, 50), start = room.Allocate(length);
            // Ranges are half open: one that ends at 15 and one that starts at 15 do not overlap.
            Assert.DoesNotContain(held, other => start < other.Start + other.Length && other.Start < start + length);
            // A random place in the list makes the range freed next one of random age.
            held.Insert(random.Next(held.Count + 1), (start, length));
            if (held.Count <= 20)
                continue;
            room.Free(held[0].Start, held[0].Length);
            held.RemoveAt(0);
        }
        // At most 21 ranges of up to 49 are held at once, 1029 in all. Without reuse the end would
        // climb to tens of thousands.
        Assert.InRange(room.End, 1, 1500);

        held.ForEach(range => room.Free(range.Start, range.Length));
        Assert.Equal(0, room.End);
    }
}
