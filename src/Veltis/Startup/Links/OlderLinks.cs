namespace Veltis.Startup;

/// <summary>For whoever has to look into a link of the older form.</summary>
public static class OlderLinks
{
    extension(guiMenu menu)
    {
        /// <summary>Opens the link that was shared last; false when it is not of the older form.</summary>
        public bool testDecode()
        {
            if (TimelineLinkFunctions.ReadOlderLink(Preferences.GetString("_shareLink")) is not { } link) return false;
            bool differs = link.Version != TimelineLinkFunctions.getCurrentVersion();
            Log.Message(differs ? "DISPLAY VERSION WARNING!" : "DISPLAY NO WARNING!");
            if (differs)
            {
                PopupManager.Required.OpenShareLinkDifferentVersionPopupWindow(TimelineLinkFunctions.olderVersion(link.Version)
                    ? "incorrect_share_link_version_old"
                    : "incorrect_share_link_version_new");
            }
            if (link.Action == TimelineLinkFunctions.NoAction) return menu.OpenForeignView(link.View, link.Gender, link.Scene);
            if (MuscleActionsControl.Required.GetActionByName(link.Action) is not { } action) return false;
            GenderController.Required.Borrow(link.Gender);
            MuscleActionsControl.Required.Open(action, link.View.ToString(), fromMenu: true);
            return true;
        }

        /// <summary>A line of a listing of views; "" for what is no such link.</summary>
        public static string MakeQuickviewString(string system, int idx, string str) =>
            TimelineLinkFunctions.ReadOlderLink(str) is { } link ? $"{system} {idx}: {link.View}\n" : "";
    }
}
