/*
 * Checks how marked-up text is broken into lines, measured, matched to fonts and painted. Tests
 * lay text out with TextLayout.Of from the size 20 settings in Plain, altered by with expressions,
 * and often compare it with other measured text, so that they do not hang on one font's widths.
 * The last test goes through a canvas, where a label's height drives the column around it.
 */
using SkiaSharp;

namespace Tests.Engine.Canvas.Text;

public class TextLayoutTests : WorldTest
{
    private static readonly TextSettings Plain = new() { Size = 20 };

    /// <summary>
    /// The width is that of another string: 000-00 leaves room for six characters of 000-0000, yet
    /// the break falls after the hyphen. Spaces at a break may hang beyond the width, and at width
    /// 0 a line still takes one whole character, accent included.
    /// </summary>
    [Theory]
    [InlineData("one two three", "one two", "one two |three")]
    [InlineData("one   two", "one", "one   |two")]
    [InlineData("one\n\ntwo\n", "one two", "one\n|\n|two\n|")]
    [InlineData("a one\u00A0two", "one two", "a |one\u00A0two")]
    [InlineData("0000000", "000", "000|000|0")]
    [InlineData("000-0000", "000-00", "000-|0000")]
    [InlineData("000", "", "0|0|0")]
    [InlineData("e\u0301e\u0301😀", "", "e\u0301|e\u0301|😀")]
    [InlineData("a 骨骨骨骨", "a 骨骨", "a 骨骨|骨骨")]
    [InlineData("これは骨。", "これは骨", "これは|骨。")]
    [InlineData("これは「骨」", "これは骨", "これは|「骨」")]
    [InlineData("<color=#FF0000>one</color> <i>two</i>\n<b>a</b>", "one", "<color=#FF0000>one</color> <i>|two</i>\n|<b>a</b>")]
    public void LinesBreakWhereTheyMay(string text, string asWideAs, string expected)
    {
        var layout = TextLayout.Of(text, Plain with { Width = WidthOf(asWideAs) });

        // Skips the first line, which starts at 0, and inserts from the last break backwards, so
        // that a mark does not shift the indexes still to be used. StartIndex counts in the
        // marked-up text, tags included.
        Assert.Equal(expected, layout.Lines.Skip(1).Reverse().Aggregate(text, (marked, line) => marked.Insert(line.StartIndex, "|")));
    }

    /// <summary>
    /// Known tags with a usable value vanish even when unpaired; an unknown tag, a size of 0 or
    /// 99999 and a two-digit colour stay as text.
    /// </summary>
    [Theory]
    [InlineData("<b>a</b><size=12.5>b</size><color=#11223344>c</color>", "abc")]
    [InlineData("</b>a<i>b", "ab")]
    [InlineData("1 < 2 > 0 <u>x</u> <", "1 < 2 > 0 <u>x</u> <")]
    [InlineData("<size=0><size=99999><size=><color=#12>", "<size=0><size=99999><size=><color=#12>")]
    public void OnlyWellFormedTagsVanish(string markup, string shown) => Assert.Equal(shown, RichText.Strip(markup));

    [Fact]
    public void EscapedTextShowsAsTyped()
    {
        const string Typed = "<size=900>a</b><nop><<b>";

        Assert.Equal(Typed, RichText.Strip($"<b>{RichText.Escape(Typed)}</b>"));
    }

    [Fact]
    public void TagsChangeWidthAndHeight()
    {
        Assert.True(WidthOf("<b>Femur</b>") > WidthOf("Femur"));
        Assert.Equal(2 * WidthOf("Femur"), WidthOf("<size=40>Femur</size>"), 0.01);
        // A line is as high as its largest size, so the first counts twice the plain height and
        // the second once.
        Assert.Equal(3 * HeightOf("a"), HeightOf("a <size=40>b</size>\nc"), 0.01);
        // Line spacing stretches just one of the two lines: 1.5 + 1 = 2.5.
        Assert.Equal(2.5 * HeightOf("a"), TextLayout.Of("a\nb", Plain with { LineSpacing = 1.5f }).Height, 0.01);
    }

    [Fact]
    public void PairsAreKerned() => Assert.True(WidthOf("AV") < WidthOf("A") + WidthOf("V") - 0.1f);

    /// <summary>
    /// With the Latin script the text itself decides: kana beside the ideograph select the Japanese
    /// form, an ideograph alone the Chinese one.
    /// </summary>
    [Theory]
    [InlineData(FontScript.Japanese, "骨", "JP")]
    [InlineData(FontScript.Chinese, "骨", "SC")]
    [InlineData(FontScript.Latin, "骨", "SC")]
    [InlineData(FontScript.Latin, "骨です", "JP")]
    public void IdeographsTakeTheFormsOfTheirLanguage(FontScript script, string text, string region)
    {
        if (!OperatingSystem.IsLinux()) return;

        Assert.Equal("Noto Sans CJK " + region, TextLayout.Of(text, Plain with { Font = new(script) }).Shaped.Cells[0].Face!.Family);
    }

    [Fact]
    public void EveryFontFindsRareSigns()
    {
        foreach (var font in new[] { Font.Regular, Font.Bold, Font.Italic, Font.Japanese, Font.Chinese })
            Assert.All(TextLayout.Of("°′‰βœß→℃", Plain with { Font = font }).Shaped.Cells, cell => Assert.NotEqual(0, cell.Glyphs[0].Id));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void AnEllipsisEndsWhatDoesNotFit(bool wrap, int lines)
    {
        var box = Plain with { Width = 100, Height = 60, Wrap = wrap, Overflow = TextOverflow.Ellipsis };
        var layout = TextLayout.Of("The longest and strongest bone of the body", box);

        Assert.Equal(lines, layout.Lines.Count);
        Assert.True(layout.Lines[^1].HasEllipsis);
        Assert.InRange(layout.Width, 60, 100);
        Assert.False(layout.Fits);
        Assert.True(TextLayout.Of("Femur", box).Fits);
    }

    [Fact]
    public void BestFitTakesTheLargestSizeThatKeepsWordsWhole()
    {
        // The width is measured at size 20, half the size asked for, so 20 is the largest at which
        // the long word stays whole, with the second word on the next line. At width 5 nothing
        // fits and MinSize ends the search.
        var box = Plain with { Size = 40, MinSize = 10, Width = WidthOf("Oberschenkel") + 1, Height = 500 };

        Assert.Equal(20, TextLayout.Of("Oberschenkel links", box).FontSize);
        Assert.Equal(40, TextLayout.Of("Arm", box).FontSize);
        Assert.Equal(10, TextLayout.Of("Oberschenkel", box with { Width = 5 }).FontSize);
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, 0, 0)]
    [InlineData(TextAnchor.MiddleRight, 2, 1)]
    [InlineData(TextAnchor.LowerCenter, 1, 2)]
    public void InkStandsAtTheAnchorInItsTaggedColour(TextAnchor anchor, int column, int row)
    {
        using var bitmap = new SKBitmap(300, 300);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();

        TextPainter.Paint(canvas, TextLayout.Of("<color=#FF0000>H</color>", Plain with { Anchor = anchor }), new(150), 2, SKColors.Blue);

        // At scale 2 the box of 150 fills all 300 pixels, so dividing by 100 gives the third in
        // which the ink stands. Partly transparent pixels are left out, because they are smoothed
        // edges.
        var inked = bitmap.Pixels.Index().Where(pixel => pixel.Item.Alpha == 255).ToList();
        Assert.NotEmpty(inked);
        Assert.All(inked, pixel => Assert.Equal((column, row, SKColors.Red), (pixel.Index % 300 / 100, pixel.Index / 300 / 100, pixel.Item)));
    }

    [Fact]
    public void AColumnFollowsItsLabelsText()
    {
        var column = new SceneObject("Canvas").Add<UiCanvas>().AddChild("Column").Set(rect => rect.Width = 120).Column().FitHeight();
        var label = column.AddLabel("Label", "Femur", 20, Color.Black);
        Frames();
        float oneLine = column.Height;

        label.Text = "The longest bone of the body";
        Frames();

        Assert.Equal(3 * oneLine, column.Height, 1.0);
        Assert.False(label.IsCutOff);
        // A fixed height of one line leaves no room for the other two.
        label.Tall(oneLine);
        Frames();
        Assert.True(label.IsCutOff);
    }

    private static float WidthOf(string text) => TextLayout.Of(text, Plain).Width;

    private static float HeightOf(string text) => TextLayout.Of(text, Plain).Height;
}
