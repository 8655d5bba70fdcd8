/*
 * Saves the position of a close-up as one whole number and, on resuming, opens the view again and
 * seeks to it.
 */
namespace Veltis.Media;

// A close-up that was paused comes back paused at the same moment; one that played, playing.
public sealed partial class AnimatedSceneController : IResumedMode
{
    private const string ViewType = "animatedScene";
    private const int Playing = -1, Steps = 1000;

    /// <summary>
    /// A pause at progress 0.4567 is kept as 457; -1 lies outside 0 to 1000 and so can mean
    /// playing.
    /// </summary>
    public int Place => IsPlaying ? Playing : (int)MathF.Round(clip.Progress * Steps);

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveViewChange(ViewType);
        state.SaveStopChange(Place);
    }

    [ResumeStep(ViewType)]
    private static bool Resume(SaveState state) => guiMenu.Required.OpenForeignView(state.View, state.gender, state.scene, opened: () =>
    {
        if (state.stopIndex != Playing) instance?.StartTask(instance.PauseAt((float)state.stopIndex / Steps));
    });

    private IEnumerator<Wait> PauseAt(float progress)
    {
        // Pausing and seeking wait until the clip runs, since the view may open before playback
        // starts.
        yield return Wait.Until(() => IsPlaying);
        Pause();
        SeekAnimation(progress);
    }
}
