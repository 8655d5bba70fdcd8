namespace Veltis.Core;

/// <summary>Who must wake before whom when the main scene loads. Texts and palette come before all of these, the rest after.</summary>
public static class WakeOrder
{
    /// <summary>The scale factor depends on the device class.</summary>
    public const int DeviceClass = -80;

    public const int Canvas = -75;

    public const int Scaling = -70;

    /// <summary>The tables that loading the body fills.</summary>
    public const int BodyTables = -60;

    /// <summary>The loader resets the load request…</summary>
    public const int BodyLoader = -50;

    /// <summary>…which the view controller then makes.</summary>
    public const int ViewController = 100;
}
