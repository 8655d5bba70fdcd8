using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>Strokes worked one after another on the left side of the body, and mirrored to the right.</summary>
public sealed class Sculpture : QuartetForm
{
    /// <summary>The distance to a work that has not been begun.</summary>
    private const float Nothing = 1000;

    /// <summary>In millimetres. Most are asked close to the surface, and few strokes matter there.</summary>
    private const float Near = 3;

    /// <summary>How much a fault counts where it is seldom seen.</summary>
    private const float Slight = 0.03f;

    private readonly Stroke[] moves, shaping, colouring, neglected;
    private readonly Reach[] reaches, blended;

    /// <summary>By how much the strokes that follow may yet lessen a distance.</summary>
    private readonly float slack;

    private readonly bool mirrored;

    [ThreadStatic]
    private static Memory? memory;

    private static int count;

    private readonly int number = Interlocked.Increment(ref count);

    public Sculpture(Stroke[] strokes)
    {
        mirrored = strokes.All(stroke => stroke.Tool != Tool.Unmirror);
        IsSmooth = strokes.Any(stroke => stroke.Tool is Tool.Smooth or Tool.Wall);
        Wall = strokes.FirstOrDefault(stroke => stroke.Tool == Tool.Wall);
        neglected = [.. strokes.Where(stroke => stroke.Tool == Tool.Neglect)];
        moves = [.. strokes.Where(stroke => stroke.Tool is Tool.Move or Tool.Crumple).Reverse()];
        shaping = [.. strokes.Where(stroke => stroke.Tool < Tool.Move)];
        reaches = Array.ConvertAll(shaping, stroke => new Reach(stroke));
        blended = [.. shaping.Where(stroke => stroke.Within is not null).Select(stroke => new Reach(stroke.Within!, stroke.Fade))];
        slack = 2 * shaping.Select(stroke => stroke.Soft).DefaultIfEmpty().Max()
            + shaping.Where(stroke => stroke.Tool is Tool.Swell or Tool.Roughen).Sum(stroke => MathF.Abs(stroke.Amount.X));
        colouring = [.. strokes.Where(stroke => stroke is { IsJoint: true } or { Tool: Tool.Paint or Tool.Tone or Tool.Lining } or { Tool: Tool.Add or Tool.Replace, Form: Sculpture })];
        Bounds whole = ExtentOf(strokes, form => form.WholeExtent);
        (Extent, WholeExtent) = (ExtentOf(strokes, form => form.Extent), mirrored ? whole.Including(whole.Max.Mirrored()) : whole);
    }

    /// <summary>Whether even its narrowest folds are shaded as round.</summary>
    public bool IsSmooth { get; }

    /// <summary>The stroke by which only a wall is left of the leaf's mesh, if there is one.</summary>
    public Stroke? Wall { get; }

    public override Bounds WholeExtent { get; }

    public override float Distance(Vector3 point) =>
        DistanceWithin(point, Near) is <= Near and float distance ? distance : DistanceWithin(point, float.PositiveInfinity);

    public override Vector128<float> Clearances(in Quartet points) => base.Clearances(Folded(points));

    public override Vector128<float> Distances(in Quartet points)
    {
        Vector128<float> near = Vector128.Create(Near), distances = DistancesWithin(points, near), known = Vector128.LessThanOrEqual(distances, near);
        return ~known == default ? distances : Vector128.ConditionalSelect(known, distances,
            DistancesWithin(points, Quartet.Asked(~known, Vector128.Create(float.PositiveInfinity))));
    }

    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest)
    {
        Memory memory = Sculpture.memory ??= new Memory();
        ref Answer answer = ref memory.Answers[number % memory.Answers.Length];
        if (memory.Depth == 0)
            memory.Question++;
        Answer known = answer.Work == this && answer.Question == memory.Question && answer.Points == points ? answer
            : new Answer(this, memory.Question, points, Vector128.Create(Quartet.Unasked), default);
        Vector128<float> missing = Vector128.GreaterThan(farthest, known.Farthest);
        if (missing == default)
            return known.Distances;
        memory.Depth++;
        Vector128<float> distances = Vector128.ConditionalSelect(missing, Measure(points, Quartet.Asked(missing, farthest)), known.Distances);
        memory.Depth--;
        answer = known with { Farthest = Vector128.Max(farthest, known.Farthest), Distances = distances };
        return distances;
    }

    private Vector128<float> Measure(in Quartet points, Vector128<float> farthest)
    {
        Quartet places = Unmoved(points);
        Vector128<float> asked = Quartet.IsAsked(farthest), shown = default;

        // Where a stroke is laid on in part, what was there before shows through however far away it is.
        foreach (ref readonly Reach reach in blended.AsSpan())
            shown |= reach.Holds(places, default);
        farthest = Vector128.ConditionalSelect(asked & shown, Vector128.Create(float.PositiveInfinity), farthest + Vector128.Create(slack));
        Vector128<float> distances = Vector128.Create(Nothing);
        for (int i = 0; i < shaping.Length; i++)
            if ((asked & reaches[i].Holds(places, Vector128.MinNative(distances, farthest))) is var held && held != default)
                distances = shaping[i].Apply(places, distances, Quartet.Asked(held, farthest));
        return distances;
    }

    /// <summary>
    /// The distance to the room that is set apart for a share of <paramref name="whole"/>, wherever that one's own surface runs, and hollow or not.
    /// </summary>
    public float DistanceToRoom(Form whole, Vector3 point)
    {
        float distance = -Nothing;
        foreach (Stroke stroke in shaping.Where(stroke => stroke.Form != whole && stroke.Tool != Tool.Hollow))
            distance = stroke is { Tool: Tool.Add, Form: Sculpture part } && part.IsMadeOf(whole) ? part.DistanceToRoom(whole, point)
                : stroke.Apply(new(point), Vector128.Create(distance), Quartet.Only(float.PositiveInfinity))[0];
        return distance;
    }

    /// <summary>Where the strokes that move and crumple this work take a point.</summary>
    public Vector3 Carried(Vector3 point)
    {
        Vector3 place = Folded(point);
        foreach (Stroke move in Enumerable.Reverse(moves))
            place += move.Shift(place);
        return mirrored && point.X < 0 ? place.Mirrored() : place;
    }

    /// <summary>How much it matters that the surface is true at a point.</summary>
    public float Importance(Vector3 point)
    {
        float importance = 1;
        foreach (Stroke stroke in neglected)
            importance *= float.Lerp(1, Slight, stroke.Strength(Unmoved(point)));
        return importance;
    }

    /// <summary>The parcel of space that falls to one of the works that this one is made of.</summary>
    public Form Around(Sculpture part) => shaping.Any(stroke => stroke.Form == part)
        ? new ParcelForm(part, [.. shaping.Select(stroke => stroke.Form).Where(form => form != part)], this)
        : throw new FormatException("The work after \"around\" must be a part of the one before it.");

    /// <summary>Lays this work's colours, and those of the works that it is made of, over what a point has.</summary>
    public SurfacePoint Coloured(SurfacePoint point, bool fromNear)
    {
        Vector3 place = Unmoved(point.Position);
        foreach (Stroke stroke in colouring)
        {
            if (stroke.Tool == Tool.Tone)
                point.Tendon = float.Lerp(point.Tendon, stroke.Amount.X, stroke.Strength(place));
            else if (stroke.Tool == Tool.Lining)
                point.IsCut |= stroke.Strength(place) > 0.5f;
            else if (stroke.IsJoint || stroke.Tool == Tool.Paint)
                point.Paint = Over(point.Paint, stroke.PaintAt(place, fromNear));
            else
                point = ((Sculpture)stroke.Form).Coloured(point with { Position = place }, fromNear) with { Position = point.Position };
        }
        return point;
    }

    private static Bounds ExtentOf(Stroke[] strokes, Func<Form, Bounds> extentOf)
    {
        Bounds extent = strokes.Where(stroke => stroke.Tool < Tool.Move).Aggregate(Bounds.Empty, (box, stroke) => stroke.Tool switch
        {
            Tool.Add or Tool.Replace => box.Including(extentOf(stroke.Form).Grown(MathF.Max(0, stroke.Amount.X) + stroke.Soft / 6)),
            Tool.Keep when stroke.Within is null => new Bounds(Vector3.Max(box.Min, extentOf(stroke.Form).Min), Vector3.Min(box.Max, extentOf(stroke.Form).Max)).Grown(MathF.Max(0, stroke.Amount.X)),
            _ => box,
        });
        return extent.IsEmpty ? extent : extent.Grown(strokes.Where(stroke => stroke.Tool is Tool.Swell or Tool.Roughen or Tool.Move or Tool.Crumple)
            .Select(stroke => stroke.Amount.Length()).DefaultIfEmpty().Max());
    }

    private static Vector4 Over(Vector4 below, Vector4 above)
    {
        float cover = above.W + below.W * (1 - above.W);
        return cover == 0 ? below : Vector4.Lerp(below, above, above.W / cover) with { W = cover };
    }

    /// <summary>Whether it begins with another work, or with one that does.</summary>
    private bool IsMadeOf(Form whole) => shaping.Any(stroke => stroke.Form == whole || stroke.Form is Sculpture part && part.IsMadeOf(whole));

    private Quartet Folded(in Quartet points) => mirrored ? points with { X = Vector128.Abs(points.X) } : points;

    private Vector3 Folded(Vector3 point) => mirrored ? point with { X = MathF.Abs(point.X) } : point;

    /// <summary>From where a point is to where the work was drawn, before strokes moved it.</summary>
    public Quartet Unmoved(in Quartet points)
    {
        if (moves.Length == 0)
            return Folded(points);
        Memory memory = Sculpture.memory ??= new Memory();
        if (memory.Moved.Work != this || memory.Moved.From != points)
            memory.Moved = (this, points, points == new Quartet(points[0]) ? new(Unmoved(points[0]))
                : new(Unmoved(points[0]), Unmoved(points[1]), Unmoved(points[2]), Unmoved(points[3])));
        return memory.Moved.To;
    }

    public Vector3 Unmoved(Vector3 point)
    {
        point = Folded(point);
        foreach (Stroke move in moves)
            point -= move.Shift(point);
        return point;
    }

    private readonly record struct Answer(Sculpture? Work, long Question, Quartet Points, Vector128<float> Farthest, Vector128<float> Distances);

    /// <summary>
    /// What the works that a work is made of have answered on this thread. Those that several of them share, as all gyri do the hemisphere, are
    /// asked again and again about one place. It ends with the question: what came before must not show in an answer.
    /// </summary>
    private sealed class Memory
    {
        public readonly Answer[] Answers = new Answer[256];
        public long Question;
        public int Depth;
        public (Sculpture? Work, Quartet From, Quartet To) Moved;
    }
}
