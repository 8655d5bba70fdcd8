/*
 * Checks that BuildCache keeps results apart by version and sweeps out only stale ones; each
 * factory returns a different number, which shows whether it ran.
 */
using Authoring;

namespace Tests.Body;

public class BuildCacheTests : WorldTest
{
    private string Folder => Path.Combine(Scratch, "cache");

    [Fact]
    public void ChangedCodeNeverMeetsItsOldResults()
    {
        Assert.Equal([1], new BuildCache(Folder, "old").Get("femur", () => [1]));
        Assert.Equal([2], new BuildCache(Folder, "new").Get("femur", () => [2]));
        Assert.Equal([1], new BuildCache(Folder, "old").Get("femur", () => [3]));
    }

    [Fact]
    public void ASweepTakesOnlyWhatWasNotUsedForWeeks()
    {
        var cache = new BuildCache(Folder, "mesher");
        cache.Get("used", () => [1]);
        cache.Get("forgotten", () => [1]);
        foreach (string entry in Directory.GetFiles(Folder))
            File.SetLastWriteTimeUtc(entry, DateTime.UtcNow.AddDays(-30));
        // Returns the stored 1 and counts as a use, so the sweep spares this entry although its
        // file was dated back thirty days.
        cache.Get("used", () => [2]);
        cache.Sweep();
        Assert.Equal([1], cache.Get("used", () => [3]));
        Assert.Equal([3], cache.Get("forgotten", () => [3]));
    }
}
