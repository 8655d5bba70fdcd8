namespace Authoring.Sections;

/// <summary>Finds a place for every structure's pin, and chooses those that are shown without being asked for.</summary>
public sealed class Pins
{
    /// <summary>Up to so many, the largest structures get a pin beside those that the author names.</summary>
    private const int Wanted = 20;

    /// <summary>In pixels: the room between two pins, more for those that only fill up, and the depth that is deep enough.</summary>
    private const float Apart = 36, WellApart = 70, Deep = 8, Border = 24;

    /// <summary>In pixels: what is nowhere this deep can hardly be made out, and gets a pin only if the author asks for one.</summary>
    private const float Plain = 4.5f;

    /// <summary>In pixels: a smaller piece could be anything, however large the rest of its structure is.</summary>
    private const int Speck = 48;

    private readonly IReadOnlyDictionary<string, List<int>> regions;
    private readonly float[] depth;
    private readonly Dictionary<string, int> shown = [];

    /// <param name="named">The ids of the leaves of each structure that should have a pin, the most important first.</param>
    public Pins(SectionMap map, IReadOnlyDictionary<string, List<int>> regions, IEnumerable<string[]> named)
    {
        this.regions = regions;
        var numbers = new int[Masks.Count];
        Matter fluid = map.Table["csf"];
        bool IsFurrow(int pixel) => map.Matter[pixel] == fluid && (map.Owner[pixel]?.Rule.IsCerebrum == true || map.Is(pixel, Treatment.Folia));
        foreach ((int index, List<int> pixels) in regions.Values.Index())
            pixels.ForEach(pixel => numbers[pixel] = IsFurrow(pixel) ? 0 : index + 1);
        depth = Masks.DepthIn(numbers);
        Masks.Where(IsFurrow).ForEach(pixel => depth[pixel] = 0);

        // The small ones have the least choice of place.
        string[][] present = [.. named.Select(ids => ids.Where(regions.ContainsKey).ToArray())];
        foreach (string[] ids in present.OrderBy(ids => ids.Sum(id => regions[id].Count)))
            Show(ids, Apart);

        HashSet<string> done = [.. present.SelectMany(ids => ids)];

        // Fat can't be told from the fat around it, nor one surface of a ventricle from the other.
        var others = map.Pieces.Where(piece => !piece.Rule.IsSkin && piece.Rule.Matter != map.Table["fat"]).Select(piece => piece.Cut.Leaf)
            .Where(leaf => regions.ContainsKey(leaf.Id))
            .GroupBy(leaf => leaf.Name.Split(',')[0], leaf => leaf.Id)
            .Where(ids => !ids.Any(done.Contains) && ids.Any(id => regions[id].Exists(at => depth[at] >= Plain)))
            .OrderByDescending(ids => ids.Sum(id => regions[id].Count));
        foreach (var ids in others.TakeWhile(_ => shown.Count < Wanted))
            Show(ids, WellApart);
    }

    public bool IsShown(string id) => shown.ContainsKey(id);

    /// <summary>From 0 to 1, from the bottom left.</summary>
    public Vector2 PlaceOf(string id)
    {
        Vector2 place = Masks.PlaceOf(shown.TryGetValue(id, out int pixel) ? pixel : Heart(id)) / Masks.Side;
        return place with { Y = 1 - place.Y };
    }

    /// <summary>Where it is thickest. Crumbs don't count: they may lie in a neighbour of the same make, where nobody can tell them apart.</summary>
    private int Heart(string id)
    {
        List<List<int>> pieces = Masks.Pieces(regions[id]);
        int least = pieces.Max(piece => piece.Count) / 3;
        return pieces.Where(piece => piece.Count >= least).SelectMany(piece => piece).MaxBy(at => depth[at]);
    }

    /// <summary>A pin must not be pushed to where it could mean the neighbour.</summary>
    private IEnumerable<int> Core(string id)
    {
        int[] plain = [.. Masks.Pieces([.. regions[id].Where(pixel => depth[pixel] > 0)])
            .Where(piece => piece.Count >= Speck).SelectMany(piece => piece)];
        float least = MathF.Min(Deep, 0.7f * plain.Select(pixel => depth[pixel]).DefaultIfEmpty().Max());
        return plain.Where(pixel => depth[pixel] >= least);
    }

    private void Show(IEnumerable<string> ids, float apart)
    {
        Vector2[] taken = [.. shown.Values.Select(Masks.PlaceOf)];
        (string? Id, int Pixel, float Score) best = (null, 0, 0);
        foreach (string id in ids.Where(id => !shown.ContainsKey(id)))
            foreach (int pixel in Core(id))
            {
                Vector2 place = Masks.PlaceOf(pixel);
                float room = 2 * WellApart;
                foreach (Vector2 other in taken)
                    room = MathF.Min(room, Vector2.Distance(other, place));
                float score = depth[pixel] * (1 + 0.001f * room);
                if (room >= apart && score > best.Score && place == Vector2.Clamp(place, new(Border), new(Masks.Side - Border)))
                    best = (id, pixel, score);
            }
        if (best.Id is not null)
            shown[best.Id] = best.Pixel;
    }
}
