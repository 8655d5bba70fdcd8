using Gallery.Ui;

namespace Tests;

/// <summary>
/// Proofreads a piece of UI on every kind of screen, in every theme and language:
/// <code>
/// [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
/// public void Fits(string screen)
/// {
///     LayoutWalk.Use(screen);
///     … start the program or a UiStage, and open the panel …
///     Assert.Empty(LayoutWalk.Faults(() => panel));
/// }
/// </code>
/// </summary>
public static class LayoutWalk
{
    private static readonly Dictionary<string, (int Width, int Height, int Density, string Device)> Kinds = new()
    {
        ["laptop"] = (1280, 800, 1, UniversalAppMaster.Tablet),
        ["desktop"] = (1920, 1080, 1, UniversalAppMaster.Tablet),
        ["dense laptop"] = (2560, 1600, 2, UniversalAppMaster.Tablet),
        ["small phone"] = (390, 844, 1, UniversalAppMaster.Phone),
        ["small phone, landscape"] = (844, 390, 1, UniversalAppMaster.Phone),
        ["dense phone"] = (1170, 2532, 3, UniversalAppMaster.Phone),
        ["dense phone, landscape"] = (2532, 1170, 3, UniversalAppMaster.Phone),
    };

    public static TheoryData<string> Screens => [.. Kinds.Keys];

    /// <summary>Sets the screen and the device class; call it before anything is built. True for a phone.</summary>
    public static bool Use(string screen)
    {
        var (width, height, density, device) = Kinds[screen];
        Screen.Set(width, height, density * Screen.PlainDpi);
        Host.Options = Host.Options with { Device = device };
        return device == UniversalAppMaster.Phone;
    }

    /// <summary>What <see cref="LayoutCheck"/> finds in any language and theme.</summary>
    /// <param name="show">Asked after each change of language for what to look at; it may open it anew and step frames.</param>
    public static List<string> Faults(Func<UiComponent> show, Func<Label, bool>? mayBeShortened = null) =>
        FaultsOfEach(() => [show()], mayBeShortened);

    /// <summary>The same for a series of things; each is looked at before the next is asked for.</summary>
    public static List<string> FaultsOfEach(Func<IEnumerable<UiComponent>> showEach, Func<Label, bool>? mayBeShortened = null)
    {
        List<string> faults = [];
        foreach (string language in LocalizationManager.supportedLanguages)
        {
            LocalizationManager.Required.ChangeLanguage(language);
            foreach (var (root, theme) in from root in showEach() from theme in Theme.All select (root, theme))
            {
                Theme.Current = theme;
                World.Step();
                faults.AddRange(LayoutCheck.Faults(root, mayBeShortened).Select(fault => $"{language}: {fault}"));
            }
        }
        return [.. faults.Distinct()];
    }
}
