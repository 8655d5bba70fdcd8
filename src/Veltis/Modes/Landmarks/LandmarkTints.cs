namespace Veltis.Modes;

/// <summary>Chooses the colours in which regions are seen, so that those that touch can be told apart: a greedy graph colouring.</summary>
internal static class LandmarkTints
{
    /// <summary>Regions are neighbours when they share one of so many cells across the whole, also on two pieces that only meet.</summary>
    private const float CellsAcross = 80;

    /// <summary>Colours farther apart than this are equally easy to tell apart; the one that was used less is then taken.</summary>
    private const float Distinct = 0.5f, CostOfReuse = 0.15f;

    /// <summary>None is near the colour of bare bone or of the selection, and none so bright that the light would cut it off.</summary>
    private static readonly Color[] Palette = Array.ConvertAll<string, Color>(
    [
        "#8F9BFF", "#7FD47A", "#FF8A84", "#F2D348", "#D68AF0", "#FF9F40", "#3FA98A", "#FF94CB",
        "#4F7FE0", "#B9E04E", "#D8505E", "#9463D6", "#4FA04A", "#D65AA8", "#C4722E",
    ], Color.Parse);

    /// <summary>By the texel of the map at which a region's faces point.</summary>
    public static Dictionary<int, Color> Of(IReadOnlyList<Mesh> meshes, Picture map)
    {
        var tints = new Dictionary<int, Color>();
        foreach (var (texel, neighbours) in Neighbours(meshes, map).OrderByDescending(region => region.Value.Count).ThenBy(r => r.Key))
        {
            Color[] beside = [.. neighbours.Where(tints.ContainsKey).Select(other => tints[other])];
            tints[texel] = Palette.MaxBy(tint => beside.Aggregate(Distinct, (least, other) =>
                MathF.Min(least, Vector3.Distance(Lit(tint), Lit(other)))) - CostOfReuse * tints.Values.Count(used => used == tint));
        }
        return tints;
    }

    /// <summary>The light makes one colour brighter and darker, so brightness tells nothing apart.</summary>
    private static Vector3 Lit(Color color) => color.Rgb / MathF.Max(color.R, MathF.Max(color.G, color.B));

    private static Dictionary<int, HashSet<int>> Neighbours(IReadOnlyList<Mesh> meshes, Picture map)
    {
        float cell = meshes.Aggregate(Bounds.Empty, (box, mesh) => box.Including(mesh.Bounds)).Size.Length() / CellsAcross;
        var inCell = new Dictionary<Vector3, HashSet<int>>();
        var neighbours = new Dictionary<int, HashSet<int>>();
        foreach (Mesh mesh in meshes)
        {
            foreach (PackedVertex vertex in mesh.Vertices)
            {
                int texel = (int)(vertex.Uv.X * map.Width);
                if (map[texel, 0].Rgb == Vector3.Zero) continue;
                if (!neighbours.ContainsKey(texel)) neighbours[texel] = [];

                // A right bone gets the colours of the left one.
                Vector3 place = Vector3.Round(vertex.Position with { X = MathF.Abs(vertex.Position.X) } / cell);
                if (!inCell.TryGetValue(place, out HashSet<int>? others)) inCell[place] = others = [];
                if (!others.Add(texel)) continue;
                foreach (int other in others.Where(other => other != texel))
                {
                    neighbours[texel].Add(other);
                    neighbours[other].Add(texel);
                }
            }
        }
        return neighbours;
    }
}
