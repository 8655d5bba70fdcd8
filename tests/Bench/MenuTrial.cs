using System.Diagnostics;

namespace Bench;

/// <summary>Scrolls full pages of the menu against the turning skeleton, and types into the content search.</summary>
internal static class MenuTrial
{
    private const int Frames = 120, FramesToRest = 90;
    private const float UnitsPerFrame = 30;
    private const string Skeleton = SystemLoader.FirstView;

    private static readonly string[] Words = ["heart", "kidney", "skull", "asthma", "femur", "xyz"];

    private static MainMenuScreen Menu => MainMenuScreen.Required;

    public static void Run(Session session)
    {
        Report.Heading("The menu");
        ViewLoader.Required.executeView(new(Skeleton, "", ""));
        Rest(session);
        var orbit = ObjectInspectionCamera.Required;
        double turning = Trial.Median(31, i => Trial.Time(() =>
        {
            orbit.UpdateCamera(orbit.DistanceMax, Vector3.Zero, 1 + i * 11, 0);
            session.Frame();
        }));
        Report.Line("a frame of the turning skeleton", turning, "ms");

        Menu.SwitchToMenuBasedOnID("musculoskeletal");
        Rest(session);
        Menu.elements[0].ExpandButton();
        Scroll("a unit", session, turning);

        Menu.SwitchToTab(MainMenuTab.Favorites);
        Scroll($"{LibraryTrial.Entries} favorites", session, turning);

        SearchScreen.Required.AnimateIn();
        Rest(session);
        SearchTrial.ReportKeys("content search", [.. Words.SelectMany(word => Type(word, session))]);
        SlidingScreens.CloseOthers();
        Rest(session);
    }

    private static void Rest(Session session)
    {
        for (int frame = 0; frame < FramesToRest; frame++) session.Frame();
    }

    private static void Scroll(string page, Session session, double turning)
    {
        Rest(session);
        if (Menu.scrollRect.Range.Y == 0) throw new InvalidOperationException("The page is too short, so scrolling would be measured as free.");
        float step = Math.Min(UnitsPerFrame, Menu.scrollRect.Range.Y / Frames);
        double[] frames = [.. Enumerable.Range(0, Frames).Select(_ => Trial.Time(() =>
        {
            Menu.Scrolled += step;
            session.Frame();
        })).Order()];
        Report.Line($"scrolling {page}", frames[Frames / 2] / turning, "frames", most: 1);
        Report.Line("the same, nine frames in ten", frames[Frames * 9 / 10] / turning, "frames", most: 1);
    }

    /// <summary>The first letter searches nothing. Pictures follow in the frames after the key, and are not counted.</summary>
    private static IEnumerable<double> Type(string word, Session session)
    {
        var field = SearchScreen.Required.queryField;
        field.Text = word[..1];
        foreach (char letter in word[1..])
        {
            session.Frame();
            long start = Stopwatch.GetTimestamp();
            field.Text += letter;
            UiCanvas.UpdateLayout();
            yield return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }
}
