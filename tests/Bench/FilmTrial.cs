using System.Diagnostics;

namespace Bench;

/// <summary>Holds frames of a playing film, with its controls and subtitles, against those of the turning skeleton, by turns.</summary>
internal static class FilmTrial
{
    private const int Turns = 5, Frames = 25;
    private const float FilmFrame = 1f / 24;

    private static MoviePlayer Player => MoviePlayer.Required;

    public static void Run(Session session)
    {
        ViewLoader.Required.executeView(new(SystemLoader.FirstView, "", ""));
        LocalizationManager.ClosedCaptions = true;
        var turns = Enumerable.Range(0, Turns).Select(_ => Turn(session)).ToArray();
        Report.Line("a playing film against the skeleton", Trial.Median(Turns, i => turns[i].Ratio), "times", most: 1);
        Report.Line("the window waits for a seek", Trial.Median(Turns, i => turns[i].Seek), "ms", most: 16);
    }

    private static (double Ratio, double Seek) Turn(Session session)
    {
        session.Rest();
        double skeleton = Trial.Median(Frames, i => Trial.TurnSkeleton(session, i));
        Player.Load(AnimationLoader.instance!.GetAllContent()[0]);
        session.Until(() => Player is not { IsActive: true, IsPlaying: false });
        if (!Player.IsActive) throw new InvalidOperationException("The film does not play.");

        double film = Trial.Median(Frames, _ =>
        {
            // The pause lets the decoder work ahead, as it does between the frames of a real run.
            Thread.Sleep(TimeSpan.FromSeconds(FilmFrame));
            return Trial.Time(() => session.Frame(FilmFrame));
        });

        var video = Player.Get<Engine.Video.VideoPlayer>()!;
        long start = Stopwatch.GetTimestamp();
        video.Seek(video.Seconds / 2);
        double seek = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        Player.Exit();
        session.Until(() => !Player.IsRunning);
        return (film / skeleton, seek);
    }
}
