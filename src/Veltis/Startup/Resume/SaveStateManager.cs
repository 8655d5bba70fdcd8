namespace Veltis.Startup;

/// <summary>
/// Applies the record of where the user was, once, at the start. The menu is open behind the loading screen, and only content that does
/// open closes it: whatever is wrong with a record, the start ends at the menu.
/// </summary>
[MainScenePart]
public sealed partial class SaveStateManager : Singleton<SaveStateManager>
{
    private const string EmptySearch = "---fromQuickAction---";

    /// <summary>Content opens within a few frames, or not at all.</summary>
    private const float LongestOpening = 3;

    private bool loaded;

    public SaveState state { get; private set; } = new();

    private static MainMenuScreen Menu => MainMenuScreen.Required;

    public bool IsLoaded() => loaded;

    public void Load() => StartTask(Restore(state));

    public void ResetAndLoad() => StartTask(Restore(state = new()));

    public void SkipLoad() => loaded = true;

    protected override void Wake() => state.Load();

    private static bool TryStep(SaveState record)
    {
        try
        {
            return Parts.Find<ResumeStepAttribute>(record.viewType)?.As<Func<SaveState, bool>>()(record) ?? false;
        }
        catch (Exception fault) when (!World.ThrowsFaults)
        {
            string attempt = record.viewType switch
            {
                ModelTour.Type => "parse model tour JSON",
                IllustrationSlideshow.Type => "parse illustration slideshow JSON",
                MuscleAction.Type => "parse muscle action JSON",
                VeltisCrossSectionSlice.Type => "parse cross section JSON",
                var other => $"resume \"{other}\"",
            };
            Log.Warning($"Something went wrong when trying to {attempt}.\n{fault.Message}\n{fault.StackTrace}");
            return false;
        }
    }

    /// <summary>False when that is the place where the menu begins anyway.</summary>
    private static bool LoadMenuState(SaveState record)
    {
        var states = MenuStateManager.Instance;
        var place = states.GetMenuStateBasedOnID(record.menuState) ?? states.DefaultMenuState;
        if (place.MenuTab == MainMenuTab.TourCreation) place = states.GetMenuStateBasedOnMenuTab(MainMenuTab.Tours)!;
        if (place.Leaf == states.CurrentMenuState.Leaf && record.scrollPosition == 1 && !record.openContainers.Contains(true)) return false;

        Menu.OpenToMenuState(place.ID, animate: false);
        Menu.rememberedState.openContainers.Clear();
        Menu.rememberedState.openContainers.AddRange(record.openContainers);
        place.Leaf.LastScrollPosition = record.scrollPosition;
        return true;
    }

    private IEnumerator<Wait> Restore(SaveState record)
    {
        try
        {
            // Should the record bring the program down, the next start does not meet it again.
            new SaveState().Save();
            if (record.viewType != "") Preferences.Flush();
            if (LoadMenuState(record)) Menu.SwitchToTab(Menu.GetCurrentTab(), force: true, triggerGoToScreenAnalytics: false);
            if (record.viewType != "") yield return Wait.For(RestoreContent(record));
            else if (record.searchTerm != "") RestoreSearch(record.searchTerm);
            yield return Wait.Until(() => !Menu.IsMainMenuOpen || !Menu.IsChangingPage);
        }
        finally
        {
            loaded = true;
            NoteChange();
        }
    }

    private IEnumerator<Wait> RestoreContent(SaveState record)
    {
        var launcher = ContentLauncher.Required;
        var (before, deadline) = (launcher.Last, Clock.Time + LongestOpening);
        if (TryStep(record)) yield return Wait.Until(() => launcher.Last != before || Clock.Time > deadline);
        if (launcher.Last == before) Log.Warning($"The last session, in \"{record.viewType}\", cannot be resumed.");
        else if (!launcher.Last!.OverMenu) Menu.SetToOutState();
    }

    private static void RestoreSearch(string term)
    {
        var search = SearchScreen.Required;
        search.LoadState(term == EmptySearch ? "" : term[..Math.Min(term.Length, LongestSearch)]);
        search.AnimateIn();
        search.FinishSlide();
    }
}
