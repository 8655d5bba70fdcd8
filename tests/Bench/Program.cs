using System.Diagnostics;
using System.Globalization;

namespace Bench;

/// <summary>Measures the real program and then a generated body against the budget. It takes the program's start options.</summary>
internal static class Program
{
    private const float LongestStart = 60;

    private static void Main(string[] arguments)
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        World.ThrowsFaults = true;
        DirectoryInfo data = Directory.CreateTempSubdirectory("veltis-bench");
        try
        {
            using var session =
                new Session(Veltis.Program.Name, StartOptions.Parse(arguments) with { DataFolder = data.FullName }, offscreen: true);
            Console.WriteLine($"{Graphics.Device.Name}, {Screen.Width} x {Screen.Height}, {Environment.ProcessorCount} cores");
            MeasureProgram(session);
            World.Reset();
            MeasureTestBody(session);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static void MeasureProgram(Session session)
    {
        Report.Heading("The program, with every structure of one sex shown");
        for (Veltis.Program.Boot(); SystemLoader.instance is not { finishedLoading: true }; session.Frame())
        {
            if (Clock.Time > LongestStart)
                throw new TimeoutException("The program never finished loading.");
        }
        session.Frame();
        Graphics.Device.Finish();
        double startSeconds = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
        Report.Line("start to a body that turns", startSeconds, "s", most: 3);

        foreach (SceneObject system in VisibilityFunctions.Required.systemsArray)
            VisibilityFunctions.Required.showChildren(system, force: true);
        ObjectInspectionCamera orbit = ObjectInspectionCamera.Required;
        var trial = new Trial(session, orbit.MainCamera, yaw => orbit.UpdateCamera(orbit.DistanceMax, Vector3.Zero, yaw, 0));
        trial.WarmUp();
        Report.Line("memory", Environment.WorkingSet / 1e6, "MB", most: 600);
        trial.Run();
        SearchTrial.Run(session);
        LibraryTrial.Run(startSeconds);
        MenuTrial.Run(session);
        TourTrial.Run(session);
        HeartTrial.Run(session);
        FilmTrial.Run(session);
        ActionTrial.Run(session);
        CloseUpTrial.Run(session);
    }

    private static void MeasureTestBody(Session session)
    {
        Report.Heading("The generated body");
        Camera camera = TestBody.Build();
        var trial = new Trial(session, camera, yaw =>
        {
            camera.Object.Euler = new Vector3(0, yaw, 0);
            camera.Object.Position = camera.Object.Forward * -12.5f;
        });
        trial.WarmUp();
        trial.Run();
    }
}
