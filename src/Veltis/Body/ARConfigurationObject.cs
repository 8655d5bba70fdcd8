namespace Veltis.Body;

/// <summary>Marks how a scene would stand in a room. The body scene must have one.</summary>
public sealed class ARConfigurationObject : Component
{
    public const string ObjectName = "ARConfig";

    public bool isMainBody { get; init; }

    protected override void Begin()
    {
        if (isMainBody) ARModeController.instance?.SetFullBodyConfig(this);
    }
}
