namespace Veltis.Ui;

/// <summary>Sits on the UI canvas and decides how many pixels a UI unit has.</summary>
[Order(WakeOrder.Scaling)]
public sealed class ScalingManager : Singleton<ScalingManager>
{
    private const float MovieLongSide = 2048;

    /// <summary>Set by the movie player while it is open: its screen is laid out for a long side of 2048 units.</summary>
    public bool MoviePlayerIsOpen { get; set; }

    public static Vector2 ScaledScreenSize => Screen.Size / ScaleFactor();

    private static UiCanvas? Canvas => instance?.Object.GetOrAdd<UiCanvas>();

    public static float ScaleFactor() => FactorFor(Screen.Width, Screen.Height, UniversalAppMaster.IsIPhone());

    /// <summary>The canvas's factor, which differs from <see cref="ScaleFactor"/> while the movie player is open.</summary>
    public static float GetModifiedScaleFactor() => Canvas?.ScaleFactor ?? ScaleFactor();

    public static float ScaledScreenWidth() => Screen.Width / ScaleFactor();

    public static float ScaledScreenHeight() => Screen.Height / ScaleFactor();

    public static float ScaledBigDimension() => Math.Max(ScaledScreenWidth(), ScaledScreenHeight());

    public static float ScaledSmallDimension() => Math.Min(ScaledScreenWidth(), ScaledScreenHeight());

    /// <summary>Screens smaller than the layout's reference shrink it, large phones enlarge it, all others show it as it is.</summary>
    public static float FactorFor(int width, int height, bool phone)
    {
        float shortSide = Math.Min(width, height), longSide = Math.Max(width, height);
        float referenceShort = phone ? 640 : 1536;
        if (shortSide < referenceShort) return shortSide / referenceShort;
        return phone && shortSide > 750 && longSide > 1334 ? shortSide / 750 : 1;
    }

    public static void UpdateScaling()
    {
        ResetScaleFactor();
        AdjustScaleFactorForMoviePlayer();
    }

    public static void UpdateScaleFactor(float newScaleFactor) => Canvas?.ScaleFactor = newScaleFactor;

    public static void AdjustScaleFactorForMoviePlayer()
    {
        if (instance is { MoviePlayerIsOpen: true }) UpdateScaleFactor(Math.Max(Screen.Width, Screen.Height) / MovieLongSide);
    }

    public static void ResetScaleFactor() => UpdateScaleFactor(ScaleFactor());

    protected override void Wake()
    {
        UpdateScaling();
        Screen.Changed.Add(this, UpdateScaling);
    }
}
