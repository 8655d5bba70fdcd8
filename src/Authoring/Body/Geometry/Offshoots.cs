namespace Authoring.Body.Geometry;

/// <summary>
/// Draws the tubes of one vessel or nerve as they grow, which shows when it stands alone. Where one goes on as another they are one tube; branches
/// part from their stem little by little, and never thicker than it; corners become bends, and a loose end thins out.
/// </summary>
/// <param name="joints">Where tubes of others meet these, and how far they may stray there.</param>
/// <param name="hasTwig">Whether one may grow from there.</param>
public sealed class Offshoots(IReadOnlyList<Knot> joints, Func<Knot, bool> hasTwig)
{
    /// <summary>The cosine of the sharpest turn in which one tube goes on as another.</summary>
    private const float SharpestTurn = -0.1f;

    /// <summary>The cosine of the sharpest turn in which a branch comes from the thicker end of its stem.</summary>
    private const float Recurrent = -0.5f;

    /// <summary>In radii: the length in which a loose end thins out; and what is left of it.</summary>
    private const float Taper = 7, Tip = 0.45f;

    /// <summary>The same for an end among twigs, which is one of them and no thicker.</summary>
    private const float TaperAmongTwigs = 14, TipAmongTwigs = 0.5f;

    /// <summary>In millimetres: thicker tubes end as if cut.</summary>
    private const float Thick = 1.5f;

    /// <summary>What grows from the loose ends.</summary>
    public IReadOnlyList<Knot[]> Twigs => twigs;

    private readonly List<Knot[]> twigs = [];

    public Knot[][] Join(Knot[][] tubes)
    {
        ILookup<bool, Knot[]> byForm = tubes.ToLookup(tube => tube[0].Place == tube[^1].Place);
        AxisLine[] drawn = [.. Chained([.. byForm[false]]).Select(AxisLine.Of)];
        var grown = new Dictionary<AxisLine, AxisLine>();
        return [.. byForm[true], .. drawn.Select(line =>
        {
            Knot[] tube = Grown(line, drawn, grown).Eased(joints).Knots();
            if (IsLoose(line, line.Steps[0], drawn))
                tube = Ended(tube);
            return IsLoose(line, line.Steps[^1], drawn) ? [.. Ended([.. tube.Reverse()]).Reverse()] : tube;
        })];
    }

    private Knot[] Ended(Knot[] tube)
    {
        Knot[][] own = [.. Geometry.Twigs.Of(tube).Where(twig => hasTwig(twig[0]))];
        twigs.AddRange(own);
        return own.Length > 0 ? Thinned(tube, TaperAmongTwigs, TipAmongTwigs) : Thinned(tube);
    }

    /// <summary>Ties tubes that meet end to end into one, the straightest pair first.</summary>
    private static List<Knot[]> Chained(List<Knot[]> tubes)
    {
        while (true)
        {
            var ways = tubes.SelectMany(tube => new (Knot[] Tube, Knot[] Knots)[] { (tube, tube), (tube, [.. tube.Reverse()]) }).ToArray();
            var pairs =
                from first in ways
                from second in ways
                let end = first.Knots[^1]
                let start = second.Knots[0]
                where first.Tube != second.Tube && Vector3.Distance(end.Place, start.Place) < end.HalfSize.X + start.HalfSize.X
                let turn = Vector3.Dot((end.Place - first.Knots[^2].Place).Unit(), (second.Knots[1].Place - start.Place).Unit())
                where turn > SharpestTurn
                orderby turn descending
                select (first, second);
            if (pairs.FirstOrDefault() is not ({ Tube: not null } one, var other))
                return tubes;
            tubes.Remove(one.Tube);
            tubes.Remove(other.Tube);
            tubes.Add([.. one.Knots, .. other.Knots[1..]]);
        }
    }

    /// <summary>A line with the stretches of other lines out of which it grows. Those have grown before it.</summary>
    private AxisLine Grown(AxisLine line, AxisLine[] drawn, Dictionary<AxisLine, AxisLine> grown)
    {
        // Of two that grow out of each other, the first comes as it was drawn.
        if (!grown.TryAdd(line, line))
            return grown[line];
        return grown[line] = Rooted(Rooted(line).Reversed()).Reversed();

        AxisLine Rooted(AxisLine branch)
        {
            Knot end = branch.Steps[0];
            (AxisLine? stem, int fork) = drawn.Where(other => other != line).Select(other => (Stem: other, Fork: other.NearestTo(end.Place)))
                .Where(seat => seat.Stem.Touches(seat.Fork, end) && seat.Stem.HasRoomAround(seat.Fork))
                .OrderBy(seat => Vector3.Distance(seat.Stem.Steps[seat.Fork].Place, end.Place)).FirstOrDefault();
            return stem is null ? branch : Sprung(branch, Grown(stem, drawn, grown), stem.Steps[fork], !IsLoose(line, branch.Steps[^1], drawn));
        }
    }

    /// <summary>It comes from the thicker end of its stem, unless it would have to turn back sharply.</summary>
    private static AxisLine Sprung(AxisLine branch, AxisLine stem, Knot at, bool goesOn)
    {
        int fork = stem.NearestTo(at.Place);
        float arriving = Vector3.Dot(stem.Heading(fork), branch.HeadingFrom(at));
        int thicker = stem.WayToThickerEnd, smoother = arriving > 0 ? -1 : 1;
        return branch.GrowingFrom(stem, fork, thicker != 0 && -thicker * arriving > Recurrent ? thicker : smoother, goesOn);
    }

    private bool IsLoose(AxisLine line, Knot end, AxisLine[] drawn) => end.HalfSize.X <= Thick
        && !joints.Any(joint => Vector3.Distance(joint.Place, end.Place) < 0.01f)
        && !drawn.Any(other => other != line && other.Touches(other.NearestTo(end.Place), end));

    /// <summary>What has been drawn thinner toward its end needs no more of it: it would end in a thorn.</summary>
    private static Knot[] Thinned(Knot[] tube)
    {
        float end = tube[0].HalfSize.X;
        return Thinned(tube, Taper, Math.Clamp(Tip * tube.Max(knot => knot.HalfSize.X) / end, Tip, 1));
    }

    private static Knot[] Thinned(Knot[] tube, float taper, float tip) => [.. tube.Select(knot => knot with
    {
        HalfSize = knot.HalfSize * float.Lerp(tip, 1, MathF.Min(1, Vector3.Distance(knot.Place, tube[0].Place) / (taper * tube[0].HalfSize.X))),
    })];
}
