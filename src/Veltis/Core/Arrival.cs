namespace Veltis.Core;

/// <summary>Who has started the program.</summary>
public static class Arrival
{
    static Arrival() => World.OnReset(() => AsUser = false);

    /// <summary>False for the driver, the tests and the photographer: nothing greets them, and they begin on the skeleton.</summary>
    public static bool AsUser { get; set; }
}
