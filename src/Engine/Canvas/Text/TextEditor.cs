using System.Globalization;

namespace Engine.Canvas.Text;

/// <summary>What the user may type into a field.</summary>
public enum InputContentType { Standard, Integer, Email }

/// <summary>The text of an input field with its caret and selection. It knows nothing of keys or of drawing.</summary>
public sealed class TextEditor
{
    private const string EmailSymbols = "@.!#$%&'*+-/=?^_`{|}~";

    private readonly Stack<(string Text, int Caret)> undone = [];
    private readonly Stack<(string Text, int Caret)> done = [];
    private bool continuesWord;

    public string Text { get; private set; } = "";
    public int Caret { get; private set; }

    /// <summary>The end of the selection that stays while the caret moves.</summary>
    public int Anchor { get; private set; }

    public InputContentType ContentType { get; set; }
    public bool IsMultiLine { get; set; }

    /// <summary>The most characters the text may have; 0 for no limit.</summary>
    public int CharacterLimit { get; set; }

    public int SelectionStart => Math.Min(Caret, Anchor);
    public int SelectionEnd => Math.Max(Caret, Anchor);
    public bool HasSelection => Caret != Anchor;
    public string Selection => Text[SelectionStart..SelectionEnd];

    /// <summary>Replaces the text as far as the field's rules allow, and forgets what could be undone.</summary>
    public void Load(string text)
    {
        if (text == Text) return;
        Text = Accepted(text, before: "", after: "");
        MoveTo(Text.Length);
        done.Clear();
        undone.Clear();
    }

    public void MoveTo(int place, bool extend = false)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (!extend)
            Anchor = Caret;
        continuesWord = false;
    }

    public void Select(int anchor, int caret)
    {
        MoveTo(anchor);
        MoveTo(caret, extend: true);
    }

    public void SelectWordAt(int place)
    {
        if (Text.Length == 0) return;
        place = Math.Min(place, Text.Length - 1);
        var kind = KindOf(Text[place]);
        Select(Skip(place, -1, kind), Skip(place, 1, kind));
    }

    public void SelectParagraphAt(int place) =>
        Select(Text.AsSpan(0, place).LastIndexOf('\n') + 1, (Text + "\n").IndexOf('\n', place));

    /// <summary>Puts typed or pasted text in place of the selection. Input that is refused whole changes nothing.</summary>
    public void Insert(string input)
    {
        string accepted = Accepted(input, Text[..SelectionStart], Text[SelectionEnd..]);
        if (accepted.Length > 0)
            ReplaceSelection(accepted);
    }

    /// <summary>Deletes the selection, or without one the text between the caret and a place.</summary>
    public void DeleteTo(int place)
    {
        if (!HasSelection)
            MoveTo(place, extend: true);
        if (HasSelection)
            ReplaceSelection("");
    }

    public void Undo() => Restore(done, undone);

    public void Redo() => Restore(undone, done);

    /// <summary>The place one character, as the user sees characters, or one word before (-1) or after (1) the caret.</summary>
    public int PlaceBeside(int direction, bool byWord)
    {
        if (byWord)
        {
            int place = Skip(Caret, direction, CharacterKind.Space);
            int next = direction < 0 ? place - 1 : place;
            return next < 0 || next >= Text.Length ? place : Skip(place, direction, KindOf(Text[next]));
        }

        return direction < 0
            ? StringInfo.ParseCombiningCharacters(Text).LastOrDefault(start => start < Caret)
            : Caret + StringInfo.GetNextTextElementLength(Text, Caret);
    }

    private void ReplaceSelection(string replacement)
    {
        // A word typed letter by letter is undone as one.
        bool isLetter = replacement.Length == 1 && char.IsLetterOrDigit(replacement[0]);
        if (!isLetter || !continuesWord)
            done.Push((Text, SelectionEnd));
        undone.Clear();

        int start = SelectionStart;
        Text = string.Concat(Text.AsSpan(0, start), replacement, Text.AsSpan(SelectionEnd));
        MoveTo(start + replacement.Length);
        continuesWord = isLetter;
    }

    private void Restore(Stack<(string Text, int Caret)> from, Stack<(string Text, int Caret)> to)
    {
        if (!from.TryPop(out var state)) return;
        to.Push((Text, Caret));
        Text = state.Text;
        MoveTo(state.Caret);
    }

    private string Accepted(string input, string before, string after)
    {
        var accepted = new System.Text.StringBuilder();
        int room = CharacterLimit > 0 ? CharacterLimit - before.Length - after.Length : int.MaxValue;
        bool hasAtSign = before.Contains('@') || after.Contains('@');
        var characters = StringInfo.GetTextElementEnumerator(input.ReplaceLineEndings(IsMultiLine ? "\n" : " ").Replace('\t', ' '));
        while (characters.MoveNext())
        {
            string character = characters.GetTextElement();
            if (ContentType != InputContentType.Standard)
                character = Narrowed(character);
            if (!Allows(character, isFirst: before.Length + accepted.Length == 0, after, hasAtSign)) continue;
            if (accepted.Length + character.Length > room) break;
            accepted.Append(character);
            hasAtSign |= character == "@";
        }
        return accepted.ToString();
    }

    private bool Allows(string character, bool isFirst, string after, bool hasAtSign) => ContentType switch
    {
        InputContentType.Integer => !after.StartsWith('-') && character is [var c] && (char.IsAsciiDigit(c) || (c == '-' && isFirst)),
        InputContentType.Email =>
            char.IsLetterOrDigit(character[0]) || (EmailSymbols.Contains(character) && !(character == "@" && hasAtSign)),
        _ => character == "\n" || !char.IsControl(character[0]),
    };

    /// <summary>Japanese and Chinese keyboards type full-width digits and letters, which numbers and addresses do not have.</summary>
    private static string Narrowed(string character) =>
        character is [>= '！' and <= '～' and var wide] ? ((char)(wide - '！' + '!')).ToString() : character;

    private enum CharacterKind { Space, Mark, Letter, Hiragana, Katakana, Ideograph }

    private static CharacterKind KindOf(char c) => c switch
    {
        _ when char.IsWhiteSpace(c) => CharacterKind.Space,
        _ when char.IsPunctuation(c) || char.IsSymbol(c) => CharacterKind.Mark,
        >= '\u3040' and <= '\u309F' => CharacterKind.Hiragana,
        >= '\u30A0' and <= '\u30FF' => CharacterKind.Katakana,
        _ => LineBreaker.IsEastAsian(c) ? CharacterKind.Ideograph : CharacterKind.Letter,
    };

    private int Skip(int place, int direction, CharacterKind kind)
    {
        while (direction < 0 ? place > 0 && KindOf(Text[place - 1]) == kind : place < Text.Length && KindOf(Text[place]) == kind)
            place += direction;
        return place;
    }
}
