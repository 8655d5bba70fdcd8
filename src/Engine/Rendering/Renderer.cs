namespace Engine.Rendering;

/// <summary>Shows a mesh in a look, where its object stands.</summary>
public sealed class Renderer : Component
{
    public const int DefaultQueue = 3000, LastQueue = 9999;

    internal static List<Renderer> All { get; } = [];

    private Mesh? warped;

    /// <summary>Answers the mesh as it is shown, which is after the <see cref="Warp"/>.</summary>
    public Mesh? Mesh
    {
        get => field is null ? null : warped ??= Warped(Substitute ?? field);
        set
        {
            (field, warped) = (value, null);
            Wall = value is { IsWall: true } ? value.Name : null;
            DropNear();
        }
    }

    /// <summary>Is shown in place of the mesh and the finer one, until it is null again: the same thing, painted.</summary>
    public Mesh? Substitute
    {
        get;
        set
        {
            (field, warped) = (value, null);
            DropNear();
        }
    }

    /// <summary>Bends the mesh and the finer one, for drawing, picking and measuring alike. It leaves a deforming mesh alone.</summary>
    public Warp? Warp
    {
        get;
        set
        {
            (field, warped) = (value, null);
            DropNear();
        }
    }

    /// <summary>Where a finer mesh of the same name is to be had, which is drawn in the mesh's place from near.</summary>
    public MeshShelf? Near
    {
        get;
        set
        {
            field = value;
            DropNear();
        }
    }

    /// <summary>The name of what it is a piece of, if it is. Pieces of one thing have the same shade, and no edge shows where they meet.</summary>
    public string? Whole { get; set; }

    /// <summary>For a mesh that changes its shape. Such a one has no finer mesh from near.</summary>
    public Deformation? Deformation { get; init; }

    /// <summary>The shape of the <see cref="Deformation"/> that is shown.</summary>
    public Pose Pose { get; set; }

    public Look Look { get; set; } = Look.Plain;

    /// <summary>How far the look's fine pattern has slid over the mesh, in sizes of its features.</summary>
    public Vector2 DetailOffset { get; set; }

    /// <summary>What is not visible is neither drawn nor picked.</summary>
    public bool Visible { get => Enabled; set => Enabled = value; }

    /// <summary>
    /// White leaves the look as it is and grey dims it. A colour lights it up in that hue, the more the purer it is,
    /// and keeps its shading. An alpha below 1 turns it to glass.
    /// </summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>Fades it out whatever its tint: at 0 it is neither drawn nor picked. Near 1 it still looks solid.</summary>
    public float Visibility { get; set; } = 1;

    /// <summary>Below 1 it dims it, whatever its tint.</summary>
    public float Brightness { get; set; } = 1;

    /// <summary>
    /// Glass of a later queue is drawn over glass of an earlier one, whatever their distances. What is solid always comes first.
    /// </summary>
    public int Queue { get; set => field = Math.Clamp(value, 0, LastQueue); } = DefaultQueue;

    /// <summary>Unless faded itself, it stays plain to see behind any number of faded things. What is solid still hides it.</summary>
    public bool ShinesThrough { get; set; }

    /// <summary>For open surfaces, whose back must show too.</summary>
    public bool TwoSided { get; set; }

    /// <summary>While one of these is shown and solid, this is neither drawn nor picked, even where it reaches through them.</summary>
    public Renderer[] Covers { get; set; } = [];

    /// <summary>What a pick on this renderer answers. Without one, picks go through it.</summary>
    public Rgb? PickColor { get; set; }

    /// <summary>
    /// A picture laid over the mesh, whose texels a <see cref="PickMode.Map"/> pick answers. To change it, set another picture.
    /// </summary>
    public Picture? Map { get; set; }

    /// <summary>Whether the map is also seen, as far as its alpha covers the look's colour.</summary>
    public bool ShowsMap { get; set; }

    /// <summary>What is seen of the map, where that differs from what a pick reads.</summary>
    public Picture? MapColors { get; set; }

    /// <summary>In the world, whether visible or not. Without a mesh it is the point where the object stands.</summary>
    public Bounds Bounds => OwnBounds.Transformed(Object.WorldMatrix);

    public bool IsSolid => ShownTint.A >= 1;

    internal Bounds OwnBounds => Deformation?.Bounds ?? Mesh?.Bounds ?? default;

    private Color ShownTint => new(new Vector4(Tint.Rgb * Brightness, Tint.A * Visibility * (2 - Visibility)));

    internal MeshPlace? Place { get; set; }

    internal MeshPlace? NearPlace { get; set; }

    /// <summary>The one of the two that the pass at work draws.</summary>
    internal MeshPlace? Drawn { get; set; }

    /// <summary>The name of the mesh, if that is one of the walls of a closed room.</summary>
    internal string? Wall { get; private set; }

    /// <summary>A number that is the same in every run and differs between neighbours: it sets their shade and depth bias.</summary>
    internal ushort Seed
    {
        get
        {
            // Not string.GetHashCode, which changes from run to run.
            uint hash = 0;
            foreach (char letter in Whole ?? Mesh!.Name)
            {
                hash = (hash + letter) * 0x9E3779B1;
                hash ^= hash >> 15;
            }
            return (ushort)(hash * 0x9E3779B1 >> 16);
        }
    }

    /// <summary>How many triangles the finer mesh has that is drawn from near; 0 without one.</summary>
    public int NearTriangles => Mesh is null || Deformation is not null || Substitute is not null ? 0 : Near?.TrianglesOf(Mesh.Name) ?? 0;

    /// <summary>Read anew each time.</summary>
    public Mesh? TakeNear() => Near?.Take(Mesh!.Name) is { } near ? Warped(near) : null;

    internal void DropNear()
    {
        NearPlace?.Release();
        NearPlace = Drawn = null;
    }

    internal bool IsShownBy(int layerMask) =>
        IsRunning && Visibility > 0 && (layerMask >> Object.Layer & 1) != 0 && Mesh is { TriangleCount: > 0 } && !IsCovered(layerMask);

    internal DrawItem Describe(float lighting) =>
        new(this, Mesh!, Look, Object.WorldMatrix, ShownTint, Queue, TwoSided, lighting,
            ShowsMap ? MapColors ?? Map : null, Pose, DetailOffset, ShinesThrough);

    private bool IsCovered(int layerMask)
    {
        foreach (Renderer cover in Covers)
        {
            if (cover.IsSolid && cover.IsShownBy(layerMask))
                return true;
        }
        return false;
    }

    protected override void Wake() => All.Add(this);

    protected override void Removed()
    {
        // What goes is mostly what came last.
        if (All.LastIndexOf(this) is >= 0 and var index) All.RemoveAt(index);
        Place?.Release();
        Place = null;
        DropNear();
    }

    private Mesh Warped(Mesh mesh) => Warp is null || Deformation is not null ? mesh : Warp.Of(mesh);
}
