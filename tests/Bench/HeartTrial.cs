namespace Bench;

/// <summary>Frames of the beating heart, with all that it can show, take turns with frames in which it stands still.</summary>
internal static class HeartTrial
{
    private const int Pairs = 85;

    public static void Run(Session session)
    {
        var (tour, panel, orbit) = (ModelTourManager.Required, BeatingHeartController.Required, ObjectInspectionCamera.Required);
        tour.OpenTour("tour_heartbeat");
        while (!panel.IsPlaying) session.Frame();
        panel.SetConductionState(true);
        panel.SetEKGWaveState(true);
        for (int frame = 0; frame < 60; frame++) session.Frame();

        var heart = PlayableSceneController.instance!;
        heart.Pause();

        // The camera turns for both, or the still frame would not be drawn.
        double Frame(int beatFrames) => Trial.Time(() =>
        {
            heart.GoForwardCertainNumberOfFrames(beatFrames);
            orbit.UpdateCamera(orbit.Pose with { X = orbit.Pose.X + 0.05f });
            session.Frame();
        });
        Report.Line("a frame of the beating heart", Trial.Median(Pairs, _ => Frame(1)), "ms");
        Report.Line("the same against the still heart", Trial.Median(Pairs, _ => Frame(1) / Frame(0)), "times", most: 1.3);
        tour.ExitAndCleanUp();
    }
}
