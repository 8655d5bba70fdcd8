using System.Collections.Concurrent;
using System.Globalization;

namespace Authoring.Body;

/// <summary>
/// Draws vessels and nerves for a look from near, where a tube that merely begins beside another looks stuck on. They stay text as in
/// tubes.tsv, so that an edit of how they branch makes no other shape anew.
/// </summary>
/// <param name="sink">Leads paths of a leaf under the skin.</param>
/// <param name="stop">Ends a twig of a leaf where it may not go on.</param>
/// <param name="seat">Begins a tube of a leaf within the trunk on which it was drawn.</param>
public sealed class Branching(BodyTables tables, Func<BodyPart, string, string> sink, Func<BodyPart, Knot[], Knot[]> stop, Func<BodyPart, Knot[], Knot[]> seat)
{
    /// <summary>As a share of the stem's radius: how far it and its branch may stray where they meet.</summary>
    private const float Leeway = 0.9f;

    /// <summary>In radii of its stem: so far from the middle of that a branch is itself again.</summary>
    private const float Clear = 1.7f;

    /// <summary>As a share of the stem's radius: how far the root of a branch is widened at most.</summary>
    private const float WidestRoot = 0.8f;

    /// <summary>In radii of its stem: how far a tube that comes in along it runs on within it. And by what share it becomes slimmer there.</summary>
    private const float Sunk = 4, Slimmer = 0.35f;

    /// <summary>As a share of a branch's radius: a thinner tube is not its stem.</summary>
    private const float LeastStem = 0.75f;

    /// <summary>The cosine of the least turn from one structure into the next that becomes a bend.</summary>
    private const float Straight = 0.94f;

    /// <summary>The cosine of the sharpest.</summary>
    private const float SharpestTurn = 0;

    /// <summary>In radii: the longest stretch of either that bends, and how far their border may leave the corner.</summary>
    private const float LongestBend = 5, WidestBend = 0.9f;

    /// <summary>As a share of the shorter of the two: a short piece also bends into the next one.</summary>
    private const float LongestShare = 0.45f;

    /// <summary>As a cosine: by so much another must be straighter to take its place.</summary>
    private const float ClearGain = 0.05f;

    /// <summary>The same for the bend of one structure into another: a stem that forks evenly ends straight between its branches.</summary>
    private const float LeastLead = 0.1f;

    /// <summary>As a share of a nerve's largest radius: the thickest twig. And how many millimetres around a ganglion there are none.</summary>
    private const float ThinNerve = 0.45f, AroundGanglion = 4;

    private readonly Lazy<Bounds[]> ganglia = new(() => [.. tables.Parts.Where(part => part.Tissue == "nerve" && tables.LumpsOf(part.Id) != "")
        .Select(part => Figure.Parse(tables.LumpsOf(part.Id)).Extent.Grown(AroundGanglion))
        .SelectMany(side => new[] { side, new Bounds(side.Min with { X = -side.Max.X }, side.Max with { X = -side.Min.X }) })]);

    /// <summary>
    /// The paths of the leaves that near.tsv draws, which branch there already: with their borders, or without. Those get theirs here, and meet
    /// the others as they are drawn there.
    /// </summary>
    private readonly Dictionary<(string Id, bool HasBorders), string> near = tables.Rows("near")
        .ToDictionary(row => (row["id"], row["paths"].Contains("until ", StringComparison.Ordinal)), row => row["paths"]);

    private readonly ConcurrentDictionary<BodyPart, Lazy<Tube[]>> grown = [];

    /// <summary>The paths of a leaf that has a row of its own; null if it does not branch as vessels do.</summary>
    public string? PathsOf(BodyPart part)
    {
        if (near.GetValueOrDefault((part.Id, true)) is { } finished)
            return finished;
        string? drawn = near.GetValueOrDefault((part.Id, false));
        if (drawn is not null && (!part.IsOfNetwork || tables.LumpsOf(part.Id) != ""))
            return drawn;
        if (part.MirrorOf != "" || !part.IsOfNetwork || GrownOf(part) is not { Length: > 0 } own)
            return null;
        if (part.Tissue == "lymph" && tables.LumpsOf(part.Id) != "")
        {
            var vessels = new NodeVessels(tables.LumpsOf(part.Id));
            return sink(part, string.Join(';', own.SelectMany(tube => vessels.Along(tube.Knots)).Select(vessel => "tube " + string.Join(' ', vessel.Select(TextOf)))));
        }
        (Vector3 Place, Seam Seam)[] seams = [.. SeamsOf(part).DistinctBy(joint => joint.Place)];
        string Text(Knot[] tube) => string.Concat(seams.Where(joint => tube.Any(knot => IsAt(joint.Place, knot)) && joint.Seam.IsLeftBy(tube))
            .Select(joint => $"until {joint.Seam} ")) + "tube " + string.Join(' ', tube.Select(TextOf));
        if (drawn is not null)
        {
            var tubes = new Queue<Tube>(own);
            return string.Join(';', Numbers.Parts(drawn, ';')
                .Select(path => TubePath.Parse(path) is not null && Text(tubes.Dequeue().Knots) is var joined && joined.StartsWith("until ", StringComparison.Ordinal) ? joined : path));
        }
        bool IsJoined(Knot knot) => seams.Any(joint => IsAt(joint.Place, knot));
        string twigs = string.Join(';', own.Where(tube => tube.IsTwig).Select(twig => "tube " + string.Join(' ', stop(part, twig.Knots).Select(TextOf))));
        return string.Join(';', own.Where(tube => !tube.IsTwig).Select(tube => Text(Rooted(tube, IsJoined)))
            .Concat(Numbers.Parts(tables.PathsOf(part.Id), ';').Where(path => TubePath.Parse(path) is null))
            .Concat(twigs == "" ? [] : [sink(part, twigs)]));
    }

    private static bool IsAt(Vector3 place, Knot knot) => Vector3.Distance(place, knot.Place) < 0.01f;

    private Tube[] All
    {
        get
        {
            lock (grown)
                return field ??= Bent([.. from part in tables.Parts
                                          from path in TubePath.Of(near.GetValueOrDefault((part.OriginalId, false)) ?? tables.PathsOf(part.OriginalId), part)
                                          select new Tube(part, path.Knots) { IsLink = part.Tissue == "lymph" && tables.LumpsOf(part.OriginalId) != "" }]);
        }
    }

    private Tube[] GrownOf(BodyPart part) => grown.GetOrAdd(part, _ => new(() =>
    {
        if (part.MirrorOf != "")
            return [.. GrownOf(tables.ById[part.MirrorOf]).Select(tube => tube.MirroredAs(part))];
        Tube[] own = Array.FindAll(All, tube => tube.Part == part);
        if (near.ContainsKey((part.Id, false)))
            return own;
        var offshoots = new Offshoots(part.Tissue == "lymph" ? [] : JointsOf(own), root => HasTwig(own, root));
        Tube[] joined = [.. offshoots.Join([.. own.Select(tube => tube.Knots)]).Select(tube => new Tube(part, tube))];
        return [.. joined, .. offshoots.Twigs.Select(twig => new Tube(part, twig) { IsTwig = true })];
    })).Value;

    /// <summary>
    /// Nerves also end in ganglia and plexuses; where they have grown thin, it is in what they supply. The vessels of the heart lie on a wall
    /// that turns away under them: their twigs would stand out from it.
    /// </summary>
    private bool HasTwig(Tube[] own, Knot root) => own[0].Part.Tissue switch
    {
        "artery" or "vein" when own[0].Part.Systems == "arteries|veins" => false,
        "artery" or "vein" or "airway" => true,
        "nerve" => root.HalfSize.X < ThinNerve * own.Max(tube => tube.Knots.Max(knot => knot.HalfSize.X))
            && !ganglia.Value.Any(ganglion => ganglion.Overlaps(Bounds.Empty.Including(root.Place))),
        _ => false,
    };

    /// <summary>Where its end would show beside the tube of another structure from which it comes, it begins in the middle of that, and slimmer.</summary>
    private Knot[] Rooted(Tube tube, Predicate<Knot> isJoined)
    {
        Tube[] stems = [.. All.Where(other => other.MayMeet(tube) && other.Extent.Overlaps(tube.Extent))
            .Select(other => other.Part).Distinct().SelectMany(GrownOf).Where(stem => !stem.IsTwig)];
        return RootedAtStart([.. RootedAtStart(tube.Knots).Reverse()]).Reverse().ToArray();

        Knot[] RootedAtStart(Knot[] knots) => isJoined(knots[0]) ? knots : seat(tube.Part, Flared(From(knots)));

        // Only where it leaves a vessel that runs on.
        Knot[] Flared(Knot[] knots)
        {
            if (tube.Part.Tissue is not ("artery" or "vein"))
                return knots;
            Knot stem = stems.Where(stem => stem.RunsOnPast(knots[0])).Select(stem => stem.NearestTo(knots[0])).OfType<Knot>()
                .OrderByDescending(place => place.HalfSize.X).FirstOrDefault();
            return [knots[0], .. knots[1..].Select(knot => knot.Widened(Vector3.Distance(knot.Place, stem.Place) - stem.HalfSize.X, WidestRoot * stem.HalfSize.X))];
        }

        Knot[] From(Knot[] knots)
        {
            Knot end = knots[0];
            Vector3 way = (end.Place - knots[1].Place).Unit();
            (Tube Stem, Knot Root)[] places = [.. from stem in stems let place = stem.NearestTo(end) where place is not null select (stem, place.Value)];
            if (places.Length == 0 || IsHidden(end, way))
                return knots;
            (Tube host, Knot root) = places.MinBy(place => Vector3.Distance(place.Root.Place, end.Place) - place.Root.HalfSize.X);
            int free = Array.FindIndex(knots, knot => Vector3.Distance(knot.Place, root.Place) > Clear * root.HalfSize.X);
            return free < 0 || root.HalfSize.X < (end.HalfSize.X < knots[^1].HalfSize.X ? 1 : LeastStem) * end.HalfSize.X ? knots
                : [.. Within(host, root, way, end.HalfSize.X).Reverse(), root with { HalfSize = Vector2.Min(end.HalfSize, root.HalfSize * Leeway) }, .. knots[free..]];
        }

        // What comes in nearly along the stem runs on within it and becomes slimmer, so that it sinks in little by little.
        static IEnumerable<Knot> Within(Tube stem, Knot root, Vector3 way, float radius) => stem.Onward(root, way, Sunk * root.HalfSize.X)
            .Select(step => step with { HalfSize = Vector2.Min(new(radius), step.HalfSize * Leeway) * (1 - Slimmer * Vector3.Distance(step.Place, root.Place) / (Sunk * root.HalfSize.X)) });

        bool IsHidden(Knot end, Vector3 way) => TubeEnd.Rim(end.Place, way, end.HalfSize.X)
            .All(rim => stems.Any(stem => stem.NearestTo(new Knot(rim, default)) is not null));
    }

    private static string TextOf(Knot knot) =>
        string.Create(CultureInfo.InvariantCulture, $"{knot.Place.X:0.###},{knot.Place.Y:0.###},{knot.Place.Z:0.###},{knot.HalfSize.X:0.###}");

    /// <summary>Where a structure goes on as another both turn into a bend, in the middle of which they meet, as wide.</summary>
    private static Tube[] Bent(Tube[] tubes)
    {
        Knot[][] bent = [.. tubes.Select(tube => tube.Knots)];
        foreach (IGrouping<string, int> tissue in Enumerable.Range(0, tubes.Length).Where(i => !tubes[i].IsRing && !tubes[i].IsLink).GroupBy(i => tubes[i].Part.Tissue))
        {
            int[] kin = [.. tissue];
            foreach (int i in kin)
            {
                foreach (int j in kin.Where(j => j > i && tubes[j].MayMeet(tubes[i]) && tubes[j].Extent.Overlaps(tubes[i].Extent)))
                {
                    foreach ((int here, int there) in new[] { (0, 0), (0, 1), (1, 0), (1, 1) })
                    {
                        (Knot end, Knot next) = (tubes[i].Ends[here], tubes[j].Ends[there]);
                        float leastLead = -Vector3.Dot(end.Facing, next.Facing) < Straight ? LeastLead : -ClearGain;
                        if (Border(end, next) is { } seam
                            && !kin.Any(k => k != i && k != j && IsBeside(tubes[k], tubes[i], tubes[j]) && tubes[k].Ends.Any(third => IsRival(third, end, next, -leastLead))))
                            (bent[i], bent[j]) = Bend(bent[i], here == 1, bent[j], there == 1, seam);
                    }
                }
            }
        }
        return [.. tubes.Select((tube, i) => bent[i] == tube.Knots ? tube : new Tube(tube.Part, bent[i]))];
    }

    /// <summary>Whether one sex has all three.</summary>
    private static bool IsBeside(Tube third, Tube one, Tube other) => third.Part.SharesABodyWith(one.Part) && third.Part.SharesABodyWith(other.Part);

    /// <summary>Where three meet, the two that are about as wide go on into each other, or else the straightest, and the third is a branch.</summary>
    private static bool IsRival(Knot third, Knot end, Knot next, float leastGain)
    {
        float straightness = -Vector3.Dot(end.Facing, next.Facing);
        bool areAlike = Seam.AreAlike(end, next);
        return Beats(end) || Beats(next);

        bool Beats(Knot from) => Vector3.Distance(third.Place, from.Place) < 2 * from.HalfSize.X && Border(from, third) is not null
            && (Seam.AreAlike(from, third) == areAlike ? -Vector3.Dot(third.Facing, from.Facing) >= straightness + leastGain : !areAlike);
    }

    /// <summary>Where one goes on as the other. Two that turn more sharply into each other are branches of one stem.</summary>
    private static Seam? Border(Knot end, Knot next) => -Vector3.Dot(end.Facing, next.Facing) > SharpestTurn ? Seam.Between(end, next) : null;

    private static (Knot[] One, Knot[] Other) Bend(Knot[] one, bool isOnesEnd, Knot[] other, bool isOthersEnd, Seam corner)
    {
        Knot[] near = StepsFrom(one, isOnesEnd), far = StepsFrom(other, isOthersEnd);
        float inward = ((near[1].Place - near[0].Place).Unit() + (far[1].Place - far[0].Place).Unit()).Length() / 2;
        float room = MathF.Min(Vector3.Distance(near[^1].Place, corner.Place), Vector3.Distance(far[^1].Place, corner.Place));
        float reach = MathF.Min(corner.Radius * MathF.Min(LongestBend, 2 * WidestBend / MathF.Max(inward, 1e-3f)), LongestShare * room);
        int from = Array.FindIndex(near, step => Vector3.Distance(step.Place, corner.Place) > reach);
        int to = Array.FindIndex(far, step => Vector3.Distance(step.Place, corner.Place) > reach);
        if (from < 0 || to < 0)
            return (one, other);
        Knot middle = OnBend(0.5f);
        Knot[] first = [middle, OnBend(0.25f), .. near[from..]], second = [middle, OnBend(0.75f), .. far[to..]];
        return (isOnesEnd ? [.. first.Reverse()] : first, isOthersEnd ? [.. second.Reverse()] : second);

        // A quadratic Bezier curve.
        Knot OnBend(float share) => new(
            Vector3.Lerp(Vector3.Lerp(near[from].Place, corner.Place, share), Vector3.Lerp(corner.Place, far[to].Place, share), share),
            Vector2.Lerp((share < 0.5f ? near[from] : far[to]).HalfSize, new Vector2(corner.Radius), 1 - MathF.Abs(2 * share - 1)));
    }

    private static Knot[] StepsFrom(Knot[] tube, bool isEnd)
    {
        Knot[] steps = AxisLine.Of(tube).Steps;
        return isEnd ? [.. steps.Reverse()] : steps;
    }

    /// <summary>
    /// Where structures meet, neither may leave the other. What links lymph nodes ends within one, and is free to.
    /// </summary>
    private List<Knot> JointsOf(Tube[] own)
    {
        // At its thicker end a tube comes from something, if only from an organ.
        List<Knot> joints = [.. own.Select(tube => tube.Knots[tube.Knots[0].HalfSize.X < tube.Knots[^1].HalfSize.X ? ^1 : 0] with { HalfSize = new(float.MaxValue) })];
        foreach (Tube tube in own)
        {
            foreach (Tube other in All.Where(other => other.MayMeet(tube) && other.Extent.Overlaps(tube.Extent)))
            {
                joints.AddRange(tube.Ends.Select(end => (End: end, Stem: other.NearestTo(end))).Where(joint => joint.Stem is not null)
                    .Select(joint => joint.End with { HalfSize = joint.Stem!.Value.HalfSize * Leeway }));
                joints.AddRange(other.Ends.Select(tube.NearestTo).OfType<Knot>().Select(stem => stem with { HalfSize = stem.HalfSize * Leeway }));
            }
        }
        return joints;
    }

    /// <summary>With the ends of tubes, their borders with the tubes of others that go on from there.</summary>
    private IEnumerable<(Vector3 Place, Seam Seam)> SeamsOf(BodyPart part) =>
        from own in All
        where own.Part == part && !own.IsLink
        from other in All
        where !other.IsLink && other.MayMeet(own) && other.Extent.Overlaps(own.Extent)
        from end in own.Ends
        from start in other.Ends
        let seam = Border(end, start)
        where seam is not null && EndsAlone(own, end) && EndsAlone(other, start)
            && !All.Any(third => third != own && third != other && third.Part.Tissue == part.Tissue && IsBeside(third, own, other) && third.Ends.Any(rival => IsRival(rival, end, start, ClearGain)))
        select (end.Place, seam.Value);

    /// <summary>Several tubes of one structure that meet are drawn as one, or are the strands of a bundle.</summary>
    private bool EndsAlone(Tube tube, Knot end) =>
        !All.Any(next => next.Part == tube.Part && next != tube && next.Ends.Any(root => Vector3.Distance(root.Place, end.Place) < end.HalfSize.X));

    private sealed record Tube(BodyPart Part, Knot[] Knots)
    {
        /// <summary>In radii: how far apart the steps onward are. And the cosine of the sharpest turn into them.</summary>
        private const float Stride = 1, Along = 0.6f;

        /// <summary>Facing out of the tube.</summary>
        public Knot[] Ends { get; } =
        [
            Knots[0] with { Facing = (Knots[0].Place - Knots[1].Place).Unit() },
            Knots[^1] with { Facing = (Knots[^1].Place - Knots[^2].Place).Unit() },
        ];

        public bool IsRing => Knots[0].Place == Knots[^1].Place;

        public bool IsTwig { get; init; }

        /// <summary>Whether it links lymph nodes, within which it ends.</summary>
        public bool IsLink { get; init; }

        public bool MayMeet(Tube other) => Part != other.Part && Part.Tissue == other.Part.Tissue && Part.SharesABodyWith(other.Part);

        public Tube MirroredAs(BodyPart part) =>
            new(part, new TubePath(Knots, []).For(part).Knots) { IsTwig = IsTwig };

        public Bounds Extent { get; } = Knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(knot.Place)).Grown(Knots.Max(knot => knot.HalfSize.X));

        /// <summary>Where it goes from a place on its axis, if that is about the same way.</summary>
        public IEnumerable<Knot> Onward(Knot from, Vector3 way, float length)
        {
            Knot[] steps = AxisLine.Of(Knots).Steps;
            int at = Enumerable.Range(0, steps.Length).MinBy(i => Vector3.DistanceSquared(steps[i].Place, from.Place));
            float cosine = Vector3.Dot((steps[Math.Min(at + 1, steps.Length - 1)].Place - steps[Math.Max(at - 1, 0)].Place).Unit(), way);
            if (MathF.Abs(cosine) < Along)
                yield break;
            Knot last = from;
            for (int i = at; i >= 0 && i < steps.Length && Vector3.Distance(steps[i].Place, from.Place) < length; i += MathF.Sign(cosine))
                if (Vector3.Distance(steps[i].Place, last.Place) > Stride * from.HalfSize.X)
                    yield return last = steps[i];
        }

        public bool RunsOnPast(Knot end) => Ends.All(own => Vector3.Distance(own.Place, end.Place) > 2 * own.HalfSize.X);

        /// <summary>The place on its axis that is nearest to the end of another tube, if that touches it.</summary>
        public Knot? NearestTo(Knot end)
        {
            Knot nearest = Knots.Zip(Knots.Skip(1), (from, to) => from.NearestTo(end.Place, to)).MinBy(place => Vector3.DistanceSquared(place.Place, end.Place));
            return Vector3.Distance(end.Place, nearest.Place) < end.HalfSize.X + nearest.HalfSize.X ? nearest : null;
        }
    }
}
