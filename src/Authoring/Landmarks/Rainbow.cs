namespace Authoring.Landmarks;

/// <summary>The one map of all landmark views: a texel for each parcel. Parcel 0 is no landmark, and black.</summary>
public static class Rainbow
{
    public const string FileName = "rainbow.png";

    private const int Width = 64;

    /// <summary>White, which would be the last, lets a landmark go.</summary>
    public const int Count = Width - 1;

    /// <summary>Each channel goes in thirds, so any two colours lie far outside the tolerance of a pick. Only picks see them.</summary>
    public static Rgb Of(int parcel) => new((byte)(parcel % 4 * 85), (byte)(parcel / 4 % 4 * 85), (byte)(parcel / 16 * 85));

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
