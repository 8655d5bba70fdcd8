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

    public static Mesh ToMesh(Shape shape)
    {
        Vertex[] vertices = [.. shape.Surface.Points.Select(point =>
            new Vertex(ToWorld(point.Position), Turn(point.Normal))
            {
                Occlusion = 1 - point.Shadow,
                Grain = Turn(point.Fibre),
                Blend = point.Tendon,
                Paint = new Color(point.Paint),
            })];

        // Swapping two axes mirrors space, so the triangles are turned over with it.
        return new Mesh(shape.Part.Id, vertices, [.. shape.Surface.Triangles.SelectMany(t => new[] { t.A, t.C, t.B })]);
    }

    private static Vector3 Turn(Vector3 vector) => new(vector.X, vector.Z, vector.Y);
}
