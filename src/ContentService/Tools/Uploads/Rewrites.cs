/*
 * Cleans texts by lists of old and new strings, which Replace applies one after another, so that a
 * rule sees what the earlier ones left. WithoutNumber cuts at a position instead. LineBreaks
 * leaves a marker that BreakMarkers turns into a newline, so it has to run first.
 */
namespace ContentService.Tools.Uploads;

/// <summary>The rules by which texts are cleaned up in bulk. Replacements are plain, in order, and not limited to whole words.</summary>
public static class Rewrites
{
    /// <summary>
    /// Plurals stand before singulars because "aa." ends in "a.": with "a." first, "aa." would
    /// become "aarteria".
    /// </summary>
    private static readonly (string, string)[] LatinTerms =
    [
        ("Aa.", "Arteriae"), ("aa.", "arteriae"), ("A.", "Arteria"), ("a.", "arteria"), ("Gl.", "Glandula"),
        ("Ligg.", "Ligamenta"), ("ligg.", "ligamenta"), ("Lig.", "Ligamentum"), ("lig.", "ligamentum"),
        ("Mm.", "Musculi"), ("mm.", "musculi"), ("M.", "Musculus"), ("m.", "musculus"),
        ("Nn.", "Nervi"), ("nn.", "nervi"), ("N.", "Nervus"), ("n.", "nervus"),
        ("Nll.", "Nodi lymphoidei"), ("nll.", "nodi lymphoidei"), ("Nl.", "Nodus lymphoideus"), ("nl.", "nodus lymphoideus"),
        ("Proc.", "Processus"), ("proc.", "processus"), ("Rr.", "Rami"), ("rr.", "rami"), ("R.", "Ramus"), ("r.", "ramus"),
        ("Vv.", "Venae"), ("vv.", "venae"), ("V.", "Vena"), ("v.", "vena"),
    ];

    private static readonly (string Group, string[] Bones)[] Fingers =
    [
        ("000810", ["000822", "000826", "000818", "000814", "000811"]),
        ("000760", ["000776", "000772", "000768", "000764", "000761"]),
    ];

    /// <summary>
    /// Longer entries come first, so that the blank goes along with the full stop or the opening
    /// tag. With "." in front, "3. Rib" would keep a leading blank.
    /// </summary>
    private static readonly string[] NumberEnds = [". ", ".\u00A0", "."], Emphasis = [" <i>", "<i>", "</i>", " <b>", "<b>", "</b>"];

    public static string LineBreaks(string text) => Replace(text, ("&#183;", "·"), ("&#13;", "[br]"));

    public static string Quotes(string text) => Replace(text, ("&apos;", "'"), ("&quot;", "\""));

    public static string BreakMarkers(string text) => text.Replace("[br]", "\n");

    public static string Latin(string text) => Replace(text, LatinTerms);

    /// <summary>What follows the first full stop, if that stands no later than <paramref name="lastPosition"/>.</summary>
    public static string WithoutNumber(string text, int lastPosition = int.MaxValue)
    {
        // The ends are tried in this order, not by where they stand: "1.5 cm. Long" gives "Long",
        // but "5 cm. Long" with a lastPosition of 3, since the ". " at 6 is then too late.
        foreach (string end in NumberEnds)
            if (text.IndexOf(end, StringComparison.Ordinal) is >= 0 and int at && at <= lastPosition)
                return text[(at + end.Length)..];
        return text;
    }

    /// <summary>
    /// The query runs over the characters of "et", so the commands are "e" and "t".
    /// "{0||e|~000760}" becomes five such commands in a row, from 000776 to 000761, in the order of
    /// Bones.
    /// </summary>
    public static string FingerBones(string timeline) => Replace(timeline,
        from command in "et"
        from finger in Fingers
        select ($"{{0||{command}|~{finger.Group}}}", string.Concat(finger.Bones.Select(bone => $"{{0||{command}|~{bone}}}"))));

    /// <summary>No blank after wide punctuation, and no emphasis in Chinese and Japanese.</summary>
    public static string Spacing(string text, string language) =>
        Replace(text, [("。 ", "。"), ("： ", "："), .. language is "zh-Hans" or "ja" ? Emphasis.Select(tag => (tag, "")) : []]);

    /// <summary>
    /// Matches by exact case, which is why the tables list capitalised forms separately.
    /// </summary>
    private static string Replace(string text, params IEnumerable<(string Old, string New)> rules) =>
        rules.Aggregate(text, (sofar, rule) => sofar.Replace(rule.Old, rule.New));
}
