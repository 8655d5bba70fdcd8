namespace Veltis.Search;

public static class SearchAlerts
{
    internal const string Icon = "universal_assets/sprites/alerts/alert_anatomy_search";

    /// <param name="add">The structure was added to the view, not just selected. Only then does a tap run the action.</param>
    public static void AnatomySearchGoToAlert(this SlidingAlertManager alerts, string objectID, bool add, Action? action)
    {
        string message = LocalizationManager.Text(add ? "alert_anatomysearch_add" : "alert_anatomysearch_select");
        string name = RichText.Escape(StructureManager.GetStructureName(objectID) ?? "");
        alerts.Show(new(message.Replace("[Object name]", name), "alert_anatomy_search", Icon)
        {
            Action = add ? action : null,
            Offer = add ? LocalizationManager.Text("Show Me") : null,
        });
        if (InfoBoxPositioner.instance is not { StandsAboveBody: true } box || alerts.currentAlert is not { } alert) return;

        // What lies that low, and what the camera flies to, would be covered. Then the alert covers the name in the info box, which it bears.
        float foot = ScreenRoom.Taken.Bottom + Space.S, top = foot + alert.Rect.Height;
        bool leavesStructure = add && SelectionFunctions.Required.LastSelectedObject is { } added
            && box.FootBelowBox(added) > top;
        alert.InFromRightPort(leavesStructure ? foot : InfoBoxRoom.Top - alert.Rect.Height);
    }
}
