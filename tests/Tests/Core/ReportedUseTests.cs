/*
 * Drives the running program by taps, clicks and keys, gathers the analytics hits in one list and
 * compares it, in order, with what is expected.
 */
namespace Tests.Core;

/// <summary>What analytics learns while the real program is used.</summary>
public class ReportedUseTests : ProgramTest
{
    private readonly List<string> hits = [];

    public ReportedUseTests()
    {
        // The listener is added after half a second, so hits logged during the start stay out of
        // the list.
        Seconds(0.5f);
        AnalyticsClient.Logged.Add(Selecting, hit => hits.Add(hit.ToString()));
    }

    [Fact]
    public void ATapIsNotReportedButTheButtonsOfTheBoxAre()
    {
        Tap(TibiaLeft);
        Seconds(1);
        // Four clicks make five hits, because Fade is clicked once but reported both On and,
        // before Hide goes On, Off.
        foreach (string button in (string[])["Diseases", "Fade", "Hide", "Hide"])
        {
            Click(button);
            Seconds(0.5f);
        }
        Press(Key.Z);
        Press(Key.Escape);

        Assert.Equal(
        [
            "Content Box | Pathology |", "Content Box | Fade | On", "Content Box | Fade | Off", "Content Box | Hide | On",
                "Content Box | Hide | Off",
            "History | History: Undo |", "Android | Hardware Back Button |",
        ], hits);
    }

    [Fact]
    public void ASearchReportsWhatWasChosenAndNeverWhatWasTyped()
    {
        Click("Search");
        Seconds(1);
        Send(new TextEvent("fibu"));
        Seconds(1);
        Click(StructureManager.GetStructureName(FibulaLeft)!);

        // The typed "fibu" must appear in no hit; those starting with "screen" are left out of the
        // comparison.
        Assert.Equal(
        [
            "Anatomy screen Buttons | Index |",
            $"Anatomy Search aka Index | Show me button | {FibulaLeft}({StructureManager.GetStructureName(FibulaLeft)})",
        ], hits.Where(hit => !hit.StartsWith("screen")));
    }
}
