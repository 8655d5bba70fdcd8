/*
 * Runs the film tool from the command line. Main finds the storyboard with the given key, sets up
 * narration, studio and reel, and then either writes a sheet of stills or has Finishing make the
 * film. The narration must exist before the reel, whose constructor reads from it when each line
 * starts.
 */
using System.Globalization;

namespace Film;

internal static class FilmProgram
{
    private const string Usage = """
        tools/film KEY                      makes the film of a storyboard in content/films, with its poster and the times of its lines
        tools/film KEY STILLS.png           a sheet of stills, two of each line, to judge it by before it is made
        tools/film KEY STILLS.png LINE@0.5  a sheet of just these moments; one alone is shown at full size
        """;

    private static int Main(string[] arguments)
    {
        // Points and camera scripts are parsed and written with decimal points, also on the worker
        // threads that draw frames, which take the default culture.
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        try
        {
            // The root folder comes ahead of the KEY that the usage shows; with fewer than two
            // arguments the usage becomes the error message.
            if (arguments is not [var root, var key, .. var rest]) throw new FormatException(Usage);
            string built = Path.Combine(root, "build"), resources = Path.Combine(built, "resources");
            var build = new BuildContext(Path.Combine(root, "content"), resources, Path.Combine(built, "cache"))
            {
                Received = Directory.GetFiles(Path.Combine(resources, "Models"))
                    .ToDictionary(file => "resources/Models/" + Path.GetFileName(file), file => StepStamp.Hash(File.ReadAllBytes(file))),
            };
            Storyboard board = Storyboard.Read(build).Find(it => it.Key == key) ?? throw new FormatException($"There is no film {key}.");
            string work = Directory.CreateDirectory(Path.Combine(built, "film")).FullName;
            var narration = new Narration(board, build.ReadTable($"{Storyboard.Source}/words.tsv"), work);
            var reel = new Reel(build, board, narration, new Studio(build, work));
            if (rest is [var sheet, .. var moments]) SafeFile.Write(sheet, Stills.Sheet(reel, narration, moments));
            else new Finishing(build, board, work).Make(reel, narration);
            Console.WriteLine($"{key}: {narration.Seconds:0.0} s");
            return 0;
        }
        catch (Exception fault) when (fault is FormatException or IOException or System.ComponentModel.Win32Exception)
        {
            // Only the kinds listed above end in a message and exit code 1; other exceptions pass
            // through.
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
    }
}
