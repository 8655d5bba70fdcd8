namespace Veltis.Ui;

// All in UI units. In a 1280x800 window a unit is about half a pixel; on a phone or tablet, half a point.

/// <summary>The sizes of text.</summary>
public static class TypeScale
{
    public const int Caption = 24, Body = 29, Title = 35, Heading = 46, Display = 68;
}

/// <summary>Gaps and paddings.</summary>
public static class Space
{
    public const float XS = 8, S = 16, M = 24, L = 32, XL = 48, XXL = 72;
}

/// <summary>The sizes of controls and the times of their movements.</summary>
public static class Metrics
{
    /// <summary>The least that a finger can hit with ease.</summary>
    public const float Touch = 88;

    public const float Icon = 46, SmallIcon = 36, LargeIcon = 72;
    public const float Hairline = 2;
    public const float SmallRadius = 10, Radius = 18, PanelRadius = 28;
    public const float QuickSeconds = 0.15f;
}

/// <summary>What covers what, for <c>InLayer</c>. Screens and bars are in layer 0, in the order of the tree.</summary>
public static class UiLayers
{
    public const int Screens = 0, Film = 50, Loading = 100, WarningScreens = 150, Popups = 200, Onboarding = 300;

    /// <summary>For the few popups that may open during onboarding.</summary>
    public const int PopupsOverOnboarding = 400;

    public const int Alerts = 500, Dialogs = 600, Pointers = 700;
}
