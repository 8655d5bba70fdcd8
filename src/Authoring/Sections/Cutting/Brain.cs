namespace Authoring.Sections;

/// <summary>The gyri of the model are shallow and solid. Here they get their furrows, and a ribbon of grey that follows those.</summary>
internal static class Brain
{
    /// <summary>All in millimetres: between two furrows, their greatest depth, half their width, and the thickness of the grey.</summary>
    private sealed record Folding(Treatment Treatment, float Spacing, float Depth, float Width, float Ribbon, float Winding)
    {
        public bool Takes(Piece? piece) =>
            piece?.Rule is { } rule && (Treatment == Treatment.Cortex ? rule.IsCerebrum : rule.Treatment == Treatment);
    }

    private static readonly Folding Cerebrum = new(Treatment.Cortex, 11.5f, 30, 0.42f, 3, 0.3f);
    private static readonly Folding Cerebellum = new(Treatment.Folia, 4.2f, 22, 0.2f, 2.1f, 0.08f);

    public static void Fold(SectionMap map)
    {
        foreach (Folding folding in (Folding[])[Cerebrum, Cerebellum])
            if (map.Pieces.Any(folding.Takes))
                Fold(map, folding);
    }

    private static void Fold(SectionMap map, Folding folding)
    {
        bool[] outside = Masks.Each(pixel => map.Owner[pixel]?.Cut.Leaf.Tissue != "brain");

        // Clefts between the pieces of the model, deep within, are no surface. A cistern is broad, even where the plane closes it off.
        float[] breadth = Masks.DistanceTo(Masks.Inverse(outside));
        bool[] surface = Masks.Of(Masks.Pieces(Masks.Each(pixel => outside[pixel] || IsBetweenGyri(map, pixel)))
            .Where(piece => piece.Count > map.Pixels(14) * map.Pixels(14) || piece.Max(pixel => breadth[pixel]) > map.Pixels(2.5f))
            .SelectMany(piece => piece));
        CloseClefts(map, Masks.Each(pixel => outside[pixel] && !surface[pixel] && map.IsFree(pixel)));

        // What fills a cleft just beneath the surface is cortex, too.
        bool[] folded = Masks.Each(pixel => folding.Takes(map.Owner[pixel]));
        outside = surface;
        float[] depth = Masks.Blurred(Masks.DistanceTo(outside), map.Pixels(1.2f));
        bool runsAlong = folding == Cerebellum && map.Plane.Orientation.Away.X == 0;
        foreach (int pixel in (runsAlong ? Layers(map, folding, depth) : Furrows(map, folding, folded, depth))
            .Where(pixel => folded[pixel]))
            outside[pixel] = true;

        // The crowns of the gyri are round.
        float crown = map.Pixels(folding.Ribbon);
        bool[] rounded = Masks.Dilated(Masks.Eroded(Masks.Inverse(outside), crown), crown + 0.5f);
        float[] toFluid = Masks.DistanceTo(Masks.Each(pixel => outside[pixel]));
        (Matter grey, Matter fluid) = (map.Table["grey"], map.Table["csf"]);
        foreach (int pixel in Masks.Where(pixel => folded[pixel]))
        {
            if (outside[pixel] || (!rounded[pixel] && toFluid[pixel] < 0.3f * crown)) map.Matter[pixel] = fluid;
            else if (toFluid[pixel] < crown) map.Matter[pixel] = grey;
        }
        PartCoreFromCortex(map, folding, folded);
    }

    /// <summary>Room that the model leaves between the nuclei and the white matter around them belongs to the latter.</summary>
    private static void CloseClefts(SectionMap map, bool[] clefts)
    {
        Matter white = map.Table["white"];
        Piece[] cores = [.. map.Pieces.Where(piece =>
            piece.Rule is { IsGyrus: false, Treatment: not Treatment.Folia } rule && rule.Matter == white)];
        if (cores.Length == 0) return;
        Func<int, Piece> coreAt = SectionMap.NearestOfAll(cores, pixel => clefts[pixel]);
        Masks.Where(pixel => clefts[pixel]).ForEach(pixel => map.Give(pixel, coreAt(pixel), white));
    }

    /// <summary>
    /// In the model the gyri reach deep into the white matter, which is a leaf of its own. To each goes what looks like it.
    /// </summary>
    private static void PartCoreFromCortex(SectionMap map, Folding folding, bool[] folded)
    {
        var parts = map.Pieces.Where(folding.Takes).ToLookup(piece => piece.Rule.GrowMm == 0);
        if (!parts[true].Any()) return;
        Func<int, Piece?> coreAt = SectionMap.NearestOf([.. parts[true]], pixel => folded[pixel]);
        Piece[] furrowed = [.. parts[false].Where(piece => piece.Rule.Treatment == folding.Treatment)];
        Func<int, Piece?> gyrusAt = SectionMap.NearestOf(furrowed, pixel => folded[pixel]);
        foreach (int pixel in Masks.Where(pixel => folded[pixel]))
        {
            bool isCore = map.Matter[pixel] == map.Owner[pixel]!.Rule.Matter;
            if (isCore != (map.Owner[pixel]!.Rule.GrowMm == 0) && (isCore ? coreAt : gyrusAt)(pixel) is { } owner)
                map.Give(pixel, owner, map.Matter[pixel]);
        }
        NameFurrowEnds(map, parts[false]);
    }

    /// <summary>The far end of a furrow may lie in a gyrus of another face of the brain, but belongs to those that the furrow comes from.</summary>
    private static void NameFurrowEnds(SectionMap map, IEnumerable<Piece> gyri)
    {
        static bool IsBrain(Piece? piece) => piece?.Cut.Leaf.Tissue == "brain";
        Piece[] all = [.. gyri];
        foreach (Piece gyrus in gyri)
            foreach ((List<int> pixels, Piece?[] around) in map.PartsOf(gyrus).Where(part => part.Around.All(IsBrain)))
                if (around.OfType<Piece>().Where(all.Contains).CountBy(owner => owner).OrderBy(count => -count.Value).ToArray() is [(var next, _), ..])
                    pixels.ForEach(pixel => map.Give(pixel, next, map.Matter[pixel]));
    }

    private static bool IsBetweenGyri(SectionMap map, int pixel)
    {
        bool IsGyrus(int at) => map.Owner[at]?.Rule.IsGyrus == true;

        // In the midline alone what joins the hemispheres lies free below them.
        bool IsFree(int at) => IsGyrus(at) || (map.Plane.Orientation.Away.X != 0 && map.Is(at, Treatment.Bridge));
        bool Parts(int side) => Masks.Beside(pixel, side) is var next && map.Owner[next] != map.Owner[pixel]
            && IsFree(next) && (IsGyrus(pixel) || IsGyrus(next));
        return IsFree(pixel) && (Parts(0) || Parts(1) || Parts(2) || Parts(3));
    }

    /// <summary>
    /// Each starts at the surface and winds inward for as long as it keeps clear of the others, and parts no white matter from the rest.
    /// </summary>
    private static IEnumerable<int> Furrows(SectionMap map, Folding folding, bool[] folded, float[] depth)
    {
        bool[] taken = Masks.Dilated(Masks.Each(pixel => map.Is(pixel, Treatment.Island)), map.Pixels(folding.Ribbon * 1.3f));
        var mouths = new List<Vector2>();
        float step = map.Pixels(1), grey = map.Pixels(folding.Ribbon * 1.3f);

        // Cores are counted twice: with the grey alone, which tells what hangs together, and with twice that, so that broad passages stay broad.
        float[] margins = [grey, 2 * grey];
        bool[][] white = Array.ConvertAll(margins, margin => Masks.Each(pixel => depth[pixel] > margin));
        bool[][] WhiteWithout(List<Vector2> course) => [.. white.Zip(margins, (core, margin) =>
        {
            bool[] left = [.. core];
            foreach (int pixel in course.Zip(course.Skip(1)).SelectMany(line => Masks.Stroke(line.First, line.Second, margin)))
                left[pixel] = false;
            return left;
        })];
        int[] CountCores(bool[][] white) => Array.ConvertAll(white, core => Masks.Pieces(core).Count(piece => piece.Count > 100 * step * step));

        int[] cores = CountCores(white);
        foreach (int start in Masks.Where(pixel => folded[pixel] && MathF.Abs(depth[pixel] - step) < 0.5f)
            .OrderBy(pixel => Noise.White(pixel, 3)))
        {
            Vector2 place = Masks.PlaceOf(start), inward = Slope(depth, start);
            if (inward.Length() < 0.6f || mouths.Exists(other => Vector2.Distance(other, place) < map.Pixels(folding.Spacing))) continue;
            mouths.Add(place);
            inward = Vector2.Normalize(inward);
            List<Vector2> course = [place - 2 * step * inward];
            for (int left = (int)(folding.Depth * (0.45f + 0.55f * Noise.White(start, 5))); left > 0; left--)
            {
                int ahead = Masks.PixelAt(place + inward * map.Pixels(folding.Ribbon + 2));
                if (ahead < 0 || !folded[ahead] || taken[ahead] || depth[ahead] < depth[Masks.PixelAt(place)] - 3 * step) break;
                inward = Vector2.Transform(inward,
                    Matrix3x2.CreateRotation(folding.Winding * Noise.Smooth(new Vector2(left / 7f, start % 997 + 0.5f))));
                place += inward * step;
                course.Add(place);
            }
            bool[][] whiteLeft = white;
            int[] coresLeft = cores;
            while (course.Count >= 4)
            {
                coresLeft = CountCores(whiteLeft = WhiteWithout(course));
                if (coresLeft.Zip(cores).All(count => count.First <= count.Second)) break;
                course.RemoveRange(course.Count - 2, 2);
            }
            if (course.Count < 4) continue;
            (white, cores) = (whiteLeft, coresLeft);
            foreach ((Vector2 from, Vector2 to) in course.Zip(course.Skip(1)))
            {
                foreach (int pixel in Masks.Stroke(from, to, grey))
                    taken[pixel] = true;
                foreach (int pixel in Masks.Stroke(from, to, MathF.Max(0.7f, map.Pixels(folding.Width))))
                    yield return pixel;
            }
        }
    }

    /// <summary>
    /// The leaves of the cerebellum run from side to side, so all but a sagittal plane show them like the skins of an onion.
    /// </summary>
    private static List<int> Layers(SectionMap map, Folding folding, float[] depth) => Masks.Where(pixel =>
    {
        if (!map.Is(pixel, folding.Treatment)) return false;
        Vector2 place = map.MillimetresAt(pixel);
        float deep = depth[pixel] / map.Pixels(1) + 2.2f * Noise.Smooth(place / 15);
        return deep < folding.Depth && deep % folding.Spacing < 1.6f * folding.Width && Noise.Smooth(place / 6) > -0.12f;
    });

    private static Vector2 Slope(float[] values, int pixel) => new Vector2(
        values[Masks.Beside(pixel, 1)] - values[Masks.Beside(pixel, 0)],
            values[Masks.Beside(pixel, 3)] - values[Masks.Beside(pixel, 2)]) / 2;
}
