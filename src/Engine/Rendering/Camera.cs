namespace Engine.Rendering;

public enum ClearMode
{
    SolidColor,

    /// <summary>Draws over what the cameras before it left.</summary>
    DepthOnly,
}

public enum PickMode
{
    /// <summary>The picking colour of the nearest renderer; white where there is none.</summary>
    Objects,

    /// <summary>The very texel of the nearest renderer's map; black where that has no map, or there is none.</summary>
    Map,
}

/// <summary>Draws the renderers on its layers, looking along its object's +z. Screen points are pixels from the bottom left.</summary>
public sealed class Camera : Component
{
    internal static List<Camera> All { get; } = [];

    /// <summary>From the bottom of the view to its top, in degrees.</summary>
    public float FieldOfView { get; set; } = 30;

    /// <summary>Where the view axis meets the picture, which spans -1..1: the picture slides, and its perspective stays.</summary>
    public Vector2 LensShift { get; set; }

    /// <summary>Enlarges or shrinks the picture about the view axis, and leaves its perspective too.</summary>
    public float LensZoom { get; set; } = 1;

    /// <summary>The view's width by its height, when that is not its rectangle's: the picture is stretched to fit.</summary>
    public float? FixedAspect { get; set; }

    /// <summary>The screen point where the view axis meets the picture.</summary>
    public Vector2 AxisPoint => PixelRect.Center + LensShift * PixelRect.Size / 2;

    public float NearClip { get; set; } = 0.1f;

    public float FarClip { get; set; } = 1000;

    /// <summary>Cameras draw from the lowest depth to the highest.</summary>
    public float Depth { get; set; }

    public ClearMode Clear { get; set; }

    public Color Background { get; set; } = Color.Black;

    /// <summary>One bit for each layer that it draws.</summary>
    public int CullingMask { get; set; } = ~0;

    /// <summary>Its part of the window or target, in fractions from the bottom left.</summary>
    public Rect ViewRect { get; set; } = new(0, 0, 1, 1);

    /// <summary>Where it draws in place of the window.</summary>
    public RenderTexture? Target { get; set; }

    public Bloom Bloom { get; } = new();

    /// <summary>Soft shadow where the surfaces that it shows meet.</summary>
    public bool AmbientObscurance { get; set; } = true;

    public Rect PixelRect => new(Pixels.X, Pixels.Y, Pixels.Width, Pixels.Height);

    public float Aspect => Pixels is { IsEmpty: false } box ? (float)box.Width / box.Height : 1;

    internal PixelBox Pixels
    {
        get
        {
            Vector2 size = Target is null ? Screen.Size : new Vector2(Target.Width, Target.Height);
            Rect shown = ViewRect.Intersect(new Rect(0, 0, 1, 1));
            Vector2 min = Vector2.Round(shown.Min * size), max = Vector2.Round(shown.Max * size);
            return new PixelBox((int)min.X, (int)min.Y, (int)(max.X - min.X), (int)(max.Y - min.Y));
        }
    }

    /// <summary>Made from position and rotation alone: a scaled rig must not stretch the view.</summary>
    internal Viewpoint Viewpoint => new(
        Matrix4x4.CreateTranslation(-Object.Position) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Object.Rotation)),
        new Vector4(Magnification, LensShift.X, LensShift.Y), NearClip, FarClip);

    private Vector2 Magnification =>
        LensZoom * new Vector2(1 / (FixedAspect ?? Aspect), 1) / MathF.Tan(float.DegreesToRadians(FieldOfView) / 2);

    /// <summary>The screen point, and in Z the depth along the view axis, which is negative behind the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        Vector3 seen = Vector3.Transform(point, Viewpoint.View);
        Vector2 offset = seen.Z == 0 ? Vector2.Zero : new Vector2(seen.X, seen.Y) * Magnification / seen.Z;
        return new Vector3(PixelRect.Center + (offset + LensShift) * PixelRect.Size / 2, seen.Z);
    }

    /// <summary>The point under a screen point whose depth along the view axis is Z.</summary>
    public Vector3 ScreenToWorld(Vector3 point) =>
        Object.Position + Vector3.Transform(new Vector3(SlopesAt(point.AsVector2()), 1) * point.Z, Object.Rotation);

    /// <summary>How far what lies under a screen point is to the right of the view axis and above it, for each step ahead.</summary>
    public Vector2 SlopesAt(Vector2 screenPoint) =>
        ((screenPoint - PixelRect.Center) * 2 / Vector2.Max(PixelRect.Size, Vector2.One) - LensShift) / Magnification;

    /// <summary>
    /// What lies under a screen point right now, also in the middle of a frame. Glass is hit like anything else.
    /// Outside the camera's rectangle, and while graphics are not running, nothing is hit.
    /// </summary>
    public Rgb Pick(Vector2 screenPoint, PickMode mode = PickMode.Objects)
    {
        Rgb nothing = mode == PickMode.Objects ? Rgb.White : Rgb.Black;
        if (!Graphics.IsRunning || !PixelRect.Contains(screenPoint))
            return nothing;
        return Graphics.Drawer.Passes.Pick.Pick(Viewpoint.Through((int)screenPoint.X, (int)screenPoint.Y, Pixels), CullingMask, mode, nothing);
    }

    /// <summary>
    /// The surface under a screen point, or else the place in the picture nearest to it that shows one: a screen point, and in Z the
    /// depth along the view axis. Glass is looked through as long as anything lies behind it. Null for an empty picture.
    /// </summary>
    public Vector3? FindSurface(Vector2 screenPoint) => FindSurface(screenPoint, Renderer.All);

    /// <summary>The same, as if these were all there is.</summary>
    public Vector3? FindSurface(Vector2 screenPoint, IEnumerable<Renderer> among)
    {
        List<Renderer> shown = [.. among.Where(renderer => renderer.IsShownBy(CullingMask))];
        if (DepthAt(screenPoint, shown) is { } depth)
            return new Vector3(screenPoint, depth);

        var line = new SightLine(Viewpoint.View, SlopesAt(screenPoint), NearClip);
        var nearest = new Vector3(float.PositiveInfinity);
        foreach (Renderer renderer in shown.OrderBy(line.OffsetOf))
            line.Approach(renderer, ref nearest);
        Vector2 place = screenPoint + nearest.AsVector2() * Magnification * PixelRect.Size / 2;
        return PixelRect.Contains(place) ? new Vector3(place, nearest.Z) : null;
    }

    /// <summary>
    /// The surface that fills the picture around a screen point, even if the point itself lies in a gap of it, as between two fingers:
    /// the nearest one that shows at the point or at two places close to it. Null if there is none.
    /// </summary>
    /// <param name="reach">In pixels.</param>
    public Vector3? FindSurfaceAround(Vector2 screenPoint, float reach)
    {
        const int rays = 6;
        const float depthOfOneThing = 0.1f;
        var line = new SightLine(Viewpoint.View, SlopesAt(screenPoint), NearClip);
        float slope = (SlopesAt(screenPoint + new Vector2(0, reach)) - SlopesAt(screenPoint)).Length();
        List<Renderer> close = Renderer.All.FindAll(renderer => renderer.IsShownBy(CullingMask) && line.OffsetOf(renderer) <= slope);

        List<Vector3> found = [];
        for (int i = 0; i <= 2 * rays; i++)
        {
            // Two rings, the outer one turned by half a step.
            (float sin, float cos) = MathF.SinCos(i * MathF.PI / rays);
            Vector2 point = screenPoint + new Vector2(sin, cos) * (i == 2 * rays ? 0 : i % 2 == 0 ? reach / 2 : reach);
            if (DepthAt(point, close) is { } depth)
                found.Add(new Vector3(point, depth));
        }
        return found.OrderBy(place => place.Z)
            .Select(first => found.FindAll(place => place.Z >= first.Z && place.Z <= first.Z * (1 + depthOfOneThing)))
            .Where(thing => thing.Count > 1 || thing[0].AsVector2() == screenPoint)
            .Select(thing => (Vector3?)thing.MinBy(place => Vector2.Distance(place.AsVector2(), screenPoint)))
            .FirstOrDefault();
    }

    /// <summary>How far what shows its surface at a place reaches behind it, along the line from the eye.</summary>
    /// <param name="place">A screen point and a depth, as <see cref="FindSurface(Vector2)"/> finds them.</param>
    public float ThicknessAt(Vector3 place)
    {
        const float tolerance = 0.0001f;
        var line = new SightLine(Viewpoint.View, SlopesAt(place.AsVector2()), NearClip);
        return Obstacles().SelectMany(renderer => line.StretchesWithin(Rect.Between(default, default), place.Z + tolerance, renderer))
            .Select(stretch => stretch.End - place.Z).Append(0).Max();
    }

    /// <summary>The box around all that the camera shows, also beside the picture.</summary>
    public Bounds BoundsOfShown() =>
        Renderer.All.Where(renderer => renderer.IsShownBy(CullingMask))
            .Aggregate(Bounds.Empty, (box, renderer) => box.Including(renderer.Bounds));

    /// <summary>
    /// How far the camera can go towards a place in the picture until its near plane cuts that place, or anything before it.
    /// </summary>
    /// <param name="place">A screen point and a depth, as <see cref="FindSurface(Vector2)"/> finds them.</param>
    public float WayTo(Vector3 place)
    {
        Vector2 slopes = SlopesAt(place.AsVector2());
        var line = new SightLine(Viewpoint.View, slopes, NearClip);
        var nearPlane = Rect.Between((SlopesAt(PixelRect.Min) - slopes) * NearClip, (SlopesAt(PixelRect.Max) - slopes) * NearClip);
        float depth = place.Z;
        foreach (Renderer renderer in Obstacles())
            depth = line.DepthWithin(nearPlane, renderer, depth);
        return depth - NearClip;
    }

    /// <summary>
    /// How far the camera must go ahead, or back (negative) if that is shorter, to be in the open: neither within a thing nor shut in by
    /// things on all sides.
    /// </summary>
    /// <param name="farthest">It goes no farther ahead than this.</param>
    /// <param name="clearance">What lies so close before it, anywhere in the picture, is in its way.</param>
    public float WayToOpen(float farthest, float clearance)
    {
        var line = new SightLine(Viewpoint.View, Vector2.Zero, NearClip);
        var picture = Rect.Between(SlopesAt(PixelRect.Min) * clearance, SlopesAt(PixelRect.Max) * clearance);
        List<Renderer> obstacles = Obstacles();
        List<(float Start, float End)> taken = [.. obstacles
            .SelectMany(renderer => line.StretchesWithin(picture, farthest + clearance, renderer))
            .Select(stretch => (stretch.Start - clearance, stretch.End))];
        return taken.SelectMany(stretch => (float[])[stretch.Start, stretch.End]).Append(0)
            .Where(way => way <= farthest && !taken.Exists(stretch => stretch.Start < way && way < stretch.End))
            .OrderBy(MathF.Abs)
            .FirstOrDefault(way => IsOpen(Object.Position + Vector3.Transform(Vector3.UnitZ, Object.Rotation) * way, obstacles));
    }

    /// <summary>The depth of the surface at a screen point, seen through glass as long as anything lies behind it.</summary>
    private float? DepthAt(Vector2 screenPoint, List<Renderer> shown)
    {
        var line = new SightLine(Viewpoint.View, SlopesAt(screenPoint), NearClip);
        float solid = float.PositiveInfinity;
        foreach (Renderer renderer in shown.Where(renderer => renderer.IsSolid).OrderBy(line.StartOf))
            solid = line.DepthOf(renderer, solid);
        if (float.IsFinite(solid))
            return solid;

        float glass = shown.Where(renderer => !renderer.IsSolid).Select(renderer => line.DepthOf(renderer))
            .Where(float.IsFinite).DefaultIfEmpty().Max();
        return glass > 0 ? glass : null;
    }

    /// <summary>Whether one could leave a place backwards, sideways, upwards or downwards.</summary>
    private bool IsOpen(Vector3 place, List<Renderer> obstacles)
    {
        const float quarter = MathF.PI / 2;
        Quaternion[] ways =
        [
            Quaternion.CreateFromYawPitchRoll(2 * quarter, 0, 0), Quaternion.CreateFromYawPitchRoll(quarter, 0, 0),
            Quaternion.CreateFromYawPitchRoll(-quarter, 0, 0), Quaternion.CreateFromYawPitchRoll(0, quarter, 0),
            Quaternion.CreateFromYawPitchRoll(0, -quarter, 0),
        ];
        return Array.Exists(ways, way =>
        {
            Matrix4x4 view = Matrix4x4.CreateTranslation(-place) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Object.Rotation * way));
            var line = new SightLine(view, Vector2.Zero, 0);
            return !obstacles.Exists(renderer => float.IsFinite(line.DepthOf(renderer)));
        });
    }

    /// <summary>What can be in the camera's way: what is solid, and glass where there is nothing else.</summary>
    private List<Renderer> Obstacles()
    {
        List<Renderer> shown = Renderer.All.FindAll(renderer => renderer.IsShownBy(CullingMask));
        List<Renderer> solid = shown.FindAll(renderer => renderer.IsSolid);
        return solid.Count > 0 ? solid : shown;
    }

    /// <summary>Draws into <see cref="Target"/> at once and at the best quality, also while the camera is switched off.</summary>
    public void Render() => Graphics.Drawer.DrawNow(this, Target ?? throw new InvalidOperationException("The camera has no target to draw into."));

    /// <summary>The running cameras of a target, or of the window, in drawing order.</summary>
    internal static void CollectStack(RenderTexture? target, List<Camera> stack)
    {
        stack.Clear();
        foreach (Camera camera in All)
        {
            if (!camera.IsRunning || camera.Target != target)
                continue;
            int place = stack.Count;
            while (place > 0 && stack[place - 1].Depth > camera.Depth)
                place--;
            stack.Insert(place, camera);
        }
    }

    protected override void Wake() => All.Add(this);

    protected override void Removed() => All.Remove(this);
}
