namespace Authoring.Sections;

/// <summary>Puts blood into the heart, air into the windpipe and its contents into the gut.</summary>
internal static class Hollows
{
    /// <summary>Half the width of the widest opening between two leaflets.</summary>
    private const float ValveMm = 14;

    /// <summary>In square millimetres: a wider ring of small vessels is no lumen, but an arch or a net of them.</summary>
    private const float WidestLumen = 250;

    /// <summary>
    /// A lumen belongs to its wall; what a "room" encloses belongs to nobody, and others may grow into it. Where two overlap, as those
    /// of aorta and heart do at their valve, that of the higher layer comes first.
    /// </summary>
    public static void Fill(SectionMap map)
    {
        var hollows = map.Pieces.Where(piece => piece.Rule.Lumen is not null).GroupBy(piece => (piece.Rule.Layer, piece.Organ));
        foreach (var hollow in hollows.OrderByDescending(hollow => hollow.Key.Layer))
            Fill(map, [.. hollow], [.. map.Pieces.Where(piece => piece.Organ == hollow.Key.Organ)]);
        SwallowEnds(map);
        foreach (var vessels in map.Pieces.Where(piece => piece.Rule.IsSmallVessel).GroupBy(piece => piece.Organ))
            FillEnds(map, [.. vessels]);
    }

    /// <summary>Where one vessel goes on as the next, each ends with a wall and a lumen. A slanting cut shows a half of either ring.</summary>
    private static void FillEnds(SectionMap map, Piece[] vessels)
    {
        bool[] walls = MaskOf(vessels), whole = Masks.WithoutHoles(walls);
        foreach (List<int> lumen in Masks.Pieces(Masks.Each(pixel => whole[pixel] && !vessels.Contains(map.Owner[pixel]))))
        {
            if (lumen.All(pixel => walls[pixel])) continue;
            var around = lumen.SelectMany(pixel => Enumerable.Range(0, 4).Select(side => map.Owner[Masks.Beside(pixel, side)]))
                .OfType<Piece>().Where(vessels.Contains).GroupBy(owner => owner);
            if (lumen.Count > WidestLumen * map.Pixels(1) * map.Pixels(1) || around.MaxBy(owner => owner.Count()) is not { Key: var vessel })
                continue;
            foreach (int pixel in lumen.Where(pixel => map.Owner[pixel] is not { } owner || owner.Rule.Layer < vessel.Rule.Layer))
                map.Give(pixel, vessel, vessel.Rule.Matter);
        }
    }

    /// <summary>The parts of a gut overlap where they meet. An end that only shows within the next part is no loop of its own.</summary>
    private static void SwallowEnds(SectionMap map)
    {
        foreach (Piece end in map.Pieces.Where(piece => piece.Rule.Lumen is not null))
            foreach ((List<int> pixels, Piece?[] around) in map.PartsOf(end))
                if (around.Distinct().ToArray() is [{ } next] && next.Organ == end.Organ && next.Rule == end.Rule)
                    pixels.ForEach(pixel => map.Give(pixel, next, map.Matter[pixel]));
    }

    private static void Fill(SectionMap map, Piece[] owners, Piece[] organ)
    {
        // The heart's chambers also end at its valves and veins, but a vein keeps its lumen where it reaches into the heart.
        Piece first = owners[0];
        bool[] walls = MaskOf(organ.Where(piece => piece.Rule.Layer >= first.Rule.Layer));
        bool[] whole = WithoutCutHoles(Masks.WithoutHoles(Masks.Closed(walls, map.Pixels(owners.Max(piece => piece.Rule.SpanMm)))));
        if (first.Cut.Leaf.Tissue == "heart") LeaveOutGrooves(map, whole, walls);

        // The roots of its branches, thin membranes and the lung reach into a vessel, where they would look like a tear in its wall
        // or a clot. What only a closed gap encloses may as well lie beside it.
        bool[] ringed = Masks.WithoutHoles(MaskOf(organ));
        bool Intrudes(int pixel) => map.Owner[pixel] is { } piece && piece.Rule.Layer < first.Rule.Layer
            && (piece.Cut.Leaf.Tissue == first.Cut.Leaf.Tissue || piece.Organ == first.Organ || (piece.Rule.Layer < 0 && ringed[pixel]));
        Masks.Where(pixel => whole[pixel] && Intrudes(pixel)).ForEach(map.Free);
        bool[] known = Masks.Of(map.Lumens.Where(lumen => (lumen.Organ, lumen.Rule.Layer) == (first.Organ, first.Rule.Layer))
            .SelectMany(lumen => Cut.Fill(lumen.Cut.Segments)));
        bool IsOpen(int pixel) => (whole[pixel] || known[pixel]) && map.IsFree(pixel);
        Func<int, Piece> wallAt = SectionMap.NearestOfAll(owners, IsOpen);
        foreach (int pixel in Masks.Where(IsOpen))
        {
            Piece wall = wallAt(pixel);
            if (wall.Rule.Treatment == Treatment.Room && !walls[pixel]) map.Matter[pixel] = wall.Rule.Lumen!;
            else map.Give(pixel, wall, walls[pixel] ? wall.Rule.Matter : wall.Rule.Lumen!);
        }
        if (first.Cut.Leaf.Tissue == "heart")
        {
            bool[] lumen = Masks.Each(pixel => whole[pixel] && !walls[pixel] && owners.Contains(map.Owner[pixel]));
            PartTheChambers(map, owners, lumen, ValvesOf(map, organ));
        }
        if (first.Rule is { Treatment: Treatment.Room } room)
            Masks.Where(pixel => whole[pixel] && map.Inside[pixel]).ForEach(pixel => map.Room[pixel] = room.Lumen!);
    }

    /// <summary>Also fills those that the picture's edge cuts off. What lies around an organ reaches more than one edge.</summary>
    private static bool[] WithoutCutHoles(bool[] mask)
    {
        static int EdgesOf(List<int> piece) => Enumerable.Range(0, 4).Count(side => piece.Exists(pixel => Masks.Beside(pixel, side) == pixel));
        bool[] holes = Masks.Of(Masks.Pieces(Masks.Inverse(mask)).Where(piece => EdgesOf(piece) == 1).SelectMany(piece => piece));
        return Masks.Each(pixel => mask[pixel] || holes[pixel]);
    }

    /// <summary>The chambers also ring room outside them all, as at the aortic root. Only there do coronary arteries run.</summary>
    private static void LeaveOutGrooves(SectionMap map, bool[] whole, bool[] walls)
    {
        bool IsSmallArtery(int pixel) => map.Owner[pixel] is { Cut.Leaf.Tissue: "artery", Rule.Lumen: null };
        foreach (List<int> room in Masks.Pieces(Masks.Each(pixel => whole[pixel] && !walls[pixel])).Where(room => room.Any(IsSmallArtery)))
            room.ForEach(pixel => whole[pixel] = false);
    }

    /// <summary>
    /// The nearest wall may be that of the next chamber, or beyond the septum. But what hangs together holds one kind of blood, and
    /// what lies between valves is one chamber.
    /// </summary>
    private static void PartTheChambers(SectionMap map, Piece[] walls, bool[] lumen, bool[] valves)
    {
        void GiveEach<TSide>(bool[] rooms, Func<Piece, TSide> sideOf) where TSide : notnull
        {
            var nearest = walls.GroupBy(sideOf)
                .ToDictionary(side => side.Key, side => SectionMap.NearestOf([.. side], pixel => lumen[pixel]));
            foreach (List<int> room in Masks.Pieces(rooms))
            {
                TSide side = room.CountBy(pixel => sideOf(map.Owner[pixel]!)).MaxBy(count => count.Value).Key;
                foreach (int pixel in room)
                    if (nearest[side](pixel) is { } wall)
                        map.Give(pixel, wall, wall.Rule.Lumen!);
            }
        }

        GiveEach(lumen, wall => wall.Rule.Lumen!);
        GiveEach(Masks.Each(pixel => lumen[pixel] && !valves[pixel]), wall => (wall.Cut.Leaf.Name.Contains("atrium"), wall.Rule.Lumen));
    }

    /// <summary>The leaflets, and the opening between them.</summary>
    private static bool[] ValvesOf(SectionMap map, IEnumerable<Piece> heart) =>
        Masks.Closed(MaskOf(heart.Where(piece => piece.Cut.Leaf.Tissue == "membrane")), map.Pixels(ValveMm));

    private static bool[] MaskOf(IEnumerable<Piece> pieces) =>
        Masks.Of(pieces.SelectMany(piece => Cut.Fill(piece.Cut.Segments).Concat(piece.Cut.Rim())));

    /// <summary>The patient lies on the back, so gas gathers toward the belly, over a level surface. Some loops hold none.</summary>
    public static void RaiseGas(SectionMap map)
    {
        Matter air = map.Table["air"];
        float BackAt(int pixel) => map.InWorld(pixel).Z;
        foreach ((int index, List<int> lumen) in Masks.Pieces(Masks.Each(pixel => map.Matter[pixel].Gas > 0)).Index())
        {
            float usual = map.Matter[lumen[0]].Gas, share = usual + 0.5f * (1 - 2 * usual) * (2 * Noise.White(index, map.Seed) - 1.2f);
            float level = float.Lerp(lumen.Min(BackAt), lumen.Max(BackAt), share);
            foreach (int pixel in lumen.Where(pixel => BackAt(pixel) < level))
                map.Matter[pixel] = air;
        }
    }
}
