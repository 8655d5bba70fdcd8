/*
 * Builds a muscle's pins, paints its footprints and moves the camera between pins.
 * showPinsForMuscle clears the old set before it reads the new one, and turnOffPins runs whenever
 * the loader starts a view, so pins have to be shown after their view. Taps, cycling and the jump
 * to the other kind all select through setSelectedPin. The jump zooms in two steps: the first
 * starts at once, and Step begins the second when the camera has come to rest.
 */
namespace Veltis.Modes;

/// <summary>Shows where a muscle arises and inserts: red and blue pins, and the footprints painted on the bones.</summary>
[MainScenePart]
public sealed class MusclePinsControl : Singleton<MusclePinsControl>
{
    /// <summary>In the zoom units of scripts.</summary>
    private const float idealZoomDistance = 7, BackOutDistance = 10;

    private const float CycleSeconds = 1, BackOutSeconds = 1.25f;

    /// <summary>
    /// Bones that now wear a painted substitute, by id. turnOffPins uses it to know which ones to
    /// restore.
    /// </summary>
    private readonly Dictionary<string, Renderer> painted = [];
    private PinSet? set;
    /// <summary>
    /// zoomingPin is the target of a second zoom step still to come, and null when none is waiting.
    /// </summary>
    private SceneObject? loadedPins, zoomingPin;

    /// <summary>Raised when another pin is selected, or none.</summary>
    public Signal selectedPinChanged { get; } = new();

    public List<SceneObject> allPins { get; } = [];
    public SceneObject? selectedPin { get; private set; }
    public string pinsOnForMuscle { get; private set; } = "";

    /// <summary>The pins of the selected one's kind, itself among them.</summary>
    internal IEnumerable<SceneObject> SameKind => allPins.Where(pin => PinSet.IsInsertion(pin) == PinSet.IsInsertion(selectedPin!));

    internal IEnumerable<SceneObject> OtherKind => allPins.Except(SameKind);

    public bool arePinsOn() => loadedPins != null;

    public string GetSelectedPinName() => selectedPin?.Name ?? "";

    public bool doesObjectHavePaint(string id) => painted.ContainsKey(id);

    public void showPinsForMuscle(string id)
    {
        // Must come first: it resets the set and the id that the next lines fill. For a muscle
        // without a pin set everything then stays off.
        turnOffPins();
        if ((set = PinSet.Read(id)) == null) return;
        (loadedPins, pinsOnForMuscle) = (set.Build(id, World.Find(Main_QX.ComponentName)), id);
        allPins.AddRange(loadedPins.Children);
        XMLFunctions.Required.SetMarkers(allPins);
        foreach (var footprint in set.Footprints)
            enablePaintForObject(XMLFunctions.Required.objectIDHash.GetValueOrDefault(footprint.Key), true);
    }

    public void turnOffPins()
    {
        if (loadedPins == null) return;
        // Comes before the pins are destroyed, since deselecting still sets the look of the old
        // pin and tells the listeners.
        deselectPins();
        foreach (var bone in painted.Values) bone.Substitute = null;
        painted.Clear();
        allPins.Clear();
        // The markers are emptied before the pins they were made from are destroyed.
        XMLFunctions.Required.SetMarkers([]);
        loadedPins.DestroyNow();
        (set, loadedPins, pinsOnForMuscle) = (null, null, "");
    }

    /// <summary>The bone's own mesh is never touched, so no order of painting and selecting can leave paint on it.</summary>
    public void enablePaintForObject(SceneObject? obj, bool shouldEnable)
    {
        string id = UtilityFunctions.getID(obj);
        // Does nothing for an object without a renderer or one already in the wanted state, so
        // repeated calls do no harm.
        if (obj?.Get<Renderer>() is not { } bone || shouldEnable == painted.ContainsKey(id)) return;
        if (!shouldEnable)
        {
            painted.Remove(id);
            bone.Substitute = null;
        }
        else if (set?.Footprints.Contains(id) == true && UtilityFunctions.findSystem(obj)!.Name.Contains("Skeletal")
            && bone.Near?.Take(id) is { } fine)
        {
            // All footprints of the muscle on this bone go into one substitute, because a second
            // one would replace the first.
            bone.Substitute = Painting.Of(fine, [.. set.Footprints[id]]);
            painted[id] = bone;
        }
    }

    public void selectPinEvent(SceneObject pin) => setSelectedPin(pin);

    public void deselectPins() => setSelectedPin(null);

    public void setSelectedPin(SceneObject? pin)
    {
        // Selecting the same pin again raises no signal and lets a waiting zoom step go on. Any
        // real change drops that step.
        if (pin == selectedPin) return;
        selectedPin?.Get<Renderer>()?.Look = PinSet.LookOf(selectedPin, isSelected: false);
        pin?.Get<Renderer>()?.Look = PinSet.LookOf(pin, isSelected: true);
        (selectedPin, zoomingPin) = (pin, null);
        selectedPinChanged.Raise();
    }

    /// <summary>From the top down, at one height from the front to the back, and round again.</summary>
    public void cyclePins()
    {
        if (selectedPin == null) return;
        List<SceneObject> order = [.. SameKind.OrderByDescending(pin => pin.Position.Y).ThenBy(pin => pin.Position.Z)];
        // With pins at heights 3, 2 and 1, index 2 leads to (2 + 1) % 3 = 0, the top again. A lone
        // pin gives (0 + 1) % 1 = 0 and is just zoomed to once more.
        setSelectedPin(order[(order.IndexOf(selectedPin) + 1) % order.Count]);
        ZoomTo(selectedPin, idealZoomDistance, CycleSeconds);
    }

    public void selectCorrespondingOriginInsertion()
    {
        // MinBy gives null for an empty sequence, so a muscle with pins of one kind stays where it
        // is, as do modes that annotate.
        if (selectedPin is not { } old || ContentModes.Has(ModeTraits.Annotates)
            || OtherKind.MinBy(pin => Vector3.Distance(pin.Position, old.Position)) is not { } nearest)
            return;
        // Must precede the zoom, because a change of selection clears zoomingPin.
        setSelectedPin(nearest);
        twoStepPinZoom(nearest, old);
    }

    public void twoStepPinZoom(SceneObject target, SceneObject current)
    {
        ZoomTo(current, BackOutDistance, BackOutSeconds);
        // Set once the backing out has started; Step waits for that animation to end and then
        // closes in.
        zoomingPin = target;
    }

    protected override void Begin()
    {
        ViewLoader.Required.viewStarting.Add(this, turnOffPins);
        SelectionFunctions.Required.pinTapped.Add(this, setSelectedPin);
    }

    protected override void Step()
    {
        // The flag is tested on every step, so the second zoom starts on the first one that finds
        // the camera still.
        if (zoomingPin == null || CameraFunctions.Required.animating) return;
        ZoomTo(zoomingPin, idealZoomDistance, CameraFunctions.Required.defaultDuration);
        zoomingPin = null;
    }

    /// <summary>Looks down the pin, turning the short way.</summary>
    private static void ZoomTo(SceneObject pin, float distance, float seconds)
    {
        if (ARModeController.IsARModeOn() || pin.Get<Renderer>() is not { } renderer) return;
        var orbit = ObjectInspectionCamera.Required;
        // The pin's forward direction reversed, in rig space. Taking the difference of two
        // converted points cancels any offset of that space: with a plain shift, forward (0, 0, 1)
        // gives (0, 0, -1).
        Vector3 view = orbit.ToRigSpace(pin.Position) - orbit.ToRigSpace(pin.Position + pin.Forward);
        Vector3 angles = Angles.Towards(view);
        // The axes are crossed: angles.Y goes with Pose.X and angles.X with Pose.Y. Both are
        // brought near the present pose, and the target is the middle of the drawn pin, not its
        // origin.
        CameraFunctions.Required.DoCameraAnimation(
            Angles.Nearest(angles.Y, orbit.Pose.X), Angles.Nearest(angles.X, orbit.Pose.Y), distance, orbit.ToRigSpace(renderer.Bounds.Center), seconds);
    }
}
