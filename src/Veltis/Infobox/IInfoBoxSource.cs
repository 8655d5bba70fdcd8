namespace Veltis.Infobox;

/// <summary>
/// A mode that has a say in the info box, which stays on screen for it even while nothing is selected. It answers only what applies
/// to it; where it answers null, the modes behind it are asked.
/// </summary>
public interface IInfoBoxSource : IMode
{
    string? Title => null;

    /// <summary>The visibility buttons for a selection; without one only Exit remains. Exit leaves this mode, with replay.</summary>
    VisibilityButtons? Buttons => null;

    /// <summary>Exit leads back to the view before, and a detail view that the menu has opened has none.</summary>
    static VisibilityButtons WayBack => guiMenu.Required.GetCameToSubviewFromMenu() ? VisibilityButtons.None : VisibilityButtons.Exit;

    InfoBoxTraits BoxTraits => InfoBoxTraits.None;

    /// <summary>With <see cref="InfoBoxTraits.TellsStory"/>: the text about the current stop or slice.</summary>
    string StoryText => "";

    /// <summary>With <see cref="InfoBoxTraits.PicksLandmarks"/>: the landmark that is picked.</summary>
    LandmarkDescription? Landmark => null;

    /// <summary>What a landmark view asks for while no landmark is picked.</summary>
    string BlankSelectionTextID => "selectlandmark";

    /// <summary>What analytics is told when Exit leaves it.</summary>
    EventHit? ExitHit => null;

    /// <summary>What analytics is told when a landmark's name is spoken, in place of the usual event.</summary>
    EventHit? PronunciationHit => null;

    /// <summary>The box's layout, which names the mode's own section.</summary>
    InfoBoxState? NewState() => null;
}

/// <summary>How the standard sections differ in a mode. A trait holds while any mode that is on has it.</summary>
[Flags]
public enum InfoBoxTraits
{
    None = 0,

    /// <summary>Taps pick landmarks instead of structures. There is then no trail, and neither diseases nor details are offered.</summary>
    PicksLandmarks = 1 << 0,

    /// <summary>There is a text about the view itself, behind the Info button.</summary>
    TellsStory = 1 << 1,

    /// <summary>The box must not give away what is selected.</summary>
    HidesNames = 1 << 3,

    /// <summary>The user cannot climb to the groups of a structure.</summary>
    NoTrail = 1 << 4,
    NoDiseases = 1 << 5,
    NoDetails = 1 << 6,

    /// <summary>The mode is steered from the box, so the box comes back with the bars even while nothing is selected.</summary>
    HasControls = 1 << 7,

    /// <summary>The story asks for the user's heart rate.</summary>
    AsksHeartRate = 1 << 15,
}

/// <param name="StructureID">The structure that carries the landmark; it stands in for a missing definition or sound.</param>
public sealed record LandmarkDescription(
    string StructureID, string Name, string Latin, string Text, string? Pronunciation = null, string? DefinitionEntryID = null);
