namespace Veltis.Timeline;

public sealed partial class guiMenu
{
    /// <summary>The kind of a link to a view that no shipped record holds, such as a stop that was made of a saved view.</summary>
    private const string ViewLink = "v";

    private const string ViewPrefix = "qv";

    public string GenerateShareLink() => $"{LinkParameters.Scheme}://{EncodeContent()}";

    public string EncodeContent()
    {
        var link = new LinkParameters().Add("v", TimelineLinkFunctions.getCurrentVersion());
        ContentModes.First<ILinkedMode>()?.Describe(link);
        return link.Marked;
    }

    /// <summary>For a mode that has no id to give for what it shows.</summary>
    public void DescribePlainView(LinkParameters link) => link.AddContent(ViewLink, currExtraScene).AddView();

    /// <summary>False when the payload names nothing that ships.</summary>
    public bool DecodeAndLaunchContent(string encodedString)
    {
        var link = LinkParameters.FromMarked(encodedString);
        return Parts.Find<ShareLinkTargetAttribute>(link["d"])?.As<Func<string, LinkParameters, bool>>()(link.ID, link) ?? false;
    }

    /// <summary>
    /// For a view from a link or the last session. False, and nothing happens, without a script, for an unknown scene, or for a script that
    /// names none of the structures that there are.
    /// </summary>
    public bool OpenForeignView(TimelineScript? view, string sex, string scene, Action? opened = null, string name = "", string framing = "")
    {
        if (view == null || !ExtraScenes.Knows(scene) || (view.Has(TimelineCommand.EnableRender) && !view.ShowsAnythingIn(scene))) return false;
        ConvertAndRunCustomView(new(name, view.ToString(), -1, sex, scene) { framing = Framing.Read(framing) }, opened);
        return true;
    }

    [ShareLinkTarget(ViewLink)]
    private static bool OpenSharedView(string scene, LinkParameters link) => Required.OpenForeignView(link.View, link.Gender, scene);

    [DeepLinkTarget(ViewPrefix)]
    private static bool CalledView(string key)
    {
        Log.Message("key: " + key);
        var views = ViewLoader.Required.viewsByID;
        // Only a few views have the prefix in their own id; any other is named by it and its key.
        if ((views.GetValueOrDefault(key) ?? views.GetValueOrDefault("view" + key[ViewPrefix.Length..])) is not { } view)
        {
            Log.Message("Key is invalid");
            return false;
        }
        Required.DoQuickviewStuff(view.System, view, () =>
            PemrodAnalyticsWrapper.doEventHit("Views via Link", "System: " + key, view.name));
        return true;
    }
}
