/*
 * Ties info box states to the sections they belong to, by the name that a state hands to its base.
 */
namespace Veltis.Modes;

/// <summary>The names of these views' sections in the info box.</summary>
public static class ModeSections
{
    /// <summary>
    /// These must stay constants, since ExploreTeeth is also an argument of the attribute on the
    /// section of that name.
    /// </summary>
    public const string Timeline = "Timeline Controls", ExploreMuscle = "Explore Muscle", ExploreTeeth = "Explore Teeth";
    public const string CrossSection = "Cross Section Controls";
}

public sealed class InfoBoxMuscleActionsState() : InfoBoxState(ModeSections.Timeline);

public sealed class InfoBoxMuscleDetailsState() : InfoBoxState(ModeSections.ExploreMuscle)
{
    public override bool SkipIfSame => true;
}

public sealed class InfoBoxBonyLandmarksState : InfoBoxState;

/// <summary>
/// With isDental true it names "Explore Teeth", the same section as InfoBoxDentalDetailsState;
/// otherwise it names none.
/// </summary>
public sealed class InfoBoxGenericLandmarksState(bool isDental = false) : InfoBoxState(isDental ? ModeSections.ExploreTeeth : null);

public sealed class InfoBoxDentalDetailsState() : InfoBoxState(ModeSections.ExploreTeeth);

public sealed class InfoBoxCrossSectionsState() : InfoBoxState(ModeSections.CrossSection);

public sealed class InfoBoxVeltisCrossSectionState : InfoBoxLoadedContentState;
