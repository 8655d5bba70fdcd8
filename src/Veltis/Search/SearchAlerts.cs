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
        // On an upright phone the structure may lie anywhere below the info box. Its name is in both.
        if (UniversalAppMaster.IsIPhone() && alerts.currentAlert is { } alert)
            alert.InFromRightPort(InfoBoxRoom.Top - alert.Rect.Height);
    }
}
