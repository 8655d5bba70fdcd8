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
        return new(GC.GetTotalMemory(forceFullCollection: true), Environment.WorkingSet);
    }

    public void ReportGrowth(string when)
    {
        var now = AfterCollecting();
        Report.Line($"{when}: more objects", (now.Objects - Objects) / 1e6, "MB", most: 1);
        Report.Line($"{when}: more memory", (now.Whole - Whole) / 1e6, "MB", most: 20);
    }
}
