namespace Authoring.Body;

/// <summary>
/// From the tables' frame (millimetres, right-handed, z up, the front toward -y) to the world's (left-handed, y up, the front
/// toward -z), in which the body stands 6.4 units tall around the origin.
/// </summary>
public static class WorldFrame
{
    public const float UnitsPerMillimetre = 6.4f / 1719;

    private static readonly Vector3 BodyCentre = new(0, -105, 783.5f);

    public static Vector3 ToWorld(Vector3 place) => Turn(place - BodyCentre) * UnitsPerMillimetre;

    public static Mesh ToMesh(Shape shape, FibrePlan? fibres = null) => ToMesh(shape.Part.Id, shape.Surface, null, fibres?.Unrolled);

    /// <summary>
    /// <paramref name="uvOf"/> gives the place of a point, by its number, on the mesh's map; <paramref name="unrolled"/> the place
    /// at which its detail is read.
    /// </summary>
    public static Mesh ToMesh(string name, Surface surface, Func<int, Vector2>? uvOf = null, Func<Vector3, Vector3, Vector3>? unrolled = null)
    {
        Vertex[] vertices = [.. surface.Points.Select((point, i) =>
            new Vertex(ToWorld(point.Position), Turn(point.Normal))
            {
                Occlusion = 1 - point.Shadow,
                IsCut = point.IsCut,
                Grain = Turn(point.Fibre),
                Detail = unrolled is null ? null : Turn(unrolled(point.Position, point.Normal)) * UnitsPerMillimetre,
                Blend = point.Tendon,
                Paint = new Color(point.Paint),
                Uv = uvOf?.Invoke(i) ?? default,
            })];

        // Swapping two axes mirrors space, so the triangles are turned over with it.
        return new Mesh(name, vertices, [.. surface.Triangles.SelectMany(t => new[] { t.A, t.C, t.B })]);
    }

    /// <summary>Of a pose only the places and normals are read.</summary>
    public static Vertex[] ToPose(Surface surface) =>
        [.. surface.Points.Select(point => new Vertex(ToWorld(point.Position), Turn(point.Normal.Unit())))];

    /// <summary>A direction of the tables as one of the world.</summary>
    public static Vector3 Turn(Vector3 vector) => new(vector.X, vector.Z, vector.Y);
}
