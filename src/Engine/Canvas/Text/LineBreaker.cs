namespace Engine.Canvas.Text;

/// <summary>
/// Finds where lines end: after a line break character, else after a space or beside an East Asian character,
/// and in a word wider than the line after a hyphen or, at last, between any two characters.
/// </summary>
internal static class LineBreaker
{
    /// <summary>Absorbs rounding, so that a text always fits the width that was measured for it.</summary>
    public const float Tolerance = 0.02f;

    private const char NoBreakSpace = '\u00A0';
    private const string ClosingMarks = "、。，．：；！？）］｝」』】〕〉》”’…・ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ％%),.:;!?";
    private const string OpeningMarks = "（［｛「『【〔〈《“‘(";

    public static bool IsEastAsian(char c) =>
        c is (>= '\u2E80' and <= '\u9FFF') or (>= '\uF900' and <= '\uFAFF') or (>= '\uFF00' and <= '\uFFEF');

    /// <summary>The cell after the last one of the line that begins at <paramref name="start"/>.</summary>
    public static int LineEnd(ShapedText text, int start, float width, bool keepsMarksAttached, out bool splitsWord)
    {
        string plain = text.Plain;
        int betweenWords = 0, afterHyphen = 0, anywhere = 0;
        float used = 0;
        splitsWord = false;
        for (int i = start; i < plain.Length; i++)
        {
            if (plain[i] == '\n') return i + 1;
            if (i > start && text.Cells[i].StartsCluster)
            {
                if (IsWordBoundary(plain[i - 1], plain[i], keepsMarksAttached))
                    betweenWords = i;
                else if (plain[i - 1] is '-' or '/' or '–')
                    afterHyphen = i;
                if (anywhere == 0 || (plain[i - 1] != NoBreakSpace && plain[i] != NoBreakSpace))
                    anywhere = i;
            }

            // Spaces may hang beyond the edge, and every line takes at least one character.
            used += text.Cells[i].Advance;
            if (used <= width + Tolerance || plain[i] == ' ' || anywhere == 0) continue;
            splitsWord = betweenWords == 0 && afterHyphen == 0;
            return betweenWords > 0 ? betweenWords : afterHyphen > 0 ? afterHyphen : anywhere;
        }
        return plain.Length;
    }

    private static bool IsWordBoundary(char before, char after, bool keepsMarksAttached)
    {
        if (after is ' ' or NoBreakSpace || before == NoBreakSpace) return false;
        if (before is ' ' or '\t' or '\u200B') return true;
        if (!IsEastAsian(before) && !IsEastAsian(after)) return false;
        return !keepsMarksAttached || !(ClosingMarks.Contains(after) || OpeningMarks.Contains(before));
    }
}
