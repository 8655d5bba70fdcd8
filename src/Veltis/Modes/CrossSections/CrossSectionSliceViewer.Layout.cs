namespace Veltis.Modes;

// The panel slides in from the left edge, and a drag puts it aside there; while it is away an icon stands in its place. On a phone there is room for the
// picture or for a text, so each makes way for the other.
public sealed partial class CrossSectionSliceViewer : IDragHandler
{
    private const float SlideSeconds = 0.5f, ScanBoxSide = Metrics.Touch + Space.L;

    /// <summary>Of the room beside the info box, so that the slab can stand there as well.</summary>
    private const float TabletShare = 0.6f;

    private readonly UiRect collapsablePanel, topArea, ground, bottomArea, buttonArea, sliceParent, pinParent, scanBox;
    private readonly SceneObject collapseButton;
    private readonly Image picture;
    private readonly Label topTitle, leftSide, rightSide, origin;
    private readonly AnimatedButton ctAnimatedButton, cadaverAnimatedButton, pinsButton;
    private readonly Tween panelSlide, scanBoxSlide;
    private float grip;
    private bool madeWay, comesBack, hasHinted;

    private CrossSectionSliceViewer(UiRect root)
    {
        scanBox = root.AddPanel("Scan Box Icon").Sized(ScanBoxSide).At(Align.BottomLeft).Rect;
        scanBox.AddToolButton("layers", "xs_picture", PlayExpandAnimation, captionSize: TypeScale.Caption - 2).Stretch(Space.XS);
        collapsablePanel = root.AddPanel("CollapsablePanel").At(Align.BottomLeft).Rect;

        topArea = collapsablePanel.AddChild("Top Area");
        topTitle = topArea.AddText("xs_inferior", TextStyle.Strong).OneLine().ShrinksTo(TypeScale.Caption - 2).Filling();
        collapseButton = topArea.AddIconButton("chevron_left", PlayCollapseAnimation).Tall(TopHeight - Space.XS).Object;
        collapseButton.Name = "Collapse";

        ground = collapsablePanel.AddBox("Image Area", Color.Black).Rect;
        sliceParent = ground.AddChild("Slice").Stretch();
        picture = sliceParent.AddImage("Picture").Stretch().Blocking();
        picture.Object.Add(new PictureTaps(ClickPicture));
        (leftSide, rightSide) = (AddSideName(Align.TopLeft), AddSideName(Align.TopRight));
        pinParent = sliceParent.AddChild("Pins").Stretch();

        bottomArea = collapsablePanel.AddChild("Bottom Area");
        buttonArea = bottomArea.AddChild("Buttons");
        ctAnimatedButton = AddToggle("ct_scan", CTScanButton);
        cadaverAnimatedButton = AddToggle("xs_cadaver", CadaverButton);
        pinsButton = AddToggle("xs_pins", TogglePinButtons);
        origin = bottomArea.AddText("xs_simulated", TextStyle.Caption with { Size = InfoBoxRoom.Size(TypeScale.Caption, 18) })
            .OneLine(TextAnchor.MiddleCenter).ShrinksTo(TypeScale.Caption - 7).AtLeast(width: 0);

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

    private static bool TextWantsRoom => UniversalAppMaster.IsIPhone() && DefinitionsAndDiseasesControl.Required.ShowsText;

    /// <summary>With its shadow.</summary>
    private float OffScreenX => -collapsablePanel.Width - Space.XL;

    public void PlayExpandAnimation()
    {
        if (dragging) return;
        Slide(expands: true);
        if (TextWantsRoom) MainButtonsControl.Required.PutTextAway();
        PemrodAnalyticsWrapper.doEventHit(ViewerCategory, "Cross Section: Expand");
        if (Screen.IsLandscape || hasHinted) return;
        hasHinted = true;
        SlidingAlertManager.Required.DisplayChangeOrientationAlert();
        // On a phone there is no free place for it: it lies on the edge of the slab, which can be tapped through it.
        if (!UniversalAppMaster.IsIPhone() || SlidingAlertManager.Required.currentAlert is not { } hint) return;
        hint.InFromRightPort(ScreenRoom.Taken.Bottom + collapsablePanel.Height + Space.XS);
        hint.LetTapsThrough();
    }

    public void PlayCollapseAnimation()
    {
        if (dragging) return;
        Slide(expands: false);
        PemrodAnalyticsWrapper.doEventHit(ViewerCategory, "Cross Section: Collapse");
    }

    /// <summary>The picture is square, and as large as the screen's shorter side allows.</summary>
    public void UpdateFromRotation()
    {
        if (!IsActive) return;
        var taken = ScreenRoom.Taken;
        float side = Screen.IsLandscape ? ScreenRoom.Height - TopHeight - BottomHeight : ScreenSize.X - TopHeight - BottomHeight;
        // Beside the info box, or that would lie over the panel's title and the button that puts it away.
        float beside = ScreenSize.X - taken.Left - taken.Right - InfoBoxRoom.Width;
        if (UniversalAppMaster.IsIPad())
            side = Screen.IsLandscape ? Math.Min(side, TabletShare * beside) : Math.Min(side - taken.Top - taken.Bottom, beside);
        Arrange(side, buttonsBeside: UniversalAppMaster.IsIPhone() && !Screen.IsLandscape);
        panelSlide.Jump(viewerOpen ? taken.Left : OffScreenX);
        scanBoxSlide.Jump(taken.Left + Space.S);
        (collapsablePanel.Y, scanBox.Y) = (taken.Bottom, taken.Bottom + Space.S);
        if (Screen.IsLandscape) SlidingAlertManager.instance?.RemoveChangeOrientationAlert();
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        panelSlide.Finish();
        (dragging, grip) = (viewerOpen && pointer.IsAlone, collapsablePanel.X - pointer.PressPosition.X / ScalingManager.ScaleFactor());
    }

    public void OnDrag(PointerEvent pointer)
    {
        dragging &= pointer.IsAlone;
        if (!dragging) return;
        // What lies beyond its place is the slab's.
        float most = ScreenRoom.Taken.Left, least = most + ScanBoxSide + Space.S - collapsablePanel.Width;
        collapsablePanel.X = Math.Clamp(grip + pointer.Position.X / ScalingManager.ScaleFactor(), least, most);
    }

    public void OnEndDrag(PointerEvent pointer) => dragging = false;

    protected override void Step()
    {
        if (TextWantsRoom != madeWay) MakeWayForText();
        UpdateCameraRect();
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.InfoBox - 10)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Cross Section Slice Viewer").AsUi().Stretch();
        root.Object.Add(new CrossSectionSliceViewer(root));
        return root.Hidden().Object;
    }

    /// <param name="buttonsBeside">On an upright phone they leave their height to the slab.</param>
    private void Arrange(float side, bool buttonsBeside)
    {
        collapseButton.SiblingIndex = buttonsBeside ? 0 : 1;
        topTitle.Wrap = origin.Wrap = buttonsBeside;
        if (!buttonsBeside)
        {
            collapsablePanel.SizeDelta = new(side, side + TopHeight + BottomHeight);
            ground.Stretch(new Edges(0, TopHeight, 0, BottomHeight));
            topArea.Dock(Align.Top, TopHeight).Row(Space.XS, new Edges(Space.M, 0, Space.XS, 0));
            bottomArea.Dock(Align.Bottom, BottomHeight).Column(InfoBoxRoom.Size(Space.S, 4), (InfoBoxRoom.Size(Space.S, Space.XS), 0), Align.Center);
            buttonArea.Row(Space.XS);
            return;
        }
        const float titleHeight = 72;
        float top = TopHeight + titleHeight;
        collapsablePanel.SizeDelta = new(ScreenSize.X, side);
        ground.Stretch(new Edges(0, 0, ScreenSize.X - side, 0));
        topArea.Dock(Align.Top, top, new Edges(side, 0, 0, 0)).Column(0, (Space.S, 0), Align.TopRight);
        bottomArea.Dock(Align.Bottom, side - top, new Edges(side, 0, 0, 0)).Column(Space.XS, (Space.XS, 0), Align.Top);
        buttonArea.Column(Space.XS);
    }

    private AnimatedButton AddToggle(string textID, Action onClick)
    {
        var button = buttonArea.AddButton(textID, onClick).Reflecting().Tall(InfoBoxRoom.Size(Metrics.Touch, 68)).GrowWide();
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

    /// <summary>Once the text has been read, a panel that was there comes back.</summary>
    private void MakeWayForText()
    {
        madeWay = TextWantsRoom;
        if (madeWay ? viewerOpen : comesBack) Slide(expands: !(comesBack = madeWay));
    }

    private void Slide(bool expands)
    {
        viewerOpen = expands;
        if (!expands) SlidingAlertManager.instance?.RemoveChangeOrientationAlert();
        panelSlide.To(expands ? ScreenRoom.Taken.Left : OffScreenX, SlideSeconds);
    }

    private void UpdateCameraRect()
    {
        Vector2 far = collapsablePanel.AnchoredPosition + collapsablePanel.Size;
        Covered = Screen.IsLandscape
            ? new(far.X, 0, 0, 0)
            : new(0, 0, 0, viewerOpen ? far.Y : 0);
    }
}
