namespace Veltis.Body;

public sealed partial class VisibilityFunctions
{
    /// <summary>What is this much deeper than wide shows best from the side.</summary>
    private const float SideViewRatio = 1.375f;

    /// <summary>The visibility levels that were reported, by the system's place in <see cref="systemsArray"/>.</summary>
    public Dictionary<int, int> systemVisArray { get; } = [];

    /// <summary>Selects a structure or group alone, and frames it.</summary>
    public void dblClickByID(string id)
    {
        SelectionFunctions.Required.deselectAll("");
        SelectionFunctions.Required.selectObjectByID(id);
        zoomObjectByID(id);
    }

    /// <summary>Moves the camera to where a structure or group is seen whole, from the side that shows most of it.</summary>
    public void zoomObjectByID(string id)
    {
        if (Index.Find(id) is not { } obj)
        {
            Log.Message("Game Object not found");
            return;
        }
        var box = BoundsOf(obj);
        if (box.IsEmpty) return;
        if (!obj.HasRenderer()) SelectionFunctions.Required.ParentSelect = false;

        var center = box.Center - Main_QX.Required.FullBody.Position;
        float yaw = YawFor(center, box.Size, obj.HasRenderer() ? obj.Name : "");
        var animator = CameraFunctions.Required;
        animator.AnimateTo(CameraFunctions.PoseToFrame(obj, yaw, 0), animator.defaultDuration);
    }

    /// <summary>Takes "slot|level" for each system in turn, and after the last lets the eye through to what is framed.</summary>
    public void zoomGetVisibilityCallback(string text)
    {
        if (text.Split('|') is not [var first, var second] || !int.TryParse(first, out int slot) || !int.TryParse(second, out int level))
            return;
        systemVisArray[slot] = level;
        establishSystemsArray();
        if (slot + 1 == systemsArray.Length) setZoomVisibility();
    }

    /// <summary>Hides the skin, unless the selection lies in it, and fades all else that is on screen.</summary>
    public void setZoomVisibility()
    {
        establishSystemsArray();
        var selected = UtilityFunctions.findSystem(SelectionFunctions.Required.LastSelectedObject);
        foreach (var system in systemsArray)
        {
            if (system == systemsArray[0] && system != selected) hideChildren(system);
            else zoomTransparentChildren(system);
        }
    }

    /// <summary>What is hidden stays so.</summary>
    public void zoomTransparentChildren(SceneObject group, bool force = false)
    {
        foreach (var leaf in group.GetAllInChildren<Renderer>().Select(renderer => renderer.Object).Where(Looks.IsVisible))
            Looks.SetAlphaState(leaf, BodyAppearanceAlphaState.Faded, force);
    }

    /// <summary>Widens the camera animation's group box over all structures below a group, measured from the body's root.</summary>
    public void calculateGroupCenter(SceneObject group)
    {
        var box = BoundsBelow(group);
        var origin = Main_QX.Required.FullBody.Position;
        var animator = CameraFunctions.Required;
        animator.groupMin = Vector3.Min(animator.groupMin, box.Min - origin);
        animator.groupMax = Vector3.Max(animator.groupMax, box.Max - origin);
    }

    /// <summary>The box in the world around a structure or a whole group; empty for a group without structures.</summary>
    public static Bounds BoundsOf(SceneObject obj) => obj.Get<Renderer>()?.Bounds ?? BoundsBelow(obj);

    private static Bounds BoundsBelow(SceneObject group) =>
        group.Children.Aggregate(Bounds.Empty, (box, child) => box.Including(BoundsOf(child)));

    private static float YawFor(Vector3 center, Vector3 size, string name)
    {
        if (size.X * SideViewRatio < size.Z)
        {
            if (name.Contains("left")) return 90;
            return name.Contains("right") || center.X > 0 ? -90 : 90;
        }
        if (name.Contains("posterior")) return 180;
        if (name.Contains("anterior")) return 0;

        // Where the back half of the body begins at this height.
        float divide = center.Y >= 3 ? 1.2f - 0.3825f * center.Y : (center.Y - 4) / -17;
        return center.Z > divide ? 180 : 0;
    }
}
