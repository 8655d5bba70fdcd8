namespace Veltis.Core;

/// <summary>How the settings reach augmented reality, which lies above them.</summary>
public static class Augmentation
{
    static Augmentation() => World.OnReset(() => TrySwitch = null);

    /// <summary>Switches it on or off; answers false where it is not available.</summary>
    public static Func<bool, bool>? TrySwitch { get; set; }
}
