using System.Diagnostics;
using Tests.Drive;

namespace Tests.Startup;

public sealed class StartTimeTests
{
    [Fact]
    public void TheBodyIsOnScreenWithinThreeSecondsOfTheProcessStarting()
    {
        // The best of a few runs: other work on the machine only ever adds time.
        double best = double.PositiveInfinity;
        for (int run = 0; run < 5 && best >= 3; run++)
        {
            var watch = Stopwatch.StartNew();
            var (exitCode, output) = Driver.Run(["-", "--draw"], "until SystemLoader.finishedLoading = True\nframes 2\n");
            Assert.True(exitCode == 0, output);
            best = Math.Min(best, watch.Elapsed.TotalSeconds);
        }
        Assert.InRange(best, 0, 3);
    }
}
