/*
 * Opens landmark views whose behaviour depends on the tags in their record rather than on a class
 * of their own. A structure's ID is first resolved to a view, its own or that of a group above it,
 * and the base class then opens that view. The tags decide the icon, the info box section, the
 * first subview and the prompt shown when nothing is selected. Most questions about tags can be
 * asked of the open view or of a view given by its ID.
 */
namespace Veltis.Modes;

/// <summary>The views that a record describes in full, such as the functional areas of the brain and the dermatomes.</summary>
[MainScenePart]
public sealed class GenericLandmarkManager() : LandmarkViews<GenericLandmarkManager, GenericLandmarkViewJSON>(new(
    GenericLandmarksContent.Type, Folder, "landmarkview_", fields => fields.genericLandmark, "generic_landmark", "Generic Landmarks View"))
{
    /// <summary>
    /// NoID is what GetRelatedViewsObjectID returns in place of null, so callers compare with it
    /// before they use the result.
    /// </summary>
    private const string Folder = "genericLandmarkViews", NoID = "ERROR";

    /// <summary>The first of these tags that a view carries gives its icon.</summary>
    private static readonly (string Tag, string Icon)[] TagIcons =
    [
        ("dental", DentalDetailsManager.Icon), ("bone", LandmarkManager.Icon),
        ("brain", SystemIcons.Folder + "content_search_brain_landmarks"), ("dermatome", SystemIcons.Folder + "content_search_dermatomes"),
    ];

    public string currentState => Subview;

    /// <summary>
    /// Null when no view is open, and also when the index is negative or past the last node.
    /// </summary>
    public GenericLandmarkJSON? currentLandmark => currentView?.fields.nodes.ElementAtOrDefault(currentLandmarkID);

    public override string BlankSelectionTextID => GetBlankSelectionText();

    public override EventHit ExitHit => new(InfoBox.HitCategory, "Generic Landmarks usage", "Landmark: Exit");

    /// <summary>
    /// Makes one entry for each tag, and a structure matches only the entry whose icon is the one
    /// chosen for its view. A view tagged both "dental" and "bone" is therefore offered once, as
    /// dental. The landmark test comes first, so that NoID is never looked up.
    /// </summary>
    protected override IEnumerable<DetailView> DetailViews => TagIcons.Select(kind => new DetailView(
        obj => DoesObjectHaveLandmark(obj) && GetContentSearchSpritePath(GetRelatedViewsObjectID(RecordIDOf(obj))) == kind.Icon,
        kind.Icon, obj => EnterLandmarkView(RecordIDOf(obj), inGALView: ComeFromInfoBox())));

    /// <summary>
    /// Needs an open view, as does MapPath.
    /// </summary>
    protected override IEnumerable<SceneObject> MapObjects => currentView!.Receivers();

    /// <summary>
    /// Uses the first map that the record lists, without its extension: "a.png" gives
    /// "Contentful/genericLandmarkViews/rainbowMaps/a". With no map listed, the path ends at the
    /// folder.
    /// </summary>
    protected override string MapPath =>
        $"Contentful/{Folder}/rainbowMaps/{currentView!.fields.rainbowMaps.FirstOrDefault()?.Replace(".png", "")}";

    /// <summary>
    /// A dental view starts at "standard", because the info box offers it the four tooth buttons;
    /// other views start with no subview.
    /// </summary>
    protected override string FirstSubview => IsDental() ? DentalDetailsManager.SubviewNames[0] : "";

    public override InfoBoxState NewState() => new InfoBoxGenericLandmarksState(IsDental());

    public bool IsActive() => IsOn;

    /// <summary>Opens the view of a structure, or of the nearest group above it that has one.</summary>
    /// <param name="selectedLandmarkID">The index of the landmark to select; anything else selects none.</param>
    public void EnterLandmarkView(
        string objID, string selectedLandmarkID = "", string? replacementTimeline = "", string targetSubview = "", bool inGALView = false)
    {
        // May be the ID of a group above the structure, so the steps below use it and not objID.
        // The landmark is presented only after Open has succeeded, and its row counts from 0.
        string id = GetRelatedViewsObjectID(objID);
        if (id == NoID) Log.Error("ENTERING INVALID GENERIC LANDMARK - " + objID);
        else if (Open(id, targetSubview, replacementTimeline, inGALView) && int.TryParse(selectedLandmarkID, out int row))
            Present(GetLandmarkColor(id, row));
    }

    public void ExitLandmarkView(bool returnToLastView)
    {
        Log.Message($"ExitLandmarkView - returnToLastView: {returnToLastView}");
        Leave(returnToLastView);
    }

    public void GoToState(string state) => Repaint(state);

    public void SaveSelectionColorFromTap(Color color) => saveSelectionColor(color);

    public bool DoesObjectHaveLandmark(SceneObject obj) => GetRelatedViewsObjectID(RecordIDOf(obj)) != NoID;

    /// <summary>
    /// Looks for a view under this very ID, once converted, and doesn't climb to the groups above
    /// as DoesObjectHaveLandmark does.
    /// </summary>
    public bool DoesObjectHaveLandmarkForSearch(string id) => allViews.ContainsKey(guiMenu.Required.ConvertSpecialIDToNormal(id));

    /// <summary>"ERROR" when neither the structure nor a group above it has a view.</summary>
    public string GetRelatedViewsObjectID(string originalID) => UtilityFunctions.Lineage(XMLFunctions.Required.Find(originalID))
        .Select(RecordIDOf).Prepend(originalID).FirstOrDefault(allViews.ContainsKey, NoID);

    public SceneObject? GetIsolatedLandmarkObject() => isolatedObject;

    public SceneObject? GetIsolatedObject() => isolatedObject;

    public bool HasIsolatedObjectCenter() => isolatedObject != null;

    public Vector3 GetIsolatedObjectCenter() => Centre;

    /// <summary>
    /// Asks whether there is data for the landmark, whereas HasSelectedLandmark looks only at the
    /// index.
    /// </summary>
    public bool CurrentLandmarkIsEmpty() => currentLandmarkData == null;

    public bool HasSelectedLandmark() => currentLandmarkID >= 0;

    public string? GetCurrentLandmarkName() => currentLandmarkData?.name;

    public string? GetCurrentLandmarkLatin() => currentLandmarkData?.latin;

    public string? GetCurrentLandmarkText() => currentLandmarkData?.text;

    public string? GetPronunciationString() => currentLandmarkData?.pronunciation;

    /// <summary>
    /// The first match counts, so a view with both tags asks for a dermatome. With no view open
    /// both tests are false, and the base gives the text.
    /// </summary>
    public string GetBlankSelectionText() =>
        IsDermatome() ? "select_a_dermatome" : IsBrain() ? "select_a_functional_area" : base.BlankSelectionTextID;

    /// <summary>
    /// Problems come back as a text that starts with "ERROR", not as null. When no tag matches,
    /// Find gives an empty pair whose Icon is null, which leads to the second message.
    /// </summary>
    public string GetContentSearchSpritePath(string id) => allViews.GetValueOrDefault(id) is not { } view
        ? "ERROR - ID isn't a Generic Landmark: " + id
        : Array.Find(TagIcons, kind => view.HasTag(kind.Tag)).Icon ?? "ERROR - Tags not found for Generic Landmark: " + id;

    /// <summary>Without an id, these ask about the open view.</summary>
    public bool IsDental(string objID = "") => HasTag(objID, "dental");

    public bool IsBone(string objID = "") => HasTag(objID, "bone");

    public bool IsBrain(string objID = "") => HasTag(objID, "brain");

    public bool IsDermatome(string objID = "") => HasTag(objID, "dermatome");

    protected override GenericLandmarkViewJSON Parse(Json file) => new(file);

    /// <summary>
    /// An empty ID means the open view, and gives false when none is open. An unknown ID is logged
    /// and also gives false, without throwing.
    /// </summary>
    private bool HasTag(string id, string tag)
    {
        if (id == "") return currentView?.HasTag(tag) == true;
        if (!allViews.ContainsKey(id)) Log.Error("Object ID not found, in reference to GenericLandmarkViews: " + id);
        return allViews.GetValueOrDefault(id)?.HasTag(tag) == true;
    }
}
