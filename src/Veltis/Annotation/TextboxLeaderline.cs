namespace Veltis.Annotation;

/// <summary>The line from a note to the spot that it speaks of. It is pulled out of the tab on the note's edge.</summary>
public sealed class TextboxLeaderline : UiComponent
{
    private const float LineWidth = 5, DotSize = 22;

    private readonly UiRect beneath;
    private readonly Polyline line;

    internal TextboxLeaderline(UiRect box, UiRect handles)
    {
        var tab = handles.AddFill("Leader Tab", "note_ink").Rounded(Corners.Full).Set(it => it.HitMargin = Space.M);
        tab.Object.Add(Handle());
        baseRT = tab.Rect;
        PlaceTab(Side = Align.Right);

        beneath = box.AddChild("Leader").Hidden();
        line = beneath.AddChild<Polyline>("Line").Stretch().Set(it => it.Thickness = LineWidth);
        line.Color = ColorManager.GetColor("note_ink");
        var dot = beneath.AddFill("Leader End", "note_ink").Sized(DotSize).At(Align.BottomLeft).Pivoted(Align.Center);
        dot.Rounded(Corners.Full).Outlined("white", 3).Set(it => it.HitMargin = Space.L).Object.Add(Handle());
        target = dot.Rect;
    }

    public UiRect baseRT { get; }

    public UiRect target { get; }

    /// <summary>The edge of the note that the tab is on.</summary>
    public Align Side { get; private set; }

    public bool IsShown => beneath.Object.ActiveSelf;

    public bool isUsingLeaderlineTool { get; private set; }

    private static float baseSizeMax => UniversalAppMaster.IsIPad() ? 46 : 23;

    private static float baseSizeMin => UniversalAppMaster.IsIPad() ? 16 : 8;

    public static bool IsWithinWSRect(Vector2 point, UiRect rt) =>
        rt.ScreenArea is var area && point == Vector2.Clamp(point, area.Min, area.Max);

    public void LeaderInit() => isUsingLeaderlineTool = true;

    public void LeaderBaseDragStart() => beneath.Object.SetActive(true);

    public void LeaderDrag(PointerEvent pointer)
    {
        target.ScreenPosition = Vector2.Clamp(pointer.Position, Vector2.Zero, Screen.Size);
        AdjustLeader(isDraggingTarget: true);
        TextboxManager.Required.modifiedSinceLastSave = true;
    }

    /// <summary>Dropping the end back on its own note takes the line away.</summary>
    public void LeaderDragStop(PointerEvent pointer)
    {
        bool isDropped = pointer.IsDragging && (IsWithinWSRect(pointer.Position, baseRT) || IsWithinWSRect(pointer.Position, Rect));
        if (isDropped) beneath.Object.SetActive(false);
        isUsingLeaderlineTool = false;
    }

    public void AdjustLeader(bool isDraggingTarget)
    {
        if (!IsShown) return;
        FixLeaderButtonPosition(isDraggingTarget);
        var start = Rect.LocalToScreen(Side.ToAnchor() * Rect.Size);
        line.SetPoints(line.Rect.ScreenToLocal(start), line.Rect.ScreenToLocal(target.ScreenPosition));
    }

    /// <summary>The tab goes to the side beyond which the end lies farthest. A note that is moved over the end hides the line.</summary>
    public void FixLeaderButtonPosition(bool isDraggingTarget)
    {
        var box = Rect.ScreenArea;
        var beyond = target.ScreenPosition - Vector2.Clamp(target.ScreenPosition, box.Min, box.Max);
        Side = Math.Abs(beyond.X) >= Math.Abs(beyond.Y)
            ? beyond.X < 0 ? Align.Left : Align.Right
            : beyond.Y < 0 ? Align.Bottom : Align.Top;
        beneath.Faded(!isDraggingTarget && beyond == Vector2.Zero ? 0 : 1);
        PlaceTab(Side);
    }

    /// <summary>Line and end stay where they are when the note moves, so they hang beside it, just beneath.</summary>
    internal void MoveBesideBox()
    {
        beneath.Object.SetParent(Object.Parent, keepWorld: false);
        beneath.Stretch().Object.SiblingIndex = Object.SiblingIndex;
    }

    protected override void Removed() => beneath.Object.Destroy();

    private DragHandle Handle() =>
        new() { Pressed = LeaderInit, Began = LeaderBaseDragStart, Moved = LeaderDrag, Released = LeaderDragStop };

    private void PlaceTab(Align side)
    {
        var outward = 2 * side.ToAnchor() - Vector2.One;
        baseRT.At(side).Pivoted(Align.Center).AnchoredPosition = outward * baseSizeMin / 2;
        baseRT.SizeDelta = outward.X == 0 ? new(baseSizeMax, baseSizeMin) : new(baseSizeMin, baseSizeMax);
    }
}
