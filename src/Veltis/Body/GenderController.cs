namespace Veltis.Body;

/// <summary>Which sex the model shows. The body holds both at once, each on its own layer, and the camera draws one of them.</summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed partial class GenderController : Singleton<GenderController>
{
    public const string Female = "female", Male = "male", DEFAULT_GENDER = Female;

    private const string PreferenceKey = "_qx_gender";
    private const float ButtonTimeout = 0.5f;

    private string m_gender = DEFAULT_GENDER;

    // The user's own, while content is shown that is made for the other sex.
    private string? ownGender;
    private double m_buttonTimeoutStart = double.NegativeInfinity;

    /// <summary>Raised with the new sex, when the model already shows it.</summary>
    public Signal<string> genderChangeEvent { get; } = new();

    /// <summary>The layer of the structures that only the current sex has.</summary>
    public int Layer => IsGenderMale() ? BodyLayers.Male : BodyLayers.Female;

    public int LightMask => 1 << BodyLayers.Default | 1 << Layer;
    public int CameraMask => LightMask | 1 << BodyLayers.Selected;

    /// <summary>Puts an object whose tag names a sex, and all below it, on that sex's layer.</summary>
    public static void initializeLayer(SceneObject obj)
    {
        if (NameHolds(obj, "#female") || NameHolds(obj, "#veinfemale")) UtilityFunctions.setLayer(obj, BodyLayers.Female);
        else if (NameHolds(obj, "#male") || NameHolds(obj, "#veinmale")) UtilityFunctions.setLayer(obj, BodyLayers.Male);
    }

    /// <summary>The ids of a body structure's counterparts in the other sex; most have none.</summary>
    public static IReadOnlyList<string> TwinsOf(string id) => RecordOf(id)?.GetRelatedGenderObjectIDs() ?? [];

    /// <summary>The sex in which alone anything of a body structure or group is drawn; "" when both show some of it.</summary>
    public static string SexOfMembers(string id) =>
        BodyObject(id)?.GetAllInChildren<Renderer>().Select(member => member.Object.Layer).Distinct().ToArray() switch
        {
            [BodyLayers.Female] => Female,
            [BodyLayers.Male] => Male,
            _ => "",
        };

    /// <summary>The sex in which a structure is to be shown. A group such as the uterus does not name it. "" for either.</summary>
    public string SexToShow(string id) => GetGenderOfObject(id) is var own and not "" ? own : SexOfMembers(id);

    public string getGender() => m_gender;

    public bool IsGenderMale() => m_gender == Male;

    /// <summary>Unless told to skip that, the view on screen is rewritten for the new sex. What is neither sex is ignored.</summary>
    public void setGender(string newValue, bool skipGenderTimelineSwitch = false)
    {
        if (newValue is Female or Male) SwitchTo(newValue, skipGenderTimelineSwitch);
    }

    /// <summary>For content that is made for one sex. It ends with that: see <see cref="GiveBack"/>.</summary>
    public void Borrow(string gender)
    {
        if (gender is not (Female or Male) || gender == m_gender) return;
        SwitchTo(gender, shouldSkipSwitch: true, own: Own);
    }

    /// <summary>Other content is about to open, and the body is of the user's own sex again.</summary>
    public void GiveBack()
    {
        if (ownGender is { } own && own != m_gender) SwitchTo(own, shouldSkipSwitch: true);
    }

    public void switchToFemaleViews(bool shouldSkipSwitch) => SwitchTo(Female, shouldSkipSwitch);

    public void switchToMaleViews(bool shouldSkipSwitch) => SwitchTo(Male, shouldSkipSwitch);

    /// <summary>Takes the stored sex as the current one, without switching anything.</summary>
    public void checkGender()
    {
        if (Stored is Female or Male) m_gender = Stored;
    }

    /// <summary>Lets the camera and its light see the current sex.</summary>
    public void ApplyMasks()
    {
        var rig = ObjectInspectionCamera.Required;
        (rig.MainCamera.CullingMask, rig.MainLight.CullingMask) = (CameraMask, LightMask);
    }

    public bool IsGenderedObject(string id) =>
        RecordOf(id) is { } record && (record.HasGenderData() || isObjectMale(id) || isObjectFemale(id));

    /// <summary>"" for a structure that both sexes share.</summary>
    public string GetGenderOfObject(string id) => !IsGenderedObject(id) ? "" : NameHolds(BodyObject(id), Female) ? Female : Male;

    public bool isObjectMale(string id) => NameHolds(BodyObject(id), "#male");

    public bool isObjectFemale(string id) => NameHolds(BodyObject(id), "#female");

    public bool IsObjectsGenderMismatchedWithCurrentGender(string id) => IsOfOtherSex(id, m_gender);

    public bool IsUniqueToGender(string id) => StructureManager.getStructureJSONByObjectID(id)?.UniqueToGender() ?? false;

    public void StartButtonTimer() => m_buttonTimeoutStart = Clock.Time;

    /// <summary>The sex buttons take no second press directly after one.</summary>
    public bool IsButtonTimerActive() => Clock.Time - m_buttonTimeoutStart < ButtonTimeout;

    private string Own => ownGender ?? m_gender;

    protected override void Wake() => checkGender();

    protected override void Step()
    {
        if (Stored != Own) setGender(Stored);
    }

    // The next start begins with it, also when the program is closed in content that is made for the other.
    private static string Stored => Preferences.GetString(PreferenceKey, DEFAULT_GENDER);

    private static SceneObject? BodyObject(string id) => XMLFunctions.Required.objectIDHash.GetValueOrDefault(id);

    private static StructureJSON? RecordOf(string id) =>
        BodyObject(id) == null ? null : StructureManager.structureList.GetValueOrDefault(id);

    private static bool NameHolds(SceneObject? obj, string word) =>
        obj != null && obj.Name.Contains(word, StringComparison.OrdinalIgnoreCase);

    private bool IsOfOtherSex(string id, string gender) => GetGenderOfObject(id) is var own and not "" && own != gender;

    private void SwitchTo(string gender, bool shouldSkipSwitch, string? own = null)
    {
        Log.Message($"switch gender to {gender}: {shouldSkipSwitch}");
        (m_gender, ownGender) = (gender, own);
        Preferences.SetString(PreferenceKey, Own);
        WomansFigure.instance?.Show(gender == Female);

        // A mask of 0 means that a screen has switched the model off, and it stays off.
        if (ObjectInspectionCamera.Required.MainCamera.CullingMask != 0) ApplyMasks();
        var menu = guiMenu.Required;
        menu.setLastCullingMask(CameraMask);
        if (!menu.getInTabSwitch()) ViewLoader.Required.quickviewsSelection = "skeletal";
        menu.setInTabSwitch(false);

        if (!shouldSkipSwitch && SystemLoader.Required.finishedLoading) switchTimeline();
        genderChangeEvent.Raise(gender);
    }
}
