/*
 * Tests dialogs that are opened through DialogManager and answered by key, click or typed text.
 * Dialogs asked for together are shown one after another, so tests settle between steps, then
 * compare what the callbacks heard.
 */
namespace Tests.Ui;

public class DialogTests : PopupTest
{
    [Fact]
    public void Dialogs_wait_their_turn_and_each_answer_goes_to_its_own_caller()
    {
        DialogManager.MultiButtonDialog("First", "", ["Go", "Stay", "Unseen"], pressed => Heard.Add("first " + pressed));
        DialogManager.MultiButtonDialog("Second", "", ["Go"], pressed => Heard.Add("second " + pressed));
        DialogManager.PromptDialog("Third", "<b>", "", typed => Heard.Add("third " + typed));
        Settle();
        // Of three buttons two are shown, with the first one last in reading order. The waiting
        // dialogs are not visible yet.
        Assert.Equal(["First", "Stay", "Go"], UiFinder.VisibleTexts());

        // Enter takes the first button of "First", Escape dismisses "Second" without a word to its
        // caller, and "<b>" is clicked as literal text in "Third".
        foreach (string steps in new[] { "Enter", "Escape", "<b>;Input Field;+hello;OK" })
        {
            Do(steps);
            Settle();
        }
        Assert.Equal(["first Go", "third hello"], Heard);
        AssertAllClosed();
    }

    [Fact]
    public void A_dialog_leaves_scene_input_off_when_it_found_it_off()
    {
        Controls.DisableControls(Alerts);
        DialogManager.showAlertWithTitleMessageAndButtons("Title", "", ["Negative", "Positive"]);
        Settle();
        Assert.Equal("Positive", Modals.Front!.Card.DefaultButton!.Object.GetInChildren<Label>()!.Text);
        Do("Positive");
        Assert.Null(Modals.Front);
        Assert.False(Controls.AreControlsEnabled());
    }

    [Fact]
    public void The_sign_up_comes_on_its_launch_and_again_until_it_is_declined()
    {
        bool Launch()
        {
            DialogManager.ShowRegisterDialog("", "News?", "", Heard.Add, (pressed, _, _, _) => Heard.Add(pressed), launchCount: 3);
            Settle();
            return Modals.Front != null;
        }

        // With a launchCount of 3 the first two calls show nothing. Later calls open it at once,
        // even after an address was given, until "No, thanks".
        Assert.Equal([false, false, true], [Launch(), Launch(), Launch()]);
        Do("Enter");
        Settle();
        Do("+a@b.org;Enter");
        Assert.True(Launch());
        Do("No, thanks");
        Assert.False(Launch());
        Assert.Equal([LocalizationManager.Text("register"), "a@b.org", "No, thanks"], Heard);
    }
}
