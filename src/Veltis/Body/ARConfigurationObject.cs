namespace Veltis.Body;

/// <summary>How a scene would stand in a room. The points are the world's, the scale is metres for one of its units.</summary>
/// <param name="CameraStart">From where it is first seen.</param>
/// <param name="Bottom">What stands on the surface.</param>
public sealed record ARPlacement(Vector3 CameraStart, Vector3 Bottom, float Scale)
{
    public const float LifeSize = 1.719f / 6.4f;

    public static readonly ARPlacement Body = new(new(0, 2.4f, -9), new(0, -3.2f, 0), LifeSize);

    /// <summary>For whatever fills a box: seen from the front, and so many metres along its longest side.</summary>
    public static ARPlacement Around(Bounds box, float metres)
    {
        float longest = MathF.Max(box.Size.X, MathF.Max(box.Size.Y, box.Size.Z));
        return longest > 0 ? new(box.Center - Vector3.UnitZ * (2 * longest), box.Center with { Y = box.Min.Y }, metres / longest) : Body;
    }
}

/// <summary>A shadow on the surface: its width and depth, and its place from the bottom point, in the world's units.</summary>
public sealed record ARDropShadow(Vector2 Size, Vector3 Offset = default);

/// <summary>The placement of a scene, which a view may override. The body scene must have one.</summary>
public sealed class ARConfigurationObject : Component
{
    public const string ObjectName = "ARConfig";

    private ARPlacement? overriding;
    private ARDropShadow? overrideDropShadow;

    /// <summary>Raised when a scene with such a mark has come in.</summary>
    public static Signal<ARConfigurationObject> Appeared { get; } = new();

    public bool isMainBody { get; init; }
    public ARPlacement Desired { get; init; } = ARPlacement.Body;
    public ARDropShadow? dropShadow { get; init; } = new(new(2.2f, 1.6f));

    public bool overrideValues => overriding != null;

    private ARPlacement Placement => overriding ?? Desired;

    public Vector3 GetScale() => new(Placement.Scale);

    public Vector3 GetCameraStart() => Placement.CameraStart;

    public Vector3 GetBottomCenter() => Placement.Bottom;

    /// <summary>Level, from the camera's start to the bottom point; from the front where one lies above the other.</summary>
    public Vector3 GetNormalizedLookAtVector() =>
        (Placement.Bottom - Placement.CameraStart) with { Y = 0 } is var way && way.Length() > 1e-6f
        ? Vector3.Normalize(way)
        : Vector3.UnitZ;

    public void OverrideValues(ARPlacement placement, ARDropShadow? shadow) => (overriding, overrideDropShadow) = (placement, shadow);

    public void RestoreDefaultValues() => (overriding, overrideDropShadow) = (null, null);

    public void AddDropShadow(ARDropShadow shadow) => overrideDropShadow = shadow;

    /// <param name="ownFits">The view shows the scene whole and upright.</param>
    public ARDropShadow? GetDropShadow(bool ownFits) => ownFits || !isMainBody ? dropShadow : overrideDropShadow;

    protected override void Begin() => Appeared.Raise(this);
}
