namespace Veltis.Core;

/// <summary>The kinds of content that can take over the model view.</summary>
public enum ContentMode
{
    MuscleAction,
    MuscleDetails,
    Landmark,
    GenericLandmark,
    Dental,
    CrossSection,
    SliceStory,
    Lab,
    Quiz,
    UserTour,
    ModelTour,
    Slideshow,
    AnimatedScene,
    Annotation,
}

/// <summary>Which content is open, and how to close it. A mode that has not registered is off.</summary>
public static class ContentModes
{
    private static readonly Entry?[] entries = new Entry?[Enum.GetValues<ContentMode>().Length];

    /// <summary>Holds for as long as <paramref name="owner"/> lives.</summary>
    public static void Register(ContentMode mode, Component owner, Func<bool> isActive, Action exitAndCleanUp) =>
        entries[(int)mode] = new(owner, isActive, exitAndCleanUp);

    public static bool IsActive(ContentMode mode) => entries[(int)mode] is { } entry && entry.Owner.Alive() && entry.IsActive();

    public static bool IsAnyActive(params ReadOnlySpan<ContentMode> modes)
    {
        foreach (var mode in modes)
        {
            if (IsActive(mode)) return true;
        }
        return false;
    }

    /// <summary>The component that runs a mode, while the mode is on.</summary>
    public static Component? ActiveOwner(ContentMode mode) => IsActive(mode) ? entries[(int)mode]!.Owner : null;

    /// <summary>Closes those of the modes that are open, in the order given.</summary>
    public static void Exit(params ReadOnlySpan<ContentMode> modes)
    {
        foreach (var mode in modes)
        {
            if (IsActive(mode)) entries[(int)mode]!.ExitAndCleanUp();
        }
    }

    /// <summary>What content does before it opens: closes everything else.</summary>
    public static void ExitAll(params ContentMode[] except) => Exit([.. Enum.GetValues<ContentMode>().Except(except)]);

    private sealed record Entry(Component Owner, Func<bool> IsActive, Action ExitAndCleanUp);
}
