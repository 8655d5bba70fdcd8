/*
 * Gives each text file in the journeys folder to the driver as a test case, in name order; an exit
 * code other than zero fails it and shows the driver's output.
 */
namespace Tests.Drive;

public class JourneyTests
{
    private static string Folder => Path.Combine(WorldTest.ProjectRoot, "tests", "Journeys");

    public static TheoryData<string> Journeys => [.. Directory.GetFiles(Folder, "*.txt").Select(file => Path.GetFileName(file)).Order()];

    [Theory]
    [MemberData(nameof(Journeys))]
    public void TheJourneyGoesThrough(string journey)
    {
        var (exitCode, output) = Driver.Run([Path.Combine(Folder, journey)]);
        Assert.True(exitCode == 0, output);
    }
}
