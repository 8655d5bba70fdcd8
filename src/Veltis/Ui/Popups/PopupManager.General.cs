/*
 * Builds the popups for session start, quitting, links and unsaved notes, each as a Popup record
 * handed to Open. A chosen answer comes back through PopupWindow.Give, which runs its action
 * first, then closes the window as Ending says, then sends the report. A callback that must wait
 * until the window has gone therefore goes through CloseThen.
 */
namespace Veltis.Ui;

public sealed partial class PopupManager
{
    /// <summary>Asks whether to continue the last session.</summary>
    public void OpenStartupPopupWindow(Action yes, Action no, Action<bool> rememberMyChoice)
    {
        // Serves the "no" button and the back button alike, so going back counts, and is reported,
        // as a refusal.
        var refuse = new PopupAnswer("no", _ => no(), Report("Startup Continue", "No")) { Ending = PopupEnding.Vanishes };
        var accept = new PopupAnswer("yes", _ => yes(), Report("Startup Continue", "Yes")) { Ending = PopupEnding.Vanishes };
        Open(new(PopupID.Startup, "on_startup")
        {
            BackStackID = "startup_popup",
            BodyTextID = "continue_last_session",
            Elements = card =>
            {
                card.AddSpacerElement(10);
                card.AddToggleElement(leftToggle: false, "remember_my_choice", rememberMyChoice);
            },
            Buttons = [refuse, accept with { Highlighted = true }],
            Backdrop = null,
            Back = refuse,
            InPlace = true,
        });
    }

    public void OpenQuitAppWarningPopupWindow() => Open(new(PopupID.QuitAppWarning, "exit")
    {
        BackStackID = "quit_app_popup",
        BodyTextID = "are_you_sure_you_want_to_quit_veltis",
        Buttons = [new("no"), new("yes", _ => Host.Quit()) { Highlighted = true }],
        Layer = UiLayers.PopupsOverOnboarding,
    });

    public void OpenShareLinkDifferentVersionPopupWindow(string textID) =>
        OpenNotice(PopupID.ShareLinkDifferentVersion, "share", textID, Report("Share Different Version", "OK"));

    public void OpenLinkNotOpenedPopupWindow() => OpenNotice(PopupID.ShareLinkDifferentVersion, "link_not_opened", "link_not_opened_why");

    /// <summary>Asks whether to save the notes. The answer is "no", "cancel", or, once the window has gone, "yes".</summary>
    public void OpenAnnotateWarningPopupWindow(Action<PopupOptionSelected>? callback)
    {
        const string BackStackID = "annotate_popup", Prompt = "Save Notes Prompt";

        void Discard(PopupWindow window)
        {
            // Annotating ends, so its entry goes too; the stack lets go of an entry only when it is on top and armed.
            BackStack.Remove(BackStackID);
            // Re-arms "annotate_menu" among others, so it has to come before the pop of that
            // entry.
            RearmMenus();
            BackStack.Pop("annotate_menu", invokeCallback: false, forceCompletion: true);
            Report(Prompt, "Cancel").send();
            callback?.Invoke(new("no"));
        }

        // The callback hears "cancel" while the window is still there. The upper button and the
        // back button send the report; a tap beside the card does the same without one.
        var stay = new PopupAnswer("cancel", _ =>
        {
            RearmMenus();
            callback?.Invoke(new("cancel"));
        }, Report(Prompt, "Cancel"));
        // CloseThen starts the slide and holds the callback until Gone is raised; the close that
        // Give asks for afterwards finds the window leaving and changes nothing.
        var save = new PopupAnswer("yes", window => window.CloseThen(() => callback?.Invoke(new("yes"))), Report(Prompt, "Yes"));
        Open(new(PopupID.AnnotateWarning, "annotate")
        {
            BackStackID = BackStackID,
            BodyTextID = "asksavenotes",
            Buttons = [new("no", Discard, Report(Prompt, "No")), save with { Highlighted = true }],
            UpperButton = stay,
            Backdrop = stay with { Report = null },
            Back = stay,
        });
    }
}
