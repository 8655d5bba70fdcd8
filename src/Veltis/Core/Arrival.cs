namespace Veltis.Core;

/// <summary>Who has started the program.</summary>
public static class Arrival
{
    static Arrival() => World.OnReset(() => AsUser = IsGreeting = false);

    /// <summary>False for the driver, the tests and the photographer: nothing greets them, and they begin on the skeleton.</summary>
    public static bool AsUser { get; set; }

    /// <summary>
    /// Set by whatever greets the user first. Links, the last session and the question about it wait until it is cleared.
    /// </summary>
    public static bool IsGreeting { get; set; }
}
