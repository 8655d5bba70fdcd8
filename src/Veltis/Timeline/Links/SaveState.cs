namespace Veltis.Timeline;

/// <summary>Where the user was. In the preferences it is flat: a key for each field, and a numbered one for each item of a list.</summary>
public sealed class SaveState
{
    public const string PlainView = "view";

    public const string DefaultMenuState = "units";

    private const string FromMenu = "from_menu";

    /// <summary>A damaged count must not fill the memory.</summary>
    private const int LongestList = 1000;

    public string menuState = DefaultMenuState, searchTerm = "";

    /// <summary>1 is the top.</summary>
    public float scrollPosition = 1;

    public List<bool> openContainers = [];

    /// <summary>
    /// Chooses the <see cref="ResumeStepAttribute"/>: the content type of what has a record, else a name that its mode gives. "" while
    /// the menu or the search is open.
    /// </summary>
    public string viewType = "";

    public string contentJSON = "";
    public int stopIndex;

    /// <summary>Whatever else a kind of content wants to find again, in a form of its own.</summary>
    public string contentSettings = "";

    public string viewTimeline = "", gender = "", scene = "";

    /// <summary>Of a plain view: how the picture had made way for the info box.</summary>
    public string framing = "";

    /// <summary>Of a plain view: what Reset view leads back to, and what the end of its isolation; "" where that is nothing else.</summary>
    public string viewOpening = "", isolatedFrom = "";

    public string quizSystem = "", quizID = "";
    public string muscleIAPMode = "", lastIAPObjectID = "", lastIAPString = "", lastPinName = "";

    /// <summary>The view to return to from a detail view.</summary>
    public string muscleExitTimeline = "", muscleExitGender = "", muscleExitScene = "";

    public string xsectionSlice = "";

    /// <summary>True for the slice's bottom side.</summary>
    public bool xsectionFlip = true;

    public string tourName = "";
    public int tourStep = -1;
    public List<string> timelineList = [], genderList = [], sceneList = [];

    /// <summary>Null when the record has none, or a damaged one.</summary>
    public TimelineScript? View => ScriptOf(viewTimeline);

    public TimelineScript? ViewBehindIsolation => ScriptOf(isolatedFrom);

    /// <summary>The id of the record in <see cref="contentJSON"/>, to be looked up among what ships now.</summary>
    public string ContentID => Json.Parse(contentJSON)?["fields"]["id"].Text ?? "";

    /// <summary>Of a detail view: the menu had opened it, so it has no Exit.</summary>
    public bool CameFromMenu => contentSettings == FromMenu;

    /// <summary>Takes the view, the sex and the scene that are on screen.</summary>
    public void SaveViewChange(string type = PlainView)
    {
        (viewType, gender) = (type, GenderController.Required.getGender());
        SaveTimelineAndSceneChange(TimelineLinkFunctions.GenerateRestingTimeline(), guiMenu.Required.currExtraScene);
    }

    /// <summary>The user may have left a stage on which nothing is shown.</summary>
    public static TimelineScript? ScriptOf(string text) => text == "" ? null : TimelineScript.StillOf(text, mayBeEmpty: true);

    public void SaveMainMenuChange(string place) => menuState = place;

    public void SaveScrollChange(float position, IEnumerable<bool> open) => (scrollPosition, openContainers) = (position, [.. open]);

    public void SaveSearchChange(string term) => searchTerm = term;

    /// <param name="exit">The view that Exit leads back to.</param>
    public void SaveMuscleIAPChange(string type, string muscleID, string subview, CustomView exit) => SaveDetail(type, muscleID, subview, exit);

    public void SaveSkeletalIAPChange(string type, string ownerID, string subview, CustomView exit) => SaveDetail(type, ownerID, subview, exit);

    public void SavePinSelectedChange(string name) => lastPinName = name;

    public void SaveTimelineAndSceneChange(string timeline, string extraScene) => (viewTimeline, scene) = (timeline, extraScene);

    public void SaveTimelineAndFlipChange(string timeline, bool flip) => (viewTimeline, xsectionFlip) = (timeline, flip);

    public void SaveContentChange(ContentfulContent content) =>
        (viewType, contentJSON) = (content.ContentTypeID, content.GenerateJSON().ToString());

    public void SaveStopChange(int newIndex) => stopIndex = newIndex;

    public void SaveQuizChange(string type, string system, string id) => (viewType, quizSystem, quizID) = (type, system, id);

    public void SaveTourChange(string type, string name, int step, List<string> timelines, List<string> genders, List<string> scenes)
    {
        SaveViewChange(type);
        (tourName, tourStep, timelineList, genderList, sceneList) = (name, step, [.. timelines], [.. genders], [.. scenes]);
    }

    /// <summary>The preferences reach the disk whole, within a second.</summary>
    public void Save() => Exchange(writes: true);

    public void Load() => Exchange(writes: false);

    private void SaveDetail(string type, string objectID, string subview, CustomView exit)
    {
        SaveViewChange(type);
        (lastIAPObjectID, muscleIAPMode) = (objectID, subview);
        contentSettings = guiMenu.Required.GetCameToSubviewFromMenu() ? FromMenu : "";
        (muscleExitTimeline, muscleExitGender, muscleExitScene) = (exit.timeline, exit.gender, exit.scene);
    }

    // One list serves both ways, so that no field can be written and not read.
    private void Exchange(bool writes)
    {
        void Words(string key, ref string value, string absent = "")
        {
            if (writes) Preferences.SetString(key, value);
            else value = Preferences.GetString(key, absent);
        }

        int Number(string key, int value)
        {
            if (writes) Preferences.SetInt(key, value);
            return Preferences.GetInt(key);
        }

        int Count(string key, int count) => Math.Clamp(Number(key, count), 0, LongestList);

        List<string> Texts(string key, List<string> texts, int count) => [.. Enumerable.Range(0, count).Select(place =>
        {
            string text = texts.ElementAtOrDefault(place) ?? "";
            Words(key + place, ref text);
            return text;
        })];

        Words(Constants.SavedMenuStatePlayerPref, ref menuState, DefaultMenuState);
        if (writes) Preferences.SetFloat(Constants.SavedScrollPositionPlayerPref, scrollPosition);
        scrollPosition = Preferences.GetFloat(Constants.SavedScrollPositionPlayerPref, 1) is float share and >= 0 and <= 1 ? share : 1;
        openContainers = [.. Enumerable.Range(0, Count("savedState_containerCount", openContainers.Count))
            .Select(place => Number("savedState_container_" + place, openContainers.ElementAtOrDefault(place) ? 1 : 0) == 1)];
        Words("savedState_searchTerm", ref searchTerm);
        Words("savedState_quiz_system", ref quizSystem);
        Words("savedState_quiz_ID", ref quizID);
        Words(Constants.SavedViewTimelinePlayerPref, ref viewTimeline);
        Words(Constants.SavedViewTypePlayerPref, ref viewType);
        stopIndex = Number(Constants.SavedStopIndexPlayerPref, stopIndex);
        Words(Constants.SavedContentJSONPlayerPref, ref contentJSON);
        Words("savedState_content_settings", ref contentSettings);
        Words("savedState_view_gender", ref gender);
        Words("savedState_view_scene", ref scene);
        Words("savedState_view_framing", ref framing);
        Words("savedState_view_opening", ref viewOpening);
        Words("savedState_view_isolatedFrom", ref isolatedFrom);
        Words("savedState_view_muscleIAPMode", ref muscleIAPMode);
        Words("savedState_view_muscleExitTimeline", ref muscleExitTimeline);
        Words("savedState_view_muscleExitGender", ref muscleExitGender);
        Words("savedState_view_muscleExitScene", ref muscleExitScene);
        Words("savedState_view_lastIAPObjectID", ref lastIAPObjectID);
        Words("savedState_view_lastIAPString", ref lastIAPString);
        Words("savedState_view_lastPinName", ref lastPinName);
        Words("savedState_view_xsectionSlice", ref xsectionSlice);
        xsectionFlip = Number("savedState_view_xsectionFlip", xsectionFlip ? 1 : 0) == 1;
        Words("savedState_tour_name", ref tourName);
        tourStep = Number("savedState_tour_step", tourStep);
        int steps = Count("savedState_tour_screens", timelineList.Count);
        timelineList = Texts("savedState_tour_timeline_", timelineList, steps);
        genderList = Texts("savedState_tour_gender_", genderList, steps);
        sceneList = Texts("savedState_tour_scene_", sceneList, steps);
    }
}
