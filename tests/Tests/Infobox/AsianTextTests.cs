/*
 * Lays out the distinct paragraphs of all definitions in Japanese and Chinese at two widths and
 * collects the line breaks that fall in a forbidden place.
 */
namespace Tests.Infobox;

public class AsianTextTests : InfoBoxTest
{
    private const string NeverFirst = "、。，）」：；", NeverLast = "（「";

    [Theory]
    [InlineData("ja", 400)]
    [InlineData("ja", 592)]
    [InlineData("zh-Hans", 400)]
    [InlineData("zh-Hans", 592)]
    public void NoDefinitionBreaksBesideAMarkOrInsideALatinWord(string language, float width)
    {
        Speak(language);
        var settings = Area.definitionText.SettingsFor(width);
        var paragraphs = StructureManager.structureList.Keys.SelectMany(id => (Texts.readDefinition(id) ?? "").Split('\n')).Distinct().ToList();

        // The first line has no break before it and is skipped. Newlines are trimmed before
        // looking for an opening bracket, but not for the Latin test, where a newline rightly
        // separates two words.
        var faulty =
            from paragraph in paragraphs
            let fitted = Texts.ModifyLanguageEndings(paragraph, settings)
            from line in TextLayout.Of(fitted, settings).Lines.Skip(1)
            let before = fitted[..line.Start].TrimEnd('\n')[^1]
            let after = fitted[line.Start]
            where NeverFirst.Contains(after) || NeverLast.Contains(before)
                || (char.IsAsciiLetter(fitted[line.Start - 1]) && char.IsAsciiLetter(after))
            select fitted.Insert(line.Start, "|");

        // Guards against passing because hardly any text was loaded.
        Assert.True(paragraphs.Count > 600);
        Assert.Equal("", string.Join("\n\n", faulty));
    }
}
