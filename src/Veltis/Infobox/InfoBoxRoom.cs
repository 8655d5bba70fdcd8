namespace Veltis.Infobox;

/// <summary>The part of the screen that bars and notches leave to the info box, in UI units.</summary>
public static class InfoBoxRoom
{
    /// <summary>Bars along the top and the bottom of the screen, whose height the box leaves free.</summary>
    public static UiRect? TopBar { get; set; }
    public static UiRect? BottomBar { get; set; }

    /// <summary>Of the box with its margins.</summary>
    public static float Width => IsPhone ? 640 : 704;

    public static float Margin => IsPhone ? Space.S : Space.M;

    public static float Top => HeightOf(TopBar) + (IsPhone ? SetCanvasBounds.Required.Top() : 0);

    public static float Bottom => Math.Max(HeightOf(BottomBar), IsPhone ? SetCanvasBounds.Required.Bottom() : 0)
        + (IsPhone && !IsPhoneLandscape ? PhoneBarThickness : 0);

    /// <summary>On a phone that lies on its side, the tool bar runs down the right edge, beside the notch.</summary>
    public static float Right => IsPhoneLandscape ? PhoneBarThickness + SetCanvasBounds.Required.Right() : 0;

    public static float Height => ScalingManager.ScaledScreenHeight() - Top - Bottom;

    private static bool IsPhone => UniversalAppMaster.IsIPhone();

    private static bool IsPhoneLandscape => IsPhone && Screen.Width >= Screen.Height;

    private static float PhoneBarThickness => PemrodContentSizeFitter.PhoneBar is { } bar && bar.Alive() ? Math.Min(bar.Width, bar.Height) : 0;

    private static float HeightOf(UiRect? bar) => bar.Alive() ? bar.Height : 0;
}
