namespace Courses;

/// <summary>An obstacle as one course meets it.</summary>
public sealed class Neighbour(Course course, Obstacle other, HashSet<(Obstacle, Station)> seams, float allowed)
{
    /// <summary>In millimetres: a free end may sink this far along into the soft thing that it supplies.</summary>
    private const float Twig = 8;

    /// <summary>In millimetres, with so many radii more: this far from a fork its tubes may still be one.</summary>
    private const float Fork = 6, BranchRadii = 2, TrunkRadii = 1.2f;

    /// <summary>The same for a branch of something that is no tube: it may lie deep in it.</summary>
    private const float Root = 18, RootRadii = 3;

    /// <summary>In millimetres under the surface of either muscle.</summary>
    private const float DeepestSeam = 4;

    public Course Course { get; } = course;
    public Obstacle Other { get; } = other;

    /// <summary>For how many millimetres the course may lie in it.</summary>
    public float Allowed { get; } = other is Outside ? 0 : allowed;

    /// <summary>The skin, for what belongs just under it.</summary>
    public bool IsCover { get; } = other is Outside && allowed > 0;

    /// <summary>An axis that lies lower than this over the surface crosses it: more than half of the tube is gone.</summary>
    public float Lowest => Other is Course ? -0.1f : -Math.Clamp(Course.Girth / 3, 0.15f, 0.6f);

    /// <summary>The same along a stretch. There a thin vessel is lost to the eye in a thick one even sooner, which from near is a little fuller.</summary>
    public float LowestBeside => Other is Course tube && Course.IsInTree && tube.IsInTree && tube.Girth > 2 * Course.Girth ? 0.25f : Lowest;

    public static Neighbour[] Of(Course course, Anatomy body, float reach)
    {
        Obstacle[] others = [.. body.Around(course, reach).Where(other => other.Part != course.Part)];
        Obstacle[] muscles = Array.FindAll(others, other => other.Part.Tissue == "muscle");
        HashSet<(Obstacle, Station)> seams = [.. course.Stations.SelectMany(station => SeamAt(station.Place, muscles), (station, muscle) => (muscle, station))];
        return Array.ConvertAll(others, other => new Neighbour(course, other, seams, MathF.Max(
            body.Passages.Allowed(course.Part, other.Part),
            other is Course ? body.Passages.Allowed(other.Part, course.Part) : 0)));
    }

    /// <summary>Where two muscles are drawn into each other, what lies just under the facing surfaces of both lies between them.</summary>
    public bool IsInSeam(Station station) => seams.Contains((Other, station));

    /// <summary>False where lying in the obstacle is a matter of course: at a fork, in a node or ganglion, at the tip of a twig.</summary>
    public bool Counts(Station station)
    {
        if (Other.IsKnotOf(Course) || IsInSeam(station))
            return false;
        for (int end = 0; end < 2; end++)
        {
            if (Other is Course tube && (Course.IsKinOf(tube) || tube.IsKinOf(Course)))
            {
                if (IsAtFork(Course, end, tube, station) || IsAtFork(tube, end, Course, station))
                    return false;
            }
            else if (Course.IsKinOf(Other))
            {
                if (Course.Hosts[end].Contains(Other) && Course.FromEnd(end, station) < Root + RootRadii * station.Radius)
                    return false;
            }
            else if (Other is Solid { Family: null or "duct", Part.Tissue: not ("bone" or "tooth") } && Course.Hosts[end].Count == 0 && Course.FromEnd(end, station) < Twig)
                return false;
        }
        return true;
    }

    private static IEnumerable<Obstacle> SeamAt(Vector3 place, Obstacle[] muscles)
    {
        var sides = muscles.Where(muscle => muscle.Extent.Contains(place)).Select(muscle => (Muscle: muscle, Footing: muscle.At(place, DeepestSeam)))
            .Where(side => side.Footing.Height is < 0 and > -DeepestSeam).ToArray();
        return sides.Where(side => sides.Any(other => other.Muscle.Part != side.Muscle.Part && Vector3.Dot(other.Footing.Outward, side.Footing.Outward) < -0.3f))
            .Select(side => side.Muscle);
    }

    /// <summary>In a tree only the trunk itself and what springs from it close by are excused, not any vessel that passes the fork.</summary>
    private static bool IsAtFork(Course branch, int end, Course trunk, Station station) => IsNearEnd(branch, end, trunk, station) && branch.Hosts[end].Exists(host =>
        trunk.IsInTree ? host == trunk || Enumerable.Range(0, 2).Any(root => trunk.Hosts[root].Contains(host) && IsNearEnd(trunk, root, branch, station))
        : host.Family == trunk.Family);

    private static bool IsNearEnd(Course tube, int end, Course other, Station station) =>
        Vector3.Distance(tube.End(end).Place, station.Place) < Fork + BranchRadii * tube.End(end).Radius + TrunkRadii * other.Girth;
}
