/*
 * Adds the trail of groups to the name section: a "part of" line inside the name button and, below
 * that button, a scrolling list with a row for each group above the selected structure. A tap
 * changes the section's state; the open state then calls LoadBreadcrumb, and DestroyBreadcrumb
 * clears the rows once another state has finished entering. BuildTrail has to run first, as it
 * makes the controls that the other methods write to.
 */
namespace Veltis.Infobox;

public sealed partial class SelectedObjectInfoControl
{
    private readonly List<BreadcrumbObject> breadcrumbObjects = [];
    private ScrollView trail = null!;
    private UiRect partOfLine = null!;
    private Label partOfText = null!;
    private RotationAnimation arrow = null!;

    /// <summary>The trail was open when the section folded away; the next selection opens it again.</summary>
    private bool wasOpen;

    /// <summary>The whole block of names: it opens and closes the trail.</summary>
    public AnimatedButton breadcrumbButton { get; private set; } = null!;

    /// <summary>The rows of the open trail, the nearest group first.</summary>
    public IReadOnlyList<BreadcrumbObject> Breadcrumbs => breadcrumbObjects;

    private static int MaxVisibleRows => UniversalAppMaster.IsIPhone() ? 4 : 7;

    public void BreadcrumbToggleButtonPressed()
    {
        // The line is inactive where no trail is offered, so a tap on the bare name does nothing.
        // IsOpen is read before ChangeState, because the report needs the state that the tap
        // found.
        if (!partOfLine.Object.ActiveInHierarchy || Selected == null) return;
        bool closes = IsOpen();
        ChangeState(closes ? new SelectedObjectInfoBreadcrumbNormalState(this) : new SelectedObjectInfoBreadcrumbOpenState(this));
        InfoBox.Report("Breadcrumb caret", closes ? "Breadcrumb closed" : "Breadcrumb opened");
        InfoBox.Required.UpdateSectionsWithLimitedVariableSpace();
    }

    public void CloseBreadcrumbTrail() => ChangeState(new SelectedObjectInfoBreadcrumbNormalState(this));

    public void LoadBreadcrumb()
    {
        if (Selected == null) return;
        RemoveRows();
        trail.Object.SetActive(true);
        SceneObject[] groups = [.. GroupsOf(Selected)];
        foreach (var (steps, group) in groups.Index())
        {
            var row = trail.Content!.AddChild<BreadcrumbObject>("Breadcrumb");
            // GroupsOf yields the nearest group first and each new row goes to the top, so the
            // outermost group leads on screen while breadcrumbObjects keeps the nearest first.
            // With three groups, the loop gives out the depths 2, 1 and 0.
            row.Object.SiblingIndex = 0;
            row.Initialize(group, lightColor: steps % 2 == 1, depth: groups.Length - 1 - steps);
            breadcrumbObjects.Add(row);
        }
        // Momentum left from an earlier scroll would carry the fresh rows away from the start.
        trail.StopMovement();
        trail.Content!.Y = 0;
    }

    /// <summary>Does nothing while the trail is open.</summary>
    public void DestroyBreadcrumb()
    {
        if (IsOpen()) return;
        RemoveRows();
        trail.Hidden();
    }

    public void UpdateBreadcrumbTrailAvailability()
    {
        if (IsTrailAvailable()) EnableBreadcrumbTrail();
        else DisableBreadcrumbTrail();
    }

    public void EnableBreadcrumbTrail()
    {
        // With no group that has an id, the line stays as it was. The parent is also the fallback
        // below, when all groups share the structure's name.
        if (GroupsOf(Selected).FirstOrDefault() is not { } parent) return;

        // The frontal bone stands in a group of its own name, and "part of itself" says nothing.
        var group = GroupsOf(Selected).FirstOrDefault(each => NameOf(each) != NameOf(Selected!), parent);
        partOfLine.Object.SetActive(true);
        partOfText.Text = LocalizationManager.Text("part_of").Replace("{0}", NameOf(group));
        if (IsOpen()) breadcrumbButton.TurnOn(force: true);
        else breadcrumbButton.TurnOff(force: true);
        arrow.Turn(IsOpen(), animate: true);
    }

    public void DisableBreadcrumbTrail()
    {
        breadcrumbButton.Disable(force: true);
        partOfLine.Object.SetActive(false);
    }

    private static IEnumerable<SceneObject> GroupsOf(SceneObject? obj) =>
        UtilityFunctions.Lineage(obj).Skip(1).Where(group => UtilityFunctions.GetObjectID(group) != "");

    private bool IsTrailAvailable() =>
        ShouldBeNormalView() && !groupsMakeWay && UtilityFunctions.GetObjectID(Selected?.Parent) != "";

    private void BuildTrail()
    {
        partOfLine = breadcrumbButton.AddChild("Part Of").Row(Space.XS + 4, new Edges(0, InfoBoxRoom.Size(12, 4), 0, 0));
        partOfText = partOfLine.AddWords("Group", new(InfoBoxRoom.BodyText.Size - 2, ColorID: "accent")).Verbatim().Filling();
        arrow = partOfLine.AddFoldArrow("accent");
        trail = content.AddList("Breadcrumb Trail").Hidden();
        trail.AddFill("Top Line", "line").Dock(Align.Top, Metrics.Hairline).Passive();
    }

    /// <summary>Sizes the trail's window as well: it scrolls when it is long, or when the box would outgrow the screen.</summary>
    private float TrailHeight(float nameHeight)
    {
        // The section's present target is added back to the remaining space, which already leaves
        // it out, and the name's share is then taken off. With ten rows where seven may show, the
        // window is at most 7.5 rows high and scrolls.
        float all = trail.Content!.Height, room = InfoBox.Required.GetRemainingSpace() + Data.TargetHeight - nameHeight;
        float most = breadcrumbObjects.Count > MaxVisibleRows ? (MaxVisibleRows + 0.5f) * BreadcrumbObject.Height : all;
        float height = Math.Max(0, Math.Min(Math.Min(all, most), room));
        trail.Prefer(height: height).Vertical = height < all;
        return height;
    }

    private void RemoveRows()
    {
        // Rows are hidden before they are destroyed, and the list is cleared so that Breadcrumbs
        // hands out no dead row.
        foreach (var row in breadcrumbObjects) row.Hidden().Object.Destroy();
        breadcrumbObjects.Clear();
    }
}
