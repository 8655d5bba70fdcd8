/*
 * Carries a view as plain data, all of it replaceable later except the framing, with two ready
 * orders for sorting views.
 */
namespace Veltis.Timeline;

/// <summary>A view that was saved, sent in a link, or kept to come back to.</summary>
public sealed class CustomView(string name, string timeline, int creationOrder, string gender, string scene)
{
    /// <summary>
    /// Looks the culture up at each comparison, so a later change of culture counts; "apple"
    /// usually sorts before "Banana", unlike in ordinal order.
    /// </summary>
    public static Comparer<CustomView> customViewNameComparer { get; } =
        Comparer<CustomView>.Create((a, b) => StringComparer.CurrentCulture.Compare(a.name, b.name));

    /// <summary>
    /// Lowest number first; equal numbers compare as 0.
    /// </summary>
    public static Comparer<CustomView> customViewOrderComparer { get; } =
        Comparer<CustomView>.Create((a, b) => a.creationOrder.CompareTo(b.creationOrder));

    public string name { get; set; } = name;
    public string timeline { get; set; } = timeline;
    public int creationOrder { get; set; } = creationOrder;
    public string gender { get; set; } = gender;
    public string scene { get; set; } = scene;
    public Framing framing { get; init; } = Framing.None;
}
