/*
 * Keeps the pen's on and unsaved states and the screen zones closed to strokes. setActive passes
 * each real change on to LineDrawer, which asks here before drawing a point and reports back when
 * a stroke has changed. The zones of the two bars exist from the start and are measured again
 * whenever the room on screen or the orientation changes.
 */
namespace Veltis.Annotation;

/// <summary>Whether the user draws, whether the drawing is saved, and where no stroke may go.</summary>
public sealed class TelestraterManager : Singleton<TelestraterManager>
{
    private const string BottomZone = "bottomBar", TopZone = "topBar";

    // Pixels, y from the top.
    private readonly Dictionary<string, Rect> offLimitRects = new() { [BottomZone] = default, [TopZone] = default };
    private bool isActive, isChanged;

    public bool telestraterIsActive() => isActive;

    public bool IsActiveAndChanged() => isActive && isChanged;

    public void MarkAsChanged() => isChanged = true;

    public void MarkAsUnchanged() => isChanged = false;

    /// <summary>
    /// An existing zone keeps its rectangle; only updateOffLimitZone changes it, and that ignores
    /// unknown keys, so a zone must be added first.
    /// </summary>
    public void addOffLimitZone(string key, Rect limitZone) => offLimitRects.TryAdd(key, limitZone);

    public void updateOffLimitZone(string key, Rect newValue)
    {
        if (offLimitRects.ContainsKey(key)) offLimitRects[key] = newValue;
    }

    public void removeOffLimitZone(string key) => offLimitRects.Remove(key);

    /// <summary>True when the point lies in no zone; an edge is outside.</summary>
    public bool checkOffLimitZones(Vector2 pointer)
    {
        var point = Screen.FlipY(pointer);
        foreach (var zone in offLimitRects.Values)
        {
            // The two comparisons leave out the left and top edges, so a point at x 0 passes a
            // zone that begins there.
            if (zone.Contains(point) && point.X > zone.X && point.Y > zone.Y) return false;
        }
        return true;
    }

    /// <summary>Switching off erases all strokes.</summary>
    public void setActive(bool active)
    {
        // A repeated call must not reach the next line, which would mark unsaved strokes as
        // unchanged.
        if (active == isActive) return;
        (isActive, isChanged) = (active, false);
        if (active) LineDrawer.Required.Activate();
        else LineDrawer.Required.Deactivate();
    }

    protected override void Begin()
    {
        FollowBars();
        ScreenRoom.Changed.Add(this, FollowBars);
        OrientationManager.Required.onOrientationChange.Add(this, _ => FollowBars());
    }

    private void FollowBars()
    {
        // The taken room is in canvas units and the zones are in pixels: 50 units at the bottom,
        // at scale 2 on a screen 1000 high, give a zone from y 900 with height 100.
        var (taken, scale) = (ScreenRoom.Taken, Object.AsUi().PixelsPerUnit);
        updateOffLimitZone(TopZone, new(0, 0, Screen.Width, taken.Top * scale));
        // On a sideways phone this zone covers the strip taken on the left instead.
        updateOffLimitZone(BottomZone, UniversalAppMaster.IsSidewaysPhone()
            ? new(0, 0, taken.Left * scale, Screen.Height)
            : new(0, Screen.Height - taken.Bottom * scale, Screen.Width, taken.Bottom * scale));
    }
}
