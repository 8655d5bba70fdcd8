namespace Veltis.Infobox;

/// <summary>The part of the screen that bars and notches leave to the info box, in UI units.</summary>
public static class InfoBoxRoom
{
    /// <summary>Bars along the top and the bottom of the screen, whose height the box leaves free.</summary>
    public static UiRect? TopBar { get; set; }
    public static UiRect? BottomBar { get; set; }

    /// <summary>Of the box with its margins.</summary>
    public static float Width => Size(tablet: 704, phone: 640);

    public static float Margin => Size(Space.M, Space.S);

    public static TextStyle BodyText => TextStyle.Body with { Size = Size(TypeScale.Body, TypeScale.Body - 3) };

    public static float Top => HeightOf(TopBar) + (IsPhone ? SetCanvasBounds.Required.Top() : 0);

    public static float Bottom => Math.Max(HeightOf(BottomBar), IsPhone ? SetCanvasBounds.Required.Bottom() : 0)
        + (IsPhone && !IsPhoneLandscape ? PhoneBarThickness : 0);

    /// <summary>On a phone that lies on its side, the tool bar runs down the right edge, beside the notch.</summary>
    public static float Right => IsPhoneLandscape ? PhoneBarThickness + SetCanvasBounds.Required.Right() : 0;

    public static float Height => ScalingManager.ScaledScreenHeight() - Top - Bottom;

    /// <summary>Too low to read a text in with all the buttons shown, as on a phone that lies on its side.</summary>
    public static bool IsLow => Height < 800;

    private static bool IsPhone => UniversalAppMaster.IsIPhone();

    private static bool IsPhoneLandscape => IsPhone && Screen.Width >= Screen.Height;

    private static float PhoneBarThickness =>
        PemrodContentSizeFitter.PhoneBar is { } bar && bar.Alive() ? Math.Min(bar.Width, bar.Height) : 0;

    /// <summary>The phone's box is set tighter: whatever it covers is body.</summary>
    public static T Size<T>(T tablet, T phone) => IsPhone ? phone : tablet;

    private static float HeightOf(UiRect? bar) => bar.Alive() ? bar.Height : 0;
}
