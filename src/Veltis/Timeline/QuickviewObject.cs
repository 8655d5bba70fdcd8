namespace Veltis.Timeline;

/// <summary>A view that ships with the program.</summary>
public record QuickviewObject(string timeline, string id, string name)
{
    /// <summary>The extra scene that it needs; "" for the body.</summary>
    public string scene { get; init; } = "";

    /// <summary>"male", "female", or "" for either.</summary>
    public string gender { get; init; } = "";

    public float originalSize { get; init; }
}
