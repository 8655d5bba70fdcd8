namespace Veltis.Startup;

/// <summary>Sets how many frames a second the program runs at most. Keys and the joystick move the body by so much a frame.</summary>
[MainScenePart]
public sealed class FrameRateCapper : Component
{
    public int targetFrameRate { get; set; } = 60;

    /// <summary>Set to have a changed rate applied in the next frame.</summary>
    public bool updateFrameRate { get; set; }

    protected override void Wake() => Apply();

    protected override void Step()
    {
        if (updateFrameRate) Apply();
    }

    private void Apply() => (Host.TargetFrameRate, updateFrameRate) = (targetFrameRate, false);
}
