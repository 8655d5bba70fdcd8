namespace Veltis.Core;

/// <summary>Links are made far above the bars that send them.</summary>
public static class ShareLinks
{
    static ShareLinks() => World.OnReset(() => Maker = null);

    /// <summary>Gives the link to what is on screen.</summary>
    public static Func<string>? Maker { get; set; }
}
