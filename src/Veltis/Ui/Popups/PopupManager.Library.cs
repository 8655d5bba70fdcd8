/*
 * Asks for the names of favorites, tours and notes, confirms a deletion and tells of a failed
 * tour. The naming popups start from Naming and adapt its record using "with"; their Save
 * functions read Typed while the window is still there. Rename and tour hand the name over before
 * the window closes, note and favorite only after it has gone.
 */
namespace Veltis.Ui;

// These only ask. What a name or a "yes" does to the library is the caller's business.
public sealed partial class PopupManager
{
    internal const int LongestName = 40;

    /// <param name="isTaken">Whether any entry bears the name; the user is then told, and <paramref name="rename"/> is not called.</param>
    public void OpenRenameFavoritePopupWindow(string currentName, Func<string, bool> isTaken, Action<string> rename)
    {
        // The popup slides out even when the name is taken, so another try means opening it again.
        // The name is shortened but not trimmed.
        void Save(PopupWindow window) => RenameUnlessTaken(window.Typed, isTaken, rename);

        Open(Naming(PopupID.RenameFavorite, "renamefavorite", "Rename Favorite", Save) with
        {
            BackStackID = "rename_favorite_popup",
            Elements = card => card.AddNameElement().Text = currentName,
        });
    }

    /// <param name="save">Gets the trimmed name, or the default name for a tour.</param>
    public void OpenCreateTourPopupWindow(Action<string> save)
    {
        // Spaces alone count as no name: "  Heart " is saved as "Heart", but "   " as the
        // "new_tour" text of the current language.
        void Save(PopupWindow window) => save(window.Typed.Trim() is { Length: > 0 } name ? name : Text("new_tour"));
        Open(Naming(PopupID.CreateTour, "createtour", "Tour", Save) with
        {
            BackStackID = "create_tour_popup",
            BodyTextID = "enter_tour_name",
        });
    }

    /// <param name="callback">Gets "save" and the trimmed name, which may be empty, once the window has gone.</param>
    public void OpenCreateNotecardPopupWindow(Action<PopupOptionSelected>? callback, Action? cancelled = null)
    {
        void Save(PopupWindow window)
        {
            BackStack.ResetCallbackExecution("tools_menu");
            BackStack.ResetCallbackExecution("main_menu");
            // Read now, because CloseThen runs the callback after the window has been destroyed.
            string name = window.Typed.Trim();
            window.CloseThen(() => callback?.Invoke(new("save", name)));
        }

        // Runs for the button, the back button and a tap beside the card, since Naming gives all
        // three the same action.
        void Cancel(PopupWindow window)
        {
            RearmMenus();
            cancelled?.Invoke();
        }

        Open(Naming(PopupID.CreateNotecard, "save_note", "Save Note", Save, Cancel) with { BackStackID = "save_note_popup" });
    }

    /// <param name="save">Gets the trimmed name as <see cref="WaitToSaveContentAndClose"/> describes.</param>
    public void OpenCreateFavoritePopupWindow(Action<string> save)
    {
        void Save(PopupWindow window)
        {
            RearmMenus();
            string name = window.Typed.Trim();
            // When save runs, the window has gone and the whole layer is hidden unless another
            // popup is open, which keeps this popup out of the picture.
            WaitToSaveContentAndClose(window, () => save(name));
        }

        Open(Naming(PopupID.CreateFavorite, "save_view", "Save Favorite", Save, _ => RearmMenus()) with
        {
            BackStackID = "create_favorite_popup",
        });
    }

    public void OpenDeleteLibraryContentPopupWindow(string name, Action delete)
    {
        const string Deleting = "Delete Library Entry";
        // Escaped because the composed text is markup. In Japanese the name comes before the
        // question text and no "questionmark" text follows; in other languages "Heart" stands
        // between the two.
        string shownName = RichText.Escape(name);
        var keep = new PopupAnswer("no", Report: Report(Deleting, "Cancel"));
        // The deletion runs while the window is still there. Vanishes then removes it at once,
        // even if the deletion throws, but in that case no report is sent.
        Open(new(PopupID.DeleteLibraryContent, "delete")
        {
            BackStackID = "delete_content_popup",
            Elements = card => card.AddLocalizedTextElement(() => LocalizationManager.Required.currentLanguage == "ja"
                ? shownName + Text("deletefavorite")
                : $"{Text("deletefavorite")} {shownName}{Text("questionmark")}"),
            Buttons = [keep, new("yes", _ => delete(), Report(Deleting, "Delete")) { Highlighted = true, Ending = PopupEnding.Vanishes }],
            Backdrop = null,
            Back = keep,
        });
    }

    public void OpenCreateTourErrorPopupWindow()
    {
        // Also answers the back button, so a press there is reported as "OK" too.
        var ok = new PopupAnswer("ok", Report: Report("Tour Error", "OK")) { Highlighted = true };
        Open(new(PopupID.CreateTourError, "createtour")
        {
            BackStackID = "create_tour_error_popup",
            BodyTextID = "create_tour_error_veltis",
            Buttons = [ok],
            Backdrop = null,
            Back = ok,
        });
    }

    internal static void RenameUnlessTaken(string typed, Func<string, bool> isTaken, Action<string> rename)
    {
        // Shortened first, so that isTaken judges the very name that rename will get. Of 45
        // characters 40 remain, or 39 when the 40th is the first half of a surrogate pair.
        string name = Shortened(typed);
        if (!isTaken(name)) rename(name);
        else DialogManager.showAlertWithTitleMessageAndButtons(Text("alreadyfavorite"), "", [Text("ok")]);
    }

    private static string Text(string textID) => LocalizationManager.Text(textID);

    // Half of a surrogate pair could not be written to a file.
    private static string Shortened(string name) =>
        name.Length <= LongestName ? name : name[..(char.IsHighSurrogate(name[LongestName - 1]) ? LongestName - 1 : LongestName)];

    /// <summary>
    /// Setting Elements through "with" replaces the name field added here, so the new function must
    /// add its own, or Typed stays empty.
    /// </summary>
    private static Popup Naming(
        PopupID id, string titleTextID, string reportedAs, Action<PopupWindow> save, Action<PopupWindow>? cancel = null)
    {
        var back = new PopupAnswer("cancel", cancel, Report(reportedAs, "Cancel"));
        return new(id, titleTextID)
        {
            Elements = card => card.AddNameElement(),
            Buttons = [back, new("save", save, Report(reportedAs, "Save")) { Highlighted = true }],
            Backdrop = back with { Report = null },
            Back = back,
        };
    }
}
