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
        if (add && alerts.currentAlert is { } alert && InfoBoxPositioner.instance is { StandsAboveBody: true } box) LeaveInSight(alert, box);
    }

    /// <summary>
    /// What has been added lies anywhere below the info box. Where it takes the foot of the screen, the alert stands right under the box,
    /// unless it is there, too: of something so long enough is seen.
    /// </summary>
    private static void LeaveInSight(SlidingAlert alert, InfoBoxPositioner box)
    {
        if (SelectionFunctions.Required.LastSelectedObject is not { } added) return;
        var (foot, top) = box.SpanBelowBox(added);
        float screenFoot = ScreenRoom.Taken.Bottom, underBox = InfoBoxRoom.Top - InfoBox.Required.TargetHeight - Space.XS;
        bool isAtFoot = foot < screenFoot + alert.TakenHeight && top > screenFoot;
        if (isAtFoot && top < underBox - alert.TakenHeight) alert.StandBelow(underBox);
    }
}
