namespace Veltis.Search;

public sealed partial class AnatomySearchElement
{
    private static SelectionFunctions Selecting => SelectionFunctions.Required;

    /// <summary>Shows a structure, selects it alone and flies the camera to it, in the body of the sex that has it.</summary>
    public static void GoToFunctionality(string id, string scene, string sex)
    {
        Log.Message("GoTo: " + id);
        // An alert's offer can outlast the scene that it was made in.
        if (scene != guiMenu.Required.GetCurrExtraScene()) return;
        ShowAndSelect(id, sex);
        Zoom(id);
    }

    /// <summary>Frames a structure or a whole group, seen from where the camera looks now.</summary>
    public static void Zoom(string id)
    {
        if (StructureOf(id) is not { } structure || VisibilityFunctions.BoundsOf(structure) is not { IsEmpty: false } box) return;

        var camera = CameraFunctions.Required;
        camera.CenterOnStructure(InfoBoxPositioner.Required.MakeRoomFor(box.Size, camera.defaultDuration), box.Center);
    }

    public static void SwitchGenders()
    {
        guiMenu.Required.genderButton();
        HistoryManager.Required.RecordGenderSwap();
    }

    public void ButtonPressed()
    {
        if (searchResult is { } hit)
            AnatomySearchScreen.Report(OffersAdd ? "Add button" : "Show me button", $"{guiMenu.Required.RetrieveSpecialID(hit.id)}({hit.name})");
        if (OffersAdd) Add();
        else ShowMe();
    }

    /// <summary>Leaves the camera alone, for those who put a view together; the alert offers the way there.</summary>
    public void Add()
    {
        if (searchResult is not { } hit) return;
        ShowAndSelect(hit.id, hit.gender);
        AnatomySearchScreen.instance?.Close();
        CallGoToAlert(add: true);
    }

    public void ShowMe()
    {
        if (searchResult is not { } hit) return;
        GoToFunctionality(hit.id, hit.scene, hit.gender);
        AnatomySearchScreen.instance?.Close();
        CallGoToAlert(add: false);
    }

    public void CallGoToAlert(bool add)
    {
        if (searchResult is not { } hit) return;
        SlidingAlertManager.Required.AnatomySearchGoToAlert(hit.id, add, () => GoToFunctionality(hit.id, hit.scene, hit.gender));
    }

    private static SceneObject? StructureOf(string id) =>
        XMLFunctions.Required.GetSceneObjectFromHash(id) is { } structure ? SystemLoader.Required.CopyInUse(structure) : null;

    private static void ShowAndSelect(string id, string sex)
    {
        // First, because a change of sex plays the view anew. The sex may also have changed since an alert made its offer.
        if (sex != "" && sex != GenderController.Required.getGender()) SwitchGenders();

        string idInScene = guiMenu.Required.RetrieveSpecialID(id);
        VisibilityFunctions.Required.showObjectByID("search|" + idInScene);
        Selecting.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        Selecting.selectObjectByID(idInScene);
        Selecting.setLastSelectedObject(StructureOf(id), "");
        HistoryManager.Required.RecordEvent(toSelect: idInScene, toShow: idInScene, isDeselectAll: true);
    }
}
