using System.Diagnostics;

namespace Bench;

/// <summary>Holds a frame of a playing film, with its controls and subtitles, against one of the turning skeleton.</summary>
internal static class FilmTrial
{
    private const int Frames = 61;
    private const float FilmFrame = 1f / 24;
    private const string Skeleton = "{0|0|c|0|0|0|0|0|57}{0||e|~000755}";

    public static void Run(Session session)
    {
        ViewLoader.Required.executeView(new(Skeleton, "", ""));
        var orbit = ObjectInspectionCamera.Required;
        double skeleton = Median(session, i => orbit.UpdateCamera(orbit.DistanceMax, Vector3.Zero, 1 + 5 * i, 0));

        var player = MoviePlayer.Required;
        LocalizationManager.ClosedCaptions = true;
        player.Load(AnimationLoader.instance!.GetAllContent()[0]);
        while (player is { IsActive: true, IsPlaying: false }) session.Frame();
        if (!player.IsActive) throw new InvalidOperationException("The film does not play.");

        // The pause lets the decoder work ahead, as it does between the frames of a real run.
        double film = Median(session, _ => Thread.Sleep(TimeSpan.FromSeconds(FilmFrame)));
        Report.Line("a playing film against the skeleton", film / skeleton, "times", most: 1);

        var video = player.Get<Engine.Video.VideoPlayer>()!;
        long start = Stopwatch.GetTimestamp();
        video.Seek(video.Seconds / 2);
        Report.Line("the window waits for a seek", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms", most: 16);
        player.Exit();
        while (player.IsRunning) session.Frame();
    }

    private static double Median(Session session, Action<int> before) => Enumerable.Range(0, Frames).Select(i =>
    {
        before(i);
        long start = Stopwatch.GetTimestamp();
        session.Frame(FilmFrame);
        Graphics.Device.Finish();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }).Order().ElementAt(Frames / 2);
}
