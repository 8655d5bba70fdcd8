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
        Assert.Equal(opens ? 1 : 0, Desktop.Opened.Count);
    }

    [Theory]
    [InlineData("--size")]
    [InlineData("--size 1280")]
    [InlineData("--size 0x800")]
    [InlineData("--dpi NaN")]
    [InlineData("--device WATCH")]
    public void ASenselessStartOptionIsRefused(string line) => Assert.Throws<FormatException>(() => StartOptions.Parse(line.Split(' ')));

    // Milliseconds; an odd event is a release.
    [Theory]
    [InlineData("0 0.2 0.5 0.6", "0 0.2")]
    [InlineData("0 0.2 0.5 0.6 1 1.2 1.5 1.6", "0 0.2 1 1.2")]
    [InlineData("0 60 140 200", "0 60 140 200")]
    public void AClickThatIsReportedTwiceCountsOnce(string reported, string counted)
    {
        var twins = new global::Engine.Platform.Sdl.ClickTwins();
        Assert.Equal(counted, string.Join(' ', reported.Split(' ')
            .Where((time, i) => !twins.Contains(1, i % 2 == 0, (ulong)(double.Parse(time) * 1e6) + 1_000_000_000))));
    }

    [Fact]
    public void TheLastResortWritesTheLogAndSaysWhere()
    {
        Log.Message("just before");
        string told = Launcher.WriteReport(Scratch, new InvalidOperationException("the cause"));
        string path = Assert.Single(Directory.GetFiles(Scratch));

        Assert.Contains(path, told);
        Assert.Matches("(?s)just before.*the cause", File.ReadAllText(path));
    }
}
