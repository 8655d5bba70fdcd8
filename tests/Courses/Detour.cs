namespace Courses;

/// <summary>
/// Finds how a course gets round what it lies in. Pushing each point out the nearest way would leave a tube that pierces a muscle
/// pierced still, half of it on either side. So the cheapest way through a lattice of sideways steps is found first (the Viterbi
/// algorithm), and only then rounded off.
/// </summary>
public sealed class Detour
{
    /// <summary>The lattice reaches so many cells from the axis; a cell is half a step wide.</summary>
    private const int Cells = 10, Side = 2 * Cells + 1, Middle = Cells * Side + Cells;

    /// <summary>Costs for one station, where lying just inside a muscle costs about four.</summary>
    private const float StrayCost = 0.012f, EndStrayCost = 0.1f, SeamStrayCost = 0.3f, ExaminedStrayCost = 0.6f, SwerveCost = 0.45f, LeastGain = 2;

    private const int RoundingPasses = 16;

    private readonly Course course;
    private readonly float cell;

    /// <summary>In stations: no bend that is added is shorter than this. Long and thick tubes are stiff.</summary>
    private readonly float stiffness;

    private readonly bool[] held;

    /// <summary>What a square millimetre of straying costs each station. Where its relations are examined, it was laid with care.</summary>
    private readonly float[] strayCosts;

    private readonly List<Hindrance>[] hindrances;

    /// <summary>With <paramref name="rightOfWay"/> the course takes no notice of thinner ones. <paramref name="firmness"/> is the share of its stiffness that it keeps.</summary>
    public Detour(Course course, Anatomy body, bool rightOfWay, float firmness)
    {
        this.course = course;
        cell = course.Step / 2;
        stiffness = firmness * (Math.Clamp(course.Length / 28, 1.5f, 11) + 1.6f * course.Girth) / course.Step;
        held = new bool[course.Stations.Length];
        strayCosts = [.. course.Stations.Select((station, i) =>
            body.Examined[course.Part].Any(slab => slab.Contains(station.Place with { X = MathF.Abs(station.Place.X) })) ? ExaminedStrayCost
            : i == 0 || i == held.Length - 1 ? EndStrayCost : StrayCost)];
        hindrances = [.. course.Stations.Select(_ => new List<Hindrance>())];
        foreach (Course side in course.Image is null ? [course] : new[] { course, course.Image })
        {
            held[0] |= side.Hosts[0].Exists(host => !body.IsBead(host) && Holds(host, side, 0));
            held[^1] |= side.Hosts[1].Exists(host => !body.IsBead(host) && Holds(host, side, 1));
            foreach (Neighbour neighbour in Neighbour.Of(side, body, Reach))
                if (!(rightOfWay && neighbour.Other is Course other && other.Girth < course.Girth) && !(side != course && HasTwin(neighbour.Other)))
                    Note(neighbour);
        }

        bool HasTwin(Obstacle other) => other is Outside || (other.Part.MirrorOf != "" || body.Mirrored.Contains(other.Part.Id));
    }

    /// <summary>So many stations before and after a crossing may move.</summary>
    private int RunUp => Cells + (int)(3 * stiffness);

    private float Reach => Cells * cell + course.Girth + 2;

    /// <summary>Whether an end goes where its host takes it. Where two tubes meet end to end, the thicker leads.</summary>
    public static bool Holds(Obstacle host, Course course, int end)
    {
        if (host is not Course tube)
            return true;
        bool endToEnd = Enumerable.Range(0, 2).Any(other => tube.Hosts[other].Contains(course)
            && Vector3.Distance(tube.End(other).Place, course.End(end).Place) < tube.End(other).Radius + course.End(end).Radius + 2);
        return !endToEnd || tube == course.Image || tube == course.Original
            || (tube.Girth, tube.Part.Id, tube.Index).CompareTo((course.Girth, course.Part.Id, course.Index)) > 0;
    }

    /// <summary>How far each station moves, or null where no better way is near.</summary>
    public Vector3[]? Find()
    {
        var offsets = new Vector3[held.Length];
        bool[] loose = new bool[held.Length];
        for (int i = 0; i < held.Length; i++)
            if (CostAt(i, default) > Hindrance.Tolerated)
                loose.AsSpan(Math.Max(i - RunUp, 0)..Math.Min(i + RunUp + 1, held.Length)).Fill(true);
        bool found = false;
        for (int from = Array.IndexOf(loose, true); from >= 0;)
        {
            int to = Array.IndexOf(loose, false, from) is >= 0 and int next ? next : loose.Length;
            found |= Improve(offsets, from, to);
            from = Array.IndexOf(loose, true, to);
        }
        return found ? offsets : null;
    }

    private void Note(Neighbour neighbour)
    {
        Bounds near = neighbour.Other.Extent.Grown(Reach);
        bool overstays = neighbour.Allowed is > 0 and < float.PositiveInfinity && Crossing.Find(neighbour) is not null;
        bool cuts = neighbour is { Allowed: 0, Other: Course other } && neighbour.Course.Girth <= other.Girth && Crossing.Find(neighbour) is not null;
        float clearUntil = -1;
        foreach ((int i, Station station) in neighbour.Course.Stations.Index())
        {
            if (neighbour.IsInSeam(station))
                strayCosts[i] = MathF.Max(strayCosts[i], SeamStrayCost);
            if (station.Along < clearUntil || !near.Contains(station.Place) || !neighbour.Counts(station))
                continue;
            float height = neighbour.Other.At(station.Place, 2 * Reach).Height;
            clearUntil = station.Along + height - Reach;
            if (height < Reach && (float.IsFinite(neighbour.Allowed) || height < 0 && neighbour.Other is Solid))
                hindrances[i].Add(new Hindrance(neighbour, station.Radius, height, overstays, cuts));
        }
    }

    private float CostAt(int i, Vector3 offset) => hindrances[i].Sum(hindrance => hindrance.CostAt(course.Stations[i].Place + offset, offset.Length()));

    private bool Improve(Vector3[] offsets, int from, int to)
    {
        Search(offsets, from, to);
        RoundOff(offsets, from, to);
        float gain = Enumerable.Range(from, to - from).Sum(i => CostAt(i, default) - CostAt(i, offsets[i]) - strayCosts[i] * offsets[i].LengthSquared());
        if (gain < LeastGain)
            Array.Clear(offsets, from, to - from);
        return gain >= LeastGain;
    }

    private bool IsFixed(int i, int from, int to) => held[i] || (i == from && i > 0) || (i == to - 1 && to < held.Length);

    private void Search(Vector3[] offsets, int from, int to)
    {
        var lattice = new Vector3[to - from][];
        var cameFrom = new int[to - from][];
        float[] costs = new float[Side * Side];
        Vector3 across = course.Heading(from).AnyPerpendicular();
        for (int i = from; i < to; i++)
        {
            Vector3 heading = course.Heading(i);
            across = across.Across(heading).Unit();
            Vector3 u = across * cell, v = Vector3.Cross(heading, across) * cell;
            Vector3[] places = lattice[i - from] = [.. Enumerable.Range(0, Side * Side).Select(k => u * (k / Side - Cells) + v * (k % Side - Cells))];
            (costs, cameFrom[i - from]) = Advance(costs, SwerveCost * (1 + stiffness / 2));
            for (int k = 0; k < costs.Length; k++)
                costs[k] += places[k].Length() > Cells * cell || (IsFixed(i, from, to) && k != Middle) ? float.PositiveInfinity : strayCosts[i] * places[k].LengthSquared();
            foreach (Hindrance hindrance in hindrances[i])
                hindrance.AddCosts(course.Stations[i].Place, places, costs);
        }
        int best = Array.IndexOf(costs, costs.Min());
        for (int i = to - 1; i >= from; i--)
        {
            offsets[i] = lattice[i - from][best];
            best = cameFrom[i - from][best];
        }
    }

    /// <summary>The cheapest way to each cell from one of the nine cells before it.</summary>
    private static (float[] Costs, int[] CameFrom) Advance(float[] before, float swerveCost)
    {
        float[] costs = [.. before];
        int[] cameFrom = [.. Enumerable.Range(0, before.Length)];
        for (int k = 0; k < before.Length; k++)
            for (int row = Math.Max(k / Side - 1, 0); row <= Math.Min(k / Side + 1, Side - 1); row++)
                for (int column = Math.Max(k % Side - 1, 0); column <= Math.Min(k % Side + 1, Side - 1); column++)
                {
                    float cost = before[row * Side + column] + swerveCost * (Math.Abs(row - k / Side) + Math.Abs(column - k % Side));
                    if (cost < costs[k])
                        (costs[k], cameFrom[k]) = (cost, row * Side + column);
                }
        return (costs, cameFrom);
    }

    /// <summary>Smooths the steps of the lattice away, while what the tube touches pushes back.</summary>
    private void RoundOff(Vector3[] offsets, int from, int to)
    {
        Blur(offsets, from, to);
        var pushes = new Vector3[offsets.Length];
        for (int pass = 0; pass < RoundingPasses; pass++)
        {
            for (int i = from; i < to; i++)
                pushes[i] = IsFixed(i, from, to) ? default : PushAt(i, offsets[i]);
            Blur(pushes, from, to);
            for (int i = from; i < to; i++)
                offsets[i] += pushes[i];
        }
    }

    /// <summary>A Gaussian blur along the course, as wide as it is stiff, by taking the mean of three again and again.</summary>
    private void Blur(Vector3[] values, int from, int to)
    {
        for (int pass = 0; pass < 1 + 1.5f * stiffness * stiffness; pass++)
        {
            Vector3 before = values[from];
            for (int i = from; i < to; i++)
            {
                Vector3 here = values[i];
                if (!IsFixed(i, from, to))
                    values[i] = (before + here + values[Math.Min(i + 1, to - 1)]) / 3;
                before = here;
            }
        }
    }

    private Vector3 PushAt(int i, Vector3 offset)
    {
        Vector3 push = -strayCosts[i] * offset;
        foreach (Hindrance hindrance in hindrances[i])
            push += hindrance.PushAt(course.Stations[i].Place + offset, offset.Length());
        push = push.Across(course.Heading(i));
        return push.Unit() * MathF.Min(0.6f * push.Length(), 0.6f * cell);
    }
}
