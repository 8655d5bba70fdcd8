namespace Authoring.Body.Geometry;

/// <summary>Tells which of some numbered things hang together (a disjoint-set forest).</summary>
public sealed class Links(int count)
{
    private readonly int[] leaders = [.. Enumerable.Range(0, count)];

    /// <summary>The same number for all that hang together.</summary>
    public int PieceOf(int item)
    {
        while (leaders[item] != item)
            item = leaders[item] = leaders[leaders[item]];
        return item;
    }

    public void Join(int one, int other) => leaders[PieceOf(other)] = PieceOf(one);
}
