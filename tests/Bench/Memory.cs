using System.Diagnostics;

namespace Bench;

/// <summary>In bytes: what the program's objects take, and what the system has given to the process.</summary>
internal readonly record struct Memory(long Objects, long Whole)
{
    public static long Peak => Process.GetCurrentProcess().PeakWorkingSet64;

    public static Memory AfterCollecting()
    {
        Graphics.Device.Finish();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        GC.WaitForPendingFinalizers();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        return new(GC.GetTotalMemory(forceFullCollection: false), Environment.WorkingSet);
    }

    /// <summary>Compares with the memory after the same has been done again, some times if need be.</summary>
    /// <remarks>Pools are fuller after one round than after another, a leak shows after each: the least growth counts.</remarks>
    public void ReportGrowth(string when, params Memory[] later)
    {
        Report.Line($"{when}: more objects", (later.Min(memory => memory.Objects) - Objects) / 1e6, "MB", most: 1);
        Report.Line($"{when}: more memory", (later.Min(memory => memory.Whole) - Whole) / 1e6, "MB", most: 20);
    }
}
