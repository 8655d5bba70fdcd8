namespace Veltis.Timeline;

public sealed partial class guiMenu
{
    /// <summary>
    /// Asked before a step of the history is played. A mode that plays scripts in a model of its own takes it, and answers true.
    /// </summary>
    public List<Func<TimelineScript, TimelineOptions, bool>> ReplayHandlers { get; } = [];

    /// <summary>Raised before the view returns to its first state, for content that has more to set back than the history knows.</summary>
    public Signal refreshing { get; } = new();

    /// <summary>Returns the view to its first state.</summary>
    public void refreshButton()
    {
        refreshing.Raise();
        HistoryManager.Required.Refresh();
    }

    /// <summary>Plays a step of the history in the scene that it was made in.</summary>
    public void ReloadSceneFromPreviousView(string sceneToLoad, TimelineScript timeline, TimelineOptions options)
    {
        bool mustLoad = sceneToLoad != "" && sceneToLoad != currExtraScene;
        Extra.Switch(sceneToLoad, () =>
        {
            if (!ReplayHandlers.Exists(takesOver => takesOver(timeline, options)))
                TimelineManagerFunctions.Required.Play(timeline, options);
            if (mustLoad) onLoadExtraSceneGoTo.Raise();
        });
    }
}
