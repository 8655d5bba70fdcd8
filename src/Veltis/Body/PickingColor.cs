namespace Veltis.Body;

/// <summary>The flat colours by which a tap finds its structure, as channels from 0 to 250 in steps of 5.</summary>
public static class PickingColor
{
    private const int Step = 5, Steps = 51;

    /// <summary>Names no structure in any scene.</summary>
    public static readonly Vector3 None = new(-1);

    /// <summary>The number in base 51, its lowest digit in red. Counting starts at 1.</summary>
    public static Rgb Numbered(int number)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(number, Steps * Steps * Steps);
        static byte Digit(int value) => (byte)(value % Steps * Step);
        return new(Digit(number), Digit(number / Steps), Digit(number / (Steps * Steps)));
    }

    /// <summary>The key of a pixel in the picking tables. The steps forgive a driver that is off by a unit or two.</summary>
    public static Vector3 Quantise(Rgb pixel) => Vector3.Round(new Vector3(pixel.R, pixel.G, pixel.B) / Step) * Step;
}
