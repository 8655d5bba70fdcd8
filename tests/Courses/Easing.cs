namespace Courses;

/// <summary>Moves courses out of what they cross, the thickest first, and takes their branches along.</summary>
public sealed class Easing(Anatomy body)
{
    /// <summary>In millimetres of radius: thicker vessels are laid by hand only.</summary>
    private const float Thickest = 7;

    /// <summary>So many detours are sought at once. The number is fixed, so that every machine comes to the same result.</summary>
    private const int Batch = 24;

    /// <summary>A move is handed on through so many forks.</summary>
    private const int Generations = 4;

    private readonly ILookup<Course, (Course Branch, int End)> branches = (
        from branch in body.Courses
        from end in Enumerable.Range(0, 2)
        let trunk = branch.Hosts[end].Where(host => !body.IsBead(host) && Detour.Holds(host, branch, end)).MaxBy(host => Rank(host, branch.End(end)))
        where trunk is Course
        select (Trunk: (Course)trunk, Branch: branch, End: end)).ToLookup(fork => fork.Trunk, fork => (fork.Branch, fork.End));

    private readonly ILookup<Course?, Bead> beads = body.Beads.ToLookup(bead => bead.StringAmong(body.Courses));

    /// <summary>Answers how many courses found a better way.</summary>
    public int Ease(IEnumerable<Course> courses, bool rightOfWay, float firmness)
    {
        var waiting = new Queue<Course>(courses.Select(course => course.Original ?? course).Distinct()
            .Where(course => course.Girth < Thickest && body.Movable.Contains(course.Part.Id)).OrderByDescending(course => course.Girth));
        int eased = 0;
        while (waiting.Count > 0)
        {
            Course[] batch = [.. Enumerable.Range(0, Math.Min(Batch, waiting.Count)).Select(_ => waiting.Dequeue())];
            var plans = new (Station[] Stations, Vector3[]? Offsets)[batch.Length];
            Parallel.For(0, batch.Length, i => plans[i] = (batch[i].Stations, new Detour(batch[i], body, rightOfWay, firmness).Find()));
            foreach ((Course course, (Station[] stations, Vector3[]? offsets)) in batch.Zip(plans))
            {
                // Its trunk has moved it since the detour was sought.
                if (stations != course.Stations)
                    waiting.Enqueue(course);
                else if (offsets is not null && offsets.All(offset => offset.Length() < body.Leeway))
                {
                    Move(course, offsets, Generations);
                    eased++;
                }
            }
        }
        Reseat();
        return eased;
    }

    /// <summary>Lays what belongs under the skin over the muscles, tendons and retinacula that cover it. Answers how many courses moved.</summary>
    public int Lift()
    {
        Course[] buried = [.. Burial.FindAll(body).Select(burial => burial.Course.Original ?? burial.Course).Distinct().OrderByDescending(course => course.Girth)];
        foreach (Course course in buried)
            foreach (Burial burial in Burial.Of(course, body).ToArray())
                if (burial.Lifts(body) is { } lifts)
                    Move(course, lifts, Generations);
        Reseat();
        return buried.Length;
    }

    /// <summary>Of all that an end lies in, its trunk is the thickest; one that it only touches comes last.</summary>
    private static float Rank(Obstacle host, Station end) =>
        (host is Course tube ? tube.Girth : Thickest) - (host.At(end.Place, 1).Height < 0 ? 0 : 2 * Thickest);

    /// <summary>Fitting few knots to a trunk may let a thin one slip off the end of its branch. What has not moved was laid so.</summary>
    private void Reseat()
    {
        foreach (IGrouping<Course, (Course Branch, int End)> trunk in branches)
            foreach ((Course branch, int end) in trunk.Where(fork => HasMoved(trunk.Key) || HasMoved(fork.Branch)))
            {
                (Vector3 place, float radius, _) = branch.End(end);
                if (trunk.Key.At(place, Thickest) is not { Height: < Thickest } footing || footing.Height < radius)
                    continue;
                Vector3 pull = -footing.Outward * (footing.Height + 0.2f);
                Pull(branch.Original ?? branch, end, branch.Original is null ? pull : pull.Mirrored(), Generations);
            }
    }

    private static bool HasMoved(Course course) => (course.Original ?? course).HasMoved;

    private void Move(Course course, Vector3[] offsets, int generations)
    {
        // Where both sides have the fork, the original's tells.
        var pulls = (course.Image is null ? [course] : new[] { course, course.Image })
            .SelectMany(side => branches[side].Select(fork =>
            {
                Vector3 pull = offsets[side.NearestStation(fork.Branch.End(fork.End).Place)];
                return (Branch: fork.Branch.Original ?? fork.Branch, fork.End, Pull: side.Original is null == fork.Branch.Original is null ? pull : pull.Mirrored());
            }))
            .DistinctBy(fork => (fork.Branch, fork.End)).Where(fork => fork.Branch != course && fork.Pull.Length() > 0.15f).ToArray();
        foreach ((Bead bead, int station) in beads[course].Select(bead => (bead, course.NearestStation(bead.Hold))).ToArray())
            bead.Move(offsets[station]);
        course.Move(offsets);
        if (generations == 0)
            return;
        foreach ((Course branch, int end, Vector3 pull) in pulls)
            Pull(branch, end, pull, generations - 1);
    }

    private void Pull(Course branch, int end, Vector3 pull, int generations)
    {
        if (!body.Movable.Contains(branch.Part.Id))
            return;
        float fade = MathF.Min(10 + 7 * pull.Length(), branch.Length);
        Move(branch, [.. branch.Stations.Select(station => pull * Numbers.Ease(fade, 0, branch.FromEnd(end, station)))], generations);
    }
}
