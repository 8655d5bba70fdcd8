namespace Veltis.Ar;

/// <summary>Dots on what the runtime has recognised, while it is switched on.</summary>
public sealed class PemrodPointcloudVisualizer(IARRuntime runtime) : Component
{
    private const int m_MaxPointsToShow = 300;
    private const float DotMetres = 0.012f;

    private readonly List<Renderer> dots = [];
    private readonly Mesh ball = Shapes.Sphere(sides: 6);

    protected override void Step()
    {
        int count = Math.Min(runtime.Points.Count, m_MaxPointsToShow);
        while (dots.Count < count) dots.Add(ARShapes.AddTo(Object, "Point", ball, DotMetres));
        for (int i = 0; i < dots.Count; i++)
        {
            dots[i].Visible = i < count;
            if (i < count) dots[i].Object.LocalPosition = runtime.Points[i];
        }
    }

    protected override void OnDisabled() => dots.ForEach(dot => dot.Visible = false);
}

/// <summary>A pane of glass for each surface, by its id.</summary>
public sealed class PemrodARPlaneVisualizer(SceneObject parent)
{
    private readonly Dictionary<string, SceneObject> m_Planes = [];

    public int planeLayer => ARShapes.ARLayer;

    public IReadOnlyDictionary<string, SceneObject> GetPlanes() => m_Planes;

    public void Show(IReadOnlyList<ARSurface> surfaces)
    {
        foreach (string lost in m_Planes.Keys.Except(surfaces.Select(surface => surface.ID)).ToArray())
        {
            m_Planes[lost].Destroy();
            m_Planes.Remove(lost);
        }
        foreach (var (id, center, size) in surfaces)
        {
            if (!m_Planes.TryGetValue(id, out var plane))
                plane = m_Planes[id] =
                    ARShapes.AddTo(parent, id, ARShapes.Square, 1).Set(pane => pane.Tint = Color.White.WithAlpha(0.25f)).Object;

            // Just under the marks that lie on it.
            (plane.LocalPosition, plane.LocalScale) = (center - Vector3.UnitY * 0.005f, new(size.X, 1, size.Y));
        }
    }
}

/// <summary>Shows the surfaces for as long as the user chooses a place on them.</summary>
public sealed class PemrodTrackedPlaneVisualizer(ARModeController mode) : Component
{
    public PemrodARPlaneVisualizer Planes => field ??= new(Object);

    protected override void Step() => Planes.Show(mode.IsRepositionModeOn() ? mode.Runtime.Surfaces : []);
}
