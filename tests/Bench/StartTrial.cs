using System.Diagnostics;

namespace Bench;

/// <summary>Times the start from the birth of the process.</summary>
internal static class StartTrial
{
    /// <summary>How long this process took.</summary>
    public static double Seconds { get; private set; }

    /// <summary>Up to the answer to a click on a tab. The slides of a first start are shown, and put away at once.</summary>
    public static void ToMenu(Session session)
    {
        Report.Heading("As a user meets it");
        Veltis.Program.Boot(asUser: true);
        session.Until(() => OnboardingScreenController.instance is { IsScreenOpen: true });
        OnboardingScreenController.Required.Close();
        OnboardingScreenController.Required.FinishSlide();
        var menu = MainMenuScreen.Required;
        session.Until(() => LoadingScreen.instance == null && menu.IsMainMenuOpen && menu.HasInitialized() && menu.elements.Count > 0);
        session.Click($"{MainMenuTab.Quizzes} Button");
        if (menu.GetCurrentTab() != MainMenuTab.Quizzes) throw new InvalidOperationException("The menu does not answer.");
        Tell("start to a menu that answers");
    }

    public static void ToBody(Session session)
    {
        Report.Heading("Begun on the skeleton");
        Veltis.Program.Boot();
        session.Until(() => SystemLoader.instance is { finishedLoading: true });
        session.Frame();
        Tell("start to a body that turns");
    }

    private static void Tell(string what)
    {
        Graphics.Device.Finish();
        Seconds = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
        Report.Line(what, Seconds, "s", most: 3);
        Report.Line("processor time of all cores", Environment.CpuUsage.TotalTime.TotalSeconds, "s");
    }
}
