namespace Veltis.Timeline;

public sealed partial class guiMenu
{
    /// <summary>
    /// Asked before a step of the history is played, with the step's extra scene. Whoever must first load that
    /// scene, or plays scripts in a model of its own, takes the script over and answers true.
    /// </summary>
    public List<Func<string, TimelineScript, TimelineOptions, bool>> ReplayHandlers { get; } = [];

    /// <summary>Returns the view to its first state.</summary>
    public void refreshButton() => HistoryManager.Required.Refresh();

    public void ReloadSceneFromPreviousView(string sceneToLoad, TimelineScript timeline, TimelineOptions options)
    {
        if (!ReplayHandlers.Exists(takesOver => takesOver(sceneToLoad, timeline, options)))
            TimelineManagerFunctions.Required.Play(timeline, options);
    }
}
