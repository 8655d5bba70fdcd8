namespace Veltis.Toolbar;

/// <summary>
/// The small bar in the stage's lower left corner that leads to the search and the history. On a tablet a toggle raises the
/// history's strip; on a phone, where a strip would cover the body, its three buttons stand in the bar.
/// </summary>
public sealed class StageButtons : Singleton<StageButtons>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Stage Buttons";

    private const float TabletButtonWidth = 164, PhoneButtonWidth = 145;

    private readonly UiRect bar, search;

    private StageButtons(UiRect root)
    {
        var behind = root.Row().FitWidth().FitHeight().AddChild("Behind").Floating().Stretch();
        bar = root.AddPanel("Bar", "bg_trans").Row(0, Space.XS).Rect;

        if (UniversalAppMaster.IsIPhone()) HistoryButtons.AddTo(bar, AddButton);
        else AddHistoryToggle(HistoryArea.AddTo(behind, AddButton));
        search = bar.AddChild("Search Entry").Row(Space.XS, new Edges(Space.XS, 0, 0, 0));
        search.AddDivider();
        AddButton(search, "search", () => AnatomySearchScreen.instance?.Open());
    }

    /// <summary>The one switch for the search's button.</summary>
    public bool OffersSearch
    {
        get => search.Object.ActiveSelf;
        set => search.Object.SetActive(value);
    }

    protected override void Wake()
    {
        Place();
        OrientationManager.Required.onOrientationChange.Add(this, _ => Place());
    }

    [Template(Path)]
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
        if (UniversalAppMaster.IsIPhone() && !Screen.IsLandscape) Object.AsUi().At(Align.Bottom, 0, Space.S + insets.Bottom);
        else Object.AsUi().At(Align.BottomLeft, Space.M + insets.Left, Space.M + insets.Bottom);
    }
}
