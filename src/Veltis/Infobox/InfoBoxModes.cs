using static Veltis.Core.ContentMode;

namespace Veltis.Infobox;

/// <summary>What the info box asks about the mode that the program is in.</summary>
public static class InfoBoxModes
{
    private static readonly Row Microanatomy = new(null, () => new InfoBoxMicroanatomyState(), SkipIfSame: true, SendsBoxAway: true);
    private static readonly Row Standard = new(null, () => new InfoBoxStandardViewState());

    /// <summary>Of several modes that are on, the first one here lays the box out.</summary>
    private static readonly Row[] Rows =
    [
        new(ModelTour, () => new InfoBoxModelTourState()),
        new(SliceStory, () => new InfoBoxVeltisCrossSectionState()),
        new(MuscleAction, () => new InfoBoxMuscleActionsState()),
        new(Landmark, () => new InfoBoxBonyLandmarksState()),
        new(CrossSection, () => new InfoBoxCrossSectionsState()),
        new(AnimatedScene, () => new InfoBoxAnimatedSceneState()),
        new(MuscleDetails, () => new InfoBoxMuscleDetailsState(), SkipIfSame: true),
        new(GenericLandmark, () => new InfoBoxGenericLandmarksState()),
        new(Dental, () => new InfoBoxDentalDetailsState()),
        new(UserTour, () => new InfoBoxToursState()),
        new(Quiz, () => new InfoBoxQuizState(), SkipIfSame: true),
    ];

    public static Row Current =>
        Array.Find(Rows, row => ContentModes.IsActive(row.Mode!.Value))
            ?? (guiMenu.Required.currExtraScene != "" ? Microanatomy : Standard);

    /// <summary>Content has its controls in the box, so the box stays without a selection.</summary>
    public static bool KeepBoxOnScreen => Current.Mode != null || ContentModes.IsActive(Lab);

    public static SceneObject? Selected => SelectionFunctions.Required.LastSelectedObject;

    /// <summary>A view in which taps pick landmarks instead of structures.</summary>
    public static bool InLandmarkView => ContentModes.IsAnyActive(GenericLandmark, Landmark, Dental);

    public static IInfoBoxSource? LandmarkView => Source(GenericLandmark, Landmark, Dental);

    /// <summary>Content that has a text about the view itself.</summary>
    public static bool InStory => ContentModes.IsAnyActive(ModelTour, SliceStory);

    public static IInfoBoxSource? Story => Source(ModelTour, SliceStory);

    public static bool HasSubject => InLandmarkView ? LandmarkView?.Landmark != null : Selected != null;

    /// <summary>The owner of the first of these modes that is on and has something to tell the box.</summary>
    public static IInfoBoxSource? Source(params ReadOnlySpan<ContentMode> modes)
    {
        foreach (var mode in modes)
        {
            if (ContentModes.ActiveOwner(mode) is IInfoBoxSource source) return source;
        }
        return null;
    }

    /// <param name="SkipIfSame">Asking again in the same mode does not replay its entry.</param>
    public sealed record Row(ContentMode? Mode, Func<InfoBoxState> NewState, bool SkipIfSame = false, bool SendsBoxAway = false);
}
