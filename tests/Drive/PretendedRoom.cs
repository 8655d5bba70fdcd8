namespace Drive;

/// <summary>
/// An AR runtime with a floor and a light, for tests and journeys: "call PretendedRoom.Enter", then "call PretendedRoom.ShowFloor".
/// </summary>
public sealed class PretendedRoom : IARRuntime
{
    /// <summary>Held at the height of the chest, and tilted to the floor some steps ahead.</summary>
    public static readonly ARDevicePose Held = new(new(0.3f, 1.3f, -1), Angles.FromEuler(22, 30, 0), FieldOfView: 65);

    public static PretendedRoom? instance => ARModeController.instance?.Runtime as PretendedRoom;

    public bool IsSupported => true;
    public bool IsRunning { get; set; }
    public ARDevicePose? Device { get; set; } = Held;
    public IReadOnlyList<ARSurface> Surfaces { get; set; } = [];
    public IReadOnlyList<Vector3> Points { get; } = [.. Enumerable.Range(0, 60).Select(i => new Vector3(i * 0.37f % 3, 0, i * 0.61f % 3))];
    public float Light { get; set; } = 1;

    public static PretendedRoom Enter() => (PretendedRoom)(ARModeController.Required.Runtime = new PretendedRoom());

    public void ShowFloor() => Surfaces = [new("floor", new(1.5f, 0, 1.5f), new(4, 4))];
}
