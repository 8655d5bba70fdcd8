namespace Authoring.Sections;

/// <summary>Puts blood into the heart, air into the windpipe and its contents into the gut.</summary>
internal static class Hollows
{
    /// <summary>Half the width of the widest opening between two leaflets.</summary>
    private const float ValveMm = 14;

    /// <summary>A lumen belongs to its wall; what a "room" encloses belongs to nobody, and others may grow into it.</summary>
    public static void Fill(SectionMap map)
    {
        foreach (var organ in map.Pieces.GroupBy(piece => piece.Organ))
        {
            if (organ.Where(piece => piece.Rule.Lumen is not null).ToArray() is not [var first, ..] owners) continue;
            bool[] walls = Masks.Of(organ.SelectMany(piece => Cut.Fill(piece.Cut.Segments).Concat(piece.Cut.Rim())));
            bool[] whole = Masks.WithoutHoles(Masks.Closed(walls, map.Pixels(organ.Max(piece => piece.Rule.SpanMm))));
            if (first.Cut.Leaf.Tissue == "heart") LeaveOutGrooves(map, whole, walls);

            // The roots of its branches, thin membranes and the lung reach into a vessel, where they would look like a tear in its wall
            // or a clot. What only a closed gap encloses may as well lie beside it.
            bool[] ringed = Masks.WithoutHoles(walls);
            bool Intrudes(int pixel) => map.Owner[pixel] is { } piece && piece.Rule.Layer < first.Rule.Layer
                && (piece.Cut.Leaf.Tissue == first.Cut.Leaf.Tissue || (piece.Rule.Layer < 0 && ringed[pixel]));
            Masks.Where(pixel => whole[pixel] && Intrudes(pixel)).ForEach(map.Free);
            bool IsOpen(int pixel) => whole[pixel] && map.IsFree(pixel);
            Func<int, Piece?> wallAt = SectionMap.NearestOf(owners, IsOpen);
            foreach (int pixel in Masks.Where(IsOpen))
            {
                Piece wall = wallAt(pixel) ?? first;
                if (wall.Rule.Treatment == Treatment.Room && !walls[pixel]) map.Matter[pixel] = wall.Rule.Lumen!;
                else map.Give(pixel, wall, walls[pixel] ? wall.Rule.Matter : wall.Rule.Lumen!);
            }
            if (first.Cut.Leaf.Tissue == "heart")
            {
                bool[] lumen = Masks.Each(pixel => whole[pixel] && !walls[pixel] && map.Owner[pixel]?.Organ == organ.Key);
                PartTheBlood(map, lumen);
                PartTheChambers(map, owners, lumen, ValvesOf(map, organ));
            }
            if (first.Rule is { Treatment: Treatment.Room } room)
                Masks.Where(pixel => whole[pixel] && map.Inside[pixel]).ForEach(pixel => map.Room[pixel] = room.Lumen!);
        }
    }

    /// <summary>The chambers also ring room outside them all, as at the aortic root. Only there do coronary arteries run.</summary>
    private static void LeaveOutGrooves(SectionMap map, bool[] whole, bool[] walls)
    {
        bool IsSmallArtery(int pixel) => map.Owner[pixel] is { Cut.Leaf.Tissue: "artery", Rule.Lumen: null };
        foreach (List<int> room in Masks.Pieces(Masks.Each(pixel => whole[pixel] && !walls[pixel])).Where(room => room.Any(IsSmallArtery)))
            room.ForEach(pixel => whole[pixel] = false);
    }

    /// <summary>The nearest wall may be one of the other side, beyond the septum, but a chamber holds one kind of blood.</summary>
    private static void PartTheBlood(SectionMap map, bool[] lumen)
    {
        foreach (List<int> chamber in Masks.Pieces(lumen))
        {
            Matter blood = chamber.CountBy(pixel => map.Matter[pixel]).MaxBy(count => count.Value).Key;
            chamber.ForEach(pixel => map.Matter[pixel] = blood);
        }
    }

    /// <summary>Beside a valve the nearest wall may be that of the next chamber, or beyond the septum.</summary>
    private static void PartTheChambers(SectionMap map, Piece[] walls, bool[] lumen, bool[] valves)
    {
        var nearestWith = walls.GroupBy(wall => wall.Rule.Lumen!)
            .ToDictionary(side => side.Key, side => SectionMap.NearestOf([.. side], pixel => lumen[pixel]));
        foreach (int pixel in Masks.Where(pixel => lumen[pixel] && map.Owner[pixel]!.Rule.Lumen is { } blood && blood != map.Matter[pixel]))
            if (nearestWith.GetValueOrDefault(map.Matter[pixel])?.Invoke(pixel) is { } wall)
                map.Give(pixel, wall, map.Matter[pixel]);

        static (bool, Matter?) ChamberOf(Piece wall) => (wall.Cut.Leaf.Name.Contains("atrium"), wall.Rule.Lumen);
        var nearest = walls.GroupBy(ChamberOf)
            .ToDictionary(chamber => chamber.Key, chamber => SectionMap.NearestOf([.. chamber], pixel => lumen[pixel]));
        foreach (List<int> room in Masks.Pieces(Masks.Each(pixel => lumen[pixel] && !valves[pixel] && map.Owner[pixel]!.Rule.Lumen is not null)))
        {
            // A vein that is cut across just before it reaches the atrium.
            Piece[] around = [.. room.SelectMany(pixel => Enumerable.Range(0, 4).Select(side => Masks.Beside(pixel, side)))
                .Where(next => !lumen[next]).Select(next => map.Owner[next]).OfType<Piece>()];
            Piece[] veins = Array.FindAll(around, piece => piece.Cut.Leaf.Tissue == "vein");
            if (2 * veins.Length > around.Length)
            {
                room.ForEach(pixel => map.Give(pixel, veins[0], map.Matter[pixel]));
                continue;
            }
            (bool, Matter?) chamber = room.CountBy(pixel => ChamberOf(map.Owner[pixel]!)).MaxBy(count => count.Value).Key;
            foreach (int pixel in room.Where(pixel => ChamberOf(map.Owner[pixel]!) != chamber))
                if (nearest[chamber](pixel) is { } wall)
                    map.Give(pixel, wall, map.Matter[pixel]);
        }
    }

    /// <summary>The leaflets, and the opening between them.</summary>
    private static bool[] ValvesOf(SectionMap map, IEnumerable<Piece> heart) => Masks.Closed(
        Masks.Of(heart.Where(piece => piece.Cut.Leaf.Tissue == "membrane")
            .SelectMany(piece => Cut.Fill(piece.Cut.Segments).Concat(piece.Cut.Rim()))),
        map.Pixels(ValveMm));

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
