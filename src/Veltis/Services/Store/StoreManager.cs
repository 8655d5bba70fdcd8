/*
 * Gathers the promoted programs from two sources and hands them out as records or as containers of
 * tiles. The shipped list is read from JSON; the list on the web is XML, fetched together with its
 * pictures under one shared deadline. Both end up as the same record, so ContainersOf can serve
 * either. A failed or late download comes back as null instead of an exception, which lets a
 * caller keep what it already shows.
 */
using System.Xml;
using System.Xml.Linq;

namespace Veltis.Services;

/// <summary>One of the maker's other programs.</summary>
public sealed record OtherAppData(string title, string description, string imagePath, string buttonLink, string appStoreLink)
{
    private Sprite? webSprite;

    public string GetTitle() => title;

    public string GetDescription() => description;

    /// <summary>
    /// A path that begins with exactly "Contentful" is looked up by name; any other gives null
    /// until SetWebSprite has been called.
    /// </summary>
    public Sprite? GetSprite() => imagePath.StartsWith("Contentful", StringComparison.Ordinal) ? Sprite.Find(imagePath) : webSprite;

    public void SetWebSprite(Picture picture) => webSprite = Sprite.From(picture);
}

/// <summary>The older list of the same programs, in XML.</summary>
public sealed record OtherAppsCollection(List<OtherAppData> data)
{
    private const string DefaultPath = "universal_assets/store/otherApps";

    public static OtherAppsCollection? LoadDefaultAssets() =>
        Resources.Exists(DefaultPath) && Resources.LoadBytes(DefaultPath) is { } bytes ? Parse(bytes) : null;

    /// <summary>Null for anything else, and for a text with a document type, which could name files.</summary>
    public static OtherAppsCollection? Parse(byte[] xml)
    {
        try
        {
            using var reader = XmlReader.Create(new MemoryStream(xml), new() { DtdProcessing = DtdProcessing.Prohibit });
            return XDocument.Load(reader).Element("OtherAppsCollection") is { } root
                ? new([.. root.Elements("data").Elements("app").Select(ReadApp)])
                : null;
        }
        catch (XmlException)
        {
            return null;
        }
    }

    private static OtherAppData ReadApp(XElement app)
    {
        string Attribute(string name) => app.Attribute(name)?.Value ?? "";
        return new(app.Element("title")?.Value ?? "", app.Element("description")?.Value ?? "",
            Attribute("imagePath"), Attribute("buttonLink"), Attribute("appStoreLink"));
    }
}

/// <summary>Knows the promoted programs: those of the list that ships, if one does, and those of a list on the web.</summary>
public static class StoreManager
{
    private const int MostBytes = 2 << 20;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    /// <summary>
    /// A set address is enough, before it is known whether that list will load; the shipped list is
    /// read only without one.
    /// </summary>
    public static bool HasApps => OutsideLinks.Find(OutsideLinks.OtherAppsSetting) != null || ReadShipped().Count > 0;

    public static List<AssetContainer> GetStoreContainers() => ContainersOf(ReadShipped());

    /// <summary>
    /// No programs must give no container, because StoreAssetContainer takes a maximum over its
    /// programs, which throws on an empty list.
    /// </summary>
    public static List<AssetContainer> ContainersOf(List<OtherAppData> apps) => apps.Count == 0 ? [] : [new StoreAssetContainer(apps)];

    /// <summary>Null when no list is set or it has not come in time; a picture that is late is left out.</summary>
    public static async Task<OtherAppsCollection?> LoadOtherAppDataFromWeb()
    {
        if (OutsideLinks.Find(OutsideLinks.OtherAppsSetting) is not { } address) return null;
        using var client = new HttpClient { MaxResponseContentBufferSize = MostBytes };
        using var deadline = new CancellationTokenSource(Patience);
        if (await Fetch(client, address, deadline.Token) is not { } xml || OtherAppsCollection.Parse(xml) is not { } list) return null;
        // The pictures come one after another in what is left of the three seconds. Once the time
        // is up, each further Fetch gives null and the list still goes back, with the pictures it
        // has by then.
        foreach (var app in list.data)
        {
            if (OutsideLinks.AsWebAddress(app.imagePath) is { } image && await Fetch(client, image, deadline.Token) is { } bytes
                && Picture.Decode(bytes, Thumbnails.MostPixels) is { } picture) app.SetWebSprite(picture);
        }
        return list;
    }

    /// <summary>With a random number after it, so that no cache answers.</summary>
    private static string GetURLString(Uri address) =>
        $"{address.AbsoluteUri}{(address.Query == "" ? '?' : '&')}{Random.Shared.Next(5, 9000)}";

    /// <summary>
    /// A reply of more than 2 &lt;&lt; 20, or 2,097,152, bytes fails as an HttpRequestException and
    /// is logged; a passed deadline gives null without a log line.
    /// </summary>
    private static async Task<byte[]?> Fetch(HttpClient client, Uri address, CancellationToken deadline)
    {
        try
        {
            return await client.GetByteArrayAsync(GetURLString(address), deadline);
        }
        catch (Exception fault) when (fault is HttpRequestException or OperationCanceledException)
        {
            if (fault is HttpRequestException) Log.Message($"Error: {fault.Message}.");
            return null;
        }
    }

    private static List<OtherAppData> ReadShipped()
    {
        // Escaped because it replaces "{0}" inside a link: "a b" goes in as "a%20b", and an unset
        // variable leaves nothing there.
        string campaign = Uri.EscapeDataString(Environment.GetEnvironmentVariable(OutsideLinks.CampaignSetting) ?? "");
        var apps = PromotedAppListJSON.LoadDefault()?.fields.promotedApps ?? [];
        // Of the image name only the part before the first dot is kept, so "chess.png" becomes
        // "chess".
        return
        [
            .. apps.Select(app => app.fields).Select(app => new OtherAppData(
                app.name, app.description, $"{PromotedAppListJSON.Folder}icons/{app.image.Split('.')[0]}",
                app.buttonLinkAndroid.Replace("{0}", campaign), app.appStoreLinkAndroid.Replace("{0}", campaign))),
        ];
    }
}
