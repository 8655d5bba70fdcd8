namespace Veltis.Core;

/// <summary>The one list of modes. Others ask it what holds now, never which mode it is.</summary>
public static class ContentModes
{
    // By rank.
    private static readonly List<Entry> entries = [];

    static ContentModes()
    {
        World.PointerStage.Add(NoticeChanges);
        World.OnReset(() =>
        {
            entries.Clear();
            Changed.Clear();
        });
    }

    /// <summary>
    /// Tells the info box and the bars to look again. It comes by itself in the frame after a mode has gone on or off or changed its
    /// traits; raise it for anything else that they show, such as a new title.
    /// </summary>
    public static Signal Changed { get; } = new();

    /// <summary>Also those that are off, by rank.</summary>
    public static IEnumerable<IMode> All => entries.Select(entry => entry.Mode);

    /// <summary>The modes that are on, by rank.</summary>
    public static IEnumerable<IMode> Active => entries.Where(entry => entry.IsOn).Select(entry => entry.Mode);

    /// <summary>The same in the order in which they may name what is on screen.</summary>
    public static IEnumerable<IMode> Naming => Active.OrderBy(mode => !mode.Traits.HasFlag(ModeTraits.PlaysViews));

    /// <summary>Holds for as long as the component lives.</summary>
    public static void Register<T>(T mode) where T : Component, IMode =>
        entries.Insert(entries.FindLastIndex(entry => entry.Mode.Rank <= mode.Rank) + 1, new(mode, mode));

    /// <summary>Whether a mode that is on has any of these traits.</summary>
    public static bool Has(ModeTraits traits)
    {
        foreach (var entry in entries)
        {
            if (entry.IsOn && (entry.Mode.Traits & traits) != 0) return true;
        }
        return false;
    }

    /// <summary>The first by rank of the modes that are on and can do this. It may be asked every frame.</summary>
    public static T? First<T>() where T : class, IMode
    {
        foreach (var entry in entries)
        {
            if (entry.IsOn && entry.Mode is T mode) return mode;
        }
        return null;
    }

    /// <summary>For whatever the user does that ends a mode: goes on at once, after a question about unsaved work, or never.</summary>
    public static void WhenNothingIsLost(Action goOn)
    {
        if (Active.FirstOrDefault(mode => mode.HasUnsavedWork) is { } mode) mode.AskAboutUnsavedWork(goOn);
        else goOn();
    }

    /// <summary>Leaves, without replay, the modes that have any of these traits.</summary>
    public static void Leave(ModeTraits traits) => Leave(mode => (mode.Traits & traits) != 0);

    /// <summary>What content does before it opens: leaves, without replay, all but the modes that it goes on in.</summary>
    public static void LeaveOthers(params IMode[] kept) => Leave(mode => !kept.Contains(mode) && !mode.Traits.HasFlag(ModeTraits.Stays));

    private static void Leave(Func<IMode, bool> chosen)
    {
        // Leaving one may end others, or take them off the list.
        foreach (var entry in entries.ToArray())
        {
            if (entry.IsOn && chosen(entry.Mode)) entry.Mode.Leave(replay: false);
        }
    }

    private static void NoticeChanges()
    {
        bool changed = false;
        foreach (var entry in entries)
        {
            ModeTraits? traits = entry.IsOn ? entry.Mode.Traits : null;
            changed |= traits != entry.Announced;
            entry.Announced = traits;
        }
        entries.RemoveAll(static entry => !entry.Owner.Alive());
        if (changed) Changed.Raise();
    }

    private sealed record Entry(Component Owner, IMode Mode)
    {
        /// <summary>Null for off.</summary>
        public ModeTraits? Announced { get; set; }

        public bool IsOn => Owner.Alive() && Mode.IsOn;
    }
}
