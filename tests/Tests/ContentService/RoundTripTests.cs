/*
 * Runs the command-line tools in sequence against one content space kept in a scratch folder, then
 * opens the downloaded resources in the program and checks that a corrected German name appears.
 */
using ContentService;
using ContentService.Tools.CommandLine;

namespace Tests.ContentService;

public class RoundTripTests() : ProgramTest(start: false)
{
    [Fact]
    public void ATranslatorsCorrectionGoesUpIsVerifiedComesDownAndIsShown()
    {
        string resources = Path.Combine(Scratch, "resources");
        foreach (string file in Directory.GetFiles(Resources.Folder, "*", SearchOption.AllDirectories))
        {
            string link = Path.Combine(resources, Path.GetRelativePath(Resources.Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(link)!);
            File.CreateSymbolicLink(link, file);
        }
        File.WriteAllText(Path.Combine(Scratch, "structures_de.csv"),
            $"id,English,Deutsch\n{TibiaLeft},Tibia,\"Schienbein, berichtigt\"\n");

        // Verifying fails with 1 until the upload has brought the space level with the CSV file,
        // and a second fill is expected to exit with 1.
        Assert.Equal([0, 1, 0, 0, 0, 1], ((string[])
            ["fill", "verify structure-names", "upload structure-names", "verify structure-names", "download structures", "fill"])
                .Select(Run));

        Resources.Open(resources);
        Host.Options = new() { Language = "de" };
        Start();
        Tap(TibiaLeft);
        Seconds(1);
        Assert.Contains("Schienbein, berichtigt", UiFinder.VisibleTexts());
    }

    private int Run(string command)
    {
        // Only the folder variable has a value, so successive runs share the space stored there.
        var program =
            new ToolsProgram(TextWriter.Null, name => name == ServiceConnection.FolderVariable ? Path.Combine(Scratch, "space") : null);
        return Task.Run(() =>
            program.Run([.. command.Split(' '), "--data", Scratch, "--to", Path.Combine(Scratch, "resources/Contentful")])).Result;
    }
}
