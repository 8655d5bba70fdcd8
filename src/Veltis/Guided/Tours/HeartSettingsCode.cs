/*
 * Turns the state of a beating-heart stop into two link parameters and back: one code for the rate
 * and switches, and one number for the frame. Describe and Apply both walk the Switches table, so
 * a row added there is written and read alike.
 */
using System.Globalization;

namespace Veltis.Guided;

/// <summary>How a link tells the state of the beating heart: "r72b1a0c0s1o0e0p0" is the rate and seven switches.</summary>
public static class HeartSettingsCode
{
    private const string CodeKey = "bhc", FrameKey = "sf";
    private const int SlowestRate = 1, FastestRate = 400;

    /// <summary>
    /// Apply finds a switch by its letter, so each letter must differ from the others and from the
    /// "r" of the rate.
    /// </summary>
    private static readonly (string Letter, Func<BeatingHeartTourStop, bool> Get, Action<BeatingHeartTourStop, bool> Set)[] Switches =
    [
        ("b", stop => stop.BloodOn, (stop, on) => stop.BloodOn = on),
        ("a", stop => stop.BloodArrowsOn, (stop, on) => stop.BloodArrowsOn = on),
        ("c", stop => stop.ConductionOn, (stop, on) => stop.ConductionOn = on),
        ("s", stop => stop.HeartSoundsOn, (stop, on) => stop.HeartSoundsOn = on),
        ("o", stop => stop.HeartSoundsEnabled, (stop, on) => stop.HeartSoundsEnabled = on),
        ("e", stop => stop.EKGOn, (stop, on) => stop.EKGOn = on),
        ("p", stop => stop.PlayOnStart, (stop, on) => stop.PlayOnStart = on),
    ];

    /// <summary>
    /// A negative saved frame means none was saved, so StartFrame is written: -1 with a start of 12
    /// gives 12.
    /// </summary>
    public static void Describe(BeatingHeartTourStop stop, LinkParameters link) => link
        .Add(CodeKey, $"r{stop.BPM}" + string.Concat(Switches.Select(flag => flag.Letter + (flag.Get(stop) ? '1' : '0'))))
        .Add(FrameKey, (int)MathF.Round(stop.SavedStartFrame < 0 ? stop.StartFrame : stop.SavedStartFrame));

    /// <summary>What cannot be read leaves the stop its own value.</summary>
    public static void Apply(LinkParameters link, BeatingHeartTourStop stop)
    {
        string code = link[CodeKey];
        // Takes the digits right after the first "r", so "r72b1" gives "72". Without an "r" the
        // text is empty, parsing fails and the rate stays.
        string digits = code.Split('r', 2) is [_, var rest] ? string.Concat(rest.TakeWhile(char.IsAsciiDigit)) : "";
        // A rate of 0 becomes 1 and 900 becomes 400; a number too large for an int fails to parse
        // and changes nothing.
        if (int.TryParse(digits, CultureInfo.InvariantCulture, out int rate)) stop.BPM = Math.Clamp(rate, SlowestRate, FastestRate);
        foreach (var (letter, _, set) in Switches)
        {
            if (LinkParameters.GetNextCharacterBasedOnParameter(letter, code) is var value and ('0' or '1')) set(stop, value == '1');
        }
        // Keeps the frame within the stop's range: 100 in 0 to 84 becomes 84. The upper bound is
        // applied last.
        stop.SavedStartFrame = MathF.Min(MathF.Max(link.Number(FrameKey), stop.StartFrame), stop.EndFrame);
    }
}
