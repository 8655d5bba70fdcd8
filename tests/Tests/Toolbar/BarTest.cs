/*
 * Starts the whole program on a chosen screen and gives toolbar tests clicks, Escape and a record
 * of analytics hits. StartOn comes first, since the helpers act on the running program; most of
 * them then let simulated time pass, so that assertions see settled panels.
 */
namespace Tests.Toolbar;

/// <summary>The whole program on a screen of the test's choice, with what analytics hears.</summary>
public abstract class BarTest() : ProgramTest(start: false)
{
    protected List<string> Hits { get; } = [];

    protected static ToolBar Bar => ToolBar.Current;
    protected static SystemsTray Tray => SystemsTray.Required;

    protected void StartOn(string screen = "laptop")
    {
        LayoutWalk.Use(screen);
        Start();
        Seconds(0.5f);
        HearHits();
    }

    protected void HearHits() => AnalyticsClient.Logged.Add(Selecting, hit =>
    {
        // Leaving this category out lets tests compare the whole list.
        if (hit.Category != "Android") Hits.Add(hit.ToString());
    });

    /// <summary>Clicks each and waits until all has stopped moving.</summary>
    protected static void Use(params string[] names)
    {
        foreach (string name in names)
        {
            Click(name);
            Seconds(0.8f);
        }
    }

    protected static void Escape()
    {
        Press(Key.Escape);
        Seconds(0.8f);
    }

    /// <summary>
    /// Several bars may hold the name: running buttons sort first, and the stable sort keeps Bar's
    /// own ahead of its companions'.
    /// </summary>
    protected static AnimatedButton ButtonNamed(string name) =>
        Bar.Companions.Prepend(Bar.Object).SelectMany(bar => bar.GetAllInChildren<AnimatedButton>())
            .OrderBy(button => !button.IsRunning).First(button => button.Object.Name == name);
}
