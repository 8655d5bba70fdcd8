namespace Veltis.Media;

/// <summary>The way to a platform's store of health data. A desktop has none: access is refused and no request is answered.</summary>
public sealed class HealthAppIntegrationManager : Singleton<HealthAppIntegrationManager>
{
    /// <summary>How far back a store would be asked.</summary>
    public const int MAX_DAYS = 30;

    public delegate void AuthorizationRequestCallback(bool authorized);

    public delegate void HealthDataRequestCallback(HealthDataResults results);

    public static HealthAppIntegrationManager Instance =>
        instance ?? new SceneObject(nameof(HealthAppIntegrationManager)) { SurvivesLoads = true }.Add<HealthAppIntegrationManager>();

    public static bool IsAvailable() => false;

    public static void Authorize(AuthorizationRequestCallback? callback) => Instance.AuthorizePlugin(callback);

    public void AuthorizePlugin(AuthorizationRequestCallback? callback) => callback?.Invoke(false);

    public void GetHeartRate(HealthDataRequestCallback callback) { }

    public void GetRestingHeartRate(HealthDataRequestCallback callback) { }

    public void GetAverageWorkoutHeartRate(HealthDataRequestCallback callback) { }
}
