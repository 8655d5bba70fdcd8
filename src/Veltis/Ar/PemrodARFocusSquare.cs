/*
 * Casts a ray from the device along its view in each step and shows one of two square rings: a
 * large one lying on the nearest surface hit, or a small one half a metre before the lens. Step
 * does nothing until both the focus square and scanning are switched on. The time of the last hit
 * decides the state, so the large ring holds its last place for a while after the ray leaves the
 * surface.
 */
namespace Veltis.Ar;

public enum FocusState { Initializing, Finding, Found }

/// <summary>
/// Marks where the body would stand: on the surface that the middle of the picture meets, and before the lens until then.
/// </summary>
public sealed class PemrodARFocusSquare(ARModeController mode) : Component
{
    /// <summary>In metres.</summary>
    private const float maxRayDistance = 30, findingSquareDist = 0.5f;

    /// <summary>Seconds for which the mark stays on a surface that the device has turned away from.</summary>
    private const float focusSquareLingerTimeLimit = 4;

    private bool focusSquareActive, scanningActive;
    /// <summary>
    /// Negative infinity makes the time since the last hit infinite, so without a hit the state is
    /// Finding.
    /// </summary>
    private double lastPlaneHitTime = double.NegativeInfinity;

    public SceneObject findingSquare { get; private set; } = null!;
    public SceneObject foundSquare { get; private set; } = null!;

    public FocusState SquareState
    {
        get;
        set
        {
            // Both squares must exist by now, so Wake creates them before its first call that
            // leads here.
            field = value;
            foundSquare.SetActive(value == FocusState.Found);
            findingSquare.SetActive(value != FocusState.Found);
        }
    }

    public void ActivateFocusSquare(bool newValue)
    {
        focusSquareActive = newValue;
        if (newValue) return;
        (SquareState, lastPlaneHitTime) = (FocusState.Initializing, double.NegativeInfinity);
        // Setting Initializing has just shown this square, so it is hidden again.
        findingSquare.SetActive(false);
    }

    public void ActivateScanning(bool newValue) => Log.Message("ActivateScanning: " + (scanningActive = newValue));

    public bool IsTargetingFoundPlane() => SquareState == FocusState.Found;

    /// <summary>In the room.</summary>
    public Vector3 GetFocusSquarePosition() => foundSquare.LocalPosition;

    protected override void Wake()
    {
        findingSquare = ARShapes.AddTo(Object, "Finding", ARShapes.Ring(hole: 0.9f, sides: 4), metres: 0.1f).Object;
        foundSquare = ARShapes.AddTo(Object, "Found", ARShapes.Ring(hole: 0.8f, sides: 4), metres: 0.4f).Object;
        ActivateFocusSquare(false);
    }

    protected override void Step()
    {
        if (!focusSquareActive || !scanningActive) return;
        var device = mode.arCamera!.Device;
        Vector3 forward = Vector3.Transform(Vector3.UnitZ, device.Rotation);
        if (DistanceToSurface(device.Position, forward) is < maxRayDistance and var distance)
        {
            (foundSquare.LocalPosition, lastPlaneHitTime) = (device.Position + forward * distance, Clock.Time);
            // Takes only the heading of the view, so the ring stays level however the device is
            // tilted.
            foundSquare.LocalEuler = new(0, Angles.Towards(forward).Y + 45, 0);
        }
        findingSquare.LocalPosition = device.Position + forward * findingSquareDist;
        // Applied from the right: the level ring turns within its own plane, is tipped upright,
        // then follows the device.
        findingSquare.LocalRotation = device.Rotation * Angles.FromEuler(-90, 0, 0) * Angles.FromEuler(0, 45, 0);
        // After a hit at 10 s the state is still Found at 13.9 s, and Finding from 14 s.
        SquareState = Clock.Time - lastPlaneHitTime < focusSquareLingerTimeLimit ? FocusState.Found : FocusState.Finding;
    }

    /// <summary>
    /// Misses count as maxRayDistance, which the strict comparison in Step rejects.
    /// </summary>
    private float DistanceToSurface(Vector3 from, Vector3 forward) => mode.Runtime.Surfaces.Select(surface =>
    {
        // From a height of 1.5 to a surface at 0, with forward.Y at -0.5, this is 3. A level view
        // divides by zero, and the result fails the tests below.
        float distance = (surface.Center.Y - from.Y) / forward.Y;
        Vector3 aside = Vector3.Abs(from + forward * distance - surface.Center);
        return distance > 0 && aside.X <= surface.Size.X / 2 && aside.Z <= surface.Size.Y / 2 ? distance : maxRayDistance;
    }).DefaultIfEmpty(maxRayDistance).Min();
}
