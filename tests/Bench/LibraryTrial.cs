using System.Diagnostics;

namespace Bench;

/// <summary>Fills the library with saved views, reads it for the first time as a start does, and scrolls through its tab.</summary>
internal static class LibraryTrial
{
    private const int Entries = 1000, ScrolledFrames = 240, FramesToOpen = 90;
    private const float UnitsPerFrame = 40;

    public static void Run(Session session, double startSeconds)
    {
        Fill();
        var (library, menu) = (FavoritesManager.Required, MainMenuScreen.Required);
        long start = Stopwatch.GetTimestamp();
        library.LoadLibrary();
        double reading = Stopwatch.GetElapsedTime(start).TotalSeconds;
        if (library.NumViews() != Entries)
            throw new InvalidOperationException("The library was not read, so it would be measured as free.");
        Report.Line("1,000 library entries add to the start", 100 * reading / startSeconds, "%", most: 20);

        menu.SwitchToMenuBasedOnID("favorites");
        for (int frame = 0; frame < FramesToOpen; frame++) session.Frame();
        double[] frames = [.. Enumerable.Range(0, ScrolledFrames).Select(_ => ScrollOn(menu, session)).Order()];
        Report.Line("a frame of scrolling through them", frames[frames.Length / 2], "ms");
        Report.Line("the same, nine frames in ten", frames[frames.Length * 9 / 10], "ms");
        Report.Line("their thumbnails held meanwhile", menu.elements[0].contents.Count(tile => tile.image.Picture != null), "", most: 50);
        menu.SetToOutState();
    }

    private static void Fill()
    {
        var first = new ViewLibraryEntry("A view", TimelineLinkFunctions.GenerateTimeline(), GenderController.Male, "");
        first.Save();
        string document = File.ReadAllText(first.GetPath());
        File.Delete(first.GetPath());
        byte[] thumbnail = Thumbnails.CutFrom(Graphics.Capture()).EncodePng();
        for (int number = 0; number < Entries; number++)
        {
            File.WriteAllText(Path.Combine(LibraryFolder.Root, $"{number}.view"), document.Replace(first.fileID!, $"{number}"));
            File.WriteAllBytes(Path.Combine(LibraryFolder.Thumbs, LibraryFolder.ThumbNameOf($"{number}")), thumbnail);
        }
    }

    private static double ScrollOn(MainMenuScreen menu, Session session)
    {
        long start = Stopwatch.GetTimestamp();
        menu.Scrolled += UnitsPerFrame;
        session.Frame();
        Graphics.Device.Finish();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
