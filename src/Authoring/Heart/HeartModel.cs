/*
 * Gives each leaf of the heart its motion through one beat, as a MovingLeaf that builds a surface
 * for any frame. The constructor reads the tables once; after that the caller picks an overload,
 * Of(Shape) for leaves sculpted as the body's are, Of(BodyPart) for valves, arrows, blood and
 * conduction strands. Both draw on the same Contraction, so that walls and contents move together.
 * Muscle and strands also carry a Uv that ties a point to the frame in which the impulse reaches
 * it.
 */
namespace Authoring.Heart;

/// <summary>The leaves of the beating heart, each in every frame, in the frame of the body's tables.</summary>
public sealed class HeartModel
{
    /// <summary>In millimetres. Longer edges would not follow the bending of the walls, nor the impulse.</summary>
    private const float LongestEdge = 5;

    /// <summary>In millimetres: how far a leaf may stray between two poses.</summary>
    private const float WallTolerance = 0.3f, ValveTolerance = 0.2f, BloodTolerance = 2.5f;

    private const int TrianglesInSample = 40;

    private readonly BodyTables tables;
    private readonly Contraction contraction;
    private readonly Dictionary<string, Leaflet> leaflets;
    private readonly ILookup<string, TableRow> routes;

    /// <summary>
    /// Beat is made first because the contraction, the conduction and the arrows are built from it.
    /// An id may stand only once in arrows and valves, where ToDictionary throws on a duplicate,
    /// while several rows of blood may share one and make up a single stream.
    /// </summary>
    public HeartModel(BodyTables tables, Func<string, Table> read)
    {
        this.tables = tables;
        Beat = new Heartbeat(read("phases"));
        contraction = new Contraction(Beat, tables.Works["ventricles"]);
        Conduction = new Conduction(read("conduction"), Beat, tables.Works["opened_heart"]);
        Arrows = read("arrows").Rows.ToDictionary(row => row["id"], row => new FlowArrow(row, Beat));
        leaflets = read("valves").Rows.ToDictionary(row => row["id"], row => new Leaflet(row));
        routes = read("blood").Rows.ToLookup(row => row["id"]);
    }

    public Heartbeat Beat { get; }

    public Conduction Conduction { get; }

    public IReadOnlyDictionary<string, FlowArrow> Arrows { get; }

    /// <summary>Whether a leaf is shaped as the body's are, and not by one of the heart's own tables.</summary>
    public bool IsModelled(string id) => tables.Works.Has(id) || tables.PathsOf(id) != "";

    public MovingLeaf Of(Shape modelled)
    {
        Surface rest = Refined(modelled.Surface);
        bool isAtrium = modelled.Part.Tissue == "atrium";
        // UvOfMuscle looks points up by their index in this very surface, so refining has to come
        // first. It measures distances at rest, and the arrival times therefore do not shift as
        // the walls move.
        return Carried(rest) with { Uv = isAtrium || modelled.Part.Tissue == "ventricle" ? Conduction.UvOfMuscle(rest, isAtrium) : null };
    }

    /// <summary>
    /// The tables are tried in turn and the first that knows the id wins; an id that none of them
    /// has throws.
    /// </summary>
    public MovingLeaf Of(BodyPart part)
    {
        if (leaflets.TryGetValue(part.Id, out Leaflet? leaflet))
        {
            PhaseCurve opening = leaflet.IsInflow ? Beat.InflowValves : Beat.OutflowValves;
            // The leaflet opens within the resting heart and is carried afterwards, so its hinge
            // goes along with the ring.
            return new(frame => contraction.Carry(leaflet.At(opening[frame]), frame), ValveTolerance);
        }
        if (Arrows.TryGetValue(part.Id, out FlowArrow? arrow))
            return new(frame => arrow.At(frame, contraction.At(frame)), ValveTolerance);
        if (routes.Contains(part.Id))
        {
            var blood = new Bloodstream(routes[part.Id], Beat, tables.Works);
            return new(frame => blood.At(frame, contraction.At(frame)), BloodTolerance);
        }
        if (!Conduction.Has(part.Id))
            throw new FormatException($"{part.Where}: no table gives {part.ObjectName} a shape.");
        (Surface strands, Func<int, Vector2> uv) = Conduction.StrandsOf(part.Id);
        return Carried(strands) with { Uv = uv };
    }

    /// <summary>
    /// Works on a copy and halves long edges until a pass adds no points: an edge of 12 mm becomes
    /// 6, then 3, and the third pass finds nothing to mark.
    /// </summary>
    private static Surface Refined(Surface coarse)
    {
        Surface surface = Surface.Join([coarse]);
        for (int points = 0; points < surface.Points.Count;)
        {
            points = surface.Points.Count;
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles)
                for (int corner = 0; corner < 3; corner++)
                    if (Vector3.Distance(surface.At(triangle[corner]), surface.At(triangle[(corner + 1) % 3])) > LongestEdge)
                        splitter.Mark(triangle[corner], triangle[(corner + 1) % 3], 0.5f);
            splitter.Split();
        }
        return surface;
    }

    private MovingLeaf Carried(Surface rest)
    {
        // One triangle from each run spreads the sample over the whole surface: 1000 triangles
        // make runs of 25, hence 40 samples. Below 40 triangles the division gives 0, which Chunk
        // rejects, so Max sets runs of 1 and all are kept.
        Surface sample = rest.Subset(rest.Triangles.Chunk(Math.Max(1, rest.Triangles.Count / TrianglesInSample)).Select(some => some[0]));
        return new(frame => contraction.Carry(rest, frame), WallTolerance) { Sample = frame => contraction.Carry(sample, frame) };
    }
}
