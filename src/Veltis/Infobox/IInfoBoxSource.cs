namespace Veltis.Infobox;

/// <summary>What the owner of a <see cref="ContentMode"/> may tell the info box. It answers only what applies to its mode.</summary>
public interface IInfoBoxSource
{
    string Title => "";

    /// <summary>The text about the current stop or slice.</summary>
    string StoryText => "";

    bool HasBreadcrumbTrail => true;

    /// <summary>False where hiding a structure would leave nothing to see, as in a model of one piece.</summary>
    bool AllowsHiding => true;

    /// <summary>A detail view that was opened from the menu has no view to exit to.</summary>
    bool CameFromMenu => false;

    bool IsShowingResults => false;

    /// <summary>The landmark that is picked in a landmark view.</summary>
    LandmarkDescription? Landmark => null;

    /// <summary>What a landmark view asks for while no landmark is picked.</summary>
    string BlankSelectionTextID => "selectlandmark";

    /// <summary>The Exit button: back to what was there before.</summary>
    void Exit() { }
}

/// <param name="StructureID">The structure that carries the landmark; it stands in for a missing definition or sound.</param>
public sealed record LandmarkDescription(
    string StructureID, string Name, string Latin, string Text, string? Pronunciation = null, string? DefinitionEntryID = null);
