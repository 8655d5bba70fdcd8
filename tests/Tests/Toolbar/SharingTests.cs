/*
 * Saves pictures and e-mail drafts from the running program and reads the written files back to
 * check them. It opens its own offscreen session instead of calling StartOn, so that there are
 * real pixels to look at. Share presses a button and lets frames run until the capture is done,
 * and only then are files read. The e-mail tests first register a LinkedMode, whose parameter ends
 * up in the link.
 */
using MimeKit;

namespace Tests.Toolbar;

/// <summary>With real pictures.</summary>
public sealed class SharingTests : BarTest
{
    private readonly Session session;

    public SharingTests()
    {
        // The tests look at single pixels, so their coordinates depend on this size.
        session = new Session("Test", new StartOptions { Size = (640, 400), Device = "IPAD", DataFolder = Scratch }, offscreen: true);
        Host.Desktop = Desktop;
        Graphics.FixedQuality = DrawQuality.Draft;
        Start();
        Seconds(0.5f);
    }

    private string[] Pictures => Directory.Exists(Desktop.PicturesFolder) ? Directory.GetFiles(Desktop.PicturesFolder) : [];

    public override void Dispose()
    {
        // The variable belongs to the whole process and would otherwise put the site into the
        // links of later tests.
        Environment.SetEnvironmentVariable(EmailData.ShareSiteSetting, null);
        session.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ASavedPictureHasTheStrokeAndNoBarAndReplacesNothing()
    {
        Use("bar_notes", "draw");
        LineDrawer.Required.Draw(new(500, 300));
        LineDrawer.Required.Draw(new(560, 300));
        Share("save_picture");
        Share("save_picture");

        Assert.Equal(2, Pictures.Length);
        var picture = Picture.Decode(File.ReadAllBytes(Pictures[0]))!;
        // The stroke runs from x = 500 to 560 at y = 300 counted from the bottom. Picture rows
        // count from the top, so it lies in row 400 - 300 = 100, and 530 is its middle.
        Assert.Equal(ColorManager.GetColor("note_ink").ToBytes(), picture[530, 100].ToBytes());
        // Row 385 is 15 pixels above the lower edge, where a captured bar would show.
        Assert.All(Enumerable.Range(0, 200), x => Assert.Equal(Color.White, picture[x, 385]));
        Assert.Contains(UiFinder.VisibleTexts(), text => text.StartsWith("Picture saved " + Desktop.PicturesFolder));
        Assert.True(Shows("draw"));
    }

    [Fact]
    public void AFolderThatCannotBeWrittenGivesAnAlertAndTheBarsBack()
    {
        // A file under the folder's own name keeps the folder from being created.
        File.WriteAllText(Desktop.PicturesFolder, "a file is in the way");
        Share("save_picture");
        Assert.True(Shows("The picture could not be saved"));
        Assert.DoesNotContain(UiFinder.VisibleTexts(), text => text.StartsWith("Picture saved"));
        Use("ok", "systems");
        Assert.True(Tray.IsOpen());
    }

    [Theory]
    [InlineData(null, ModeTraits.None, "<a href='qxpath://UWvYU0UWdYU&#39;'>")]
    [InlineData("https://example.org/", ModeTraits.None, "<a href='https://example.org/share/?p=qxpath&amp;t=UWvYU0UWdYU%27'>")]
    [InlineData(null, ModeTraits.ShowsHealthData, null)]
    public void TheDraftCarriesPictureAndLink(string? site, ModeTraits traits, string? anchor)
    {
        Environment.SetEnvironmentVariable(EmailData.ShareSiteSetting, site);
        Email(traits);

        using var message = MimeMessage.Load(Assert.Single(Desktop.Opened).LocalPath);
        Assert.Equal(("Veltis", "1"), (message.Subject, message.Headers["X-Unsent"]));
        // Content that shows health data must send the picture without a link.
        if (anchor == null) Assert.DoesNotContain("qxpath", message.HtmlBody);
        else Assert.Contains(anchor, message.HtmlBody);

        using var bytes = new MemoryStream();
        ((MimePart)Assert.Single(message.Attachments)).Content!.DecodeTo(bytes);
        Assert.Equal(448, Picture.Decode(bytes.ToArray())!.Width);
    }

    [Fact]
    public void WithoutAMailProgramTheUserLearnsWhereTheDraftIs()
    {
        Desktop.OpensFiles = false;
        Email(ModeTraits.None);
        Assert.Contains(UiFinder.VisibleTexts(), text => text.Contains(EmailData.DraftName));
    }

    private static void Email(ModeTraits traits)
    {
        ContentModes.Register(new SceneObject("Linked").Add(new LinkedMode(traits)));
        Frames(2);
        Use("share");
        Share("email");
    }

    private static void Share(string button)
    {
        Click(button);
        while (EmailAndScreenshotFunctions.Required.IsBusy) Frames();
        Seconds(0.8f);
    }

    private sealed class LinkedMode(ModeTraits traits) : Component, ILinkedMode
    {
        public bool IsOn => true;
        public ModeRank Rank => ModeRank.Story;
        public ModeTraits Traits => traits;

        public void Leave(bool replay) { }

        /// <summary>
        /// The apostrophe tests the escaping: it must arrive as &amp;#39; in the plain link and as
        /// %27 in the query of the site's address.
        /// </summary>
        public void Describe(LinkParameters link) => link.Add("d", "'");
    }
}
