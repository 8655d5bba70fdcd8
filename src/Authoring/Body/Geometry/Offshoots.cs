namespace Authoring.Body.Geometry;

/// <summary>
/// Draws the tubes of one vessel or nerve as they grow, which shows when it stands alone. Branches leave from within their stem, along it, and
/// never thicker than it; kinks are eased, and a loose end thins out.
/// </summary>
/// <param name="joints">Where tubes of others meet these: there they stay as they are.</param>
public sealed class Offshoots(IReadOnlySet<Vector3> joints)
{
    /// <summary>In the stem's radii: so far before the place where it was drawn a branch begins, and so far after it is free.</summary>
    private const float Parting = 2.5f, Free = 2.2f;

    /// <summary>As a share of the stem's radius: the widest branch.</summary>
    private const float Widest = 0.9f;

    /// <summary>How many times as wide as drawn a branch is where it begins.</summary>
    private const float WidenedRoot = 1.5f;

    /// <summary>The cosine of the sharpest turn between two stretches that is no kink.</summary>
    private const float Smooth = 0.8f;

    /// <summary>In a tube's radii, and in millimetres: so far a point may move from where it was drawn.</summary>
    private const float Farthest = 3, FarthestOfAll = 2;

    /// <summary>In radii: the length in which a loose end thins out; and what is left of it.</summary>
    private const float Taper = 7, Tip = 0.4f;

    /// <summary>In millimetres: thicker tubes end as if cut.</summary>
    private const float Thick = 1.5f;

    private const int StepsBetweenKnots = 8, Passes = 4;

    public Knot[][] Join(Knot[][] tubes)
    {
        tubes = Array.ConvertAll(tubes, Unkinked);
        Knot[][] curves = Array.ConvertAll(tubes, Curve);
        return [.. tubes.Select((tube, i) =>
        {
            Knot[][] others = [.. curves.Where((_, other) => other != i)];
            return Ended([.. Ended(tube, others).Reverse()], others).Reverse().ToArray();
        })];
    }

    /// <summary>Where a tube turns sharply, its point moves toward the line between the next ones.</summary>
    private Knot[] Unkinked(Knot[] tube)
    {
        Knot[] eased = [.. tube];
        for (int pass = 0; pass < Passes; pass++)
        {
            for (int i = 1; i + 1 < tube.Length; i++)
            {
                Vector3 drawn = tube[i].Place, arriving = eased[i].Place - eased[i - 1].Place, leaving = eased[i + 1].Place - eased[i].Place;
                if (joints.Contains(drawn) || Vector3.Dot(arriving.Unit(), leaving.Unit()) > Smooth)
                    continue;
                Vector3 between = Vector3.Lerp(eased[i - 1].Place, eased[i + 1].Place, arriving.Length() / (arriving.Length() + leaving.Length()));
                Vector3 shift = (eased[i].Place + between) / 2 - drawn;
                float farthest = MathF.Min(Farthest * tube[i].HalfSize.X, FarthestOfAll);
                eased[i] = tube[i] with { Place = drawn + shift * MathF.Min(1, farthest / MathF.Max(shift.Length(), 1e-6f)) };
            }
        }
        return eased;
    }

    private static Knot[] Curve(Knot[] tube)
    {
        Vector3[] places = Numbers.Curve(Array.ConvertAll(tube, knot => knot.Place), StepsBetweenKnots, closed: false);
        return [.. places.Select((place, i) =>
        {
            (int knot, int step) = Math.DivRem(i, StepsBetweenKnots);
            return new Knot(place, Vector2.Lerp(tube[knot].HalfSize, tube[Math.Min(knot + 1, tube.Length - 1)].HalfSize, step / (float)StepsBetweenKnots));
        })];
    }

    /// <summary>The tube with its first end in the stem on which it stands, no thicker than the tube in which it goes on, or thinned out if it is loose.</summary>
    private Knot[] Ended(Knot[] tube, Knot[][] others)
    {
        Knot end = tube[0];
        var touched = others.SelectMany(stem => stem.Select((knot, i) => (Stem: stem, Joint: i, Distance: Vector3.Distance(knot.Place, end.Place), knot.HalfSize)))
            .Where(place => place.Distance < place.HalfSize.X + end.HalfSize.X).OrderBy(place => place.Distance).ToArray();
        if (touched.Length == 0)
            return joints.Contains(end.Place) || end.HalfSize.X > Thick ? tube : Thinned(tube);
        (Knot[] stem, int joint, _, _) = touched[0];
        if (joint > 0 && joint < stem.Length - 1)
            return Rooted(tube, stem, joint);
        Vector2 onward = touched.Select(place => place.HalfSize).MaxBy(size => size.X);
        return joints.Contains(end.Place) ? tube : [end with { HalfSize = Vector2.Min(end.HalfSize, onward) }, .. tube[1..]];
    }

    private static Knot[] Rooted(Knot[] branch, Knot[] stem, int joint)
    {
        (Vector3 place, float radius) = (stem[joint].Place, stem[joint].HalfSize.X);
        Knot[] free = [.. branch.SkipWhile(knot => Vector3.Distance(knot.Place, place) < Free * radius)];
        if (free.Length == 0)
            return branch;
        int back = Vector3.Dot(stem[joint + 1].Place - stem[joint - 1].Place, free[0].Place - place) > 0 ? -1 : 1, root = joint;
        while (root + back >= 0 && root + back < stem.Length && Vector3.Distance(stem[root].Place, place) < Parting * radius)
            root += back;
        float widest = Widest * radius, width = MathF.Min(widest, WidenedRoot * branch[0].HalfSize.X);
        return [stem[root] with { HalfSize = new(width) }, .. free.Select(knot => knot with { HalfSize = Vector2.Min(knot.HalfSize, new(widest)) })];
    }

    private static Knot[] Thinned(Knot[] tube)
    {
        (Knot end, Knot next) = (tube[0], tube[1]);
        Knot tip = end with { HalfSize = end.HalfSize * Tip };
        float share = Taper * end.HalfSize.X / Vector3.Distance(end.Place, next.Place);
        return share > 0.7f ? [tip, .. tube[1..]]
            : [tip, new Knot(Vector3.Lerp(end.Place, next.Place, share), Vector2.Lerp(end.HalfSize, next.HalfSize, share)), .. tube[1..]];
    }
}
