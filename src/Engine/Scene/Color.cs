/*
 * Holds a colour as four floats and converts it to and from bytes and hex text. Parsing runs
 * through TryParse and FromBytes, printing through ToBytes, so text keeps 8 bits a channel.
 * Blending and multiplying do not clamp; channels are limited only on becoming bytes.
 */
using System.Globalization;

namespace Engine.Scene;

/// <summary>A colour as the screen shows it (sRGB), channels from 0 to 1, alpha not multiplied in.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0);

    public Color(Vector4 v) : this(v.X, v.Y, v.Z, v.W) { }

    public Vector4 Vector => new(R, G, B, A);
    public Vector3 Rgb => new(R, G, B);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>"#RRGGBB" or "#RRGGBBAA".</summary>
    public static Color Parse(string text) => TryParse(text, out var color) ? color : throw new FormatException($"\"{text}\" is no colour.");

    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (text.Length is not (7 or 9) || text[0] != '#') return false;
        // The hex style refuses signs and blanks, so the length check leaves exactly six or eight
        // digits.
        if (!uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits)) return false;
        // Opaque alpha becomes the lowest byte: 102030 turns into 102030FF.
        if (text.Length == 7) bits = bits << 8 | 255;
        color = FromBytes((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits);
        return true;
    }

    public static Color Lerp(Color from, Color to, float amount) => new(Vector4.Lerp(from.Vector, to.Vector, amount));

    public static Color operator *(Color a, Color b) => new(a.Vector * b.Vector);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public (byte R, byte G, byte B, byte A) ToBytes() => (ToByte(R), ToByte(G), ToByte(B), ToByte(A));

    public override string ToString()
    {
        var (r, g, b, a) = ToBytes();
        // Alpha is judged after rounding, so 0.999 also prints without its digits.
        return a == 255 ? $"#{r:X2}{g:X2}{b:X2}" : $"#{r:X2}{g:X2}{b:X2}{a:X2}";
    }

    /// <summary>
    /// Clamped first to fit a byte: 1.2 gives 255. Halves round to even, so 0.5 (127.5) gives 128.
    /// </summary>
    private static byte ToByte(float channel) => (byte)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
}
