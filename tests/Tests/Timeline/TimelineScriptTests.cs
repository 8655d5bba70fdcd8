/*
 * Covers TimelineScript, the parsed form of a view script, with the number format and the packing
 * for links. Parse and ToString must give back the same text, while TryParse refuses what is not
 * wholly a script or is too long to play. Refusals are reported by return value: false from
 * TryParse, null from decode.
 */
namespace Tests.Timeline;

public sealed class TimelineScriptTests : WorldTest
{
    /// <summary>
    /// Holds forms that careless rewriting would change: 60.0 with its zero, the long command name
    /// rotate, a command named wave and an id with a suffix.
    /// </summary>
    private const string Sample =
        "{0|1|c|0|-1.5|0|30|-10|60.0}{0||rotate|0|90|268}{0||a|1|2|3|4|5|6|7}{0||e|~020329_001}{2||wave}{0||deselect|component}";

    [Theory]
    [InlineData("")]
    [InlineData(Sample)]
    public void AScriptIsWrittenAsItWasRead(string text) => Assert.Equal(text, TimelineScript.Parse(text).ToString());

    [Fact]
    public void ShorteningTouchesWholeCommandsOnly() =>
        Assert.Equal("{0||s|rotate}{0||deselect|~1}", TimelineScript.Parse("{0||select|rotate}{0||deselect|~1}}").Shortened().ToString());

    /// <summary>
    /// A camera action needs its length and six numbers, and an action a takes seven, not eight.
    /// Blanks or line breaks between actions are refused, as are numbers that are not finite, have
    /// an exponent or a thousands separator, or are far too large.
    /// </summary>
    [Theory]
    [InlineData("{0||e|~000755")]
    [InlineData("{0||e|~000755} ")]
    [InlineData("{0||e|~000755}\n{0||s|~000923}")]
    [InlineData("{0||e|~000{0||s|~000923}")]
    [InlineData("{0|}")]
    [InlineData("{||e|~000755}")]
    [InlineData("{0||e}")]
    [InlineData("{0||c|0|0|0|0|0|57}")]
    [InlineData("{0|1|c|0|0|0|0|0}")]
    [InlineData("{0||a|1|2|3|4|5|6|7|8}")]
    [InlineData("{0||r|NaN|0|0}")]
    [InlineData("{0||r|Infinity|0|0}")]
    [InlineData("{0||r|1e9|0|0}")]
    [InlineData("{0||r|1,000|0|0}")]
    [InlineData("{0||r|99999999999999999999999999999999999999|0|0}")]
    public void WhatIsNotAScriptIsRefusedWithOneError(string text)
    {
        Assert.False(TimelineScript.TryParse(text, out _));
        Assert.Single(Complaints);
    }

    /// <summary>
    /// N becomes the running number, so each action has a target or text of its own. The limit
    /// depends on the kind of action: 10,000 plain e actions pass, but 5,000 hiding ones do not.
    /// </summary>
    [Theory]
    [InlineData("{N||disableRender|~N}", 100, true)]
    [InlineData("{N||disableRender|~N}", 5_000, false)]
    [InlineData("{0||e|~N}", 10_000, true)]
    [InlineData("{0||e|~N}", 50_000, false)]
    [InlineData("{0|N|e|Spelt N~000755}", 1_000, false)]
    public void AScriptLongEnoughToStallTheProgramIsRefused(string action, int times, bool isRead) => Assert.Equal(
        isRead, TimelineScript.TryParse(string.Concat(Enumerable.Range(0, times).Select(n => action.Replace("N", $"{n}"))), out _));

    /// <summary>
    /// A small negative value becomes 0 without a sign, and zeros at the end are dropped. 0.0625
    /// lies exactly between two results and goes to the even one, 0.062.
    /// </summary>
    [Theory]
    [InlineData(-0.0004f, "0")]
    [InlineData(0.0625f, "0.062")]
    [InlineData(-359.9996f, "-360")]
    [InlineData(1234.5678f, "1234.568")]
    public void CameraNumbersHaveThreeDecimals(float value, string text) =>
        Assert.Equal(text, ScriptNumber.Write(ScriptNumber.Round(value)));

    [Fact]
    public void APackedScriptIsShortPlainAndComesBack()
    {
        string script = Sample + string.Concat(Enumerable.Range(400000, 300).Select(id => $"{{0||e|~{id}}}"));
        string packed = TimelineLinkFunctions.encode(script);
        // Lower-case letters and digits can stand in a link without being escaped.
        Assert.Matches("^[a-z0-9]+$", packed);
        Assert.InRange(packed.Length, 1, script.Length / 3);
        Assert.Equal(script, TimelineLinkFunctions.decode(packed));
    }

    [Fact]
    public void ALinkThatWasCutDamagedOrBlownUpGivesNoScript()
    {
        string packed = TimelineLinkFunctions.encode(Sample);
        Assert.Null(TimelineLinkFunctions.decode(packed[..^5]));
        Assert.Null(TimelineLinkFunctions.decode(packed + "%"));
        Assert.Null(TimelineLinkFunctions.decode(""));
        // Millions of equal characters pack into a short text, so it is the size after unpacking
        // that has to make decode give up.
        Assert.Null(TimelineLinkFunctions.decode(TimelineLinkFunctions.encode(new string('}', 5_000_000))));
    }
}
