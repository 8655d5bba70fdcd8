/*
 * Goes through the player's actions one after another: it times the opening with its first frame,
 * pauses the animation, then times pairs of a still frame and a frame after a seek. Run keeps one
 * median ratio per action, leaves the player after the last, and reports at the end.
 */
namespace Bench;

/// <summary>Draws every muscle action moving and standing still, by turns. The camera turns in both, so that no frame is skipped.</summary>
internal static class ActionTrial
{
    private const int Pairs = 27;

    public static void Run(Session session)
    {
        var (player, orbit) = (MuscleActionsControl.Required, ObjectInspectionCamera.Required);
        double Frame() => Trial.Time(() =>
        {
            orbit.UpdateCamera(orbit.Pose with { X = orbit.Pose.X + 0.5f });
            session.Frame();
        });

        List<double> ratios = [], openings = [];
        foreach (ActionAnimationObject action in player.GetAllActions())
        {
            openings.Add(Trial.Time(() => ViewLoader.Required.executeAction(action)) + Frame());
            player.pauseAnimation();
            CameraFunctions.Required.AnimateTo(CameraFunctions.Required.Destination, 0);
            ratios.Add(Trial.Median(Pairs, pair =>
            {
                double still = Frame();
                // The pair number moves the seek on by 0.01, from 0.15 to 0.41 over 27 pairs, so
                // no two pairs ask for the same point.
                return (Trial.Time(() => player.seekAnimation(0.15f + 0.01f * pair)) + Frame()) / still;
            }));
        }
        player.Leave(replay: true);

        Report.Line("a muscle action against the still model", Trial.Median(ratios.Count, i => ratios[i]), "times", most: 1.3);
        Report.Line($"the dearest of {ratios.Count} actions", ratios.Max(), "times", most: 1.3);
        Report.Line("the slowest action to its first picture", openings.Max() / 1000, "s", most: 0.5);
    }
}
