/*
 * Main runs in two ways. Without trial names it starts itself twice as a new process, once for
 * each table of trials; with names it opens one session on a temporary data folder, and Measure
 * starts the program and runs the wanted trials. The two tables differ in the start they need:
 * AsUser begins at the menu, OnSkeleton at the body.
 */
using System.Diagnostics;
using System.Globalization;

namespace Bench;

/// <summary>
/// Measures the real program against the budget. It takes the program's start options, and the names of the trials to run if not all
/// are wanted.
/// </summary>
internal static class Program
{
    /// <summary>
    /// The entry for the start does nothing, because Measure has already made the start by then. It
    /// is here so that the name can be asked for.
    /// </summary>
    private static readonly OrderedDictionary<string, Action<Session>> AsUser = new()
    {
        ["start"] = _ => { },
        ["tiles"] = TileTrial.Run,
        ["idle"] = IdleTrial.Run,
    };

    private static readonly OrderedDictionary<string, Action<Session>> OnSkeleton = new()
    {
        ["body"] = MeasureWholeBody,
        ["search"] = SearchTrial.Run,
        ["library"] = _ => LibraryTrial.Run(),
        ["menu"] = MenuTrial.Run,
        ["content-search"] = MenuTrial.Search,
        ["tours"] = TourTrial.Run,
        ["heart"] = HeartTrial.Run,
        ["film"] = FilmTrial.Run,
        ["actions"] = ActionTrial.Run,
        ["close-ups"] = CloseUpTrial.Run,
    };

    /// <summary>
    /// Returns 0 when the trials ran, 2 for names that do not fit, and in the parent the joined
    /// codes of both children.
    /// </summary>
    private static int Main(string[] arguments)
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        var options = StartOptions.Parse(arguments);

        // A start, and the memory that follows from it, can be had only once in a process.
        if (options.Others.Count == 0) return RunAnew([.. arguments, .. AsUser.Keys]) | RunAnew([.. arguments, .. OnSkeleton.Keys]);
        // The names must all come from one table: "idle tiles" passes, while "idle heart" is
        // turned down, as one process cannot make both starts.
        if (!options.Others.All(AsUser.ContainsKey) && !options.Others.All(OnSkeleton.ContainsKey))
        {
            Console.Error.WriteLine($"Name some of these trials: {string.Join(' ', AsUser.Keys)}\nor of these: {string.Join(' ', OnSkeleton.Keys)}");
            return 2;
        }

        World.ThrowsFaults = true;
        DirectoryInfo data = Directory.CreateTempSubdirectory("veltis-bench");
        try
        {
            // Declared inside the try, so the session is disposed before the finally block deletes
            // the folder it works in.
            using var session = new Session(Veltis.Program.Name, options with { DataFolder = data.FullName, Others = [] }, offscreen: true);
            Console.WriteLine($"\n{Graphics.Device.Name}, {Screen.Width} x {Screen.Height}, {Environment.ProcessorCount} cores");
            Measure(session, options.Others);
        }
        finally
        {
            data.Delete(recursive: true);
        }
        return 0;
    }

    /// <summary>
    /// The names added by Main keep the child from starting children of its own. The single bar
    /// between the two calls runs the second even if the first fails, and 0 and 2 join to 2.
    /// </summary>
    private static int RunAnew(string[] arguments)
    {
        using var bench = Process.Start("dotnet", [typeof(Program).Assembly.Location, .. arguments]);
        bench.WaitForExit();
        return bench.ExitCode;
    }

    private static void Measure(Session session, IReadOnlyList<string> wanted)
    {
        // One name is enough to tell the table, since Main lets no mixture through.
        if (wanted.Any(AsUser.ContainsKey)) StartTrial.ToMenu(session);
        else StartTrial.ToBody(session);
        // The tables set the order, not the command line, and a name given twice runs once. The
        // library thus comes before the menu, which can use its entries.
        foreach (var (name, run) in AsUser.Concat(OnSkeleton))
        {
            if (wanted.Contains(name)) run(session);
        }
    }

    private static void MeasureWholeBody(Session session)
    {
        Report.Heading("With every structure of one sex shown");
        foreach (SceneObject system in VisibilityFunctions.Required.systemsArray)
            VisibilityFunctions.Required.showChildren(system, force: true);
        ObjectInspectionCamera orbit = ObjectInspectionCamera.Required;
        var trial = new Trial(session, orbit.MainCamera, yaw => orbit.UpdateCamera(orbit.DistanceMax, Vector3.Zero, yaw, 0));
        trial.WarmUp();
        // Read after the warm-up, when the whole body has been drawn, and before the timed run.
        Report.Line("memory", Environment.WorkingSet / 1e6, "MB", most: 600);
        trial.Run();
    }
}
