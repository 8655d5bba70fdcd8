/*
 * Measures the cost of drawing a scene against a bare draw of the same renderers. WarmUp should
 * come before Run, which times turned frames first, since picks and idle frames are reported as
 * shares of that frame time. Timing goes through Cost, which waits for the graphics device before
 * and after the work, and Median damps outliers. Time, Median and TurnSkeleton are static, for use
 * without a Trial.
 */
using System.Diagnostics;

namespace Bench;

/// <summary>
/// Times one scene. The camera turns before every frame, so that none can be skipped. Frame and bare draw take turns
/// and are compared pair by pair, so that whatever else the machine is doing weighs on both alike.
/// </summary>
internal sealed class Trial(Session session, Camera camera, Action<float> turnTo)
{
    private const int Pairs = 61, IdleFrames = 200, FramesToRest = 90, Repeats = 7;

    public void WarmUp()
    {
        // Turns once around in steps of 12 degrees, then rests and picks once, so that first-time
        // work falls outside the measurements.
        for (int frame = 0; frame < 30; frame++)
            TurnedFrame(frame * 12);
        Rest();
        camera.Pick(Screen.Size / 2);
    }

    public void Run()
    {
        double frame = MeasureFrames();
        Report.Line("longest frame while refining at rest", Median(Repeats, i =>
        {
            // Each repeat turns to another yaw, 7, 57 and so on to 307, to start the refining
            // afresh. The longest of the 20 frames that follow counts, and the median of the seven
            // repeats is reported.
            TurnedFrame(i * 50 + 7);
            return Enumerable.Range(0, 20).Max(_ => Time(() => session.Frame()));
        }), "ms");
        // The 31 picks go down the middle of the screen, from 0.3 to 0.9 of its height, so they do
        // not all meet the same spot.
        Report.Line("one pick",
            Median(31, i => Time(() => camera.Pick(Screen.Size * new Vector2(0.5f, 0.3f + i * 0.02f)))) / frame, "frames", most: 0.5);
        MeasureIdleness(frame);
    }

    private double MeasureFrames()
    {
        Renderer[] shown = [.. Renderer.All.Where(renderer => renderer.IsShownBy(camera.CullingMask))];
        using var bare = new BareDraw(shown);
        // A first draw outside the pairs, so that what it sets up is not counted.
        bare.Draw(camera);

        var pairs = new (Cost Frame, Cost Bare)[Pairs];
        // Yaws lie about 5.9 degrees apart and start at 1, so each frame of the round has a new
        // one.
        for (int i = 0; i < Pairs; i++)
            pairs[i] = (Cost.Of(() => TurnedFrame(1 + i * 360f / Pairs)), Cost.Of(() => bare.Draw(camera)));

        double frame = Median(Pairs, i => pairs[i].Frame.Milliseconds);
        Report.Line("objects", shown.Length, "");
        Report.Line("triangles", bare.Triangles, "");
        Report.Line("bare draw", Median(Pairs, i => pairs[i].Bare.Milliseconds), "ms");
        Report.Line("frame", frame, "ms");
        // The median of the ratios, not the ratio of the medians: only within a pair did both run
        // under the same load.
        Report.Line("frame against bare draw",
            Median(Pairs, i => pairs[i].Frame.Milliseconds / pairs[i].Bare.Milliseconds), "times", most: 1.2);
        Report.Line("the same in processor time of all cores",
            Median(Pairs, i => pairs[i].Frame.Processor / pairs[i].Bare.Processor), "times");
        return frame;
    }

    private void MeasureIdleness(double frame)
    {
        Rest();
        (int views, long bytes) = (Graphics.ViewsDrawn, GC.GetAllocatedBytesForCurrentThread());
        // These frames run without the clock, so that the timing's own allocations stay out of the
        // byte count, which is closed before the timed frames below. The count of views covers
        // both sets, 400 frames in all.
        for (int i = 0; i < IdleFrames; i++)
            session.Frame();
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;

        Report.Line("an idle frame, UI and all", 100 * Median(IdleFrames, _ => Time(() => session.Frame())) / frame,
            "% of a frame", most: 5);
        Report.Line("allocated in an idle frame", (double)bytes / IdleFrames, "bytes", most: 0);
        Report.Line("views drawn again while idle", Graphics.ViewsDrawn - views, "", most: 0);
    }

    private void TurnedFrame(float yaw)
    {
        // A frame that draws no view was skipped. Callers must therefore pass a yaw other than the
        // current one.
        int views = Graphics.ViewsDrawn;
        turnTo(yaw);
        session.Frame();
        if (Graphics.ViewsDrawn == views)
            throw new InvalidOperationException("The camera did not turn, so the frame would be measured as free.");
    }

    private void Rest()
    {
        for (int i = 0; i < FramesToRest; i++)
            session.Frame();
    }

    /// <summary>The yardstick of all that is not the body: a frame in which the skeleton, which must be on show, has turned.</summary>
    public static double TurnSkeleton(Session session, int turn) => Time(() =>
    {
        var orbit = ObjectInspectionCamera.Required;
        // The yaw grows by 11 with each turn, so successive calls need different turn numbers to
        // move the camera.
        orbit.UpdateCamera(orbit.DistanceMax, Vector3.Zero, 1 + turn * 11, 0);
        session.Frame();
    });

    public static double Time(Action work) => Cost.Of(work).Milliseconds;

    /// <summary>
    /// Runs the measurements in index order, once each, and sorts afterwards. With an even count it
    /// takes the upper of the two middle values, as index 100 of 200.
    /// </summary>
    public static double Median(int count, Func<int, double> measure) =>
        Enumerable.Range(0, count).Select(measure).Order().ElementAt(count / 2);

    private readonly record struct Cost(double Milliseconds, TimeSpan Processor)
    {
        /// <summary>Up to the moment when the last pixel has been drawn.</summary>
        public static Cost Of(Action work)
        {
            // Waits for drawing still under way from earlier work, which would otherwise be
            // charged to this one.
            Graphics.Device.Finish();
            (TimeSpan processor, long start) = (Environment.CpuUsage.TotalTime, Stopwatch.GetTimestamp());
            work();
            Graphics.Device.Finish();
            return new Cost(Stopwatch.GetElapsedTime(start).TotalMilliseconds, Environment.CpuUsage.TotalTime - processor);
        }
    }
}
