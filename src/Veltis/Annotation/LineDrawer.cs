/*
 * Collects the pointer's points from the draw signals of Controls and rebuilds the current stroke
 * as a smooth line with each new one. TelestraterManager switches it on and off through Activate
 * and Deactivate, and is told in return when a stroke has changed. The collected points are screen
 * pixels, while the finished lines hold the sheet's own units. A null current line means that the
 * next drag point starts a new stroke.
 */
namespace Veltis.Annotation;

/// <summary>Turns the pointer's way into smooth strokes. It sits on the sheet that they are drawn on.</summary>
public sealed class LineDrawer : Singleton<LineDrawer>
{
    /// <summary>
    /// A stroke of n pointer points is painted with 1 + 5 * (n - 1) points, so the limit is reached
    /// at the 1001st, with 5001.
    /// </summary>
    private const int numSegments = 5, countLimit = 5000, SmallScreen = 1024;
    private const string GateReason = "drawing";

    private readonly List<Polyline> lines = [];

    // Of the current stroke, in pixels.
    private readonly List<Vector2> mousePoints = [];
    private Polyline? currentLine;
    private bool canDraw, isCapturing;

    public IReadOnlyList<Polyline> Strokes => lines;

    /// <summary>In pixels.</summary>
    public static float lineWidth => Math.Max(Screen.Width, Screen.Height) > SmallScreen ? 12 : 6;

    private UiRect Sheet => Object.AsUi();

    public bool CanDraw() => canDraw;

    public void Activate()
    {
        Controls.EnableDraw();
        Controls.DisableKeyboard(this);
        InputGate.Close(this, GateReason, InputKinds.Model);
        Sheet.Get<Graphic>()!.BlocksPointer = canDraw = true;
    }

    public void Deactivate()
    {
        Controls.DisableDraw();
        Controls.EnableKeyboard(this);
        InputGate.Open(this, GateReason);
        Sheet.Get<Graphic>()!.BlocksPointer = canDraw = false;
        ClearLines();
    }

    /// <summary>
    /// Unlike Deactivate, keeps the strokes, the closed gates and the sheet's hold on the pointer.
    /// </summary>
    public void Pause() => canDraw = false;

    public void ClearLines()
    {
        foreach (var line in lines) line.Object.Destroy();
        lines.Clear();
        // Otherwise a drag still under way would add points to a destroyed line.
        currentLine = null;
    }

    public bool SafeToDraw(Vector2 pos) =>
        TelestraterManager.Required.checkOffLimitZones(pos) && !isCapturing && !TextboxManager.Required.InteractingWithTextbox();

    public void DrawStartHandler(Vector2 pos)
    {
        if (canDraw && SafeToDraw(pos)) BeginDraw(pos);
    }

    public void DrawHanlder(Vector2 pos)
    {
        if (!canDraw) return;
        if (SafeToDraw(pos)) Draw(pos);
        else EndDraw();
    }

    public void DrawEndHandler(Vector2 pos) => EndDraw();

    public void BeginDraw(Vector2 newPoint)
    {
        currentLine = Sheet.AddChild<Polyline>("DrawnLine").Stretch().Set(line => line.Thickness = lineWidth / Sheet.PixelsPerUnit);
        currentLine.Color = ColorManager.GetColor("note_ink");
        lines.Add(currentLine);
        mousePoints.Clear();
        Append(newPoint);
    }

    public void Draw(Vector2 newPoint)
    {
        if (currentLine == null) BeginDraw(newPoint);
        // Besides sparing needless points, this keeps neighbours apart: two equal ones would give
        // Spline a knot step of zero to divide by. It also returns here right after BeginDraw has
        // stored the same point.
        if (Vector2.DistanceSquared(mousePoints[^1], newPoint) <= 1) return;
        Append(newPoint);

        // A stroke is painted whole with every point, so a long one goes on as a new one.
        if (1 + numSegments * (mousePoints.Count - 1) >= countLimit) BeginDraw(newPoint);
    }

    public void EndDraw() => currentLine = null;

    /// <summary>Carries the strokes along with the picture.</summary>
    internal void Follow(Matrix3x2 change)
    {
        // Append rebuilds the whole line from pixels taken before the picture moved, which would
        // undo the change below, so the drag must go on as a new stroke.
        EndDraw();
        foreach (var line in lines) line.SetPoints([.. line.Points.Select(point => Vector2.Transform(point, change))]);
    }

    protected override void Begin()
    {
        Controls.OnDrawStart.Add(this, DrawStartHandler);
        Controls.OnDraw.Add(this, DrawHanlder);
        Controls.OnDrawEnd.Add(this, DrawEndHandler);
        ToolBar.Current.hiddenForCapture.Add(this, captures => isCapturing = captures);
    }

    /// <summary>
    /// A centripetal Catmull-Rom spline between b and c (Barry and Goldman's pyramid), which makes no loops in tight turns.
    /// </summary>
    private static Vector2 Spline(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float share)
    {
        static float Knot(Vector2 from, Vector2 to) => MathF.Sqrt(Vector2.Distance(from, to));

        float tb = Knot(a, b), tc = tb + Knot(b, c), td = tc + Knot(c, d), t = float.Lerp(tb, tc, share);
        // On the pyramid's lowest level t lies past the end of a to b and before the start of c to
        // d, so Lerp has to extrapolate. With points 4 pixels apart the knots are 0, 2, 4 and 6;
        // halfway t is 3, and the share for a to b is 1.5.
        Vector2 Between(Vector2 from, Vector2 to, float start, float end) => Vector2.Lerp(from, to, (t - start) / (end - start));

        Vector2 ab = Between(a, b, 0, tb), bc = Between(b, c, tb, tc), cd = Between(c, d, tc, td);
        return Between(Between(ab, bc, 0, tc), Between(bc, cd, tb, td), tb, tc);
    }

    private void Append(Vector2 point)
    {
        mousePoints.Add(point);
        // Built anew each time, because a new point replaces the guessed neighbour that shaped the
        // span before it.
        List<Vector2> smooth = [Sheet.ScreenToLocal(mousePoints[0])];
        for (int span = 0; span + 1 < mousePoints.Count; span++)
        {
            // At its two ends a stroke runs straight on.
            Vector2 from = mousePoints[span], to = mousePoints[span + 1];
            // Mirrors the next point: from (0, 0) to (3, 0) gives (-3, 0).
            var before = span > 0 ? mousePoints[span - 1] : 2 * from - to;
            var after = span + 2 < mousePoints.Count ? mousePoints[span + 2] : 2 * to - from;
            // Starts at 1, as step 0 would repeat the end of the span before.
            for (int step = 1; step <= numSegments; step++)
                smooth.Add(Sheet.ScreenToLocal(Spline(before, from, to, after, (float)step / numSegments)));
        }
        currentLine!.SetPoints([.. smooth]);
        TelestraterManager.Required.MarkAsChanged();
    }
}
