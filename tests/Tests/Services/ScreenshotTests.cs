/*
 * Presses Q in an offscreen session and compares the PNG files found under the scratch folder,
 * once with the developer option and once without.
 */
namespace Tests.Services;

public class ScreenshotTests() : ProgramTest(start: false)
{
    [Theory]
    [InlineData(true, "A01.png A02.png B01.png B02.png")]
    [InlineData(false, "")]
    public void ForDevelopersQWritesANumberedSeries(bool developer, string files)
    {
        using var session =
            new Session("Test", new StartOptions { Size = (160, 100), DataFolder = Scratch, Developer = developer }, offscreen: true);
        Start();
        // Two names with two views each give four pictures, numbered from 01 again for the second
        // name.
        var tool = World.Find(Main_QX.BodyName)!.Get<AutomatedScreenshotFunctions>()!;
        (tool.viewsArray, tool.namesArray) = (["one", "two"], ["A", "B"]);

        Press(Key.Q);
        Seconds(13);

        Assert.Equal(files,
            string.Join(' ', Directory.GetFiles(Scratch, "*.png", SearchOption.AllDirectories).Select(Path.GetFileName).Order()));
    }
}
