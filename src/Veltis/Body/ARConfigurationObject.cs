namespace Veltis.Body;

/// <summary>Marks how a scene would stand in a room. The body scene must have one.</summary>
public sealed class ARConfigurationObject : Component
{
    public const string ObjectName = "ARConfig";

    public bool isMainBody { get; init; }

    /// <summary>Raised when a scene with such a mark has come in.</summary>
    public static Signal<ARConfigurationObject> Appeared { get; } = new();

    protected override void Begin() => Appeared.Raise(this);
}
