namespace Veltis.Timeline;

/// <summary>The view controller: asks for the body, and knows which extra scene is in it.</summary>
[Order(WakeOrder.ViewController), MainScenePart]
public sealed partial class guiMenu : Singleton<guiMenu>
{
    private const string DentalScene = "dental_anatomy";

    private int lastCullingMask = -1;
    private bool inTabSwitch;

    /// <summary>The id that the same structure has in the body and in the records.</summary>
    public string ConvertSpecialIDToNormal(string id) =>
        CloseUp.Of(currExtraScene).IdEnding is { Length: > 0 } ending ? id.Replace(ending, "") : id;

    /// <summary>The id of the record that describes an object, which may be a piece of a structure or an extra scene's copy.</summary>
    public string RecordIDOf(string objectName) =>
        ConvertSpecialIDToNormal(UtilityFunctions.WithoutPieceSuffix(UtilityFunctions.getID(objectName)));

    /// <summary>The same for its texts: a copy may be called otherwise than what it is a copy of.</summary>
    public string TextIDOf(string objectName) =>
        UtilityFunctions.WithoutPieceSuffix(UtilityFunctions.getID(objectName)) is var id && StructureManager.structureList.ContainsKey(id)
            ? id
            : RecordIDOf(objectName);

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
        currExtraScene == DentalScene && !XMLFunctions.Required.extraObjectIDHash.ContainsKey(id) ? id + CloseUp.Of(DentalScene).IdEnding : id;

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
