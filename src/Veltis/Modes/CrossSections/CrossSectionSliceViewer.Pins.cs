/*
 * Places a button on the slice picture for each pin of the loaded image and keeps it in step with
 * the selection in the model. LoadImage empties the pins and calls InitPinButtons; after that,
 * selectionEdited and EnablePinButtons both lead to SelectPins, which dims all pins before it
 * lights the selected ones. Taps run the other way: ClickPicture and ClickNearPin turn a screen
 * position into an object id, and ClickPin selects that id in the model, then notes it with the
 * time so that the next tap can count as a double click.
 */
namespace Veltis.Modes;

// A tap on a pin, or anywhere on its structure, selects that in the model; what is selected there lights its pin.
public sealed partial class CrossSectionSliceViewer
{
    private const float doubleClickTime = 0.6f, PinReach = 36, LitScale = 1.3f;

    /// <summary>Of a dot's width, from its middle: who tries to hit a small vessel's dot lands a little beside it.</summary>
    private const float DotReach = 0.75f;

    /// <summary>
    /// Look is on the dot, whose parent is the button: code that hides or destroys a pin must go
    /// through Look.Rect.Parent.
    /// </summary>
    private readonly List<(SlicePin Pin, ToggleCS Look)> pins = [];
    private double lastPinClick;
    private string? lastPinID;

    public bool ShowsPins => pinParent.Object.ActiveSelf;

    public void TogglePinButtons()
    {
        PemrodAnalyticsWrapper.doEventHit(ControlsCategory, "CS: Pins", ShowsPins ? "Off" : "On");
        EnablePinButtons(!ShowsPins);
    }

    public void SelectPins()
    {
        if (!IsActive) return;
        SlidingAlertManager.instance?.RemoveChangeOrientationAlert();
        var selection = SelectionFunctions.Required;
        // SelectPin only lights, so without this reset a structure that was deselected would keep
        // its lit pin.
        ResetPinSelection();
        foreach (var structure in selection.SelectedObjects.Append(selection.LastSelectedObject))
            SelectPin(UtilityFunctions.getID(structure));
    }

    private static void Light(SlicePin pin, ToggleCS look, bool isLit)
    {
        look.setState(isLit);
        look.Rect.LocalScale = new(isLit ? LitScale : 1);
        look.Rect.Parent!.Object.SetActive(isLit || pin.IsMain);
    }

    private void ResetPinSelection()
    {
        foreach (var (pin, look) in pins) Light(pin, look, isLit: false);
    }

    private void SelectPin(string id)
    {
        foreach (var (pin, look) in pins.Where(each => each.Pin.ObjectID == id)) Light(pin, look, isLit: true);
    }

    private void InitPinButtons()
    {
        foreach (var pin in image?.Pins ?? [])
        {
            var button = pinParent.AddChild(pin.ObjectName).Sized(InfoBoxRoom.Size(PinReach, 0.8f * PinReach)).Blocking();
            button.Object.Add(new PinReachArea(ClickNearPin));
            // Equal anchors tie the button to one point, given as a share of its parent's size.
            button.AnchorMin = button.AnchorMax = pin.Place;
            button.LocalScale = new(UniversalAppMaster.IsIPhone() ? 1.35f : 1.5f);
            var dot = button.AddFill("Dot", "xsection_pin_up").Sized(InfoBoxRoom.Size(18, 14)).Rounded(Corners.Full)
                .Outlined("on_fill").Passive();
            pins.Add((pin, dot.Object.Add(new ToggleCS { upColorID = "xsection_pin_up", downColorID = "xsection_pin_down" })));
        }
        // A new image shows its pins even if they were switched off before. This also hides those
        // that are neither main nor selected, through SelectPins.
        EnablePinButtons(true);
    }

    private void EnablePinButtons(bool val)
    {
        pinParent.Object.SetActive(val);
        pinsButton.Reflect(val);
        SelectPins();
    }

    private string? StructureAt(Vector2 pixels)
    {
        var area = picture.Rect.ScreenArea;
        // Pixels become a share of the picture: in one that spans 100 to 500, pixel 200 gives
        // 0.25.
        return SliceStack.instance?.StructureAt(lastImage, (pixels - area.Min) / area.Size);
    }

    private void ClickPicture(Vector2 pixels)
    {
        if (StructureAt(pixels) is { } id) ClickPin(id);
        else if (SelectionFunctions.Required.SelectedObjects.Count > 0)
        {
            SelectionFunctions.Required.deselectAll();
            HistoryManager.Required.RecordEvent(isDeselectAll: true);
        }
    }

    /// <summary>A pin reaches as far as a finger is wide, over other dots and other structures, which are meant when they are nearer.</summary>
    private void ClickNearPin(Vector2 pixels)
    {
        float Distance(ToggleCS dot) => Vector2.Distance(dot.Rect.ScreenArea.Center, pixels);
        // The tapped button is active itself, so the filter leaves at least one pin; MinBy would
        // throw on none.
        var (pin, look) = pins.Where(each => each.Look.Rect.Parent!.Object.ActiveSelf).MinBy(each => Distance(each.Look));
        // A dot 40 pixels wide is hit up to 30 from its middle. At 35 the structure under the tap
        // wins, and the pin is taken only if there is none.
        bool hitsDot = Distance(look) <= DotReach * look.Rect.ScreenArea.Width;
        ClickPin((hitsDot ? null : StructureAt(pixels)) ?? pin.ObjectID);
    }

    private void ClickPin(string id)
    {
        if (CrossSectionManager.Required.IsAnimating() || XMLFunctions.Required.Find(id) is not { } structure) return;
        // Must come before SavePinClick, which would make a first tap look like a repeat. A double
        // click returns without saving, so the time still runs from the first tap.
        if (CheckPinDoubleClicked(id))
        {
            CameraFunctions.Required.CenterOnStructure(structure);
            return;
        }
        // Where it lies is seen on the whole slab.
        if (id != lastPinID) CameraFunctions.Required.LeaveCloseUp();
        var selection = SelectionFunctions.Required;
        selection.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        VisibilityFunctions.Required.showObjectByID(id);
        selection.selectObjectByID(id);
        selection.setLastSelectedObject(structure, "");
        SelectPins();
        HistoryManager.Required.RecordEvent(toSelect: id, toShow: id, isDeselectAll: true);
        SavePinClick(id);
    }

    private bool CheckPinDoubleClicked(string pinID) => pinID == lastPinID && Clock.Time - lastPinClick < doubleClickTime;

    private void SavePinClick(string pinID)
    {
        (lastPinClick, lastPinID) = (Clock.Time, pinID);
        PemrodAnalyticsWrapper.doEventHit(ViewerCategory, "Cross Section: Pin click", UtilityFunctions.WithoutPieceSuffix(pinID));
    }

    private sealed class PictureTaps(Action<Vector2> tapped) : UiComponent, IPointerClick
    {
        public void OnPointerClick(PointerEvent pointer) => tapped(pointer.Position);
    }

    /// <summary>A control, so that the keyboard reaches it too.</summary>
    private sealed class PinReachArea(Action<Vector2> tapped) : Selectable, IPointerClick
    {
        public void OnPointerClick(PointerEvent pointer) => tapped(pointer.Position);
    }
}
