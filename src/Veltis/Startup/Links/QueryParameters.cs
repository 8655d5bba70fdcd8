namespace Veltis.Startup;

/// <summary>Deep links, which name one shipped item by its id: "qxpath://open?i=qv_skull".</summary>
public static class QueryParameters
{
    public const string idParam = "i";

    private const string Host = "open";

    public static string LinkTo(string id) => $"{LinkParameters.Scheme}://{Host}?{idParam}={Uri.EscapeDataString(id)}";

    /// <summary>Of a key that comes twice, the later value counts.</summary>
    public static Dictionary<string, string> Parse(string address)
    {
        Dictionary<string, string> vals = [];
        foreach (string piece in address[(address.IndexOf('?') + 1)..].Split('&'))
        {
            if (piece.Split('=', 2) is [var key, var value]) vals[key] = Uri.UnescapeDataString(value);
        }
        return vals;
    }

    /// <summary>Null for anything but a deep link. Browsers put a "/" before the "?".</summary>
    /// <param name="address">What follows the scheme.</param>
    public static string? IdIn(string address) => address.Split('?')[0].TrimEnd('/').Equals(Host, StringComparison.OrdinalIgnoreCase)
        ? Parse(address).GetValueOrDefault(idParam)?.Trim()
        : null;

    /// <summary>False when nothing that ships has this id.</summary>
    public static bool CalledID(string id)
    {
        Log.Message("called id: " + id);
        string prefix = id.Split('_')[0];
        if (Parts.Find<DeepLinkTargetAttribute>(prefix) is { } target) return target.As<Func<string, bool>>()(id);
        Log.Error($"param {prefix} is not recognized");
        return false;
    }
}
