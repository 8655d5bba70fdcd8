/*
 * Looks a character up in four lists and combines the hits into flags, from which
 * JapaneseLineFitter decides where a line may be cut.
 */
namespace Veltis.Content;

/// <summary>
/// The flags add up: ッ is Katakana and NotAllowedAtStart, 2 | 4 = 6. Test for None with ==, since
/// HasFlag(None) is true of every value.
/// </summary>
[Flags]
public enum JapaneseCharacterType { None = 0, Hiragana = 1, Katakana = 2, NotAllowedAtStart = 4, NotAllowedAtEnd = 8 }

/// <summary>What the line fitting knows about a character. Kanji and capital letters are of no type.</summary>
public static class JapaneseCharacters
{
    private const string Hiragana = "あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやゆよらりるれ"
        + "ろわゐゑをんゃゅょっゝゞがぎぐげござじずぜぞだぢづでどばびぶべぼぱぴぷぺぽ";

    private const string Katakana = "アイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレ"
        + "ロワヰヱヲンッャュョーヽヾガギグゲゴザジズゼゾダヂヅデドバビブベボパピプペポ";

    private const string NotAllowedAtStart = ")]｝〕〉》」』】〙〗〟’”｠»ヽヾーァィゥェォッャュョヮヵヶぁぃぅぇぉっゃゅょゎゕ"
        + "ゖㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿ々〻‐゠–〜?!‼⁇⁈⁉・、:;,。.%}｡｣､･"
        + "ｧｨｩｪｫｬｭｮｯｰﾞﾟ，．：；？！゛゜ゝゞ）］°′″℃￠％‰"
        + "abcdefghijklmnopqrstuvwxyz0123456789\u00A0";

    private const string NotAllowedAtEnd = "([｛〔〈《「『【〘〖〝‘“｟«$¥{｢（［￥＄￡";

    public static JapaneseCharacterType TypeOf(char character) =>
        (Hiragana.Contains(character) ? JapaneseCharacterType.Hiragana : 0)
        | (Katakana.Contains(character) ? JapaneseCharacterType.Katakana : 0)
        | (NotAllowedAtStart.Contains(character) ? JapaneseCharacterType.NotAllowedAtStart : 0)
        | (NotAllowedAtEnd.Contains(character) ? JapaneseCharacterType.NotAllowedAtEnd : 0);
}
