namespace Veltis.Ui;

/// <summary>Marks a template that the canvas holds from the start, from the back to the front by <see cref="CanvasOrder"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CanvasPartAttribute : PartAttribute
{
    /// <summary><see cref="UniversalAppMaster.Tablet"/> or <see cref="UniversalAppMaster.Phone"/>; null for both layouts.</summary>
    public string? Only { get; init; }
}

public static class CanvasOrder
{
    /// <summary>What lies on the picture of the body, such as labels and notes.</summary>
    public const int Stage = 0;

    public const int InfoBox = 100, Bars = 200, Screens = 300;

    /// <summary>What has one of the <see cref="UiLayers"/> above the screens.</summary>
    public const int Overlays = 400;
}
