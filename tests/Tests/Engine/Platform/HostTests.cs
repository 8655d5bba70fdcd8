/*
 * Checks which addresses, start options and mouse clicks the host lets through, and the report
 * that is written when the program fails.
 */
namespace Tests.Engine.Platform;

public class HostTests : WorldTest
{
    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("HTTP://example.org", true)]
    [InlineData("mailto:someone@example.org", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("/usr/bin/xterm", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("example.org", false)]
    [InlineData("", false)]
    public void OnlyWebAndMailAddressesAreOpened(string address, bool opens)
    {
        Assert.Equal(opens, Host.OpenAddress(address));
        // The count shows that a refused address did not reach the desktop, whatever OpenAddress
        // returned.
        Assert.Equal(opens ? 1 : 0, Desktop.Opened.Count);
    }

    [Theory]
    [InlineData("--size")]
    [InlineData("--size 1280")]
    [InlineData("--size 0x800")]
    [InlineData("--dpi NaN")]
    [InlineData("--device WATCH")]
    public void ASenselessStartOptionIsRefused(string line) => Assert.Throws<FormatException>(() => StartOptions.Parse(line.Split(' ')));

    // At which the button went down and up again, over and over.
    [Theory]
    [InlineData("7 8 7 8", "7 8")]
    [InlineData("7 7 7 7 68 68 68 68", "7 7 68 68")]
    [InlineData("7 67 147 207", "7 67 147 207")]
    public void AClickThatIsReportedTwiceCountsOnce(string reported, string counted)
    {
        // One instance sees the whole sequence, since it must remember earlier reports. Even
        // positions are presses and odd ones releases: in 7 7 7 7 the second pair repeats the
        // first and is dropped, while 68 starts a new click.
        var twins = new global::Engine.Platform.Sdl.ClickTwins();
        Assert.Equal(counted, string.Join(' ', reported.Split(' ').Where((time, i) => !twins.Contains(1, i % 2 == 0, ulong.Parse(time)))));
    }

    [Fact]
    public void TheLastResortWritesTheLogAndSaysWhere()
    {
        Log.Message("just before");
        string told = Launcher.WriteReport(Scratch, new InvalidOperationException("the cause"));
        string path = Assert.Single(Directory.GetFiles(Scratch));

        Assert.Contains(path, told);
        // The (?s) lets the dot cross line breaks, and the pattern demands the log before the
        // cause.
        Assert.Matches("(?s)just before.*the cause", File.ReadAllText(path));
    }
}
