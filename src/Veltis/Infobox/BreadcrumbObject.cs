namespace Veltis.Infobox;

/// <summary>A row of the trail: one of the groups that the selected structure lies in. A tap selects that group.</summary>
public sealed class BreadcrumbObject : UiComponent
{
    /// <summary>Of a row whose name takes one line.</summary>
    public const float Height = 72;

    private const float IndentPerLevel = 14, Gap = 12;

    public string objID { get; private set; } = "";

    /// <param name="depth">0 for a system, 1 for a group directly in it, and so on.</param>
    public void Initialize(SceneObject ancestor, bool lightColor, int depth)
    {
        objID = UtilityFunctions.WithoutPieceSuffix(UtilityFunctions.getID(ancestor));
        var row = Object.Add(new PemrodImageCS { colorID = lightColor ? "content_box_bg_normal" : "content_box_bg_special" });
        float indent = depth == 0 ? 0 : Metrics.SmallIcon + Gap + depth * IndentPerLevel;
        row.Row(Gap, new Edges(Space.L + indent, 10, Space.L, 10)).AtLeast(height: Height);
        row.OnClick(ButtonPress).Get<Button>()!.Tints = StateTints.None;
        if (depth == 0) row.AddIcon(IconOf(ancestor), "ink", Metrics.SmallIcon);
        row.AddWords("Name", new(InfoBoxRoom.BodyText.Size - 2), SelectedObjectInfoControl.NameOf(ancestor))
            .ShrinksTo(TypeScale.Caption - 4).Verbatim().Filling();
        row.AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
    }

    public void ButtonPress()
    {
        // The rows are still there while the box leaves, also when their scene has gone.
        if (XMLFunctions.Required.Find(objID) == null) return;
        InfoBox.Report("Breadcrumb tray elements", objID);
        var selection = SelectionFunctions.Required;
        VisibilityFunctions.Required.showObjectByID(objID);
        selection.selectObjectByID(objID);
        selection.setLastSelectedObject(XMLFunctions.Required.Find(objID), "");
        HistoryManager.Required.RecordEvent(toSelect: objID, toSolid: objID, toShow: objID);
    }

    private static string? IconOf(SceneObject system)
    {
        var record = StructureManager.structureList.GetValueOrDefault(guiMenu.Required.RecordIDOf(system.Name));
        return record?.GetSystems() is { } keys
            ? SystemIcons.ForSystem(string.Join('|', keys), GenderController.Required.getGender())
            : record?.fields.scene is { Length: > 0 } scene ? SystemIcons.ForCloseUp(scene) : null;
    }
}
