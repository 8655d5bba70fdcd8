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
        var options = new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount };
        try
        {
            Parallel.ForEach(Partitioner.Create(items, EnumerablePartitionerOptions.NoBuffering), options, item =>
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
        catch (AggregateException faults)
        {
            ExceptionDispatchInfo.Throw(faults.InnerExceptions[0]);
        }
    }
}
