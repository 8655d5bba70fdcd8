/*
 * Measures how fast the structure search answers typing. Run opens the screen, lets 90 frames
 * pass, then has Type clear the field and post one letter at a time, timing each from the post to
 * the end of the second world step. ReportKeys turns the times into figures and expects them in
 * typing order.
 */
using System.Diagnostics;

namespace Bench;

/// <summary>Types names into the real search screen, letter by letter, each for the first time.</summary>
internal static class SearchTrial
{
    /// <summary>The letter arrives, the search runs, and the frame after it has the rows.</summary>
    private const int FramesToAnswer = 2;

    private static readonly string[] Names = ["femur", "biceps", "aorta", "vagus", "kidney", "scapula", "womb", "xyz"];

    public static void Run(Session session)
    {
        AnatomySearchScreen screen = AnatomySearchScreen.Required;
        screen.Open();
        for (int frame = 0; frame < 90; frame++)
            session.Frame();

        ReportKeys("structure search", [.. Names.SelectMany(name => Type(name, screen, session))]);
        screen.Close();
    }

    public static void ReportKeys(string search, double[] keys)
    {
        // Must be read before the sort, which reorders the caller's array in place. Run's eight
        // names give 41 keys, so the median is index 20 and nine in ten is index 36.
        Report.Line($"first key in the {search}", keys[0], "ms");
        Array.Sort(keys);
        Report.Line("one key, up to the rows laid out", keys[keys.Length / 2], "ms", most: 5);
        Report.Line("the same, nine keys in ten", keys[keys.Length * 9 / 10], "ms", most: 5);
    }

    private static IEnumerable<double> Type(string name, AnatomySearchScreen screen, Session session)
    {
        screen.ClearButton();
        foreach (char letter in name)
        {
            session.Frame();
            IReadOnlyList<AnatomySearchResult> before = screen.Hits;
            long start = Stopwatch.GetTimestamp();
            Inputs.Post(new TextEvent(letter.ToString()));
            for (int frame = 0; frame < FramesToAnswer; frame++)
                World.Step();
            yield return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            // Compares references, so an answer counts only if the screen holds another list
            // object, even for equal rows. It runs when the next value is asked for; SelectMany
            // reads to the end, so the last letter is checked too.
            if (screen.Hits == before)
                throw new InvalidOperationException("The key was not answered, so it would be measured as free.");
        }
    }
}
