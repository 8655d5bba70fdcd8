namespace Engine.Rendering;

/// <summary>A colour as three exact bytes: what a pick writes and reads back.</summary>
public readonly record struct Rgb(byte R, byte G, byte B)
{
    public static readonly Rgb Black = new(0, 0, 0);
    public static readonly Rgb White = new(255, 255, 255);

    public static Rgb From(Color color)
    {
        (byte r, byte g, byte b, _) = color.ToBytes();
        return new Rgb(r, g, b);
    }

    public Color ToColor() => Color.FromBytes(R, G, B);
}
