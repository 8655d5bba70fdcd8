/*
 * Runs each kind of popup from opening to answer and checks what its opener and the analytics are
 * told. Open maps a short name to a popup whose callbacks write to Heard, Do plays the steps, and
 * the joined lines are compared in order. Lines in square brackets are analytics reports, the
 * others come from callbacks. Further tests cover the quit question, a refused name and help that
 * can be switched off.
 */
namespace Tests.Ui;

public class PopupCatalogueTests : PopupTest
{
    /// <summary>
    /// Forty characters is the longest name that gets through. The bone emoji takes two UTF-16
    /// units, so after thirty-nine characters it would make 41, and it is dropped whole instead of
    /// being cut in half.
    /// </summary>
    private const string Forty = "0123456789012345678901234567890123456789", ThirtyNine = "012345678901234567890123456789012345678";

    /// <summary>
    /// Columns are the popup, the steps and the expected lines. A tap outside cancels "notes" and
    /// "notecard", but leaves "start-up", "newsletter" and "delete" open for the steps that follow.
    /// A newsletter sent without a valid address is not reported as registered, and a tour named
    /// with blanks becomes "New Tour". For "heart", 16 and 200 get through while 201 does not.
    /// </summary>
    [Theory]
    [InlineData("start-up", "outside;Remember my choice;Yes", "remember True|resume|[Startup Continue: Yes]")]
    [InlineData("start-up", "Tab;Space;Enter", "remember True|resume|[Startup Continue: Yes]")]
    [InlineData("start-up", "BackTab;Left;Space", "fresh|[Startup Continue: No]")]
    [InlineData("start-up", "Escape", "fresh|[Startup Continue: No]")]
    [InlineData("newsletter", "outside;No, thanks", "again False|[Register: Ignore]")]
    [InlineData("newsletter", "Escape", "again True|[Register: Remind]")]
    [InlineData("newsletter", "Tab;Tab;Enter", "again True|[Register: Remind]")]
    [InlineData("newsletter", "Subscribe", "again True")]
    [InlineData("newsletter", "+Email;Enter", "again True")]
    [InlineData("newsletter", "+a@b.org;Tab;Space;BackTab;Enter", "[Register: Privacy Policy Link]|[Register: Register]|again True")]
    [InlineData("notes", "Yes", "[Save Notes Prompt: Yes]|yes")]
    [InlineData("notes", "No", "[Save Notes Prompt: Cancel]|no|[Save Notes Prompt: No]")]
    [InlineData("notes", "Escape", "cancel|[Save Notes Prompt: Cancel]")]
    [InlineData("notes", "outside", "cancel")]
    [InlineData("rename", "Enter", "Knee|[Rename Favorite: Save]")]
    [InlineData("rename", "+" + Forty + "x;Save", Forty + "|[Rename Favorite: Save]")]
    [InlineData("rename", "+" + ThirtyNine + "🦴;Save", ThirtyNine + "|[Rename Favorite: Save]")]
    [InlineData("rename", "+Hip;Escape", "[Rename Favorite: Cancel]")]
    [InlineData("tour", "+  ;Enter", "New Tour|[Tour: Save]")]
    [InlineData("notecard", "+ Hip ;Enter", "[Save Note: Save]|save Hip")]
    [InlineData("notecard", "outside", "cancelled")]
    [InlineData("delete", "outside;Do you want to delete <b>Knee</b>?;Yes", "deleted|[Delete Library Entry: Delete]")]
    [InlineData("heart", "+15;Enter;+201;Enter;Enter;+200;Enter", "set_bpm 200")]
    [InlineData("heart", "+-20;Enter;+16;Enter", "set_bpm 16")]
    [InlineData("heart", "Enter;Cancel", "cancel")]
    [InlineData("heart", "Enter;Escape", "")]
    public void Each_answer_reaches_the_opener_and_ends_the_popup(string popup, string steps, string expected)
    {
        Open(popup);
        // A popup ignores input while it slides in, so the steps have to wait.
        Settle();
        Do(steps);
        Assert.Equal(expected, string.Join('|', Heard));
        Assert.Null(Alerts.currentAlert);
        AssertAllClosed();
    }

    [Fact]
    public void Escape_with_nothing_to_close_offers_to_quit_also_after_a_tap_beside_the_question()
    {
        // The first Escape asks, the tap outside closes, the next two ask and close again. The
        // last Escape asks once more, and quitting still needs "Yes".
        Do("Escape");
        Do("outside");
        Do("Escape");
        Do("Escape");
        AssertAllClosed();
        Do("Escape");
        Assert.False(Host.QuitRequested);
        Do("Yes");
        Assert.True(Host.QuitRequested);
    }

    [Theory]
    [InlineData("Cancel", true)]
    [InlineData("outside", true)]
    [InlineData("No", false)]
    public void The_back_button_can_ask_about_the_notes_again_unless_they_were_discarded(string answer, bool asksAgain)
    {
        // The entry calls itself incomplete, so a second Escape can run it again. After "No" it is
        // gone, and Escape falls through to the quit question.
        BackStack.PushCallback("annotate_menu", () => Open("notes"), completeCondition: () => false);
        Frames();
        Do("Escape");
        Do(answer);
        Do("Escape");
        Assert.Equal([asksAgain ? PopupID.AnnotateWarning : PopupID.QuitAppWarning], Popups.openPopupIDs);
    }

    [Fact]
    public void A_name_that_is_taken_is_refused_with_a_dialog()
    {
        Open("rename");
        Settle();
        Do("+Taken;Enter");
        Assert.Contains(LocalizationManager.Text("alreadyfavorite"), UiFinder.VisibleTexts());
        Do("Enter");
        // The button press is reported, but the taken name does not reach the opener.
        Assert.Equal(["[Rename Favorite: Save]"], Heard);
        AssertAllClosed();
    }

    [Theory]
    [InlineData("OK", true)]
    [InlineData("Don’t show again", false)]
    public void The_help_for_adjusting_the_model_can_be_switched_off(string answer, bool opensAgain)
    {
        Popups.OpenARAdjustModelPopupWindow();
        Settle();
        Do(answer);
        // No wait is needed here, because a popup counts as active from the moment it is opened.
        Popups.OpenARAdjustModelPopupWindow();
        Assert.Equal(opensAgain, Popups.HasActiveWindow());
    }

    private void Open(string popup)
    {
        // TrimEnd removes the blank that is left when an option carries no input. A blank at the
        // end of the input would be lost as well, so " Hip " proves just the trimming at its
        // start.
        void Hear(PopupOptionSelected option) => Heard.Add($"{option.id} {option.inputFieldValue}".TrimEnd());
        switch (popup)
        {
            case "start-up":
                Popups.OpenStartupPopupWindow(() => Heard.Add("resume"), () => Heard.Add("fresh"), on => Heard.Add($"remember {on}"));
                break;
            case "newsletter": Popups.OpenRegistrationPopupWindow(again => Heard.Add($"again {again}")); break;
            case "notes": Popups.OpenAnnotateWarningPopupWindow(Hear); break;
            case "rename": Popups.OpenRenameFavoritePopupWindow("Knee", name => name == "Taken", Heard.Add); break;
            case "tour": Popups.OpenCreateTourPopupWindow(Heard.Add); break;
            case "notecard": Popups.OpenCreateNotecardPopupWindow(Hear, () => Heard.Add("cancelled")); break;
            case "delete": Popups.OpenDeleteLibraryContentPopupWindow("<b>Knee</b>", () => Heard.Add("deleted")); break;
            case "heart":
                // The opener closes this popup itself and hears the option from the closing
                // callback, so the line appears when the close has gone through.
                Popups.OpenUpdateHealthDataPopup(option =>
                    Popups.CloseWindowWithCallback(PopupID.AccessOrEnterHealthData, () => Hear(option)));
                break;
        }
    }
}
