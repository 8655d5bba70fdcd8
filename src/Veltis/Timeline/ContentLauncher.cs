namespace Veltis.Timeline;

/// <summary>One opening of content, as a tile, a link or the library asks for it.</summary>
/// <param name="Open">Runs when all other content has been left and the scene is there.</param>
public sealed record Launch(Action Open)
{
    /// <summary>The extra scene that it needs; "" for the body, null for content that sees to its scenes itself.</summary>
    public string? Scene { get; init; } = "";

    /// <summary>The modes that it goes on in; they are not left.</summary>
    public IMode[] Keeps { get; init; } = [];

    /// <summary>It covers the menus and gives them back when it ends, as a film does, so they stay open.</summary>
    public bool OverMenu { get; init; }

    /// <summary>Tells the usage statistics, once it has opened.</summary>
    public Action? Report { get; init; }
}

/// <summary>
/// The one way in which content opens: wait for the menus, leave the others, bring in the scene, open, report, count.
/// Content whose scene cannot be shown does not open, and leaves all as it was.
/// </summary>
[MainScenePart]
public sealed class ContentLauncher : Singleton<ContentLauncher>
{
    private TaskHandle? waiting;

    /// <summary>Raised when the other modes have been left, for strips and trays that must close too.</summary>
    public Signal Opening { get; } = new();

    /// <summary>Raised last: the menus slide away.</summary>
    public Signal Opened { get; } = new();

    /// <summary>The launch that opened last.</summary>
    public Launch? Last { get; private set; }

    /// <summary>Of several that are asked for while a screen slides, the last opens.</summary>
    public void Open(Launch launch) => ContentModes.WhenNothingIsLost(() =>
    {
        waiting?.Stop();
        waiting = StartTask(WaitThenOpen(launch));
    });

    private IEnumerator<Wait> WaitThenOpen(Launch launch)
    {
        yield return Wait.Until(() => TimelineManagerFunctions.Required.initialized && !SlidingScreens.AnyMoves);
        if (launch.Scene is { } scene) ExtraScenes.Required.Switch(scene, () => Complete(launch), makeWay: () => MakeWay(launch));
        else
        {
            MakeWay(launch);
            Complete(launch);
        }
    }

    private void MakeWay(Launch launch)
    {
        ContentModes.LeaveOthers(launch.Keeps);
        if (!launch.OverMenu)
        {
            IsolateStructureManager.DeactivateIsolateMode(resetHistory: false);
            GenderController.Required.GiveBack();
            CameraFunctions.Required.Framing = Framing.None;
        }
        if (HistoryManager.Required.currentHistory is not { baseScene: "" } && ExtraScenes.Required.Current == "") FallBackToFirstView();
        Opening.Raise();
    }

    /// <summary>
    /// Gives content that returns to the history something to return to: a link may have emptied it, and a scene that a mode has taken
    /// along must not come back without its panels.
    /// </summary>
    private static void FallBackToFirstView()
    {
        TimelineManagerFunctions.Required.initTimeline(SystemLoader.FirstView);
        HistoryManager.Required.Clear(force: true);
        HistoryManager.Required.TrackHistoryFromView(SystemLoader.FirstView);
    }

    private void Complete(Launch launch)
    {
        Last = launch;
        guiMenu.Required.SetCameToSubviewFromMenu(false);
        launch.Open();
        launch.Report?.Invoke();
        guiMenu.Required.IncrementRatePopup();
        Opened.Raise();
    }
}
