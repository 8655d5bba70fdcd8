using System.Diagnostics.CodeAnalysis;

namespace Veltis.Content;

/// <summary>A fitted text and its height in whole UI units.</summary>
public sealed record TextModificationResults(string text = "", float height = 0);

public sealed partial class LocalizationManager
{
    private static readonly string[] FrenchPairs =
        ["« ", " »", " :", " ;", " ?", " !", " #", " %", "{ ", " }", "( ", " )", "[ ", " ]", "< ", " >"];

    /// <summary>Fits a text to the width that a label has now, and measures it. The label itself is not changed.</summary>
    public TextModificationResults ModifyTextBasedOnCurrentLanguage(string? text, Label textElement)
    {
        if (string.IsNullOrEmpty(text)) return new TextModificationResults();

        var settings = textElement.SettingsFor(textElement.Rect.Width);
        string fitted = ModifyLanguageEndings(text, settings);
        return new TextModificationResults(fitted, MathF.Ceiling(TextLayout.Of(fitted, settings).Height));
    }

    [return: NotNullIfNotNull(nameof(text))]
    public string? ModifyLanguageEndings(string? text, TextSettings genSettings) => currentLanguage switch
    {
        _ when string.IsNullOrEmpty(text) => text,
        "fr" => ModifyTextForFrench(text),
        "ja" => ModifyTextForJapanese(text, genSettings),
        "zh-Hans" => ModifyTextForChinese(text, genSettings),
        _ => text,
    };

    public static string ModifyTextForFrench(string text) =>
        FrenchPairs.Aggregate(text, (result, pair) => result.Replace(pair, pair.Replace(' ', '\u00A0')));

    public static string ModifyTextForJapanese(string text, TextSettings genSettings) =>
        new JapaneseLineFitter(new TaggedText(text, genSettings.IsRichText), LineStartsWith(genSettings)).Fit();

    public static string ModifyTextForChinese(string text, TextSettings genSettings) => genSettings.Width == 0 || genSettings.Height == 0
        ? text
        : new ChineseLineFitter(new TaggedText(text, genSettings.IsRichText), LineStartsWith(genSettings)).Fit();

    private static Func<string, int[]> LineStartsWith(TextSettings settings)
    {
        // The fitters need all lines, broken without the layout's own, coarser care for punctuation.
        var plainBreaks = settings with { Overflow = TextOverflow.Spill, KeepsMarksAttached = false };
        return text => [.. TextLayout.Of(text, plainBreaks).Lines.Select(line => line.Start)];
    }
}
