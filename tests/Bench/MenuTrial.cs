/*
 * Run scrolls two pages, an opened unit and the favorites, and gives each frame as a multiple of a
 * skeleton frame. Search types words letter by letter and hands the times to SearchTrial for the
 * report. Both close the screens at the end and rest, so that the next trial does not start over
 * an open menu.
 */
using System.Diagnostics;

namespace Bench;

/// <summary>Scrolls full pages of the menu against the turning skeleton, and types into the content search.</summary>
internal static class MenuTrial
{
    private const int Stretches = 4, Frames = 30;
    private const float UnitsPerFrame = 30;

    private static readonly string[] Words = ["heart", "kidney", "skull", "asthma", "femur", "xyz"];

    private static MainMenuScreen Menu => MainMenuScreen.Required;

    public static void Run(Session session)
    {
        Report.Heading("The menu");
        ViewLoader.Required.executeView(new(SystemLoader.FirstView, "", ""));
        Scroll("a unit", session, () =>
        {
            Menu.SwitchToMenuBasedOnID("musculoskeletal");
            session.Rest();
            if (!Menu.elements[0].IsExpanded()) Menu.elements[0].ExpandButton();
        });
        // The library trial may have filled the library earlier in this process; then it is not
        // filled again.
        if (FavoritesManager.Required.NumViews() < LibraryTrial.Entries) LibraryTrial.Run();
        Scroll($"{LibraryTrial.Entries} favorites", session, () => Menu.SwitchToTab(MainMenuTab.Favorites));
        SlidingScreens.CloseOthers();
        session.Rest();
    }

    public static void Search(Session session)
    {
        Menu.AnimateIn();
        session.Rest();
        SearchScreen.Required.AnimateIn();
        session.Rest();
        // Type is lazy, and the spread runs it to the end here. The six words give 24 timed keys,
        // one fewer per word than its letters.
        SearchTrial.ReportKeys("content search", [.. Words.SelectMany(word => Type(word, session))]);
        SlidingScreens.CloseOthers();
        session.Rest();
    }

    /// <summary>Stretches of the page take turns with the skeleton, so that whatever else the machine does weighs on both alike.</summary>
    private static void Scroll(string page, Session session, Action turnToPage)
    {
        List<double> frames = [];
        for (int stretch = 0; stretch < Stretches; stretch++)
        {
            Menu.SetToOutState();
            session.Rest();
            // The index runs on through the stretches, 0 to 10 and then 11 to 21, so the skeleton
            // keeps turning instead of repeating the same views.
            double turning = Trial.Median(11, i => Trial.TurnSkeleton(session, stretch * 11 + i));
            Menu.AnimateIn();
            session.Rest();
            turnToPage();
            session.Rest();

            // All stretches together must fit into the range, or the last frames would scroll
            // against the end. A range of 2,400 over 120 frames gives steps of 20; one of 6,000
            // would give 50 and is held to 30.
            float range = Menu.scrollRect.Range.Y, step = Math.Min(UnitsPerFrame, range / (Stretches * Frames));
            if (range == 0) throw new InvalidOperationException("The page is too short, so scrolling would be measured as free.");
            // Continues where the last stretch ended: with a step of 20, the third starts at
            // 1,200.
            Menu.Scrolled = stretch * Frames * step;
            session.Rest();
            frames.AddRange(Enumerable.Range(0, Frames).Select(_ => Trial.Time(() =>
            {
                Menu.Scrolled += step;
                session.Frame();
            }) / turning));
        }
        frames.Sort();
        Report.Line($"scrolling {page}", frames[frames.Count / 2], "frames", most: 1);
        // Of the 120 sorted values the line above takes number 60, and this one number 108,
        // counted from zero.
        Report.Line("the same, nine frames in ten", frames[frames.Count * 9 / 10], "frames", most: 1);
    }

    /// <summary>The first letter searches nothing. Pictures follow in the frames after the key, and are not counted.</summary>
    private static IEnumerable<double> Type(string word, Session session)
    {
        var field = SearchScreen.Required.queryField;
        field.Text = word[..1];
        foreach (char letter in word[1..])
        {
            // Work left over from the key before gets its frame here, outside the measured time.
            session.Frame();
            long start = Stopwatch.GetTimestamp();
            field.Text += letter;
            // Layout is forced inside the measured time; otherwise it would be put off to the next
            // frame and missed.
            UiCanvas.UpdateLayout();
            yield return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }
}
