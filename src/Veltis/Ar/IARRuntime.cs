namespace Veltis.Ar;

/// <summary>Where the device is held, and how much its camera sees from bottom to top, in degrees.</summary>
public readonly record struct ARDevicePose(Vector3 Position, Quaternion Rotation, float FieldOfView);

/// <summary>A level rectangle that something can stand on. Its size runs along x and z.</summary>
public readonly record struct ARSurface(string ID, Vector3 Center, Vector2 Size);

/// <summary>What augmented reality needs of a platform. Places are the room's: metres, y up, left-handed as the world is.</summary>
public interface IARRuntime
{
    bool IsSupported { get; }

    /// <summary>Set while the program wants the camera to run.</summary>
    bool IsRunning { get; set; }

    /// <summary>Null until the device knows where it is.</summary>
    ARDevicePose? Device { get; }

    IReadOnlyList<ARSurface> Surfaces { get; }

    /// <summary>Points that it has recognised on its way to a surface.</summary>
    IReadOnlyList<Vector3> Points { get; }

    /// <summary>From 0 in the dark to 1 in full light.</summary>
    float Light { get; }
}

/// <summary>The runtime of every platform that the program runs on today.</summary>
public sealed class NoARRuntime : IARRuntime
{
    public bool IsSupported => false;
    public bool IsRunning { get; set; }
    public ARDevicePose? Device => null;
    public IReadOnlyList<ARSurface> Surfaces => [];
    public IReadOnlyList<Vector3> Points => [];
    public float Light => 1;
}
