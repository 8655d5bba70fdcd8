using System.Globalization;

namespace Engine.Rendering;

/// <summary>
/// A smooth bending of space, alike on both sides of x = 0. Whatever passes through the same warp keeps its contacts.
/// It is meant to be slight, so normals stay as they are.
/// </summary>
public sealed class Warp(IEnumerable<Warp.Squeeze> squeezes)
{
    private readonly Squeeze[] squeezes = [.. squeezes];

    /// <summary>One squeeze for each row; every cell holds x,y,z.</summary>
    public static Warp Read(Table table) => new(table.Rows.Select(row => new Squeeze(
        new Bounds(Triple(row, "core_from"), Triple(row, "core_to")), new Bounds(Triple(row, "reach_from"), Triple(row, "reach_to")),
        Triple(row, "axis_from"), Triple(row, "axis_to"), Triple(row, "scale"))));

    public static Vector3 Triple(TableRow row, string column) => row.List(column, ',') is { Length: 3 } parts
        ? new Vector3(Array.ConvertAll(parts, part => float.Parse(part, CultureInfo.InvariantCulture)))
        : throw new FormatException($"{row.Where}: {column} needs three numbers.");

    public Vector3 Of(Vector3 point) => Moved(point, squeezes);

    /// <summary>A mesh that is out of reach is answered itself.</summary>
    public Mesh Of(Mesh mesh)
    {
        Squeeze[] near = Array.FindAll(squeezes, squeeze => squeeze.Reaches(mesh.Bounds));
        if (near.Length == 0)
            return mesh;
        var vertices = new PackedVertex[mesh.Vertices.Length];
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new PackedVertex(mesh.Vertices[i], Moved(mesh.Vertices[i].Position, near));
        return new Mesh(mesh, vertices);
    }

    private static Vector3 Moved(Vector3 point, Squeeze[] squeezes)
    {
        Vector3 folded = point with { X = MathF.Abs(point.X) }, shift = default;
        foreach (Squeeze squeeze in squeezes)
            shift += squeeze.Shift(folded);
        return point + shift with { X = point.X < 0 ? -shift.X : shift.X };
    }

    /// <summary>Scales what lies in the core toward the nearest point of an axis, and fades out toward the walls of its reach.</summary>
    public sealed record Squeeze(Bounds Core, Bounds Reach, Vector3 AxisFrom, Vector3 AxisTo, Vector3 Scale)
    {
        internal bool Reaches(Bounds box) =>
            Reach.Overlaps(box) || Reach.Overlaps(new Bounds(box.Min with { X = -box.Max.X }, box.Max with { X = -box.Min.X }));

        internal Vector3 Shift(Vector3 point)
        {
            if (!Vector3.LessThanAll(Reach.Min, point) || !Vector3.LessThanAll(point, Reach.Max))
                return default;
            Vector3 inward = Vector3.Min(Vector3.One,
                Vector3.Min((point - Reach.Min) / (Core.Min - Reach.Min), (Reach.Max - point) / (Reach.Max - Core.Max)));
            Vector3 eased = inward * inward * (new Vector3(3) - 2 * inward), axis = AxisTo - AxisFrom;
            float along = axis == default ? 0 : Math.Clamp(Vector3.Dot(point - AxisFrom, axis) / axis.LengthSquared(), 0, 1);
            return (point - AxisFrom - axis * along) * (Scale - Vector3.One) * (eased.X * eased.Y * eased.Z);
        }
    }
}
