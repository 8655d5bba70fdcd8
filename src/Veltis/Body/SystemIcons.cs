namespace Veltis.Body;

/// <summary>Where the icons of the systems and of the extra scenes are shipped.</summary>
public static class SystemIcons
{
    public const string Folder = "universal_assets/sprites/systems/";

    /// <summary><paramref name="system"/> is one key, or several joined by "|".</summary>
    public static string ForSystem(string system, string gender)
    {
        if (system.Contains("arteries") && system.Contains("veins")) return Folder + "circulatory";
        if (system.Contains("skeletal") && system.Contains("ligaments")) return Folder + "skeletal";

        // No other pair has an icon of its own.
        string first = system.Split('|')[0];
        return Folder + first switch
        {
            "urogenital" => gender == GenderController.Male ? "urogenital_male" : "urogenital_female",
            "arteries" or "veins" => first + "_content_search",
            _ => first,
        };
    }

    /// <summary>The system's icon is drawn in colour; all others are white, to be tinted.</summary>
    public static bool HasOwnColors(string system) => system is "arteries" or "veins";

    /// <summary>A scene without an icon of its own has a magnifying glass.</summary>
    public static string ForCloseUp(string scene) => ForScene(scene) ?? "universal_assets/ui/zoom_in";

    public static string? ForScene(string scene) => CloseUp.Of(scene).Icon is { Length: > 0 } icon ? Folder + icon : null;
}
