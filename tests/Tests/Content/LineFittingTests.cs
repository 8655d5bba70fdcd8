/*
 * Checks where line breaks are put in Japanese and Chinese text, and that fitting loses no
 * character. Fit stands in for the real layout with one in which each character takes one cell,
 * hands it to the fitter of the language and counts how often it is called. The last test goes
 * through the localization manager and a real label instead.
 */
using System.Text.RegularExpressions;

namespace Tests.Content;

public class LineFittingTests : WorldTest
{
    [Theory]
    [InlineData("ja", 4, "これは骨。", "これは/骨。")]
    [InlineData("ja", 6, "大腿骨は、「長い」骨", "大腿骨は、/「長い」骨")]
    [InlineData("ja", 6, "特発性大腿骨頭壊死症候群", "特発性大腿骨頭壊死症候群")]
    [InlineData("ja", 4, "骨、これは", "骨、/これは")]
    [InlineData("ja", 5, "骨のカルシウム", "骨の/カルシウム")]
    [InlineData("ja", 5, "これは上腕の骨", "これは/上腕の骨")]
    [InlineData("ja", 4, "突起（短頭）", "突起/（短頭）")]
    [InlineData("ja", 5, " これ 「骨」", "これ/「骨」")]
    [InlineData("ja", 9, "A Bの骨", "A\u00A0Bの骨")]
    [InlineData("ja", 4, "骨/・腱/これは骨。", "骨/・腱/これは/骨。")]
    [InlineData("ja", 4, "<size=18>これは骨。</size>", "<size=18>これは/骨。</size>")]
    [InlineData("ja", 4, "<i>これは</i><b>骨</b>。", "<i>これは</i>/<b>骨</b>。")]
    [InlineData("ja", 10, "Musculus biceps brachiiは筋肉。", "Musculus/biceps/brachiiは/筋肉。")]
    [InlineData("ja", 10, "骨は「Os coxae dextrum」", "骨は/「Os\u00A0coxae/dextrum」")]
    [InlineData("zh", 4, "人体有206块骨头", "人体有/206块骨头")]
    [InlineData("zh", 5, "心率为60-100次", "心率为/60-100次")]
    [InlineData("zh", 4, "这是___骨", "这是/___骨")]
    [InlineData("zh", 4, "这是股骨。", "这是股/骨。")]
    [InlineData("zh", 4, "这是骨（长）", "这是/骨（长）")]
    [InlineData("zh", 5, "这是骨（长）骨", "这是骨/（长）骨")]
    [InlineData("zh", 4, "骨/。这是股骨。", "骨/。这是股骨。")]
    [InlineData("zh", 2, "骨/（（骨", "骨/（（骨")]
    public void BreaksGoWhereTheLanguageAllows(string language, int cellsPerLine, string text, string expected)
    {
        // A slash in the test data stands for a line break, except after "<", where it belongs to
        // a closing tag. The way back needs no such care, as only the line breaks are replaced.
        Assert.Equal(expected, Fit(language, cellsPerLine, Regex.Replace(text, "(?<!<)/", "\n"), out int layouts).Replace('\n', '/'));
        Assert.InRange(layouts, 1, 50);
    }

    [Theory]
    [InlineData("ja")]
    [InlineData("zh")]
    public void NoTextLosesCharactersOrGainsBlankLines(string language)
    {
        string[] pieces = ["骨", "大腿", "の", "っ", "カ", "ー", "。", "・", "「", "」", "（", "A", "b", "12", "-", "_", " ", "骨\n骨", "𠮷", "<b>骨</b>"];
        // The fixed seed gives the same texts on each run, so a failure can be repeated.
        var random = new Random(1);
        // White space is left out of the comparison because fitting may add breaks and turn spaces
        // into unbreakable ones.
        static string Ink(string text) => string.Concat(text.Where(character => !char.IsWhiteSpace(character)));
        for (int round = 0; round < 3000; round++)
        {
            string text = string.Concat(random.GetItems(pieces, random.Next(1, 25)));

            string fitted = Fit(language, random.Next(2, 12), text, out int layouts);

            Assert.Equal(Ink(text), Ink(fitted));
            Assert.DoesNotMatch(@"^\s*\n|\n\s*\n|\uD842\n", RichText.Strip(fitted));
            Assert.InRange(layouts, 1, 50);
        }
    }

    [Theory]
    [InlineData("ja", "これは骨。", "これは\n骨。", 2)]
    [InlineData("zh-Hans", "这是股骨。", "这是股\n骨。", 2)]
    [InlineData("fr", "« Os » ?", "«\u00A0Os\u00A0»\u00A0?", 1)]
    [InlineData("de", "« Os » ?", "« Os » ?", 1)]
    [InlineData("ja", "", "", 0)]
    public void ALabelsTextIsFittedAndMeasuredInUnits(string language, string text, string expected, int lines)
    {
        Desktop.Language = language;
        var manager = new SceneObject("Language").Add<LocalizationManager>();
        // At size 20 a width of 85 holds four full characters. Each line counts 26 units in
        // height, whatever the canvas scale of 2.
        var label = new SceneObject("Canvas").Add(new UiCanvas { ScaleFactor = 2 }).AddLabel("Label", "", 20, Color.Black).Wide(85);

        Assert.Equal(new(expected, lines * 26), manager.ModifyTextBasedOnCurrentLanguage(text, label));
    }

    private static string Fit(string language, int cellsPerLine, string text, out int layouts)
    {
        // A local function cannot capture an out parameter, so the calls are counted in a local
        // and handed over after the fit.
        int count = 0;
        // Returns where each line starts in the text without tags. With four cells "これは骨。" gives 0
        // and 4, which would leave the full stop alone on the second line, so the fitter must
        // break earlier.
        int[] LayOut(string markup)
        {
            count++;
            string plain = RichText.Strip(markup);
            List<int> starts = [0];
            for (int i = 0; i < plain.Length; i++)
            {
                // The second half of a surrogate pair never starts a line, even if the line then
                // runs one over.
                if (plain[i] == '\n') starts.Add(i + 1);
                else if (i - starts[^1] >= cellsPerLine && !char.IsLowSurrogate(plain[i])) starts.Add(i);
            }
            return [.. starts];
        }

        LineFitter fitter = language == "ja" ? new JapaneseLineFitter(new(text), LayOut) : new ChineseLineFitter(new(text), LayOut);
        string fitted = fitter.Fit();
        layouts = count;
        return fitted;
    }
}
