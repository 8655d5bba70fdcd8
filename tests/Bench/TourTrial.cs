/*
 * Measures the change from one tour stop to the next. Run loads each tour, shows its first stop
 * untimed, then times GoNext together with Show, which runs frames until the change is over. The
 * times of all tours go into one list for the median and the slowest.
 */
using System.Diagnostics;

namespace Bench;

/// <summary>Steps through every tour, and times each step up to the first picture of its stop. The camera's flight comes on top.</summary>
internal static class TourTrial
{
    public static void Run(Session session)
    {
        var player = ModelTourManager.Required;
        var seconds = new List<double>();
        foreach (ModelTour tour in ModelTourLoader.Required.GetAllContent())
        {
            player.LoadModelTour(tour);
            Show(session);
            // A tour of five stops gives four steps, as loading already shows the first.
            foreach (TourStop _ in tour.Stops.Skip(1))
            {
                long start = Stopwatch.GetTimestamp();
                player.GoNext();
                Show(session);
                seconds.Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
            }
        }
        player.ExitAndCleanUp();

        seconds.Sort();
        Report.Line("one tour stop to the next", seconds[seconds.Count / 2], "s", most: 0.5);
        Report.Line($"the slowest of {seconds.Count} such steps", seconds[^1], "s", most: 0.5);
    }

    private static void Show(Session session)
    {
        // At least one frame runs even if no change is under way, so the stop gets drawn.
        do session.Frame();
        while (ModelTourManager.Required.IsChangingStops);
        Graphics.Device.Finish();
    }
}
