using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.ExceptionServices;

namespace Authoring;

public static class Jobs
{
    private const int SecondsBetweenReports = 2;

    /// <summary>Works through the items on all cores, starting them in order, and reports progress once that takes a while.</summary>
    public static void InParallel<T>(this BuildContext build, string title, IReadOnlyList<T> items, Action<T> work)
    {
        var watch = Stopwatch.StartNew();
        var gate = new Lock();
        int done = 0;
        Each(items, Environment.ProcessorCount, item =>
        {
            work(item);
            lock (gate)
            {
                done++;
                if (watch.Elapsed.TotalSeconds < SecondsBetweenReports)
                    return;
                build.Say($"{title}: {done} of {items.Count}");
                watch.Restart();
            }
        });
    }

    /// <summary>Starts the items in order, so many at once. The first fault is thrown as it is.</summary>
    public static void Each<T>(IReadOnlyList<T> items, int atOnce, Action<T> work)
    {
        try
        {
            Parallel.ForEach(Partitioner.Create(items, EnumerablePartitionerOptions.NoBuffering),
                new ParallelOptions { MaxDegreeOfParallelism = atOnce }, work);
        }
        catch (AggregateException faults)
        {
            ExceptionDispatchInfo.Throw(faults.InnerExceptions[0]);
        }
    }
}
