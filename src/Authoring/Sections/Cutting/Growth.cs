namespace Authoring.Sections;

/// <summary>Lets muscles and organs spread into the room between them until they press on one another, as they do in life.</summary>
internal static class Growth
{
    /// <summary>Gaps of twice this width lie under the deep fascia. Outside it the fat under the skin is left alone.</summary>
    private const float HullMm = 16;

    /// <summary>
    /// The sheath that is left around vessels and nerves, the rounding of corners, and half the seam between two muscles.
    /// </summary>
    private const float SheathMm = 1.2f, CornerMm = 3.5f, SeamMm = 0.4f;

    public static void Spread(SectionMap map)
    {
        bool[] modelled = Masks.Each(pixel => map.Owner[pixel] is not null);
        bool[] hull = Masks.WithoutHoles(Masks.Closed(modelled, map.Pixels(HullMm)));
        bool[] lumens = Masks.Of(map.Lumens.SelectMany(lumen => Cut.Fill(lumen.Cut.Segments)));
        bool[] sheaths = Masks.Dilated(Masks.Each(pixel => IsSheathed(map.Owner[pixel]) && !lumens[pixel]), map.Pixels(SheathMm));
        Flood(map, Masks.Each(pixel => map.IsFree(pixel) && hull[pixel] && !sheaths[pixel] && !lumens[pixel]));
        Round(map, modelled);
        PartMuscles(map);
    }

    private static bool IsSheathed(Piece? piece) =>
        piece is { Rule.GrowMm: 0, Cut.Leaf.Tissue: not ("bone" or "cartilage" or "tendon" or "ligament" or "mucosa" or "brain") };

    /// <summary>Dijkstra's algorithm from all borders at once; each front moves as fast as its structure may grow.</summary>
    private static void Flood(SectionMap map, bool[] open)
    {
        var front = new PriorityQueue<(int Pixel, int Seed), float>();
        void Offer(int pixel, int seed)
        {
            float reach = map.Pixels(map.Owner[seed]!.Rule.GrowMm);
            for (int side = 0; side < 4; side++)
                if (Masks.Beside(pixel, side) is var next && open[next] && map.Room[next] == map.Room[seed]
                    && Vector2.Distance(Masks.PlaceOf(next), Masks.PlaceOf(seed)) / reach is <= 1 and var time)
                    front.Enqueue((next, seed), time);
        }

        foreach (int seed in Masks.Where(pixel => map.Owner[pixel]?.Rule is { GrowMm: > 0 } rule && rule.Matter == map.Matter[pixel]))
            Offer(seed, seed);
        while (front.TryDequeue(out var step, out _))
        {
            if (!open[step.Pixel]) continue;
            open[step.Pixel] = false;
            map.Give(step.Pixel, map.Owner[step.Seed]!, map.Matter[step.Seed]);
            Offer(step.Pixel, step.Seed);
        }
    }

    /// <summary>An opening of each organ takes back the corners that it has grown, which leaves a wedge of fat where three meet.</summary>
    private static void Round(SectionMap map, bool[] modelled)
    {
        float[] depth = Masks.DepthIn(map.Organs());
        float radius = map.Pixels(CornerMm);
        bool[] kept = Masks.Dilated(Masks.Each(pixel => map.Owner[pixel] is not null && depth[pixel] > radius), radius + 1);
        bool[] near = Masks.Dilated(modelled, map.Pixels(1));
        Masks.Where(pixel => !near[pixel] && !kept[pixel] && map.Owner[pixel] is not null).ForEach(map.Free);
    }

    private static void PartMuscles(SectionMap map)
    {
        int[] organs = map.Organs();
        bool IsOtherMuscle(int pixel, int next) => map.Is(next, Treatment.Muscle) && organs[next] != organs[pixel];
        float[] toSeam = Masks.DistanceTo(Masks.Each(pixel => map.Is(pixel, Treatment.Muscle)
            && (IsOtherMuscle(pixel, Masks.Beside(pixel, 1)) || IsOtherMuscle(pixel, Masks.Beside(pixel, 3)))));
        Matter fascia = map.Table["fascia"];
        float WidthAt(int pixel) => map.Pixels(SeamMm) * (1 + 1.3f * Noise.Smooth(map.MillimetresAt(pixel) / 14));
        foreach (int pixel in Masks.Where(pixel => map.Is(pixel, Treatment.Muscle) && toSeam[pixel] <= WidthAt(pixel)))
            map.Matter[pixel] = fascia;
    }
}
