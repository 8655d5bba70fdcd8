/*
 * Gives the info box tests short names for the parts of the box and helpers that work it. The
 * helpers act on the program and then let time pass, so that an assertion after them reads the box
 * at rest. A class that passes start: false has to call Start itself before using any of them. The
 * properties look their control up at each use and hold nothing between tests.
 */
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
        // Selecting waits until the gate lets gestures through. Clearing first makes the given
        // structure the sole selection.
        Until(() => InputGate.Lets(InputKinds.Gestures));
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

    protected static PretendMode Enter(PretendMode mode)
    {
        // The mode is returned so that a test can change it later or ask how it was left.
        mode.Enter();
        Seconds(0.75f);
        return mode;
    }
}
