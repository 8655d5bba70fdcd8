namespace Veltis.Menu;

/// <summary>The places of the menu's bar.</summary>
public enum MenuBarSlot
{
    Menu, Search,

    /// <summary>On the tablet this one and the rest stand at the right end.</summary>
    Refresh,
    Sex, Settings, Help, FullScreen,
}

/// <summary>
/// The bar at the foot of the menu. On the tablet it rides up with the closing menu and stays as the bar at the top of the model; on
/// the phone it leaves with the menu.
/// </summary>
public sealed class MenuBar : UiComponent
{
    private const float SlideSeconds = 0.25f;
    private const int CaptionSize = 20, LeastCaptionSize = 16;

    private readonly List<(MenuBarSlot Slot, BarButton Entry)> tools = [];
    private readonly UiRect slots, edge;
    private readonly EvenCaptions captions;
    private readonly Tween hiding;

    // Each from 0 to 1: from the foot of the window to its top, and from there out of it.
    private float raised = 1, hidden;

    private MenuBar(UiRect ground)
    {
        edge = ground.AddFill("Edge", "bottom_separator").Passive().Rect;
        slots = ground.AddChild("Buttons").Row(Space.XS, (Space.S, 0));
        captions = slots.Object.Add(new EvenCaptions(CaptionSize, LeastCaptionSize));
        if (UniversalAppMaster.IsIPad()) slots.AddSpacer();
        hiding = new(this, () => hidden, share => Place(raised, share));
    }

    /// <summary>Without the notches.</summary>
    public static float Height => UniversalAppMaster.IsIPad() || Screen.IsLandscape ? 88 : 116;

    /// <summary>It has slid out of the window for the full screen, or is on its way.</summary>
    public bool IsOffScreen { get; private set; }

    public static MenuBar AddTo(UiRect parent)
    {
        var ground = parent.AddFill("Menu Bar", "panel").Floating().Rect;
        return ground.Object.Add(new MenuBar(ground));
    }

    public AnimatedButton Add(MenuBarSlot slot, BarTool tool, ButtonStyle? style = null)
    {
        bool tablet = UniversalAppMaster.IsIPad();
        var button = tablet
            ? slots.AddButton(tool.TextID, tool.Press, style ?? ButtonStyle.Quiet, tool.Icon)
            : slots.AddToolButton(tool.Icon, tool.TextID, tool.Press, style, captionSize: CaptionSize).GrowWide()
                .With((LinearGroup column) => column.Padding = (2, 0));
        if (!tablet) captions.Add(button);
        if (tablet && style == null)
        {
            button.text!.Get<UITextCS>()!.Set(text => text.useSemiBold = false).LoadFont();
            ((Label)button.text!).FontSize = TypeScale.Caption + 2;
        }
        int place = tools.FindLastIndex(other => other.Slot <= slot) + 1;
        tools.Insert(place, (slot, ToolBar.Current.Bind(tool, button)));
        button.Object.SiblingIndex = tablet && slot >= MenuBarSlot.Refresh ? place + 1 : place;
        return Fit(button);
    }

    /// <param name="share">0 at the foot of the window, 1 at its top.</param>
    public void Raise(float share) => Place(share, hidden);

    public void UpdateFromRotation()
    {
        foreach (var (_, entry) in tools) Fit(entry.Button);
        Place(raised, hidden);
    }

    public void MoveOutForHideMenus() => Hide(true);

    public void MoveInForHideMenus() => Hide(false);

    protected override void Wake()
    {
        if (!UniversalAppMaster.IsIPad())
        {
            raised = 0;
            return;
        }
        ScreenRoom.Reserve(slots, ScreenEdge.Top);
        ToolBar.Current.Companions.Add(Object);
        ToolBar.Current.fullScreenChanged.Add(this, Hide);
        ToolBar.Current.hiddenForCapture.Add(this, away => this.Faded(away ? 0 : 1));
    }

    protected override void Begin() => UpdateFromRotation();

    protected override void LateStep()
    {
        foreach (var (_, entry) in tools) entry.Button.Object.SetActive(entry.Tool.IsOffered());
    }

    private static AnimatedButton Fit(AnimatedButton button) =>
        button.Tall(Height - (UniversalAppMaster.IsSidewaysPhone() ? Space.XS : 2 * Space.XS));

    private void Hide(bool away)
    {
        IsOffScreen = away;
        hiding.To(away ? 1 : 0, SlideSeconds);
    }

    private void Place(float up, float away)
    {
        (raised, hidden) = (up, away);
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        insets = insets with { Top = insets.Top * up, Bottom = insets.Bottom * (1 - up) };
        float height = Height + insets.Sum(1);
        this.Dock(Align.Bottom, height).Rect.Y = up * (ScalingManager.ScaledScreenHeight() - height * (1 - away));
        slots.Stretch(insets).Object.SetActive(away < 1);
        edge.Dock(up > 0.5f ? Align.Bottom : Align.Top, Metrics.Hairline);
    }
}
