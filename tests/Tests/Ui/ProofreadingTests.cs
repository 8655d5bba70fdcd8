/*
 * Runs the layout checks over the sample popups, dialogs and alerts, over example controls, and
 * over a stage with planted faults. The first two tests expect an empty list and put the faults,
 * one a line, in the failure message. The third sets faults beside sound look-alikes and expects
 * an exact list, which shows that an empty list from the checker means something.
 */
using Gallery.Ui;

namespace Tests.Ui;

public class ProofreadingTests() : PopupTest(start: false)
{
    [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void Every_popup_dialog_and_alert_fits(string screen)
    {
        Start(LayoutWalk.Use(screen));
        StructureManager.Initialize();
        var faults = LayoutWalk.FaultsOfEach(Everything);
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        static IEnumerable<UiComponent> Everything()
        {
            // The iterator is lazy: a popup stays open while the consumer handles it and is closed
            // only when the next one is asked for. Collecting the sequence first would leave
            // closed windows to check.
            foreach (var open in PopupSamples.AllPopups.Values.Concat(PopupSamples.AllDialogs.Values))
            {
                open();
                Settle();
                yield return Modals.Front!;
                ((PopupWindow)Modals.Front!).Close(force: true);
            }
            foreach (var show in PopupSamples.AllAlerts.Values)
            {
                show();
                Settle();
                yield return Alerts.currentAlert!;
            }
        }
    }

    [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void Every_control_fits(string screen)
    {
        var stage = UiStage.Create(phone: LayoutWalk.Use(screen));
        var sheet = ControlExamples.Everything(stage);
        Frames(2);
        var faults = LayoutWalk.Faults(() => sheet);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void The_proofreader_finds_each_kind_of_fault_and_no_others()
    {
        var stage = UiStage.Create();
        // Labels are 300 by 40 around the centre, so "First" at 300 and "Second" at 310 share 30
        // units of height. "Hidden" lies there too, but its zero alpha keeps it out of the list.
        Label Words(UiComponent parent, string words, float y, float x = 0) =>
            parent.AddWords("Label", words: words).At(Align.Center, x, y).Sized(300, 40);

        Words(stage, "Fine", 600);
        Words(stage, "Far too long for its one line", 500).OneLine();
        Words(stage, "Meant to be shortened, as it is", 400).OneLine();
        Words(stage, "First", 300);
        Words(stage, "Second", 310);
        Words(stage, "Hidden", 310).Faded(0);
        Words(stage, "Covered", 200);
        stage.AddIcon("check").At(Align.Center, -120, 200);
        Words(stage.AddFill("Chip", "raised").Sized(100), "Wide", 0);
        Words(stage.AddChild("Slot").Sized(400, 100).Masked(), "Low", -300);
        // Sits as low as "Low" does in the masked slot, yet is no fault, because scrolling can
        // bring it into view.
        Words(stage.AddScrollView("List").Sized(400, 100).Content!, "Further down", -300);
        Words(stage, LocalizationManager.Text("no such text"), -500);
        Words(stage, "Away", 0, x: 2000);

        // Compared in sequence: the faults of single components come first, then the overlaps.
        Assert.Equal(
            [
                "\"Far too long for its one line\" is cut off", "\"Wide\" runs out of Chip", "\"Low\" runs out of Slot",
                "\"NULL\" is a missing text", "\"Away\" runs out of Stage", "\"First\" overlaps \"Second\"",
                "\"Covered\" overlaps Stage/Icon",
            ],
            LayoutCheck.Faults(stage, mayBeShortened: label => label.Text.StartsWith("Meant")));
    }
}
