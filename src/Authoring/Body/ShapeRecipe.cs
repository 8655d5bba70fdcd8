namespace Authoring.Body;

/// <summary>All that decides the shape of one leaf. Its text is the leaf's key in the cache.</summary>
public sealed record ShapeRecipe(string Lumps, Bounds? Limits, float Cell, int Triangles, string PathText, FibrePlan? Fibres)
{
    /// <summary>How many times its triangles a sculpted leaf has from near. The relief of bones is studied most closely.</summary>
    private const int FinerBone = 8, Finer = 4, FewestFine = 1200;

    /// <summary>The same for the brain, which is all folds.</summary>
    private const int FinerBrain = 16, FewestOfBrain = 4800;

    /// <summary>Across a sculpted leaf: with fewer its edges would be chipped, however small it is.</summary>
    private const int FewestCells = 80;

    /// <summary>The least cells across a figure from near.</summary>
    private const int CellsFromNear = 160;

    public WorkText? Work { get; init; }

    public int FineTriangles { get; init; }

    /// <summary>Tubes follow their curve more closely, and ligaments show more of their fibres.</summary>
    public bool IsFine { get; init; }

    /// <summary>Edges of what is sculpted are as round as its form, which costs many triangles.</summary>
    public bool HasRoundEdges { get; init; }

    /// <summary>Where it is smooth, no edge can be told from a fold and be rounded by itself.</summary>
    public bool HasFolds { get; init; }

    private BuildCache? Cache { get; init; }

    public static ShapeRecipe Of(BodyPart part, BodyTables tables, BuildCache cache) => tables.LumpsOf(part.Id) != "" || tables.Works.Has(part.Id)
        ? new(tables.LumpsOf(part.Id), part.Limits, part.Cell, part.Triangles, tables.PathsOf(part.Id), tables.FibresOf(part))
        {
            Work = tables.Works.Has(part.Id) ? new WorkText(tables.Works, part.Id) : null,
            FineTriangles = part.Tissue == "brain"
                ? Math.Max(FewestOfBrain, part.Triangles * FinerBrain)
                : Math.Max(FewestFine, part.Triangles * (part.Tissue is "bone" or "tooth" ? FinerBone : Finer)),
            HasFolds = part.Tissue == "brain",
            Cache = cache,
            IsFine = tables.IsCloseUp,
        }
        : new("", null, 0, 0, tables.PathsOf(part.Id), tables.FibresOf(part)) { IsFine = tables.IsCloseUp };

    /// <summary>Roughly the number of grid cells on the surface, by which the slowest are started first.</summary>
    public float Effort => Limits is { } box ? box.Size.LengthSquared() / (Cell * Cell) : Triangles * 100;

    /// <summary>What is drawn from near: the same shape with more triangles.</summary>
    public ShapeRecipe Finest() => this with { Triangles = FineTriangles, IsFine = true, HasRoundEdges = true };

    public Surface Build() => Build(null);

    /// <summary>With a bed, the bands and webs are laid on it.</summary>
    public Surface Build(Bed? bed)
    {
        Surface whole = Lumps == "" ? new Surface() : Melt(Figure.Parse(Lumps));
        if (Work is not null)
            whole.Append(Cast(Work.Parse()));
        foreach (Surface path in Paths.Build(PathText, bed, IsFine))
            whole.Append(path);
        if (whole.Triangles.Count == 0)
            throw new FormatException("It has no shape, or none inside its limits.");
        Fibres?.Apply(whole);
        if (Fibres is null)
            foreach (ref SurfacePoint point in whole.PointSpan)
                point.Fibre = default;
        return whole;
    }

    private Surface Melt(Figure figure)
    {
        if (Cell <= 0 || Triangles <= 0)
            throw new FormatException("A figure needs cell_mm and triangles.");
        if (figure.Extent.IsEmpty)
            throw new FormatException("It has no shape, since all its lumps carve.");
        Bounds box = Limits ?? figure.Extent;
        float cell = HasRoundEdges ? MathF.Min(Cell, box.Size.Length() / CellsFromNear) : Cell;
        Surface solid = figure.ToSurface(box, cell, Triangles);
        if (HasRoundEdges)
            figure.Settle(solid, cell);
        List<Surface> pieces = solid.Pieces();
        if (Fibres is not null)
            pieces.ForEach(piece => FibrePlan.FollowLumps(piece, figure));
        return Surface.Join(pieces);
    }

    private Surface Cast(Sculpture work)
    {
        if (Cell <= 0 || Triangles <= 0 || work.Extent.IsEmpty)
            throw new FormatException("A sculpted leaf needs cell_mm, triangles and something added.");
        Bounds box = Limits ?? work.Extent;
        float cell = MathF.Min(Cell, box.Size.Length() / FewestCells);
        var casting = new Casting(work, cell, Magnifier.None);

        // Sampling the grid is the dear part, so the coarse and the fine mesh are made from one cast.
        byte[] CastRough() => casting.CastRough(box, Math.Max(FineTriangles, Triangles)).ToBytes();
        byte[] rough = Cache?.Get($"rough {Work} {Limits} {Cell} {FineTriangles}", CastRough) ?? CastRough();
        Surface surface = casting.Finish(Surface.FromBytes(rough), Triangles);
        if (HasRoundEdges && work.IsSmooth)
            casting.Settle(surface);
        if (HasRoundEdges && work.Wall is null && !(HasFolds && work.IsSmooth))
            surface = EdgeRounding.Of(surface, work, cell);
        Painter.Colour(surface, work, fromNear: HasRoundEdges);
        if (work.Wall is not { } wall)
            return surface;
        if (wall.Within is { } opening)
        {
            float[] heights = [.. surface.Points.Select(point => opening.Distance(point.Position))];
            EdgeSplitter.SplitAlongBorder(surface, ref heights, opening.Distance);
        }
        return Wall.Of(surface, wall.Amount.X, triangle => wall.Within?.Distance(surface.Centre(triangle)) < 0);
    }
}
