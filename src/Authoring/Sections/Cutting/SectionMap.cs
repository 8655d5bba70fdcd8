namespace Authoring.Sections;

/// <summary>A structure in a section. Those of one organ have the same number.</summary>
public sealed record Piece(Cut Cut, TissueRule Rule, int Organ);

/// <param name="FatMm">The models are very lean; so much is added under the skin.</param>
/// <param name="LiftsArms">Arms that touch the trunk are left out, as a patient lifts them for a scan.</param>
public readonly record struct Posture(float FatMm, bool LiftsArms);

/// <summary>
/// Says of every pixel of a section whose it is and what it is made of. The models leave room between them that the living body does
/// not have, and have no inner structure, so a bare cut is only the beginning.
/// </summary>
public sealed class SectionMap
{
    private const float SkinMm = 1.4f, TendonMm = 3, ArmMm = 84;

    /// <summary>A muscle that may grow by no more than this is a sheet: where its tendon lies all around, it is tendon throughout.</summary>
    private const float SheetMm = 1.5f;

    /// <summary>The scalp of the model has its hair in it. Down to so far below the crown it is shaved to this thickness.</summary>
    private const float ScalpMm = 6, ShavedMm = 80;

    /// <summary>How far the outlines stray from the models, and over what length: no body is as regular as they are.</summary>
    private const float StrayMm = 1.1f, StrayLengthMm = 26;

    public SectionMap(SectionPlane plane, IEnumerable<Cut> cuts, TissueTable table, Posture posture)
    {
        (Plane, Table) = (plane, table);
        ILookup<bool, Piece> pieces = PiecesOf(cuts).ToLookup(piece => piece.Rule.Treatment == Treatment.Lumen);
        (Pieces, Lumens) = ([.. pieces[false]], [.. pieces[true]]);
        Inside = Outline(posture);
        if (posture.LiftsArms) Pieces = [.. Pieces.Where(IsOfTrunk)];
        (Matter fat, Matter air) = (table["fat"], table["air"]);
        Room = Array.ConvertAll(Inside, isInside => isInside ? fat : air);
        Matter = [.. Room];

        // The outer side of the scalp lies in the hair, which is about to go.
        Func<int, Piece> skinAt = NearestOfAll([.. Skin], pixel => Inside[pixel]);
        PaintPieces();
        Shave();
        Hollows.Fill(this);
        Bones.LineJoints(this);
        Growth.Spread(this);
        PaintSkin(skinAt);
        Brain.Fold(this);
        PaintRims();
        Bones.Harden(this);
        Bones.RingDiscs(this);
        Twigs.Scatter(this);
        Hollows.RaiseGas(this);
    }

    public SectionPlane Plane { get; }
    public TissueTable Table { get; }
    public IReadOnlyList<Piece> Pieces { get; }

    /// <summary>What lies within the walls of an organ even where they do not close around it.</summary>
    public IReadOnlyList<Piece> Lumens { get; }

    /// <summary>What lies within the skin.</summary>
    public bool[] Inside { get; }

    /// <summary>Null between the structures.</summary>
    public Piece?[] Owner { get; } = new Piece?[Masks.Count];

    public Matter[] Matter { get; }

    /// <summary>What fills a place if no structure does.</summary>
    public Matter[] Room { get; }

    /// <summary>In pixels: how deep each lies in its organ, or in the room between them.</summary>
    public float[] Depth { get; private set; } = [];

    /// <summary>Differs from one section to the next, so that what is left to chance does too.</summary>
    public int Seed => Pieces.Count;

    public float Pixels(float millimetres) => millimetres * Plane.PixelsPerMm;

    public Vector2 MillimetresAt(int pixel) => Masks.PlaceOf(pixel) / Plane.PixelsPerMm;

    public Vector3 InWorld(int pixel) => Plane.ToWorld(new Vector3(Masks.PlaceOf(pixel), 0));

    public bool IsFree(int pixel) => Inside[pixel] && Owner[pixel] is null;

    public bool Is(int pixel, Treatment treatment) => Owner[pixel]?.Rule.Treatment == treatment;

    public void Give(int pixel, Piece owner, Matter matter) => (Owner[pixel], Matter[pixel]) = (owner, matter);

    public void Free(int pixel) => (Owner[pixel], Matter[pixel]) = (null, Room[pixel]);

    public int[] Organs() => Masks.Each(pixel => Owner[pixel]?.Organ ?? -1);

    /// <summary>What hangs together of a structure, and whose the pixels beside it are, each as often as it touches.</summary>
    public IEnumerable<(List<int> Pixels, Piece?[] Around)> PartsOf(Piece piece) =>
        from pixels in Masks.Pieces(Masks.Each(pixel => Owner[pixel] == piece))
        select (pixels, pixels.SelectMany(pixel => Enumerable.Range(0, 4).Select(side => Owner[Masks.Beside(pixel, side)]))
            .Where(owner => owner != piece).ToArray());

    /// <summary>Tells for any pixel which of some pieces is nearest, on a way that keeps to the open pixels; null where none leads.</summary>
    public static Func<int, Piece?> NearestOf(IReadOnlyList<Piece> pieces, Func<int, bool> isOpen)
    {
        var nearest = new Piece[Masks.Count];
        var queue = new Queue<int>();
        void Reach(int pixel, Piece piece)
        {
            if (nearest[pixel] is not null) return;
            nearest[pixel] = piece;
            queue.Enqueue(pixel);
        }

        foreach (Piece piece in pieces)
            foreach (int pixel in piece.Cut.Rim())
                Reach(pixel, piece);
        while (queue.TryDequeue(out int pixel))
            for (int side = 0; side < 4; side++)
                if (isOpen(Masks.Beside(pixel, side)))
                    Reach(Masks.Beside(pixel, side), nearest[pixel]);
        return pixel => nearest[pixel];
    }

    /// <summary>The same, but a place that no open way leads to, as between the coats of an eye, gets the piece that lies nearest.</summary>
    public static Func<int, Piece> NearestOfAll(IReadOnlyList<Piece> pieces, Func<int, bool> isOpen)
    {
        (Func<int, Piece?> onTheWay, Func<int, Piece?> anyhow) = (NearestOf(pieces, isOpen), NearestOf(pieces, _ => true));
        return pixel => onTheWay(pixel) ?? anyhow(pixel) ?? pieces[0];
    }

    private IEnumerable<Piece> Skin => Pieces.Where(piece => piece.Rule.IsSkin);

    private IEnumerable<Piece> PiecesOf(IEnumerable<Cut> cuts)
    {
        Vector2 Strayed(Vector2 point) => point + Pixels(StrayMm) * Noise.Drift(point / Pixels(StrayLengthMm));
        var organs = new Dictionary<string, int>();
        foreach (Cut cut in cuts)
        {
            TissueRule rule = Table.For(cut.Leaf);
            string organ = rule.Organ == "" ? cut.Leaf.Id : rule.Organ;
            organs.TryAdd(organ, organs.Count);
            Segment[] strayed = Array.ConvertAll(cut.Segments, line => line with { From = Strayed(line.From), To = Strayed(line.To) });
            yield return new Piece(cut with { Segments = strayed }, rule, organs[organ]);
        }
    }

    /// <summary>An arm that hangs beside the trunk, or the other leg, is left out.</summary>
    private bool[] Outline(Posture posture)
    {
        float parting = posture.LiftsArms ? Pixels(ArmMm) : 0;
        bool[] cores = Masks.Eroded(Masks.Of(Cut.Fill(Skin.SelectMany(piece => piece.Cut.Segments))), parting);
        List<int> largest = Masks.Pieces(cores).MaxBy(piece => piece.Count) ?? throw new FormatException("A section misses the body.");
        return Masks.Dilated(Masks.Of(largest), parting + Pixels(posture.FatMm));
    }

    /// <summary>Not so what belongs to an arm that is left out: it lies outside as a whole, or here, though it may touch the trunk.</summary>
    private bool IsOfTrunk(Piece piece)
    {
        bool IsInside(Vector2 place) => Masks.PixelAt(place) is >= 0 and var pixel && Inside[pixel];
        Vector2 middle = piece.Cut.Segments.Aggregate(Vector2.Zero, (sum, line) => sum + line.From) / piece.Cut.Segments.Length;
        return IsInside(middle) && IsInside(Plane.ToPixels(piece.Cut.Leaf.Bounds.Center).AsVector2());
    }

    /// <summary>Within a layer the larger come first, so of nested structures the inner wins.</summary>
    private void PaintPieces()
    {
        var filled = Pieces.Except(Skin)
            .Select(piece => (Piece: piece, Pixels: Cut.Fill(piece.Cut.Segments)))
            .OrderBy(each => each.Piece.Rule.Layer).ThenByDescending(each => each.Pixels.Count);
        foreach ((Piece piece, List<int> pixels) in filled)
        {
            float swell = Pixels(piece.Rule.SwellMm);
            IEnumerable<int> rim = swell > 0 ? piece.Cut.Segments.SelectMany(line => Masks.Stroke(line.From, line.To, swell)) : [];
            foreach (int pixel in pixels.Concat(rim).Where(pixel => Inside[pixel]))
                Give(pixel, piece, piece.Rule.Matter);
            List<int> tendon = [.. piece.Cut.Segments.SelectMany(line => line.Tendon(Pixels(TendonMm)))];
            if (tendon.Count > 0 && piece.Rule.GrowMm <= SheetMm)
            {
                bool[] closed = Masks.WithoutHoles(Masks.Of(tendon));
                tendon = Masks.Where(pixel => closed[pixel]);
            }
            foreach (int pixel in tendon.Where(pixel => Owner[pixel] == piece))
                Matter[pixel] = Table["sinew"];
        }
    }

    private void Shave()
    {
        if (Pieces.FirstOrDefault(piece => piece.Rule.Treatment == Treatment.Scalp) is not { } scalp) return;

        // The muscle of the forehead stands off the bone at its upper end, and would be left as a pair of horns.
        float[] height = Masks.DistanceTo(Masks.Each(pixel =>
            Owner[pixel]?.Cut.Leaf is { Tissue: "bone" or "muscle" or "dura" } leaf && !leaf.Label.StartsWith("Occipitofrontalis")));
        float BelowCrown(int pixel) => (scalp.Cut.Leaf.Bounds.Max.Y - InWorld(pixel).Y) / WorldFrame.UnitsPerMillimetre;
        bool[] kept = Masks.WithoutHoles(Masks.Each(pixel =>
            height[pixel] <= Pixels(ScalpMm + 0.3f * MathF.Max(0, BelowCrown(pixel) - ShavedMm))));
        foreach (int pixel in Masks.Where(pixel => !kept[pixel]))
        {
            (Inside[pixel], Room[pixel]) = (false, Table["air"]);
            Free(pixel);
        }
    }

    private void PaintSkin(Func<int, Piece> regionAt)
    {
        bool[] beneath = Masks.Eroded(Inside, MathF.Max(Pixels(SkinMm), 2.5f));
        foreach (int pixel in Masks.Where(pixel => IsFree(pixel) && !beneath[pixel]))
        {
            Piece region = regionAt(pixel);
            Give(pixel, region, region.Rule.Matter);
        }
    }

    private void PaintRims()
    {
        Depth = Masks.DepthIn(Organs());
        for (int pixel = 0; pixel < Masks.Count; pixel++)
            if (Owner[pixel]?.Rule is { Rim: { } rim } rule && Depth[pixel] <= Pixels(rule.RimMm))
                Matter[pixel] = rim;
    }
}
