namespace Veltis.Ar;

/// <summary>Augmented reality. No platform that the program runs on supports it, so the mode is never on.</summary>
[MainScenePart]
public sealed class ARModeController : Singleton<ARModeController>
{
    private ARConfigurationObject? fullBodyConfig;

    public static bool IsARModeAvailable() => false;

    public static bool IsARModeOn() => false;

    /// <summary>The body's placement has registered; start-up waits for this.</summary>
    public bool ARConfigInitialized() => fullBodyConfig.Alive();

    public void SetFullBodyConfig(ARConfigurationObject config) => fullBodyConfig = config;

    protected override void Wake()
    {
        SystemLoader.Required.WaitsFor.Add(ARConfigInitialized);
        ARConfigurationObject.Appeared.Add(this, config =>
        {
            if (config.isMainBody) SetFullBodyConfig(config);
        });
    }
}
