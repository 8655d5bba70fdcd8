using Authoring.Views;

namespace Authoring.Sections;

/// <summary>The extra scene of one slice or of a stack: slabs in a piece of glass skin, around the origin.</summary>
internal sealed class SectionScene
{
    public const string Folder = "xsection/scenes/";

    /// <summary>A picture is so wide in the scene's own units, in which slices slide by 0.3, and this wide in the world.</summary>
    private const float Field = 0.28f, FieldInWorld = 3.2f, Scale = FieldInWorld / Field;

    /// <summary>In widths of the picture: how much of the body is shown behind a single slice, above and below a stack, and beside both.</summary>
    private const float GlassBehind = 1.1f, GlassBeyond = 0.24f, GlassBeside = 0.3f;

    private static readonly Vector2 FromAbove = new(14, 20), Around = new(28, 16);

    private readonly Vector3 centre;

    /// <summary>A single slice faces the camera with the body lying behind it; a stack stands upright.</summary>
    public SectionScene(string name, SectionRecipe[] slices, bool isStack)
    {
        (Name, Slices, IsStack) = (name, slices, isStack);
        centre = (slices[0].Plane.Centre + slices[^1].Plane.Centre) / 2;
    }

    public string Name { get; }
    public SectionRecipe[] Slices { get; }
    public bool IsStack { get; }

    /// <summary>The camera for all of it.</summary>
    public string Script(float room = 0.8f) => IsStack
        ? Lens.Frame([.. Slices.SelectMany(slice => Corners(slice, 0.8f))], Around, default, new Vector2(room))
        : Lens.Frame(Corners(Slices[0], 1), FromAbove, default, new Vector2(room));

    /// <summary>The camera for one slice of a stack that has been tipped toward it.</summary>
    public string Script(SectionRecipe slice, bool fromBelow)
    {
        float height = Vector3.Transform(slice.Plane.Centre, ToScene(slice)).Y * Scale, half = FieldInWorld / 2;
        Vector3 middle = new(0, 0, fromBelow ? height : -height);
        return Lens.Frame([middle - new Vector3(half, half, 0), middle + new Vector3(half, half, 0)], default, default, new Vector2(0.8f));
    }

    public Matrix4x4 ToScene(SectionRecipe slice)
    {
        Orientation turn = slice.Plane.Orientation;
        Matrix4x4 facing = IsStack ? Matrix4x4.Identity : Matrix4x4.Transpose(Matrix4x4.Create(
            new Vector4(turn.Right, 0), new Vector4(turn.Up, 0), new Vector4(turn.Away, 0), Vector4.UnitW));
        return Matrix4x4.CreateTranslation(IsStack ? -centre : -slice.Plane.Centre) * facing
            * Matrix4x4.CreateScale(Field / (slice.Plane.FieldMm * WorldFrame.UnitsPerMillimetre));
    }

    public void Ship(BuildContext build)
    {
        bool hasBothSexes = Slices.DistinctBy(slice => slice.Body).Count() > 1;
        build.Write($"{Folder}{Name}.tsv", string.Join('\n', Slices
            .Select(slice => $"{slice.Name}\t{(hasBothSexes ? slice.Body.Sex : "")}\t{slice.Plane.Orientation.Name}\t{Scale}")
            .Prepend("image\tsex\tplane\tscale")));
        build.Write($"{Folder}{Name}_glass.bin", MeshPack.Encode([.. Slices.DistinctBy(slice => slice.Body).Select(Glass)]));
    }

    private Vector3[] Corners(SectionRecipe slice, float share) =>
    [
        .. from x in (int[])[-1, 1]
           from y in (int[])[-1, 1]
           let pixel = (new Vector2(x, y) * share + Vector2.One) * SectionPlane.Side / 2
           select Vector3.Transform(slice.Plane.ToWorld(new Vector3(pixel, 0)), ToScene(slice)) * Scale,
    ];

    private Mesh Glass(SectionRecipe slice)
    {
        const float Side = SectionPlane.Side;
        float[] depths = [.. Slices.Select(each => slice.Plane.ToPixels(each.Plane.Centre).Z)];
        (float near, float far) = IsStack
            ? (depths.Min() - GlassBeyond * Side, depths.Max() + GlassBeyond * Side)
            : (Slab.Thickness, GlassBehind * Side);

        // Down the midline the far half of the body turns its inside to the viewer, and beside the slab only shreds of it would show.
        // Below an upright slab they would be those of shoulders and chest.
        string plane = slice.Plane.Orientation.Name;
        float beside = plane == "sagittal" ? 0 : GlassBeside * Side, below = plane == "axial" ? beside : 0;
        var kept = new Bounds(new Vector3(-beside, -beside, near), new Vector3(Side + beside, Side + below, far));
        Matrix4x4 toScene = ToScene(slice);
        var numbers = new OrderedDictionary<Vertex, int>();
        var triangles = new List<int>();
        foreach (Mesh region in slice.Body.Skin)
        {
            var points = Array.ConvertAll(region.Vertices.ToArray(), vertex =>
                new Vertex(slice.Plane.ToPixels(vertex.Position), vertex.Normal));
            foreach (int[] face in region.Triangles.ToArray().Chunk(3))
            {
                int[] rim = [.. Within(kept, Array.ConvertAll(face, corner => points[corner])).Select(point =>
                {
                    numbers.TryAdd(point, numbers.Count);
                    return numbers[point];
                })];
                for (int i = 2; i < rim.Length; i++)
                    triangles.AddRange([rim[0], rim[i - 1], rim[i]]);
            }
        }
        return new Mesh(slice.Body.Sex, [.. numbers.Keys.Select(point => new Vertex(
            Vector3.Transform(slice.Plane.ToWorld(point.Position), toScene),
                Vector3.TransformNormal(point.Normal, toScene)))],
            [.. triangles]);
    }

    /// <summary>What a box leaves of a polygon, side by side (Sutherland–Hodgman).</summary>
    private static Vertex[] Within(Bounds box, Vertex[] polygon)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            polygon = Above(axis, 1, box.Min[axis], polygon);
            polygon = Above(axis, -1, -box.Max[axis], polygon);
        }
        return polygon;
    }

    private static Vertex[] Above(int axis, int side, float floor, Vertex[] polygon)
    {
        float Height(Vertex point) => point.Position[axis] * side - floor;
        return [.. polygon.SelectMany((end, i) =>
        {
            Vertex start = polygon[(i + polygon.Length - 1) % polygon.Length];
            (float from, float to) = (Height(start), Height(end));
            float share = from / (from - to);
            Vertex[] kept = to >= 0 ? [end] : [];
            return from >= 0 == to >= 0 ? kept
                : [new(Vector3.Lerp(start.Position, end.Position, share), Vector3.Lerp(start.Normal, end.Normal, share)), .. kept];
        })];
    }
}
