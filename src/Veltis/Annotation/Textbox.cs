namespace Veltis.Annotation;

/// <summary>A note over the picture. One pointer moves it; two fingers, or the grip in its corner, give it another size.</summary>
public sealed partial class Textbox : DragManager, IPointerDown, IPointerUp, IFocusScope
{
    public const float minWidth = 320;

    private const float SecondsToMakeWay = 0.5f;

    private readonly List<int> fingerIDList = [];

    // Pixels, y from the top.
    private Vector2 resizeStartPos1, resizeStartPos2, resizeCurrPosition1, resizeCurrPosition2;
    private bool mightBeDragging, needsResize, isGripped;

    // Where it belongs in the picture, and where that has put it so far: a small window may not have room for it there.
    private Vector2 place, shownAt;
    private readonly double placedAt = Clock.Time;

    public static float minHeight => UniversalAppMaster.IsIPad() ? 320 : 240;

    public InputField titleArea { get; }
    public InputField textArea { get; }
    public PemrodImageCS body { get; }
    public TextboxLeaderline leaderLine { get; }

    /// <summary>The manager destroys it at its next sweep.</summary>
    public bool markForDeletion { get; set; }

    public bool HasText => titleArea.Draft != "" || textArea.Draft != "";

    public bool isInteracting => mightBeDragging || isGripped || fingerIDList.Count > 0 || leaderLine.isUsingLeaderlineTool;

    public void OnPointerDown(PointerEvent pointer) => mightBeDragging = true;

    public void OnPointerUp(PointerEvent pointer) => mightBeDragging = false;

    public override void OnBeginDrag(PointerEvent pointer)
    {
        if (!fingerIDList.Contains(pointer.Id)) fingerIDList.Add(pointer.Id);
        var point = Screen.FlipY(pointer.Position);
        if (fingerIDList.Count == 1)
        {
            resizeCurrPosition1 = point;
            base.OnBeginDrag(pointer);
        }
        // The box has followed the first finger so far, so the resize counts from where that is now.
        else if (fingerIDList.Count == 2) (resizeStartPos1, resizeStartPos2, resizeCurrPosition2) = (resizeCurrPosition1, point, point);
        OnTextChange();
    }

    public override void OnDrag(PointerEvent pointer)
    {
        int place = fingerIDList.IndexOf(pointer.Id);
        if (place == 0) resizeCurrPosition1 = Screen.FlipY(pointer.Position);
        else if (place == 1) resizeCurrPosition2 = Screen.FlipY(pointer.Position);

        if (fingerIDList.Count > 1) needsResize = true;
        else base.OnDrag(pointer);
        leaderLine.AdjustLeader(isDraggingTarget: false);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        if (fingerIDList.IndexOf(pointer.Id) == 0) resizeCurrPosition1 = resizeCurrPosition2;
        fingerIDList.Remove(pointer.Id);
        needsResize = false;
        base.OnEndDrag(pointer);
        if (fingerIDList is [int left]) ResumeFrom(left, Screen.FlipY(resizeCurrPosition1));
    }

    /// <summary>One step of two fingers: the left one drives the left edge, the upper one the top. Their pixels count as units.</summary>
    public void Resize(Vector2 fingerPos1, Vector2 fingerPos2)
    {
        Vector2 way1 = fingerPos1 - resizeStartPos1, way2 = fingerPos2 - resizeStartPos2;
        Vector2 corner = new(Rect.X, -Rect.Y), size = Rect.Size, least = new(minWidth, minHeight);
        for (int axis = 0; axis < 2; axis++)
        {
            if (fingerPos1[axis] == fingerPos2[axis]) continue;
            var (near, far) = fingerPos1[axis] < fingerPos2[axis] ? (way1[axis], way2[axis]) : (way2[axis], way1[axis]);
            corner[axis] += near;
            size[axis] += far - near;
            if (size[axis] >= least[axis]) continue;
            if (near > 0 && far > 0) corner[axis] += size[axis] - least[axis];
            size[axis] = least[axis];
        }
        (resizeStartPos1, resizeStartPos2) = (fingerPos1, fingerPos2);
        Rect.AnchoredPosition = new(corner.X, -corner.Y);
        TakeSize(size);
    }

    public void ActivateTitleBox(PointerEvent pointer) => Edit(titleArea, pointer);

    public void ActivateTextBox(PointerEvent pointer) => Edit(textArea, pointer);

    /// <summary>From the title to the text and back; beyond them lie the buttons, such as the one that saves the note.</summary>
    public void MoveFocus(int direction)
    {
        var (from, to) = direction > 0 ? (titleArea, textArea) : (textArea, titleArea);
        if (from.HasFocus)
        {
            to.Activate();
            return;
        }
        UiFocus.Clear();
        ToolBar.Current.Keys.TakeOver();
    }

    public void OnTextChange() => TextboxManager.Required.modifiedSinceLastSave = true;

    public void Delete()
    {
        markForDeletion = true;
        OnTextChange();
    }

    /// <summary>Pulls the note back into the room that the bars leave.</summary>
    public void KeepInSight()
    {
        var taken = ScreenRoom.Taken;
        (minXPoint, maxXPoint, minYPoint) = (taken.Left + Margin, taken.Right + Margin, taken.Bottom + Margin);
        maxYPoint = Math.Max(UniversalAppMaster.IsIPad() ? 38 : 55, taken.Top + Margin);
        CorrectPosition();
        leaderLine.AdjustLeader(isDraggingTarget: false);
    }

    /// <summary>Carries the note and the end of its line along with the picture.</summary>
    internal void Follow(Matrix3x2 change)
    {
        // The picture may still be making way for it.
        if (Clock.Time - placedAt < SecondsToMakeWay) return;
        // It has been moved since.
        if (Rect.AnchoredPosition != shownAt) place = Rect.AnchoredPosition;
        Rect.AnchoredPosition = place = Vector2.Transform(place, change);
        leaderLine.target.AnchoredPosition = Vector2.Transform(leaderLine.target.AnchoredPosition, change);
        KeepInSight();
        shownAt = Rect.AnchoredPosition;
    }

    protected override void Begin()
    {
        KeepInSight();
        ResizeHeaderArea();
    }

    protected override void Step()
    {
        if (needsResize) Resize(resizeCurrPosition1, resizeCurrPosition2);
        needsResize = false;
    }

    private void Edit(InputField field, PointerEvent pointer)
    {
        if (fingerIDList.Count == 0) field.OnPointerDown(pointer);
    }

    private void DragGrip(PointerEvent pointer)
    {
        Vector2 corner = pointer.Position / PixelsPerUnit + new Vector2(GripSize / 2, -GripSize / 2);
        Vector2 room = new(ScalingManager.ScaledScreenWidth() - maxXPoint - Rect.X, Rect.Y - minYPoint);
        TakeSize(Vector2.Max(new(minWidth, minHeight), Vector2.Min(room, new(corner.X - Rect.X, Rect.Y - corner.Y))));
    }

    private void TakeSize(Vector2 size)
    {
        Rect.SizeDelta = size;
        leaderLine.AdjustLeader(isDraggingTarget: false);
        OnTextChange();
    }
}
