namespace Authoring.Body.Geometry;

/// <summary>Where the pieces of one structure run into each other, as a branch does into its trunk, what lies inside is never seen.</summary>
public static class Overlaps
{
    /// <summary>In millimetres below a surface: from where a point counts as buried, and how far that is looked for.</summary>
    private const float Shallowest = 0.02f, Deepest = 15;

    public static Surface Trim(Surface surface)
    {
        List<Surface> pieces = surface.Pieces();

        // Only a closed piece tells its inside, and the wall of a cavity lies within another piece and is seen all the same.
        if (pieces.Count == 1 || !pieces.TrueForAll(IsSolid))
            return surface;
        var solids = pieces.ConvertAll(piece => (Piece: piece, Extent: piece.Extent(), Tree: new RayTree(piece)));
        return Surface.Join(solids.Select(own =>
        {
            RayTree[] others = [.. solids.Where(other => other.Piece != own.Piece && other.Extent.Overlaps(own.Extent)).Select(other => other.Tree)];
            return own.Piece.Subset(own.Piece.Triangles.Where(triangle => !others.Any(other => Holds(other, new Facet(own.Piece, triangle)))));
        }));
    }

    private static bool IsSolid(Surface piece)
    {
        HashSet<(int From, int To)> edges = [.. piece.Triangles.SelectMany(t => new[] { (t.A, t.B), (t.B, t.C), (t.C, t.A) })];
        return edges.All(edge => edges.Contains((edge.To, edge.From))) && piece.Volume() > 0;
    }

    private static bool Holds(RayTree solid, Facet facet)
    {
        foreach (Vector2 shares in (ReadOnlySpan<Vector2>)[new(0, 0), new(1, 0), new(0, 1), new(0.5f, 0), new(0, 0.5f), new(0.5f, 0.5f)])
            if (solid.Nearest(facet.At(shares), Deepest) is not { Height: < -Shallowest })
                return false;
        return true;
    }
}
