namespace Veltis.Modes;

// The panel slides in from the left edge and can be dragged; while it is away an icon stands there.
public sealed partial class CrossSectionSliceViewer : IDragHandler
{
    private const float SlideSeconds = 0.5f, ScanBoxSide = Metrics.Touch + Space.L;

    private readonly UiRect collapsablePanel, sliceParent, pinParent, scanBox;
    private readonly Image picture;
    private readonly Label topTitle, leftSide, rightSide;
    private readonly AnimatedButton ctAnimatedButton, cadaverAnimatedButton, pinsButton;
    private readonly Tween panelSlide, scanBoxSlide;
    private Vector2 grip;

    private CrossSectionSliceViewer(UiRect root)
    {
        scanBox = root.AddPanel("Scan Box Icon").Sized(ScanBoxSide).At(Align.BottomLeft).Rect;
        scanBox.AddToolButton("layers", "xs_picture", PlayExpandAnimation, captionSize: TypeScale.Caption - 2).Stretch(Space.XS);
        collapsablePanel = root.AddPanel("CollapsablePanel").At(Align.BottomLeft).Rect;

        var topArea = collapsablePanel.AddChild("Top Area").Dock(Align.Top, TopHeight).Row(Space.XS, new Edges(Space.M, 0, Space.XS, 0));
        topTitle = topArea.AddText("xs_inferior", TextStyle.Strong).OneLine().ShrinksTo(TypeScale.Caption - 2).Filling();
        topArea.AddIconButton("chevron_left", PlayCollapseAnimation).Tall(TopHeight - Space.XS).Object.Name = "Collapse";

        var ground = collapsablePanel.AddBox("Image Area", Color.Black).Stretch(new Edges(0, TopHeight, 0, BottomHeight));
        sliceParent = ground.AddChild("Slice").Stretch();
        picture = sliceParent.AddImage("Picture").Stretch().Blocking();
        picture.Object.Add(new PictureTaps(ClickPicture));
        (leftSide, rightSide) = (AddSideName(Align.TopLeft), AddSideName(Align.TopRight));
        pinParent = sliceParent.AddChild("Pins").Stretch();

        var bottomArea = collapsablePanel.AddChild("Bottom Area").Dock(Align.Bottom, BottomHeight)
            .Column(InfoBoxRoom.Size(Space.S, 4), (Space.S, 0), Align.Center);
        var row = bottomArea.AddChild("Buttons").Row(Space.XS);
        ctAnimatedButton = AddToggle(row, "ct_scan", CTScanButton);
        cadaverAnimatedButton = AddToggle(row, "xs_cadaver", CadaverButton);
        pinsButton = AddToggle(row, "xs_pins", TogglePinButtons);
        bottomArea.AddText("xs_simulated", TextStyle.Caption).OneLine(TextAnchor.MiddleCenter).ShrinksTo(TypeScale.Caption - 7)
            .AtLeast(width: 0);

        panelSlide = new(this, () => collapsablePanel.X, x => collapsablePanel.X = x);
        scanBoxSlide = new(this, () => scanBox.X, x => scanBox.X = x);
    }

    public bool viewerOpen { get; private set; }

    public bool dragging { get; private set; }

    /// <summary>How far the panel reaches into the screen from the edge at which it stands, for the model to keep clear of it.</summary>
    public Edges Covered { get; private set; }

    private static float TopHeight => InfoBoxRoom.Size(104, 68);

    private static float BottomHeight => InfoBoxRoom.Size(184, 116);

    private static Vector2 ScreenSize => ScalingManager.ScaledScreenSize;

    /// <summary>With its shadow.</summary>
    private float OffScreenX => -collapsablePanel.Width - Space.XL;

    public void PlayExpandAnimation()
    {
        if (dragging) return;
        Slide(expands: true);
        PemrodAnalyticsWrapper.doEventHit(ViewerCategory, "Cross Section: Expand");
        if (Screen.IsLandscape) return;
        SlidingAlertManager.Required.DisplayChangeOrientationAlert();
        // The panel's buttons stay free.
        SlidingAlertManager.Required.currentAlert?.InFromRightPort(collapsablePanel.Y + BottomHeight);
    }

    public void PlayCollapseAnimation()
    {
        if (dragging) return;
        Slide(expands: false);
        PemrodAnalyticsWrapper.doEventHit(ViewerCategory, "Cross Section: Collapse");
    }

    /// <summary>The panel is as tall as the screen's shorter side allows, and as wide as makes its picture square.</summary>
    public void UpdateFromRotation()
    {
        if (!IsActive) return;
        var taken = ScreenRoom.Taken;
        float side = Screen.IsLandscape ? ScreenRoom.Height - TopHeight - BottomHeight : ScreenSize.X - TopHeight - BottomHeight;
        // Beside the info box, or that would lie over the panel's title and the button that puts it away.
        if (UniversalAppMaster.IsIPad() && !Screen.IsLandscape)
            side = Math.Min(side - taken.Top - taken.Bottom, ScreenSize.X - taken.Right - InfoBoxRoom.Width);
        collapsablePanel.SizeDelta = new(side, side + TopHeight + BottomHeight);
        panelSlide.Jump(viewerOpen ? taken.Left : OffScreenX);
        scanBoxSlide.Jump(taken.Left + Space.S);
        (collapsablePanel.Y, scanBox.Y) = (taken.Bottom, taken.Bottom + Space.S);
        if (Screen.IsLandscape) SlidingAlertManager.instance?.RemoveChangeOrientationAlert();
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        panelSlide.Finish();
        (dragging, grip) = (viewerOpen, collapsablePanel.AnchoredPosition - pointer.PressPosition / ScalingManager.ScaleFactor());
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!dragging) return;
        var taken = ScreenRoom.Taken;
        Vector2 least = new(taken.Left + ScanBoxSide + Space.S - collapsablePanel.Width, taken.Bottom);
        Vector2 most = ScreenSize - new Vector2(taken.Right, taken.Top) - collapsablePanel.Size;
        collapsablePanel.AnchoredPosition = Vector2.Max(least, Vector2.Min(most, grip + pointer.Position / ScalingManager.ScaleFactor()));
    }

    public void OnEndDrag(PointerEvent pointer) => dragging = false;

    protected override void Step() => UpdateCameraRect();

    [Template(Path), CanvasPart(Order = CanvasOrder.InfoBox - 10)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Cross Section Slice Viewer").AsUi().Stretch();
        root.Object.Add(new CrossSectionSliceViewer(root));
        return root.Hidden().Object;
    }

    private static AnimatedButton AddToggle(UiRect row, string textID, Action onClick)
    {
        var button = row.AddButton(textID, onClick).Reflecting().Tall(InfoBoxRoom.Size(Metrics.Touch, 68)).GrowWide();
        button.Get<LinearGroup>()!.Padding = (Space.XS, 0);
        return button;
    }

    private Label AddSideName(Align corner) => sliceParent.AddBox("Side", Color.Black.WithAlpha(0.6f)).Passive().At(corner)
        .Row(0, (Space.S, 4)).FitWidth().FitHeight()
        .AddText("xs_side_right", TextStyle.Caption with { ColorID = "on_fill" }).OneLine().Passive();

    private void PlayScanBoxInAnimation()
    {
        float goal = scanBox.X;
        scanBoxSlide.Jump(-ScanBoxSide);
        scanBoxSlide.To(goal, SlideSeconds);
    }

    private void Slide(bool expands)
    {
        viewerOpen = expands;
        panelSlide.To(expands ? ScreenRoom.Taken.Left : OffScreenX, SlideSeconds);
    }

    /// <summary>A panel that has been dragged over the middle was put on the model on purpose.</summary>
    private void UpdateCameraRect()
    {
        Vector2 far = collapsablePanel.AnchoredPosition + collapsablePanel.Size;
        Covered = Screen.IsLandscape
            ? new(collapsablePanel.X < ScreenSize.X / 5 ? far.X : 0, 0, 0, 0)
            : new(0, 0, 0, viewerOpen && collapsablePanel.Y < ScreenSize.Y / 4 ? far.Y : 0);
    }
}
