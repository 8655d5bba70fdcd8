namespace Veltis.Content;

/// <summary>
/// Puts line breaks into a text until its lines end where a language allows it. It works on the visible
/// characters, so tags are never cut and never taken for letters.
/// </summary>
/// <param name="layOut">For a text with its markup, the visible character that each line starts with.</param>
public abstract class LineFitter(TaggedText text, Func<string, int[]> layOut)
{
    private const int PassBudget = 1000;

    private int[] lineStarts = [];

    protected enum Outcome { NextLine, SameLine, Finished }

    protected TaggedText Tagged => text;
    protected string Text => text.Plain;
    protected int LineCount => lineStarts.Length;

    public string Fit()
    {
        lineStarts = layOut(text.ToString());
        for (int pass = 0, line = 0; pass < PassBudget && line < LineCount; pass++)
        {
            bool isEmpty = StartOf(line) == EndOf(line);
            var outcome = isEmpty ? Outcome.NextLine : FitLine(line);
            if (outcome == Outcome.Finished) break;
            if (outcome == Outcome.NextLine)
                line++;
        }
        return text.ToString();
    }

    protected abstract Outcome FitLine(int line);

    protected virtual void InsertBreak(int index) => text.Replace(index, index, "\n");

    protected int StartOf(int line) => lineStarts[line];

    protected int EndOf(int line) => line + 1 < LineCount ? lineStarts[line + 1] : Text.Length;

    /// <summary>Moves a place back over the characters before it that pass a test, not beyond a line break.</summary>
    protected int BackOver(int index, Func<char, bool> test, int limit = 0)
    {
        while (index > limit && Text[index - 1] != '\n' && test(Text[index - 1]))
            index--;
        return index;
    }

    protected Outcome CutAt(int index)
    {
        if (char.IsLowSurrogate(Text[index]) && index > 0)
            index--;

        // A run longer than the line cannot be helped: cutting before it again and again would only add blank lines.
        int lineStart = lineStarts.Last(start => start <= index);
        if (Text[index] == '\n' || Text.AsSpan(lineStart..index).IsWhiteSpace()) return Outcome.NextLine;

        InsertBreak(index);
        lineStarts = layOut(text.ToString());
        return Outcome.SameLine;
    }
}
