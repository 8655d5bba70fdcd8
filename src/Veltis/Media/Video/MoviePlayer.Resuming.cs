namespace Veltis.Media;

// A film goes on at the second that it had reached, over the menu's page that it was chosen from.
public sealed partial class MoviePlayer : IResumedMode
{
    public int Place => (int)m_videoPlayer.Time;

    void IResumedMode.Remember(SaveState state)
    {
        if (m_lastAnimation == null) return;
        state.SaveContentChange(m_lastAnimation);
        state.SaveStopChange(Place);
    }

    [ResumeStep(VeltisAnimation.Type)]
    private static bool Resume(SaveState state)
    {
        if (AnimationLoader.instance?.GetContentWithID(state.ContentID) is not { } film) return false;
        Launch(() => Required.LoadAt(film, state.stopIndex), () => AssetStoreAnalytics.changeScreen(ScreenView));
        return true;
    }

    private void LoadAt(VeltisAnimation film, int second)
    {
        Load(film);
        m_videoPlayer.Prepared.Once(() =>
        {
            if (m_lastAnimation != film || second <= 0 || second >= m_videoPlayer.Seconds) return;
            m_buffering = true;
            m_videoPlayer.Seek(second);
        });
    }
}
