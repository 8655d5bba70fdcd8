namespace Authoring.Landmarks;

/// <summary>The one map of all landmark views: a texel for each parcel. Parcel 0 is no landmark, and black.</summary>
public static class Rainbow
{
    public const string FileName = "rainbow.png";

    private const int Width = 64;

    /// <summary>
    /// Each digit is a channel in thirds, so any two colours lie far outside the tolerance of a pick. Those that follow one another
    /// differ in hue, as neighbours should, and none comes near the colour of the selection.
    /// </summary>
    private static readonly string[] Colours =
        "000 300 113 330 020 303 310 012 230 301 103 321 021 200 223 320 130 312 003 220 203 311 132 210 102 331 010 302 123 120 322 202 110"
            .Split(' ');

    public static int Count => Colours.Length;

    public static Rgb Of(int parcel)
    {
        byte Channel(int index) => (byte)((Colours[parcel][index] - '0') * 85);
        return new Rgb(Channel(0), Channel(1), Channel(2));
    }

    public static Vector2 UvOf(int parcel) => new((parcel + 0.5f) / Width, 0.5f);

    public static int ParcelAt(Vector2 uv) => (int)(uv.X * Width);

    public static byte[] Png()
    {
        var picture = new Picture(Width, 1);
        for (int x = 0; x < Width; x++)
            picture[x, 0] = Of(x < Count ? x : 0).ToColor();
        return picture.EncodePng();
    }
}
