/*
 * Moves a line's end back where the layout has parted a number, a run of underscores or a mark
 * from its character. The first rule that applies decides, so one call makes at most one cut.
 */
namespace Veltis.Content;

/// <summary>Keeps numbers and blanks to fill in whole, and punctuation with the character it belongs to.</summary>
public sealed class ChineseLineFitter(TaggedText text, Func<string, int[]> layOut) : LineFitter(text, layOut)
{
    private const string NoStart = "!),.:;?]}、。·ˉˇ¨〃々—～‖…’”〕〉》」』〗】∶！＂＇），．：；？］｀｜｝";
    private const string NoEnd = "([{‘“〔〈《「『〖【（．０１２３４５６７８９［｛";

    protected override Outcome FitLine(int line)
    {
        int start = StartOf(line), end = EndOf(line);
        char last = Text[end - 1];
        if (end < Text.Length && char.IsDigit(last) && IsPartOfNumber(Text[end]))
            return CutAt(BackOver(end, IsPartOfNumber, limit: 1));
        if (end < Text.Length && last == '_' && Text[end] == '_')
            return CutAt(BackOver(end, character => character == '_', limit: 1));

        if (line > 0 && NoStart.Contains(Text[start]))
        {
            // With 天（好 as the first line and ） starting the next, start is 3, owner 2 and the cut
            // 1, so （好） stays together.
            int owner = BackOver(start, NoStart.Contains, limit: 1) - 1;
            return Text[owner] == '\n' ? Outcome.Finished : CutAt(BackOver(owner, NoEnd.Contains, limit: 1));
        }

        // The character before the opening marks moves down with them: a first line 天地（ is cut at
        // 1.
        return line < LineCount - 1 && NoEnd.Contains(last)
            ? CutAt(BackOver(end, NoEnd.Contains, limit: 1) - 1)
            : Outcome.NextLine;
    }

    private static bool IsPartOfNumber(char character) => char.IsDigit(character) || character == '-';
}
