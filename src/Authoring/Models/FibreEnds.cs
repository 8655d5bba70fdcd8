/*
 * Walks the edges of a strap's mesh along its fibres, both ways from each point, and keeps the
 * length of the shorter walk and the place where it stopped. The constructor does the walking;
 * WidthOf and Refine work from the stored lengths. Refine reads these by point index, so it needs
 * the strap that the object was made from.
 */
namespace Authoring.Models;

/// <summary>Knows of each point of a strap how far along its fibre the nearer end is, and where.</summary>
internal sealed class FibreEnds
{
    /// <summary>An edge that leaves the fibre by more than this cosine doesn't follow it.</summary>
    private const float Aligned = 0.8f;

    private readonly List<float> ways = [];
    private readonly List<Vector3> places = [];

    public FibreEnds(Surface strap)
    {
        (int[] sites, int[][] around) = NearLigaments.Neighbours(strap);
        foreach (int site in sites)
        {
            (float way, int end) = new[] { Follow(strap, around, site, 1), Follow(strap, around, site, -1) }.MinBy(end => end.Way);
            ways.Add(way);
            places.Add(strap.At(end));
        }
    }

    public IReadOnlyList<float> Ways => ways;
    /// <summary>
    /// Refine adds to Ways alone, so these stay those of the points that the constructor saw.
    /// </summary>
    public IReadOnlyList<Vector3> Places => places;

    /// <summary>
    /// The longest way to a nearer end is about half the strap's length, so the divisor is about
    /// twice that length.
    /// </summary>
    public float WidthOf(Surface strap) => strap.Triangles.Sum(triangle => strap.AreaNormal(triangle).Length()) / (4 * ways.Max());

    /// <summary>Gives the strap four times as many faces.</summary>
    public void Refine(Surface strap)
    {
        var splitter = new EdgeSplitter(strap);
        foreach (Triangle triangle in strap.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                // The second triangle at an edge adds no point, hence the count below; between
                // ways of 2 and 4 the new one is 3.
                splitter.Mark(from, to, 0.5f);
                if (strap.Points.Count > ways.Count)
                    ways.Add((ways[from] + ways[to]) / 2);
            }
        }
        splitter.Split();
    }

    /// <summary>
    /// Goes to the neighbour best in line with the fibre until none is within Aligned; the count of
    /// points bounds the walk even on a ring.
    /// </summary>
    private static (float Way, int End) Follow(Surface strap, int[][] around, int start, int sense)
    {
        (float way, int at) = (0, start);
        Vector3 heading = sense * strap.Points[start].Fibre;
        for (int step = 0; step < strap.Points.Count; step++)
        {
            (float best, int next) = (Aligned, -1);
            foreach (int other in around[at])
                if (Vector3.Dot((strap.At(other) - strap.At(at)).Unit(), heading) is var along && along > best)
                    (best, next) = (along, other);
            if (next < 0)
                break;
            way += Vector3.Distance(strap.At(at), strap.At(next));
            at = next;
            // A fibre that points against the walk is flipped, or the next step would turn back.
            heading = strap.Points[at].Fibre is var fibre && Vector3.Dot(fibre, heading) < 0 ? -fibre : fibre;
        }
        return (way, at);
    }
}
