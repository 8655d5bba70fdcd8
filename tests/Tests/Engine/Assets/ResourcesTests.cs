/*
 * Checks how Resources finds shipped files by name and what happens when they are damaged or not
 * there. The constructor runs before each test, writes sound and broken files into a scratch
 * folder and opens that folder last.
 */
using Engine.Audio;

namespace Tests.Engine.Assets;

public class ResourcesTests : WorldTest
{
    public ResourcesTests()
    {
        var picture = new Picture(16, 8) { [3, 1] = Color.FromBytes(10, 200, 30, 128) };
        byte[] png = picture.EncodePng();
        // Lies beside the opened folder, as a target for the names that climb out of it.
        SafeFile.Write(Path.Combine(Scratch, "secret.txt"), "outside");
        Ship("thumbs/heart.quiz.png", png);
        Ship("thumbs/photo.jpg", new Picture(16, 8, [.. Enumerable.Repeat((byte)255, 16 * 8 * 4)]).EncodeJpeg());
        // The three leading bytes are a UTF-8 byte order mark, which must not keep the JSON from
        // being read.
        Ship("texts/Create Tour.txt", [0xEF, 0xBB, 0xBF, .. "{\"a\":\"骨\"}"u8]);
        Ship("bad/picture.png", png[..^30]);
        Ship("bad/list.txt", "{\"a\":[1,"u8.ToArray());
        Ship("bad/sound.ogg", "OggS and nothing more"u8.ToArray());
        Ship("bad/speech.wav", "RIFF....WAVEdata...."u8.ToArray());
        Resources.Open(Path.Combine(Scratch, "shipped"));
    }

    [Fact]
    public void FilesAreFoundWithoutTheirLastExtension()
    {
        Assert.Equal(Color.FromBytes(10, 200, 30, 128), Resources.LoadPicture("thumbs/heart.quiz")![3, 1]);
        Assert.Equal(Color.White, Resources.LoadPicture("thumbs/photo")![5, 5]);
        Assert.Equal("骨", Resources.LoadJson("texts/Create Tour")!["a"].Text);
        // Just the last extension falls away, so heart.quiz.png is known as heart.quiz.
        Assert.Equal(["thumbs/heart.quiz", "thumbs/photo"], Resources.Under("thumbs"));
        Assert.Empty(Complaints);
    }

    /// <summary>
    /// Two names climb out of the folder, one differs in case and one still has its extension.
    /// </summary>
    [Theory]
    [InlineData("../secret")]
    [InlineData("texts/../../secret")]
    [InlineData("texts/create tour")]
    [InlineData("texts/Create Tour.txt")]
    public void ANameThatIsNotInTheIndexReachesNoFile(string path)
    {
        Assert.Null(Resources.LoadText(path));
        Assert.Single(Complaints);
    }

    [Fact]
    public void DamagedFilesAreAWarningEach()
    {
        // A damaged file loads as null and adds one complaint, hence four in the end.
        Assert.Null(Resources.LoadPicture("bad/picture"));
        Assert.Null(Resources.LoadJson("bad/list"));
        Assert.Null(Sound.Load("bad/sound"));
        Assert.Null(Sound.Load("bad/speech"));
        Assert.Equal(4, Complaints.Length);
    }

    private void Ship(string path, byte[] bytes) => SafeFile.Write(Path.Combine(Scratch, "shipped", path), bytes);
}
