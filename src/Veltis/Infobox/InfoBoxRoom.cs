namespace Veltis.Infobox;

/// <summary>The measures of the info box, in UI units. Where it may stand is known to the <see cref="ScreenRoom"/>.</summary>
public static class InfoBoxRoom
{
    /// <summary>Of the box with its margins. A long, narrow phone has less room than the box would take.</summary>
    public static float Width => Size(tablet: 704, phone: Math.Min(640, ScalingManager.ScaledScreenWidth()));

    public static float Margin => Size(Space.M, Space.S);

    /// <summary>Where the box begins under the upper edge, measured from the foot of the screen.</summary>
    public static float Top => ScalingManager.ScaledScreenSize.Y - ScreenRoom.Taken.Top - Margin;

    /// <summary>Between the bars above and below the box. What stands beside it at the foot of the screen takes nothing.</summary>
    public static float Height => ScreenRoom.HeightRightOf(ScalingManager.ScaledScreenWidth() - ScreenRoom.Taken.Right - Width + Margin);

    public static TextStyle BodyText => TextStyle.Body with { Size = Size(TypeScale.Body, TypeScale.Body - 3) };

    /// <summary>Too low to read a text in with all the buttons shown, as on a phone that lies on its side.</summary>
    public static bool IsLow => Height < 800;

    /// <summary>The phone's box is set tighter: whatever it covers is body.</summary>
    public static T Size<T>(T tablet, T phone) => UniversalAppMaster.IsIPhone() ? phone : tablet;
}
