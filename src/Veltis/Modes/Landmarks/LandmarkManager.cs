namespace Veltis.Modes;

/// <summary>The landmarks of one bone.</summary>
[MainScenePart]
public sealed class LandmarkManager() : LandmarkViews<LandmarkManager, BonyLandmarkViewJSON>(
    new(BonyLandmarksContent.Type, "bonyLandmarkViews", "landmark_", fields => fields.landmarkView, "iap_skeletal", "Bony Landmarks View"))
{
    public const string Icon = SystemIcons.Folder + "content_search_bony_landmarks";

    private const string Usage = "Bony Landmarks usage";

    public bool landmarksEnabled => IsOn;

    public override EventHit ExitHit => new(InfoBox.HitCategory, Usage, "Bony: Exit");

    public override EventHit PronunciationHit => new(InfoBox.HitCategory, Usage, "Bony: Pronunciation");

    protected override IEnumerable<DetailView> DetailViews =>
        [new(hasBoneView, Icon, _ => EnterLandmarksView(inGALView: ComeFromInfoBox()), "Bony Landmarks button")];

    public override InfoBoxState NewState() => new InfoBoxBonyLandmarksState();

    public bool isEnabled() => IsOn;

    /// <summary>Opens the view of the bone that was selected last. A copy in a close-up leads to the whole bone of the body.</summary>
    public void EnterLandmarksView(bool inGALView = false) => ToggleLandmarks(inGALView: inGALView);

    public void LeaveLandmarksView(bool returnToLastView) => Leave(returnToLastView);

    /// <param name="replacementTimeline">Is played in place of the bone's own view, unless it is empty.</param>
    public void ToggleLandmarks(string? replacementTimeline = "", bool returnToLastView = false, bool inGALView = false)
    {
        SceneObject? selected = SelectionFunctions.Required.LastSelectedObject;
        if (IsOn) Leave(returnToLastView);
        else if (BoneOf(selected) is { } bone) Open(bone, timeline: replacementTimeline, inLab: inGALView);
        else Log.Error($"No Structure with Landmark for Object ID: {selected?.Name}");
    }

    public SceneObject? getIsolatedBone() => isolatedObject;

    public bool HasIsolatedBoneCenter() => isolatedObject != null;

    public Vector3 GetIsolatedBoneCenter() => Centre;

    public bool hasBoneView(SceneObject? obj) => BoneOf(obj) != null;

    public bool hasBoneViewForSearch(string id) => allViews.ContainsKey(guiMenu.Required.ConvertSpecialIDToNormal(id));

    public string? GetPronunciationString(string id) => currTableData.FirstOrDefault(row => row.ID == id)?.pronunciation;

    protected override BonyLandmarkViewJSON Parse(Json file) => new(file);

    [ResumeStep(LandmarkKind.ResumedAs)]
    private static bool ResumeAny(SaveState state) =>
        Required.Resume(state) || GenericLandmarkManager.Required.Resume(state) || DentalDetailsManager.Required.Resume(state);

    /// <summary>The structure itself or, for a piece of a bone, the group that it lies in.</summary>
    private string? BoneOf(SceneObject? obj)
    {
        if (obj == null || !CloseUp.Of(guiMenu.Required.currExtraScene).HasBoneLandmarks) return null;
        SceneObject? inBody = XMLFunctions.Required.objectIDHash.GetValueOrDefault(RecordIDOf(obj));
        return UtilityFunctions.Lineage(inBody).Take(2).Select(part => UtilityFunctions.getID(part)).FirstOrDefault(allViews.ContainsKey);
    }
}
