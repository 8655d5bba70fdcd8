namespace Veltis.Timeline;

/// <summary>
/// Marks the <c>static bool Open(string id, LinkParameters link)</c> of one kind of shared content. Link and id are a stranger's text:
/// look the id up among what ships, and answer false, having changed nothing, when it is not there.
/// </summary>
/// <param name="kind">The link's parameter "d".</param>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ShareLinkTargetAttribute(string kind) : KeyedPartAttribute(kind);

/// <summary>The same for a <c>static bool Open(string id)</c> that gets the whole id of a deep link.</summary>
/// <param name="prefix">What its ids have before their first "_".</param>
[AttributeUsage(AttributeTargets.Method)]
public sealed class DeepLinkTargetAttribute(string prefix) : KeyedPartAttribute(prefix);

/// <summary>A mode whose place a share link can name.</summary>
public interface ILinkedMode : IMode
{
    /// <summary>Adds <see cref="LinkParameters.AddContent"/>, and then whatever its target needs besides.</summary>
    void Describe(LinkParameters link);
}
