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

    public static string? ForScene(string scene) => scene switch
    {
        "skull_sagittal" or "skull_coronal" or "skull_exploded" or "skull_sawn" or "femur" or "bone" or "bonelayers" => Folder + "skeletal",
        "dental_arches" or "dental_arch_lower" or "dental_arch_upper" => Folder + "skeletal",
        "tooth_incisor" or "tooth_canine" or "tooth_premolar" or "tooth_molar_2_roots" or "tooth_molar_3_roots" or "dental_anatomy" =>
            Folder + "dental",
        "vasculature" => Folder + "circulatory",
        "tongue" or "tongue_surface" => Folder + "tongue",
        "simplified_nephron" or "nephrons" => Folder + "kidney",
        "ear" or "auditory_apparatus" => Folder + "ear",
        "alveolus" or "alveolar_sacs" => Folder + "alveoli",
        "skin" or "eye" => Folder + scene,
        _ => null,
    };
}
