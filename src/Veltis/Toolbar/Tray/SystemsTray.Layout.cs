namespace Veltis.Toolbar;

public sealed partial class SystemsTray
{
    private const float TabletShare = 0.125f, LeastTabletWidth = 340, PhoneWidth = 312, PhoneHeight = 640;

    /// <summary>Two to a row: the frame of the body, then what runs through it, then the organs.</summary>
    private static readonly string[] Systems =
    [
        "skeletal", "ligaments", "muscular", "nervous", "arteries", "veins",
        "lymphatic", "respiratory", "digestive", "urogenital", "endocrine", "integumentary",
    ];

    private SystemsTray(UiRect frame)
    {
        bool phone = UniversalAppMaster.IsIPhone();
        animation = new(this);
        back = new("systems_tray", Close);
        float margin = phone ? Space.XS : Space.S;
        card = frame.AddChild("Card").Stretch(new Edges(margin, margin, 0, margin));
        if (!phone) RegionTray.AddTo(card);
        var ground = card.AddPanel("Ground", "systems_bg").Stretch().Column(0, phone ? Space.XS : Space.S);
        if (phone) RegionSelectorIPhone.AddWithArrows(ground);
        else RegionSelector.AddTo(ground);

        var buttonGrid = ground.AddChild("Systems").GrowTall().AddChild("Grid").Stretch(new Edges(0, margin, 0, 0));
        foreach (var (index, system) in Systems.Index())
        {
            var (row, column) = Math.DivRem(index, 2);
            float rows = Systems.Length / 2;
            var cell = buttonGrid.AddChild(system).Stretch()
                .Span(0, column / 2f, (column + 1) / 2f).Span(1, 1 - (row + 1) / rows, 1 - row / rows);
            buttons.Add(cell.Object.Add(system == "urogenital" ? new GenderedSystemButton(cell, system) : new SystemButton(cell, system)));
        }
    }

    /// <summary>All that is seen of the tray; inactive while that is away.</summary>
    internal UiRect card { get; }

    /// <summary>Where the tray begins: beside the notch and, on a phone that lies on its side, the bar.</summary>
    private static float LeftEdge => SetCanvasBounds.Required.Left()
        + (Screen.IsLandscape ? BottomBarIPhone.instance?.GetOriginalSmallestDimension() ?? 0 : 0);

    public static SystemsTray AddTo(UiRect root)
    {
        var frame = root.AddChild("Systems Tray").At(Align.BottomLeft);
        return frame.Object.Add(new SystemsTray(frame));
    }

    public Vector2 GetOnPosition() => new(LeftEdge, UniversalAppMaster.IsIPad()
        ? ToolBar.Current.rect.Height
        : ScalingManager.ScaledScreenHeight() - SetCanvasBounds.Required.Top() - Rect.Height);

    /// <summary>On the tablet it sinks behind the bar, on the phone it leaves to the left.</summary>
    public Vector2 GetOffPosition() =>
        UniversalAppMaster.IsIPad() ? GetOnPosition() - Vector2.UnitY * Rect.Height : GetOffScreenEnterPosition();

    public Vector2 GetOffScreenEnterPosition() => GetOnPosition() with { X = -Rect.Width };

    /// <summary>0 unless it is open.</summary>
    public float GetSystemTrayRightmostEdgePosition() => IsOpen() ? LeftEdge + Rect.Width : 0;

    /// <summary>The open tray and the open info box would leave too little between them to see the body in.</summary>
    public bool CheckForInfoBoxOverlap() =>
        ScalingManager.ScaledScreenWidth() - ScreenRoom.Taken.Right - InfoBoxRoom.Width - LeftEdge - Rect.Width
        < 2 * CameraRig.BodyHalfWidth * ScalingManager.ScaledScreenHeight();

    public void UpdateFromRotation()
    {
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        float room = ScalingManager.ScaledScreenHeight() - insets.Top;
        if (UniversalAppMaster.IsIPhone()) Rect.Sized(PhoneWidth, Math.Min(PhoneHeight, room - insets.Bottom));
        else
        {
            float between = room - MenuBar.Height - ToolBar.Current.rect.Height;
            Rect.Sized(Math.Max(LeastTabletWidth, TabletShare * ScalingManager.ScaledScreenWidth()), between);
        }
        ForceState(CurrentState ?? new SystemsTrayInactiveState(this));
        ShareRoom();
    }
}
