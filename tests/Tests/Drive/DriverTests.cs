/*
 * Sends step scripts through Driver.Run to a real driver process and checks exit code, printed
 * lines and saved pictures. Since each run is a new process, preferences pass from one to the next
 * only by way of the data folder.
 */
namespace Tests.Drive;

public class DriverTests : WorldTest
{
    [Fact]
    public void StepsReachTheProgramAndReportWhatTheySee()
    {
        // Driver.Start has already put a --shots in front; this later one wins, as the picture is
        // read from Scratch below.
        var (exitCode, output) = Driver.Run(["-", "--shots", Scratch, "--size", "1000x750"], """
            wait 0.5   # thirty frames
            frames 3
            print Clock.Frame
            press 100 50 right
            move 130 50
            print Inputs.MousePosition
            expect Inputs.buttons.held = [1]
            release
            scroll -2
            print Inputs.Wheel
            touch 7 began 300 250
            print Inputs.Touches[0].Position
            touch 7 ended 300 250
            call Preferences.SetString greeting ; L#~000923 (left)
            pref greeting
            log
            call Log.Warning mind the gap
            log
            resize 920x730
            shot small
            """);

        Assert.True(exitCode == 0, output);
        // Half a second is 30 frames, and 3 more make 33. Steps count y from the top and the
        // program from the bottom, so in a window 750 high 50 becomes 700 and 250 becomes 500.
        string[] expected =
        [
            "Clock.Frame = 33", "Inputs.MousePosition = (130, 700)", "Inputs.Wheel = (0, -2)", "Inputs.Touches[0].Position = (300, 500)",
            "greeting = L#~000923 (left)", "warning: mind the gap",
        ];
        Assert.All(expected, line => Assert.Single(output.Split('\n', StringSplitOptions.TrimEntries), line));
        var shot = Picture.Decode(File.ReadAllBytes(Path.Combine(Scratch, "small.png")))!;
        Assert.Equal((920, 730), (shot.Width, shot.Height));
    }

    [Theory]
    [InlineData("until Screen.Width = 5", "After 60 s Screen.Width = 1280")]
    [InlineData("click \"Nothing of the kind\"", "is not on screen")]
    [InlineData("print Screen.Depth", "no member Depth")]
    [InlineData("dance", "is no step")]
    public void AFailingLineEndsTheRunWithItsNumber(string line, string reason)
    {
        var (exitCode, output) = Driver.Run(["-"], $"frames 1\n\n{line}\nprint Screen.Height");

        Assert.Equal(1, exitCode);
        Assert.Contains($"line 3: {line}", output);
        Assert.Contains(reason, output);
        Assert.DoesNotContain("Screen.Height", output);
    }

    [Fact]
    public void TheDataFolderKeepsPreferencesUntilItIsAskedToBeFresh()
    {
        string[] arguments = ["-", "--data", Path.Combine(Scratch, "data")];
        Driver.Run(arguments, "call Preferences.SetInt visits ; 4");

        Assert.Contains("visits = 4", Driver.Run(arguments, "pref visits").Output);
        Assert.Contains("visits = null", Driver.Run([.. arguments, "--fresh"], "pref visits").Output);
    }
}
