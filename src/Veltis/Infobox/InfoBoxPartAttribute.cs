namespace Veltis.Infobox;

/// <summary>
/// Marks an <see cref="InfoBoxSection{T}"/> that the box stacks, from the top down by <see cref="PartAttribute.Order"/>.
/// </summary>
/// <param name="name">Of the section's object.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class InfoBoxPartAttribute(string name) : KeyedPartAttribute(name)
{
    /// <summary>The places of the standard sections. A feature's own goes between them.</summary>
    public const int Header = 0, Names = 100, MainButtons = 200, Definitions = 300, Foot = 400;

    /// <summary>It has its desired height while the <see cref="InfoBoxState"/> names it, and else none. All others size themselves.</summary>
    public bool SizedByMode { get; init; }
}
