namespace Veltis.Startup;

/// <summary>Through it a program that embeds this one names the item to show, one at a time.</summary>
[MainScenePart]
public sealed class ZELTDeepLinkingCommunication : Singleton<ZELTDeepLinkingCommunication>
{
    private TaskHandle? change;

    /// <summary>Is dropped while the item before it is still coming in.</summary>
    public void ChangeDeepLink(string id)
    {
        if (change is not { IsRunning: true }) change = StartTask(Change(id));
    }

    private static IEnumerator<Wait> Change(string query)
    {
        Log.Message("START RUNNING: " + query);
        query = query.Trim();
        Log.Message("query = " + query);
        AndroidShareLinkHandler.Required.handleSharedLinkReceived(QueryParameters.LinkTo(query));
        yield return Wait.Until(() => !AndroidShareLinkHandler.HasPendingLink);
        yield return Wait.Seconds(query.Split('_')[0] is "action" or "pathology" or "animation" ? 1.5f : 1);
        Log.Message("DONE RUNNING");
    }
}
