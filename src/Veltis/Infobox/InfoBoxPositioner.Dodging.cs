namespace Veltis.Infobox;

// The card hangs from the top of its frame. Where it leaves no room beside it, the body shrinks into the room below it. Else, when a
// tap calls the card up and it would land on that very spot, it comes in at the bottom instead, and stays there until it has left
// again: a box that hops about is worse than one in the way.
public sealed partial class InfoBoxPositioner
{
    /// <summary>How much of the body round a tap is worth seeing.</summary>
    private const float TapClearance = Space.XXL;

    /// <summary>A narrower strip beside the box is no place for the body.</summary>
    private const float LeastShareBeside = 0.25f;

    /// <summary>A view that reaches so much further than the screen is one of a detail, and shrinks for no box.</summary>
    private const float WholeView = 1.1f;

    /// <summary>However wide it is.</summary>
    private const float LeastSizeBeside = 0.5f;

    private float heightMadeWayFor, sizeBeside = 1;

    /// <summary>How far the body has gone aside, as a share of the way into the middle of the free room.</summary>
    private float shareAside = 1;

    private bool viewIsNew;
    private Vector2 tap;
    private long frameOfTap = -1;

    /// <summary>Where the middle of the picture lies while the box has no say in it, as the camera counts it.</summary>
    public Vector2 RestingShift
    {
        get;
        set
        {
            field = value;
            ShiftBody();
        }
    }

    /// <summary>How large the picture is then.</summary>
    public float RestingZoom
    {
        get;
        set
        {
            field = value;
            ShiftBody();
        }
    } = 1;

    /// <summary>The share of the screen's width that is left of the open box.</summary>
    private float FreeShare => GetInfoBoxLeftmostEdgePosition() / ScalingManager.ScaledScreenWidth();

    /// <summary>The camera has been sent to a structure from as far away as the box needs.</summary>
    private static bool IsMadeToFit => Camera.Framing.ShiftHere != null && Camera.CloseUpOn == null;

    /// <summary>Where the middle of the picture lies in the middle of that.</summary>
    private float ShiftBeside => ScreenRoom.Taken.Left / ScalingManager.ScaledScreenWidth() + FreeShare - 1;

    /// <summary>On a phone that lies on its side and on an upright tablet the box stands on the body, and there is room beside it.</summary>
    private bool PushesBodyAside => FreeShare > LeastShareBeside
        && FreeShare < 0.5f + (StaysInTheMiddle ? 0 : CameraRig.BodyHalfWidth * Screen.Height / Screen.Width);

    /// <summary>The views of the table are as wide as the screen.</summary>
    private static bool StaysInTheMiddle => UniversalAppMaster.IsIPad() && ContentModes.Has(ModeTraits.LiesOnTable);

    /// <summary>On an upright phone.</summary>
    internal bool StandsAboveBody => FreeShare <= LeastShareBeside;

    /// <summary>The same, or a panel takes what is beside the box.</summary>
    internal bool LeavesRoomOnlyBelow(IStagedMode? mode) => StandsAboveBody
        || mode?.Covered is { Left: > 0, Bottom: 0 }
        && GetInfoBoxLeftmostEdgePosition() - mode.Covered.Left <= LeastShareBeside * ScalingManager.ScaledScreenWidth();

    /// <summary>A finger has just called the box up. Its second tap must meet the body where the first did, and not the box.</summary>
    private bool AwaitsSecondTap =>
        !IsInSight && frameOfTap == Clock.Frame && Controls.IsInputTypeTouch() && (StandsAboveBody || PushesBodyAside);

    /// <summary>Called before the box comes into sight, once its sections have their heights.</summary>
    internal void ChooseEdge()
    {
        if (IsInSight) return;
        bool isTapped = frameOfTap == Clock.Frame;
        float height = InfoBox.Required.TargetHeight + InfoBoxRoom.Margin;
        float belowTop = Rect.Y - tap.Y, aboveBottom = Rect.Height - belowTop;
        if (!keepsRoom) (sizeBeside, shareAside) = (1, 1);
        if (!keepsRoom && PushesBodyAside && SizeBeside() is var size)
            (sizeBeside, shareAside) = (size ?? 1, size == null && isTapped ? ShareThatBaresTap(belowTop < height + TapClearance) : 1);
        bool covers = isTapped && !PushesBodyAside && !StandsAboveBody
            && tap.X > LeftEdgeAt(GetReopenPosition()) && belowTop < height + TapClearance;
        StandAt(covers && aboveBottom > Math.Max(height, belowTop) ? Align.Bottom : Align.Top);
    }

    // Only the picture moves: the camera's pose, and with it the history and every saved view, stays as it is.
    public void ShiftBody()
    {
        var cameras = ObjectInspectionCamera.Required;
        var lens = stagedLens ?? UnstagedLens();
        cameras.MainCamera.LensShift = cameras.GlassBodyCamera.LensShift = lens.AsVector2();
        cameras.MainCamera.LensZoom = cameras.GlassBodyCamera.LensZoom = lens.Z;
    }

    private Vector3 UnstagedLens()
    {
        heightMadeWayFor = card.Height;
        float openness = Math.Clamp(1 - NormalizedAt(Rect.X), 0, 1);
        Vector3 resting = new(RestingShift, RestingZoom * viewZoom);
        if (StandsAboveBody)
        {
            var ofView = new Vector3(1, 1, viewZoom);
            var lens = Vector3.Lerp(resting, LensBelow(card.Height) * ofView, openness);
            return roomKept == 0 ? lens : Vector3.Lerp(lens, LensBelow(heightKept) * ofView, roomKept);
        }
        Vector3 open = PushesBodyAside
            ? new(float.Lerp(RestingShift.X, ShiftBeside, shareAside), RestingShift.Y, resting.Z * sizeBeside)
            : new(framingShift ?? RestingShift, resting.Z);
        return Vector3.Lerp(resting, open, Math.Max(openness, roomKept));
    }

    /// <summary>The camera has flown elsewhere, or something in the box has led to another view, and the box has stayed.</summary>
    private void FitNewView()
    {
        if (Camera.animating && !viewIsNew)
        {
            viewIsNew = true;
            if (Camera.CloseUpOn is { } structure && !PushesBodyAside && !StandsAboveBody)
                MakeRoomFor(CameraFunctions.SizeFrom(Camera.Destination, structure));
            Refit(IsMadeToFit ? 1 : sizeBeside);
        }
        if (!viewIsNew || Camera.animating || Reframing.IsPlaying) return;
        viewIsNew = false;
        Refit(IsMadeToFit ? 1 : SizeBeside() ?? 1);
    }

    private void Refit(float size)
    {
        if (!IsInSight) (sizeBeside, shareAside) = (size, 1);
        if (!PushesBodyAside || (size, 1) == (sizeBeside, shareAside)) return;
        Refitting.Clear()
            .Add(sizeBeside, size, Camera.defaultDuration, value => sizeBeside = value)
            .Add(shareAside, 1, Camera.defaultDuration, value =>
            {
                shareAside = value;
                ShiftBody();
            })
            .Play();
    }

    /// <summary>Close to something, what has been tapped must neither leave the picture nor end under the box.</summary>
    private float ShareThatBaresTap(bool isBesideBox)
    {
        float way = (ShiftBeside - RestingShift.X) * ScalingManager.ScaledScreenWidth() / 2;
        float needed = Math.Min(0, GetInfoBoxLeftmostEdgePosition() - TapClearance - tap.X);
        return isBesideBox && way < 0 ? needed / way : 0;
    }

    /// <summary>
    /// A heart that fills the screen has to shrink, or it would lose one half where it goes and the other under the box. So has what a
    /// double tap has brought close. Null for another detail.
    /// </summary>
    private float? SizeBeside()
    {
        var camera = ObjectInspectionCamera.Required.MainCamera;
        Bounds? subject = Camera.CloseUpOn is { } structure ? VisibilityFunctions.BoundsOf(structure) : camera.BoundsOfShown();
        if (subject is not { IsEmpty: false } shown || !Matrix4x4.Invert(camera.Object.WorldMatrix, out var toEye)) return 1;
        Bounds seen = shown.Transformed(toEye);
        float slope = MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2)) / (RestingZoom * viewZoom);
        float reach = Math.Max(seen.Max.X, -seen.Min.X) / (slope * seen.Center.Z);
        float free = (GetInfoBoxLeftmostEdgePosition() - ScreenRoom.Taken.Left) / ScalingManager.ScaledScreenSize.Y;
        return reach > WholeView * Screen.Width / Screen.Height ? null : Math.Clamp(StageFill * free / reach, LeastSizeBeside, 1);
    }

    /// <summary>The shift and the zoom at which a standing body, seen whole, fills the room below a card of that height.</summary>
    private Vector3 LensBelow(float cardHeight)
    {
        Vector2 screen = ScalingManager.ScaledScreenSize;
        var free = FreeArea(screen, cardHeight);
        float fits = (free.Height - 2 * Space.S) / (2 * CameraRig.BodyHalfHeight * screen.Y);
        return new((free.Min + free.Max) / screen - Vector2.One, Math.Min(fits, RestingZoom));
    }

    private void NoteTap(Vector2 pixels) => (tap, frameOfTap) = (pixels / PixelsPerUnit, Clock.Frame);

    private void StandAt(Align edge) => card.At(edge, 0, edge == Align.Top ? -InfoBoxRoom.Margin : InfoBoxRoom.Margin);
}
