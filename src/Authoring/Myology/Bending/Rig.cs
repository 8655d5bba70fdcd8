using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Authoring.Myology;

/// <summary>A turn about the origin and then a shift: where something rigid is, measured from where it was modelled.</summary>
internal readonly record struct Placement(Quaternion Turn, Vector3 Shift)
{
    public static readonly Placement Still = new(Quaternion.Identity, default);

    /// <summary>The axis, as long as the angle. It grows on past half a turn.</summary>
    public Vector3 Degrees => new Vector3(Turn.X, Turn.Y, Turn.Z) is var axis && axis.Length() > 1e-6f
        ? axis.Unit() * float.RadiansToDegrees(2 * MathF.Atan2(axis.Length(), Turn.W))
        : default;

    public Placement Inverse => new(Quaternion.Conjugate(Turn), -Vector3.Transform(Shift, Quaternion.Conjugate(Turn)));

    /// <summary>Dual quaternion blending, which keeps the distance from a joint's axis.</summary>
    public static Placement Mix(ReadOnlySpan<Placement> placements, ReadOnlySpan<float> weights)
    {
        Quaternion real = default, dual = default;
        for (int i = 0; i < weights.Length; i++)
        {
            real += placements[i].Turn * weights[i];
            dual += new Quaternion(placements[i].Shift, 0) * placements[i].Turn * weights[i];
        }
        Quaternion shift = dual * Quaternion.Conjugate(real) * (1 / real.LengthSquared());
        return new Placement(Quaternion.Normalize(real), new Vector3(shift.X, shift.Y, shift.Z));
    }

    public Vector3 Of(Vector3 point) => Vector3.Transform(point, Turn) + Shift;

    public Placement After(Placement first) => new(Turn * first.Turn, Of(first.Shift));
}

/// <summary>Bones that move as one.</summary>
/// <param name="Guides">Whether what lies near them tends to go along.</param>
/// <param name="Grip">Centre and radius of a ball within which the flesh itself moves with them.</param>
internal sealed record Frame(Mesh[] Bones, bool Guides, Vector4? Grip);

/// <summary>A stroke of a footprint or a sling, and the number of its frame; none for one on soft tissue.</summary>
internal sealed record Hold(Dab[] Dabs, int? Frame)
{
    /// <summary>Fascia holds flesh to its bone, but lets it slide along its fibres.</summary>
    public bool Slides { get; init; }

    /// <summary>What lies between flesh and bone is not shown, so no gap may show where it would be.</summary>
    public bool Sinks { get; init; }

    /// <summary>A muscle hangs from its origin, but its insertion may wind round the bone.</summary>
    public bool Swivels { get; init; }
}

/// <param name="Frames">Where each frame is.</param>
/// <param name="Effort">How hard the muscles work, 0 to 1.</param>
/// <param name="Departure">How far it is from the modelled posture, 0 to 1.</param>
/// <param name="Pose">Its number among those that ship; none on the way to the first.</param>
internal sealed record Posture(Placement[] Frames, float Effort, float Departure, int? Pose);

/// <summary>Meshes that are bent as one, and all that acts on them.</summary>
/// <param name="Course">None for what is no working muscle, and only goes along.</param>
internal sealed record Rig(Mesh[] Meshes, Course? Course, Frame[] Frames, Hold[] Holds, Posture[] Way)
{
    /// <summary>Changes whenever the result would.</summary>
    public string Key
    {
        get
        {
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
            foreach (Mesh mesh in Meshes.Concat(Frames.SelectMany(frame => frame.Bones)))
                hash.AppendData(MemoryMarshal.AsBytes(mesh.Vertices));
            foreach (Posture posture in Way)
                hash.AppendData(MemoryMarshal.AsBytes<Placement>(posture.Frames));
            return string.Join(' ', [
                Convert.ToHexString(hash.GetHashAndReset()), Course, .. Meshes.Select(mesh => mesh.Name),
                .. Frames.Select(frame => (frame.Bones.Length, frame.Guides, frame.Grip)),
                .. Holds.Select(hold => (hold.Frame, hold.Slides, hold.Sinks, hold.Swivels, string.Concat(hold.Dabs))),
                .. Way.Select(posture => (posture.Effort, posture.Departure, posture.Pose)),
            ]);
        }
    }
}
