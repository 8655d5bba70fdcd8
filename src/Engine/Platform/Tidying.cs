using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>
/// Gives memory back to the system once the picture stands still after much has been loaded. Left to themselves, the collector and the
/// C library keep the room of every model that has been shown, which adds up to hundreds of megabytes. A picture that goes on moving, such
/// as a beating heart, gets the part of it that stops no frame.
/// </summary>
public sealed unsafe class Tidying
{
    private const float SecondsOfStillness = 0.75f, SecondsOfMotion = 1;
    private const long BytesWorthIt = 12_000_000;

    /// <summary>Null where the C library has no such function.</summary>
    private static readonly delegate* unmanaged<nuint, int> TrimHeap =
        NativeLibrary.TryLoad("libc.so.6", out nint library) && NativeLibrary.TryGetExport(library, "malloc_trim", out nint trim)
            ? (delegate* unmanaged<nuint, int>)trim
            : null;

    private float stillSeconds, untidySeconds;
    private long allocatedBefore;
    private bool isHalfTidy;

    public void AfterFrame(float seconds, bool wasDrawn)
    {
        stillSeconds = wasDrawn ? 0 : stillSeconds + seconds;
        if (GC.GetTotalAllocatedBytes() - allocatedBefore < BytesWorthIt) return;
        untidySeconds += seconds;
        if (stillSeconds >= SecondsOfStillness) Tidy();
        else if (untidySeconds >= SecondsOfMotion && !isHalfTidy) TidyInMotion();
    }

    private void Tidy()
    {
        Graphics.Drawer.ReleaseUnused();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        if (TrimHeap != null) TrimHeap(0);
        (allocatedBefore, untidySeconds, isHalfTidy) = (GC.GetTotalAllocatedBytes(), 0, false);
    }

    private void TidyInMotion()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        if (TrimHeap != null) TrimHeap(0);
        isHalfTidy = true;
    }
}
