namespace Veltis.Infobox;

/// <summary>What the info box asks about the modes that are on.</summary>
public static class InfoBoxModes
{
    /// <summary>By rank.</summary>
    public static IEnumerable<IInfoBoxSource> Sources => ContentModes.Active.OfType<IInfoBoxSource>();

    /// <summary>Content has its controls in the box, so the box stays without a selection.</summary>
    public static bool KeepBoxOnScreen => Sources.Any();

    public static SceneObject? Selected => SelectionFunctions.Required.LastSelectedObject;

    public static bool InLandmarkView => LandmarkView != null;

    public static IInfoBoxSource? LandmarkView => With(InfoBoxTraits.PicksLandmarks);

    public static bool InStory => Story != null;

    public static IInfoBoxSource? Story => With(InfoBoxTraits.TellsStory);

    public static bool HasSubject => LandmarkView is { } view ? view.Landmark != null : Selected != null;

    /// <summary>Whether a mode that is on has any of these traits.</summary>
    public static bool Has(InfoBoxTraits traits) => With(traits) != null;

    public static InfoBoxState NewState() => Sources.Select(source => source.NewState()).FirstOrDefault(state => state != null)
        ?? (guiMenu.Required.currExtraScene != "" ? new InfoBoxMicroanatomyState() : new InfoBoxStandardViewState());

    private static IInfoBoxSource? With(InfoBoxTraits traits) => Sources.FirstOrDefault(source => (source.BoxTraits & traits) != 0);
}
