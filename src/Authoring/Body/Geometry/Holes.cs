namespace Authoring.Body.Geometry;

/// <summary>
/// A section can only be filled where a surface tells its inside. Slits open where an edge was halved on one side of a crease or a
/// muscle's underside has fewer columns than its belly, and holes where a buried end was trimmed or a ring does not meet itself.
/// </summary>
public static class Holes
{
    /// <summary>The edges that no triangle runs back along. Points in one place count as one, and go by the first of them.</summary>
    public static List<(int From, int To)> Rims(Surface surface)
    {
        int[] siteOf = surface.Sites();
        var surplus = new Dictionary<(int Low, int High), int>();
        foreach (Triangle triangle in surface.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                int from = siteOf[triangle[corner]], to = siteOf[triangle[(corner + 1) % 3]];
                (int, int) edge = (Math.Min(from, to), Math.Max(from, to));
                surplus[edge] = surplus.GetValueOrDefault(edge) + Math.Sign(to - from);
            }
        }
        return [.. surplus.SelectMany(edge => Enumerable.Repeat(edge.Value > 0 ? edge.Key : (edge.Key.High, edge.Key.Low), Math.Abs(edge.Value)))];
    }

    /// <summary>The points around the only hole of a surface, in the order of its edges; null if it has none or several, or one that touches itself.</summary>
    public static int[]? LoopOf(Surface surface)
    {
        var onward = Rims(surface).ToLookup(edge => edge.From, edge => edge.To);
        if (onward.Count == 0 || onward.Any(ways => ways.Count() > 1))
            return null;
        List<int> loop = [onward.First().Key];
        for (int next = onward[loop[0]].First(); next != loop[0] && loop.Count <= onward.Count; next = onward[next].FirstOrDefault(loop[0]))
            loop.Add(next);
        return loop.Count == onward.Count ? [.. loop] : null;
    }

    /// <summary>Adds the triangles that close a surface, and returns it.</summary>
    public static Surface Close(Surface surface)
    {
        var onward = Rims(surface).GroupBy(edge => edge.To).ToDictionary(edges => edges.Key, edges => new Stack<int>(edges.Select(edge => edge.From)));
        foreach ((int start, Stack<int> ways) in onward)
        {
            // As many rim edges arrive at a point as leave it, so every walk comes back.
            while (ways.Count > 0)
            {
                List<int> loop = [start];
                for (int next = ways.Pop(); next != start; next = onward[next].Pop())
                    loop.Add(next);
                Fill(surface, loop);
            }
        }
        return surface;
    }

    /// <summary>Ear clipping, the shortest cut first, which zips a slit shut along its length.</summary>
    private static void Fill(Surface surface, List<int> loop)
    {
        Triangle Ear(int i) => new(loop[(i + loop.Count - 1) % loop.Count], loop[i], loop[(i + 1) % loop.Count]);
        while (loop.Count > 2)
        {
            int tip = Enumerable.Range(0, loop.Count).MinBy(i => Vector3.DistanceSquared(surface.At(Ear(i).A), surface.At(Ear(i).C)));
            if (Ear(tip) is var ear && ear.A != ear.C)
                surface.Triangles.Add(ear);
            loop.RemoveAt(tip);
        }
    }
}
