namespace Authoring.Models;

/// <summary>
/// The work "closed_room" of a model: a hollow between bones. Seen through an opening it is dark, until one of them is taken away.
/// </summary>
public sealed class ClosedRoom(SculptTable works)
{
    private const string Work = "closed_room";

    /// <summary>In millimetres: how deep the grooves in the walls are.</summary>
    private const float DeepestGroove = 2.4f;

    /// <summary>In millimetres. What is smaller, such as an ossicle, only lies near the room.</summary>
    private const float SmallestWall = 50;

    /// <summary>What stands within the room turns this way and that; a wall is turned toward it by at least this cosine.</summary>
    private const float Facing = 0.3f;

    private static readonly Vector3 Origin = WorldFrame.ToWorld(default);

    private readonly Form? room = works.Has(Work) ? works[Work] : null;

    /// <summary>The mesh with those vertices marked that lie on the inside.</summary>
    public Mesh Mark(Mesh mesh, BodyPart part) =>
        IsWall(part) && mesh.Bounds.Size.Length() > SmallestWall * WorldFrame.UnitsPerMillimetre && Array.Exists(mesh.Vertices.ToArray(), IsInside)
            ? mesh.AsWall(IsInside)
            : mesh;

    /// <summary>The same for an entry of a <see cref="MeshPack"/>.</summary>
    public byte[] Mark(byte[] entry, BodyPart part) =>
        IsWall(part) ? MeshPack.Entry(Mark(MeshPack.Decode(MeshPack.Join([entry]))!.Values.Single(), part)) : entry;

    private bool IsWall(BodyPart part) => room is not null && part.Tissue == "bone" && works.Has(part.OriginalId);

    private bool IsInside(PackedVertex vertex)
    {
        Vector3 place = WorldFrame.Turn((vertex.Position - Origin) / WorldFrame.UnitsPerMillimetre);
        if (room!.Clearance(place) > DeepestGroove)
            return false;
        float outside = room.Distance(place);
        return outside < 0 || outside < DeepestGroove && Vector3.Dot(room.Slope(place), WorldFrame.Turn(vertex.Normal)) < -Facing;
    }
}
