namespace Veltis.Core;

/// <summary>The reasons for which gestures must leave the model alone.</summary>
public enum InputBlock
{
    LoadingScreen,
    CameraAnimation,

    /// <summary>Open, or on its way in or out.</summary>
    MainMenu,
    Textbox,
    Drawing,
    StoreScreen,
    Slideshow,
}

/// <summary>What keeps input from the model now. A reason that has not registered blocks nothing.</summary>
public static class InputBlocks
{
    private static readonly Entry?[] entries = new Entry?[Enum.GetValues<InputBlock>().Length];

    /// <summary>Holds for as long as <paramref name="owner"/> lives.</summary>
    public static void Register(InputBlock reason, Component owner, Func<bool> holds) => entries[(int)reason] = new(owner, holds);

    public static bool Holds(InputBlock reason) => entries[(int)reason] is { } entry && entry.Owner.Alive() && entry.Holds();

    public static bool AnyHolds(InputBlock? except = null)
    {
        for (InputBlock reason = 0; (int)reason < entries.Length; reason++)
        {
            if (reason != except && Holds(reason)) return true;
        }
        return false;
    }

    private sealed record Entry(Component Owner, Func<bool> Holds);
}
