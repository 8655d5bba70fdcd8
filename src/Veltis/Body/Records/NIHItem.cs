namespace Veltis.Body;

/// <summary>A line of a structure's disease list.</summary>
/// <param name="all">The disease holds for everything below the structure too.</param>
/// <param name="sort">The place in the list; 0 or less goes by name.</param>
public sealed record NIHItem(string id, string explanation, string disease, string gender, bool all, int sort);

public sealed class NIHItemComparer : IComparer<NIHItem>
{
    public int Compare(NIHItem? a, NIHItem? b) =>
        a is { sort: > 0 } && b is { sort: > 0 } ? a.sort.CompareTo(b.sort) : StringComparer.CurrentCulture.Compare(a?.disease, b?.disease);

    /// <summary>By insertion: numbered rows among unnumbered ones have no consistent order, which the library's sort relies on.</summary>
    public List<NIHItem> Sorted(IEnumerable<NIHItem> items)
    {
        var sorted = new List<NIHItem>();
        foreach (var item in items) sorted.Insert(sorted.FindLastIndex(earlier => Compare(earlier, item) <= 0) + 1, item);
        return sorted;
    }
}
