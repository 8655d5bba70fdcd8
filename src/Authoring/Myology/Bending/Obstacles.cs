namespace Authoring.Myology;

/// <summary>The bones round a muscle, in the posture that they were last given.</summary>
internal sealed class Obstacles(Frame[] frames)
{
    private readonly RayTree?[] trees = Array.ConvertAll(frames, frame =>
        frame.Bones.Length == 0 ? null : new RayTree(Surface.Join(frame.Bones.Select(Specimen.ToSurface))));

    private Placement[] inverses = Array.ConvertAll(frames, _ => Placement.Still);

    public int Count => trees.Length;

    public void Take(Posture posture) => inverses = Array.ConvertAll(posture.Frames, place => place.Inverse);

    /// <summary>How a point stands to the bones of one frame.</summary>
    public Footing? Under(int frame, Vector3 point, float reach) =>
        trees[frame]?.Nearest(inverses[frame].Of(point), reach) is { } footing
            ? footing with { Outward = Vector3.Transform(footing.Outward, Quaternion.Conjugate(inverses[frame].Turn)) }
            : null;

    /// <summary>The same for the bone that it lies lowest over, or deepest in.</summary>
    public Footing? Under(Vector3 point, float reach)
    {
        Footing? lowest = null;
        for (int frame = 0; frame < trees.Length; frame++)
            if (Under(frame, point, reach) is { } footing && !(footing.Height >= lowest?.Height))
                lowest = footing;
        return lowest;
    }
}
