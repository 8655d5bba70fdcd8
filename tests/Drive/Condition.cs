/*
 * Reads a one-line condition and tests it against the running program. Parse tries the quoted form
 * first and the comparison form second, and throws if neither fits; Holds then searches the screen
 * or compares a member's value, and reports what it saw either way.
 */
using System.Text.RegularExpressions;

namespace Drive;

/// <summary>"Class.member = value", also with !=, &lt;, &gt; and contains; or a quoted text that is, or after "not" is not, on screen.</summary>
internal sealed partial record Condition(string Subject, string Comparison, string Expected)
{
    private const string Shown = "shown", NotShown = "not shown";

    public static Condition Parse(string text)
    {
        if (OnScreen().Match(text) is { Success: true } quoted)
            return new(quoted.Groups[2].Value, quoted.Groups[1].Success ? NotShown : Shown, "");
        var match = Compared().Match(text);
        if (!match.Success) throw new JourneyException("A condition reads: Class.member = value");
        return new(match.Groups[1].Value, match.Groups[2].Value, Words.Unquote(match.Groups[3].Value.Trim()));
    }

    public bool Holds(out string seen)
    {
        if (Comparison is Shown or NotShown)
        {
            seen = $"the screen shows: {string.Join(" | ", UiFinder.VisibleTexts())}";
            return UiFinder.Find(Subject) != null == (Comparison == Shown);
        }
        string actual = Values.Show(MemberPath.Read(Subject));
        seen = $"{Subject} = {actual}";
        // A value shown as Values.None satisfies neither < nor >. Those two compare numbers, the
        // others compare text.
        return Comparison switch
        {
            "=" => actual == Expected,
            "!=" => actual != Expected,
            "contains" => actual.Contains(Expected, StringComparison.Ordinal),
            _ => actual != Values.None && (Comparison == "<" ? Words.Number(actual) < Words.Number(Expected) : Words.Number(actual) > Words.Number(Expected)),
        };
    }

    [GeneratedRegex("^(not )?\"(.*)\"$")]
    private static partial Regex OnScreen();

    /// <summary>
    /// The subject is lazy, so it ends at the first operator between spaces. The value may be
    /// missing: "Class.member =" matches with group 3 empty.
    /// </summary>
    [GeneratedRegex(@"^(.+?) (=|!=|<|>|contains)( .*|$)")]
    private static partial Regex Compared();
}
