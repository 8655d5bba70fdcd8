/*
 * Writes the entries straight into the library folder, has the manager load them, and reports the
 * loading time as a share of the program's start. StartTrial must have run before, as its seconds
 * are the divisor.
 */
using System.Diagnostics;

namespace Bench;

/// <summary>Fills the library with saved views, and reads it for the first time, as a start does.</summary>
internal static class LibraryTrial
{
    public const int Entries = 1000;

    public static void Run()
    {
        Fill();
        var library = FavoritesManager.Required;
        long start = Stopwatch.GetTimestamp();
        library.LoadLibrary();
        double reading = Stopwatch.GetElapsedTime(start).TotalSeconds;
        if (library.NumViews() != Entries)
            throw new InvalidOperationException("The library was not read, so it would be measured as free.");
        Report.Line("1,000 library entries add to the start", 100 * reading / StartTrial.Seconds, "%", most: 20);
    }

    private static void Fill()
    {
        // One entry is saved by the program itself to serve as the pattern. Its file is deleted
        // again, or the count would come to 1,001.
        var first = new ViewLibraryEntry("A view", TimelineLinkFunctions.GenerateTimeline(), GenderController.Male, "");
        first.Save();
        string document = File.ReadAllText(first.GetPath());
        File.Delete(first.GetPath());
        byte[] thumbnail = Thumbnails.CutFrom(Graphics.Capture()).EncodePng();
        for (int number = 0; number < Entries; number++)
        {
            // The pattern's ID is replaced throughout by the number, so ID, file name and
            // thumbnail name agree for each copy.
            File.WriteAllText(Path.Combine(LibraryFolder.Root, $"{number}.view"), document.Replace(first.fileID!, $"{number}"));
            File.WriteAllBytes(Path.Combine(LibraryFolder.Thumbs, LibraryFolder.ThumbNameOf($"{number}")), thumbnail);
        }
    }
}
