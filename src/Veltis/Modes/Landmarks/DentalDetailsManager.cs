namespace Veltis.Modes;

public enum DentalDetailsState { Standard, Cusps, Fossae, Surfaces }

/// <summary>One tooth in a scene of its own, with four sets of landmarks to choose from.</summary>
[MainScenePart]
public sealed class DentalDetailsManager() : LandmarkViews<DentalDetailsManager, DentalLandmarkViewJSON>(new(
    DentalLandmarksContent.Type, "dentalLandmarkViews", "dental_landmark_", fields => fields.dentalLandmarkView, "iap_dental",
    "Dental Details View"))
{
    public const string Icon = SystemIcons.Folder + "content_search_dental_landmarks", Usage = "Dental Details Usage";

    /// <summary>What the records call the subviews, in the order of <see cref="DentalDetailsState"/>.</summary>
    public static readonly string[] SubviewNames = ["standard", "cusps", "fossae", "surfaces"];

    public DentalDetailsState currentState => (DentalDetailsState)Math.Max(0, Array.IndexOf(SubviewNames, Subview));

    public string chosenTooth => landmarkViewID;

    public override EventHit ExitHit => new(InfoBox.HitCategory, Usage, "DD: Exit");

    public override EventHit PronunciationHit => new(InfoBox.HitCategory, "Dental Landmarks usage", "Dental: Pronunciation");

    protected override string FirstSubview => SubviewNames[0];

    protected override IEnumerable<DetailView> DetailViews =>
    [
        new(IsObjectAValidTooth, Icon, _ =>
        {
            ComeFromInfoBox();
            EnterDentalView();
        }),
    ];

    public override InfoBoxState NewState() => new InfoBoxDentalDetailsState();

    public bool IsInDentalView() => IsOn;

    /// <summary>Opens the view of the tooth that was selected last.</summary>
    public void EnterDentalView(string targetSubview = "standard")
    {
        Log.Message("Enter Dental View");
        string tooth = SelectionFunctions.Required.LastSelectedObject is { } selected ? RecordIDOf(selected) : "";
        if (!hasDentalViewForSearch(tooth)) Log.Error("No Structure with Dental Landmark for Object ID: " + tooth);
        else Open(tooth, SubviewNames.Contains(targetSubview) ? targetSubview : "");
    }

    public void ExitDentalView(bool returnToLastView) => Leave(returnToLastView);

    public bool IsObjectAValidTooth(SceneObject? obj) => obj != null && hasDentalViewForSearch(RecordIDOf(obj));

    public bool hasDentalViewForSearch(string id) => allViews.ContainsKey(guiMenu.Required.ConvertSpecialIDToNormal(id));

    public SceneObject? GetDentalParentObject() => isolatedObject;

    /// <summary>A name that is none of the four does nothing.</summary>
    public void GoToSubview(string subview)
    {
        if (SubviewNames.Contains(subview)) Repaint(subview);
    }

    public void GoToStandardView() => GoToSubview("standard");

    public void GoToCuspsView() => GoToSubview("cusps");

    public void GoToFossaeView() => GoToSubview("fossae");

    public void GoToSurfacesView() => GoToSubview("surfaces");

    protected override DentalLandmarkViewJSON Parse(Json file) => new(file);

    /// <summary>The tooth of one side is modelled. That of the other is its mirror image.</summary>
    protected override void Prepare(SceneObject scene)
    {
        string modelled = RecordIDOf(scene.GetAllInChildren<Renderer>().First().Object);
        scene.LocalScale = new(PlaceInBody(modelled) * PlaceInBody(landmarkViewID) < 0 ? -1 : 1, 1, 1);
    }

    /// <summary>Above 0 on the body's left, below on its right.</summary>
    private static float PlaceInBody(string id) =>
        XMLFunctions.Required.objectIDHash.GetValueOrDefault(id) is { } tooth ? VisibilityFunctions.BoundsOf(tooth).Center.X : 0;
}
