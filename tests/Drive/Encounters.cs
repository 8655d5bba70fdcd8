/*
 * Collects by name what was open each time Note was called, and at the end sets that against the
 * names found by reflection, to show what a run never reached.
 */
namespace Drive;

/// <summary>The program's modes, screens, popups and kinds of tiles, and which of them a run has come across.</summary>
internal sealed class Encounters
{
    private static readonly Type[] Shown = [typeof(IMode), typeof(SlidingScreen), typeof(ModalPanel), typeof(AssetContainerContent)];

    private readonly SortedSet<string> met = [], scenes = [];

    /// <summary>
    /// Types count by their bare names, as Add writes them, so that Except can match the two. Skip
    /// leaves out the first popup name in order of value.
    /// </summary>
    private static IEnumerable<string> All =>
    [
        .. typeof(Veltis.Program).Assembly.GetTypes()
            .Where(type => !type.IsAbstract && !type.IsInterface && Shown.Any(type.IsAssignableTo)).Select(type => type.Name),
        .. Enum.GetNames<PopupID>().Skip(1),
    ];

    public void Add(object thing) => met.Add(thing.GetType().Name);

    /// <summary>
    /// Sees only this moment, so what opens and closes between two calls is missed.
    /// </summary>
    public void Note()
    {
        foreach (var mode in ContentModes.Active) Add(mode);
        foreach (var id in PopupManager.Required.openPopupIDs) met.Add(id.ToString());
        if (BeatingHeartController.instance is { IsActive: true } heart) Add(heart);
        if (SlidingScreens.Front is { } screen) Add(screen);
        if (Modals.Front is { } panel) Add(panel);
        scenes.Add(ExtraScenes.Required.Current);
    }

    public override string ToString() => $"Met {string.Join(", ", met)}, and {scenes.Count} scenes.\nNever met {string.Join(", ", All.Except(met).Order())}.";
}
