/*
 * Shows the loading screen in two sizes and languages, on a root object built by hand with the
 * components added before the template.
 */
namespace Gallery.Startup;

public static class LoadingScreenExamples
{
    [Example("loading-screen")]
    private static void Tablet() => Show("en");

    [Example("loading-screen-phone", Width = 390, Height = 844)]
    private static void Phone() => Show("de");

    private static void Show(string language) => World.Build(() =>
    {
        // Stored first, so the language is already set when LocalizationManager is added.
        Preferences.SetString("_qx_lang", language);
        var root = new SceneObject(Main_QX.GuiName);
        root.Add<LocalizationManager>();
        root.Add<UniversalAppMaster>();
        root.Add<UiCanvas>();
        root.Add<ScalingManager>();
        Templates.Instantiate(LoadingScreen.Path, root);
    });
}
