namespace Veltis.Toolbar;

/// <summary>
/// The small bar that leads to the search and the history. On a tablet it stands in the lower left corner, and a toggle raises
/// the history's strip. On a phone it holds the strip's three buttons itself, along the bottom or, sideways, the right edge.
/// </summary>
public sealed class StageButtons : Singleton<StageButtons>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Stage Buttons";

    private const float TabletButtonWidth = 164, PhoneButtonWidth = 148;

    private readonly UiRect bar;
    private readonly SceneObject search;

    private StageButtons(UiRect root)
    {
        // The margin is part of the rectangle, so that what keeps clear of the bar keeps clear of that too.
        float margin = UniversalAppMaster.IsIPhone() ? Space.S : Space.M;
        var behind = root.Row(0, margin).FitWidth().FitHeight().AddChild("Behind").Floating().Stretch(margin);
        bar = root.AddPanel("Bar", "bg_trans").Rect;

        if (UniversalAppMaster.IsIPhone()) HistoryButtons.AddTo(bar, AddButton);
        else AddHistoryToggle(HistoryArea.AddTo(behind, AddButton));
        search = AddButton(bar, "search", () => AnatomySearchScreen.instance?.Open()).Object;
    }

    /// <summary>The one switch for the search's button.</summary>
    public bool OffersSearch
    {
        get => search.ActiveSelf;
        set => search.SetActive(value);
    }

    protected override void Wake()
    {
        Place();
        OrientationManager.Required.onOrientationChange.Add(this, _ => Place());
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Stage Buttons").AsUi();
        return root.Object.Add(new StageButtons(root)).Object;
    }

    private static AnimatedButton AddButton(UiComponent parent, string name, Action onClick) =>
        parent.AddToolButton(name, name, onClick).With((LinearGroup column) => column.Padding = (Space.XS / 2, Space.XS))
            .Wide(UniversalAppMaster.IsIPhone() ? PhoneButtonWidth : TabletButtonWidth);

    private void AddHistoryToggle(HistoryArea area)
    {
        var toggle = AddButton(bar, "history", () =>
        {
            if (area.IsOpen()) area.Close();
            else area.Open();
        }).Toggling();
        area.openChanged.Add(toggle, open =>
        {
            if (open) toggle.TurnOn();
            else toggle.TurnOff();
        });
    }

    private void Place()
    {
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        var root = Object.AsUi();
        var edge = UniversalAppMaster.IsIPad() ? ScreenEdge.BottomLeftCorner : Screen.IsLandscape ? ScreenEdge.Right : ScreenEdge.Bottom;
        ScreenRoom.Reserve(root, edge);
        bar.Row(0, Space.XS);
        if (edge == ScreenEdge.BottomLeftCorner) root.At(Align.BottomLeft, insets.Left, insets.Bottom);
        else if (edge == ScreenEdge.Bottom) root.At(Align.Bottom, 0, insets.Bottom);
        else
        {
            root.At(Align.Right, -insets.Right);
            bar.Column(0, Space.XS);
        }
    }
}
