using static Veltis.Content.JapaneseCharacters;
using static Veltis.Content.JapaneseCharacterType;

namespace Veltis.Content;

/// <summary>Keeps runs of one script whole, kanji with their endings, and punctuation with the character it belongs to.</summary>
public sealed class JapaneseLineFitter : LineFitter
{
    private const char FirstEastAsian = '\u2E80';

    public JapaneseLineFitter(TaggedText text, Func<string, int[]> layOut) : base(text, layOut)
    {
        for (int space; (space = Text.IndexOf(' ')) >= 0;)
            text.Replace(space, space + 1, "\u00A0");
    }

    protected override Outcome FitLine(int line)
    {
        int end = EndOf(line);
        if (Text[end - 1] == '\n') return Outcome.NextLine;

        if (LastSpaceOfOverlongPhrase(line) is { } space) return CutAt(space);

        int cut = end;
        if (end < Text.Length && Is(Text[end], NotAllowedAtStart))
        {
            cut = BackOver(end, character => Is(character, NotAllowedAtStart)) - 1;
            if (cut <= 0) return Outcome.Finished;
        }

        cut = StartOfWhatBelongsTo(cut, end < Text.Length ? TypeOf(Text[cut]) : null);
        return cut < end ? CutAt(cut) : Outcome.NextLine;
    }

    /// <summary>White space beside an inserted break would show as an indent, so it goes, as does that around the text.</summary>
    protected override void InsertBreak(int index)
    {
        Tagged.Replace(Text.AsSpan(0, index).TrimEnd().Length, Text.Length - Text.AsSpan(index).TrimStart().Length, "\n");
        Tagged.Replace(Text.AsSpan().TrimEnd().Length, Text.Length, "");
        Tagged.Replace(0, Text.Length - Text.AsSpan().TrimStart().Length, "");
    }

    /// <summary>Latin words are held together, but where they are longer than a line it is better to part them than to cut one.</summary>
    private int? LastSpaceOfOverlongPhrase(int line)
    {
        static bool IsLatin(char character) => character < FirstEastAsian && character != '\n';
        int start = StartOf(line), end = EndOf(line);
        if (end == Text.Length || !IsLatin(Text[end])) return null;

        // The phrase may have taken an opening mark, or the character before a small letter, along into its line.
        int phrase = BackOver(end, IsLatin, limit: start), space = Text.LastIndexOf('\u00A0', end);
        return BackOverOpeningMarks(phrase) <= start + 1 && space > phrase ? space : null;
    }

    /// <param name="following">The type of the character that would start the next line; none after the last line.</param>
    private int StartOfWhatBelongsTo(int cut, JapaneseCharacterType? following)
    {
        if (TypeOf(Text[cut - 1]) == None)
        {
            bool continuesWord = following is { } type && (type == None || type.HasFlag(Hiragana));
            return continuesWord ? BackOverOpeningMarks(BackOver(cut, character => TypeOf(character) == None)) : cut;
        }

        cut = BackOverOpeningMarks(cut);
        var sharedKana = cut > 0 ? TypeOf(Text[cut - 1]) & following.GetValueOrDefault() & (Hiragana | Katakana) : None;
        return sharedKana == None ? cut : BackOverOpeningMarks(BackOver(cut, character => Is(character, sharedKana)));
    }

    private int BackOverOpeningMarks(int cut) => BackOver(cut, character => Is(character, NotAllowedAtEnd));

    private static bool Is(char character, JapaneseCharacterType type) => TypeOf(character).HasFlag(type);
}
