/*
 * Parses the arguments, opens a data folder and a session, and hands both to the gallery or to a
 * journey, whose result becomes the exit code; bad arguments end in 2, a missing window in 1.
 */
using Engine.Platform.Sdl;

namespace Drive;

/// <summary>Runs the real program without a display, on a virtual clock, from a text file; or shows the gallery.</summary>
internal static class DriveProgram
{
    private static int Main(string[] arguments)
    {
        try
        {
            var options = DriveOptions.Parse(arguments);
            World.ThrowsFaults = true;
            using var data = new DataFolder(options);
            // Declared after the folder, so disposed before it: the session ends while its data
            // folder still stands.
            using var session = new Session(Veltis.Program.Name, options.Start with { DataFolder = data.Path }, offscreen: !options.Window);
            if (options.Window) return GalleryRun.Browse(session, options);
            return options.Gallery ? GalleryRun.Photograph(session, options) : new Journey(session, options).Run();
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"{fault.Message}\n\n{DriveOptions.Usage}");
            return 2;
        }
        catch (NoWindowException fault)
        {
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
    }
}
