namespace Veltis.Search;

public sealed partial class AnatomySearchElement
{
    private static SelectionFunctions Selecting => SelectionFunctions.Required;

    /// <summary>
    /// Shows a structure, selects it alone and brings it into plain sight, in the body of the sex that has it. One undo takes back
    /// the selection, the flight and the fading.
    /// </summary>
    public static void GoToFunctionality(string id, string scene, string sex)
    {
        Log.Message("GoTo: " + id);
        // An alert's offer can outlast the scene that it was made in.
        if (scene != guiMenu.Required.GetCurrExtraScene()) return;
        string shown = ShowAndSelect(id, sex, out bool swapsGender);
        CameraPose from = CameraFunctions.Required.Destination;
        string faded = string.Join('|', Zoom(id).Select(cover => UtilityFunctions.getID(cover)));
        HistoryManager.Required.RecordEvent(toSelect: shown, toShow: shown, toFade: faded, isDeselectAll: true,
            cameraMove: (from, CameraFunctions.Required.Destination), swapsGender: swapsGender);
    }

    /// <summary>
    /// Flies to the side from which a structure or group is least covered, and fades what still covers it. Answers those.
    /// </summary>
    public static SceneObject[] Zoom(string id) => StructureOf(id) is { } structure ? Zoom(structure) : [];

    public static SceneObject[] Zoom(SceneObject structure)
    {
        if (Vantage.Of(structure) is not { } vantage) return [];

        var camera = CameraFunctions.Required;
        float distance = CameraFunctions.DistanceToFrame(InfoBoxPositioner.Required.MakeRoomFor(vantage.Size()));
        Vector3 pivot = ObjectInspectionCamera.Required.ToRigSpace(vantage.Center);
        camera.AnimateTo(new(pivot, vantage.Angles.X, vantage.Angles.Y, distance), camera.defaultDuration);

        // Lips and brows lie so close upon the skin around them that this seems to cover them. Hair does cover the scalp.
        SceneObject[] covers = Array.FindAll(vantage.CoversAt(distance), cover => !RadiusBlaster.AreLinked(structure, cover)
            && (!RadiusBlaster.IsSkin(structure) || !RadiusBlaster.IsSkin(cover) || cover.Get<Renderer>()?.Look.Kind == "hair"));
        foreach (var cover in covers.Where(BodyHighlightManager.Required.IsShown))
        {
            // A cover fades with its companions, unless the structure is one of them, as a valve is of the heart's wall. Eyelashes
            // that lie over a lid would take the face along.
            bool takesItAlong = RadiusBlaster.IsSkin(structure) || VisibilityFunctions.Reach(cover).Any(other => structure.IsWithin(other) || other.IsWithin(structure));
            if (takesItAlong) BodyHighlightManager.Required.SetAlphaState(cover, BodyAppearanceAlphaState.Faded);
            else VisibilityFunctions.Required.transparentObjectByID(UtilityFunctions.getID(cover));
        }
        return covers;
    }

    public static void SwitchGenders()
    {
        guiMenu.Required.genderButton();
        HistoryManager.Required.RecordGenderSwap();
    }

    public void ButtonPressed()
    {
        if (searchResult is { } hit)
            AnatomySearchScreen.Report(OffersAdd ? "Add button" : "Show me button",
                $"{guiMenu.Required.RetrieveSpecialID(hit.id)}({hit.name})");
        if (OffersAdd) Add();
        else ShowMe();
    }

    /// <summary>Leaves the camera alone, for those who put a view together; the alert offers the way there.</summary>
    public void Add()
    {
        if (searchResult is not { } hit) return;
        string shown = ShowAndSelect(hit.id, hit.gender, out bool swapsGender);
        HistoryManager.Required.RecordEvent(toSelect: shown, toShow: shown, isDeselectAll: true, swapsGender: swapsGender);
        AnatomySearchScreen.instance?.Close();
        CallGoToAlert(add: true);
    }

    public void ShowMe()
    {
        if (searchResult is not { } hit) return;
        // First, so that the flight leaves it room.
        CallGoToAlert(add: false);
        GoToFunctionality(hit.id, hit.scene, hit.gender);
        AnatomySearchScreen.instance?.Close();
    }

    public void CallGoToAlert(bool add)
    {
        if (searchResult is not { } hit) return;
        SlidingAlertManager.Required.AnatomySearchGoToAlert(hit.id, add, () => GoToFunctionality(hit.id, hit.scene, hit.gender));
    }

    private static SceneObject? StructureOf(string id) =>
        XMLFunctions.Required.GetSceneObjectFromHash(id) is { } structure ? SystemLoader.Required.CopyInUse(structure) : null;

    /// <summary>Answers the id that the structure has in the scene.</summary>
    private static string ShowAndSelect(string id, string sex, out bool swapsGender)
    {
        // First, because a change of sex plays the view anew. The sex may also have changed since an alert made its offer.
        swapsGender = sex != "" && sex != GenderController.Required.getGender();
        if (swapsGender) guiMenu.Required.genderButton();

        string idInScene = guiMenu.Required.RetrieveSpecialID(id);
        VisibilityFunctions.Required.showObjectByID("search|" + idInScene);
        Selecting.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        Selecting.selectObjectByID(idInScene);
        Selecting.setLastSelectedObject(StructureOf(id), "");
        guiMenu.Required.IncrementRatePopup();
        return idInScene;
    }
}
