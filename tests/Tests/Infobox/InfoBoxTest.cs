namespace Tests.Infobox;

/// <summary>The whole program, with words for its info box.</summary>
public abstract class InfoBoxTest(bool start = true) : ProgramTest(start)
{
    protected const string LeftLeg = "400340", BicepsShortHead = "400864";

    protected static InfoBox Card => InfoBox.Required;
    protected static InfoBoxPositioner Positioner => InfoBoxPositioner.Required;
    protected static SelectedObjectInfoControl Names => SelectedObjectInfoControl.Required;
    protected static MainButtonsControl MainButtons => MainButtonsControl.Required;
    protected static DefinitionsAndDiseasesControl Area => DefinitionsAndDiseasesControl.Required;
    protected static VisibilityButtonsControl Foot => VisibilityButtonsControl.Required;
    protected static LocalizationManager Texts => LocalizationManager.Required;

    /// <summary>Long enough for everything in the box to come to rest.</summary>
    protected static void Settle() => Seconds(0.6f);

    /// <summary>Selects a structure alone, or nothing with null.</summary>
    protected static void Describe(string? id)
    {
        Until(() => !InputBlocks.AnyHolds());
        Selecting.deselectAll();
        if (id != null) Selecting.selectObjectByID(id, SelectionFunctions.FromSearch);
        Settle();
    }

    protected static void Use(string textOrName)
    {
        Click(textOrName);
        Settle();
    }

    protected static void Speak(string language)
    {
        Texts.ChangeLanguage(language);
        Settle();
    }

    protected static PretendMode Enter(ContentMode mode, PretendMode? owner = null)
    {
        owner = new SceneObject("Mode").Add(owner ?? new());
        ContentModes.Register(mode, owner, () => owner.Enabled, () => owner.Enabled = false);
        Card.DetermineActiveState();
        Card.UpdateAfterSelectionChange();
        Seconds(0.7f);
        return owner;
    }

    protected sealed class PretendMode : Component, IInfoBoxSource
    {
        public string Title { get; init; } = "A mode";
        public string StoryText { get; init; } = "";
        public bool CameFromMenu { get; init; }
        public bool HasBreadcrumbTrail { get; init; } = true;
        public LandmarkDescription? Landmark { get; set; }

        public void Exit() => Enabled = false;
    }
}
