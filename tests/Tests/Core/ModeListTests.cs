/*
 * Enters pretend modes and checks which of them are left when content opens, and how often changes
 * to a mode are announced.
 */
namespace Tests.Core;

public sealed class ModeListTests : WorldTest
{
    [Fact]
    public void OpeningContentLeavesTheOpenModesWithoutReplayButNotThoseThatStay()
    {
        PretendMode[] modes = [new(), new() { IsOn = false }, new() { Traits = ModeTraits.Stays }, new()];
        foreach (var mode in modes) mode.Enter();

        // Null means never left: the second mode is off, the third stays and the fourth is the one
        // opening.
        ContentModes.LeaveOthers(modes[3]);

        Assert.Equal([false, null, null, null], modes.Select(mode => mode.LeftWithReplay));
    }

    [Fact]
    public void EveryChangeOfAModeIsAnnouncedOnceAndItEndsWithItsComponent()
    {
        int changes = 0;
        ContentModes.Changed.Add(() => changes++);
        var mode = new PretendMode { IsOn = false }.Enter();
        (Action Change, int Heard, bool Annotating)[] steps =
        [
            (() => { }, 0, false),
            (() => mode.IsOn = true, 1, false),
            (() => mode.Traits = ModeTraits.Annotates, 2, true),
            (mode.RemoveNow, 3, false),
        ];
        // The counts are running totals. Entering switched off adds nothing, and three frames per
        // step would expose a repeated announcement.
        foreach (var (change, heard, annotating) in steps)
        {
            change();
            Frames(3);
            Assert.Equal((heard, annotating), (changes, Main_QX.IsAnnotating()));
        }
    }
}
