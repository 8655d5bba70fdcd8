namespace Veltis.Timeline;

/// <summary>The view controller: asks for the body, and knows which extra scene is in it.</summary>
[Order(WakeOrder.ViewController), MainScenePart]
public sealed partial class guiMenu : Singleton<guiMenu>
{
    private const string DentalScene = "dental_anatomy";

    /// <summary>These extra scenes hold copies of body structures, told apart by an ending on their ids.</summary>
    private static readonly Dictionary<string, string> IdSuffixes = new()
    {
        ["skull_sagittal"] = "_sagittal",
        ["skull_coronal"] = "_coronal",
        ["skull_exploded"] = "_exploded",
        ["skull_sawn"] = "_sawn",
        ["tooth_incisor"] = "_incisor",
        ["tooth_canine"] = "_canine",
        ["tooth_premolar"] = "_premolar",
        ["tooth_molar_2_roots"] = "_2roots",
        ["tooth_molar_3_roots"] = "_3roots",
        ["femur"] = "_section",
        ["dental_arches"] = "_arches",
        ["dental_arch_lower"] = "_lowerarch",
        ["dental_arch_upper"] = "_upperarch",
        [DentalScene] = "_dental",
    };

    private int lastCullingMask = -1;
    private bool inTabSwitch;

    /// <summary>The id that the same structure has in the body and in the records.</summary>
    public string ConvertSpecialIDToNormal(string id) =>
        IdSuffixes.TryGetValue(currExtraScene, out string? suffix) ? id.Replace(suffix, "") : id;

    /// <summary>The id of the record that describes an object, which may be a piece of a structure or an extra scene's copy.</summary>
    public string RecordIDOf(string objectName) =>
        ConvertSpecialIDToNormal(UtilityFunctions.WithoutPieceSuffix(UtilityFunctions.getID(objectName)));

    /// <summary>The body is shown, and no content has taken it over.</summary>
    public bool InStandardView() => InStandardViewOrTour() && !ContentModes.Has(ModeTraits.PlaysViews);

    public bool InStandardViewOrTour() => currExtraScene == "" && !ContentModes.Has(ModeTraits.OwnView | ModeTraits.Annotates);

    /// <summary>The user decides what is shown. Every close-up is made of pieces that can be hidden, as the body is.</summary>
    public bool InStandardViewOrHideableMicroanatomy() => !ContentModes.Has(ModeTraits.OwnView | ModeTraits.PlaysViews);

    public bool InMicroanatomyView() => currExtraScene != "" && !ContentModes.Has(ModeTraits.ShowsSlices);

    /// <summary>What the usage statistics call the model in the mode that is on.</summary>
    public string GetScreenName() => ContentModes.Naming.Select(mode => mode.ScreenName).FirstOrDefault(name => name != null)
        ?? (currExtraScene != "" ? "Microanatomy View" : "Anatomy View");

    public void GoToScreenAnalytics() => AssetStoreAnalytics.changeScreen(GetScreenName());

    /// <summary>A group's diseases count only where they hold for its members, or an empty list would be on offer.</summary>
    public bool DoesNIHExist(SceneObject obj) => LocalizationManager.Required.readNIH(obj) is { Count: > 0 };

    /// <summary>Scripts for the dental scene name its structures by their plain ids.</summary>
    public string RetrieveSpecialID(string id) =>
        currExtraScene == DentalScene && !XMLFunctions.Required.extraObjectIDHash.ContainsKey(id) ? id + IdSuffixes[DentalScene] : id;

    /// <summary>The camera mask of the sex last switched to; -1 before the first switch.</summary>
    public int getLastCullingMask() => lastCullingMask;

    public void setLastCullingMask(int newValue) => lastCullingMask = newValue;

    /// <summary>Set by the sex buttons before they switch, so that the chosen quickviews stay chosen.</summary>
    public bool getInTabSwitch() => inTabSwitch;

    public void setInTabSwitch(bool newValue) => inTabSwitch = newValue;

    /// <summary>Shows the view on screen in the body of the other sex.</summary>
    public void genderButton()
    {
        inTabSwitch = true;
        var sex = GenderController.Required;
        sex.setGender(sex.IsGenderMale() ? GenderController.Female : GenderController.Male);
    }

    protected override void Wake()
    {
        Preferences.SetInt(SystemLoader.RequestKey, 0);
        SlidingScreens.Viewed.Add(this, screen =>
        {
            if (screen == null) GoToScreenAnalytics();
            else AssetStoreAnalytics.changeScreen(screen);
        });
    }
}
