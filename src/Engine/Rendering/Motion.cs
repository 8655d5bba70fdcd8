namespace Engine.Rendering;

/// <summary>How an object stands at one moment of a <see cref="Motion"/>, measured from where it was modelled.</summary>
/// <param name="Turn">The axis, as long as the angle in degrees.</param>
/// <param name="Pivot">The point that it turns about.</param>
/// <param name="Pose">Of its renderer's deformation.</param>
/// <param name="Eased">Whether the way to this key begins and ends slowly.</param>
public readonly record struct MotionKey(float Seconds, Vector3 Move, Vector3 Turn = default, Vector3 Pivot = default,
    int Pose = 0, bool Eased = false);

/// <summary>The prepared movements of a model's objects. It has no clock: whoever plays it says which moment to show.</summary>
public sealed class Motion : Component
{
    private readonly List<(SceneObject Target, MotionKey[] Keys)> tracks = [];

    /// <summary>In seconds, to the last key.</summary>
    public float Length { get; private set; }

    /// <summary>Before its first key and after its last, the object stands as that key has it.</summary>
    public void AddTrack(SceneObject target, IEnumerable<MotionKey> keys)
    {
        MotionKey[] inOrder = [.. keys.OrderBy(key => key.Seconds)];
        Length = MathF.Max(Length, inOrder[^1].Seconds);
        tracks.Add((target, inOrder));
    }

    public void Show(float seconds)
    {
        foreach ((SceneObject target, MotionKey[] keys) in tracks)
        {
            int next = 0;
            while (next < keys.Length - 1 && keys[next].Seconds < seconds)
                next++;
            Place(target, keys[Math.Max(0, next - 1)], keys[next], seconds);
        }
    }

    // Whoever still refers to the root must not keep the meshes in memory.
    protected override void Removed() => tracks.Clear();

    private static void Place(SceneObject target, in MotionKey from, in MotionKey to, float seconds)
    {
        float span = to.Seconds - from.Seconds;
        float share = span > 0 ? Math.Clamp((seconds - from.Seconds) / span, 0, 1) : 1;
        if (to.Eased)
            share *= share * (3 - 2 * share);

        Vector3 turn = Vector3.Lerp(from.Turn, to.Turn, share), pivot = Vector3.Lerp(from.Pivot, to.Pivot, share);
        float degrees = turn.Length();
        Quaternion rotation = degrees > 0
            ? Quaternion.CreateFromAxisAngle(turn / degrees, float.DegreesToRadians(degrees))
            : Quaternion.Identity;
        target.LocalRotation = rotation;
        target.LocalPosition = Vector3.Lerp(from.Move, to.Move, share) + pivot - Vector3.Transform(pivot, rotation);
        if (target.Get<Renderer>() is { Deformation: not null } renderer)
            renderer.Pose = new Pose(from.Pose, to.Pose, share);
    }
}
