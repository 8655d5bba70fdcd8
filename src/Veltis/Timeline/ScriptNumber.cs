using System.Globalization;

namespace Veltis.Timeline;

/// <summary>Numbers as scripts spell them, the same under every system language.</summary>
public static class ScriptNumber
{
    // Scripts arrive in links and files. Far beyond this the camera's arithmetic overflows and the pose never recovers.
    private const float Largest = 1e9f;

    /// <summary>Accepts an optional "-", digits and one "."; no exponent, grouping, blank or word.</summary>
    public static bool TryRead(string text, out float value)
    {
        const NumberStyles plain = NumberStyles.AllowLeadingSign | NumberStyles.AllowDecimalPoint;
        return float.TryParse(text, plain, CultureInfo.InvariantCulture, out value) && text[0] != '+' && MathF.Abs(value) <= Largest;
    }

    /// <summary>Never writes an exponent or "-0", which <see cref="TryRead"/> and text comparisons would trip over.</summary>
    public static string Write(float value)
    {
        string text = value.ToString("0.#######", CultureInfo.InvariantCulture);
        return text == "-0" ? "0" : text;
    }

    /// <summary>Three decimals, half to even: the precision of a camera action.</summary>
    public static float Round(float value) => MathF.Round(value * 1000) / 1000;
}
