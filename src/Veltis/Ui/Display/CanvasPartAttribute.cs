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
    /// <summary>What lies on the picture of the body, such as labels.</summary>
    public const int Stage = 0;

    public const int InfoBox = 100, Bars = 200, Screens = 300;

    /// <summary>Whatever the user may write or draw on stands below this.</summary>
    public const int Notes = Bars - 10;

    /// <summary>What has one of the <see cref="UiLayers"/> above the screens.</summary>
    public const int Overlays = 400;
}
