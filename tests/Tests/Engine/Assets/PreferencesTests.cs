/*
 * Writes preferences to a file in the scratch folder and opens that file again, as a restart
 * would, to see what survived. Preferences is static, so opening it anew is what separates values
 * from the disk from those still in memory. Complaints counts the warnings raised on the way.
 */
namespace Tests.Engine.Assets;

public class PreferencesTests : WorldTest
{
    private string PathOfFile => Path.Combine(Scratch, "user", "preferences.json");

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SettingsComeBackEvenFromAFileCutInHalf(bool cut)
    {
        Preferences.KeepInMemory("test_mailbox");
        Preferences.Open(PathOfFile);
        Preferences.SetInt("int", -3);
        Preferences.SetFloat("float", 2);
        Preferences.SetString("text", "骨\t\"1\"\n");
        Preferences.SetInt("test_mailbox", 1);
        Preferences.SetInt("deleted", 1);
        Preferences.Delete("deleted");
        Preferences.Flush();
        // With 30 bytes left the file is no longer whole JSON, yet the same values must come back,
        // at the price of one complaint.
        if (cut) File.WriteAllBytes(PathOfFile, File.ReadAllBytes(PathOfFile)[..30]);
        Preferences.Open(PathOfFile);

        Assert.Equal((-3, 2f, "骨\t\"1\"\n"), (Preferences.GetInt("int"), Preferences.GetFloat("float"), Preferences.GetString("text")));
        Assert.False(Preferences.Has("test_mailbox") || Preferences.Has("deleted"));
        // The key holds text that is no number, so the fallback is returned.
        Assert.Equal(7, Preferences.GetInt("text", fallback: 7));
        Assert.Equal(cut ? 1 : 0, Complaints.Length);
    }

    [Fact]
    public void ChangesReachTheDiskWithoutBeingAskedTo()
    {
        Preferences.Open(PathOfFile);
        Preferences.SetInt("theme", 2);
        // There is no Flush here: a little over a second and WriteBehind must bring the value to
        // the disk before it is opened again.
        Seconds(1.1f);
        Preferences.WriteBehind();
        Preferences.Open(PathOfFile);
        Assert.Equal(2, Preferences.GetInt("theme"));
    }

    [Fact]
    public void AFolderThatCannotBeWrittenIsAWarning()
    {
        // A file takes the name of the folder, so the folder cannot be made and the write fails,
        // while the value stays readable in memory.
        File.WriteAllText(Path.Combine(Scratch, "user"), "a file where the folder should be");
        Preferences.Open(PathOfFile);
        Preferences.SetInt("theme", 2);
        Preferences.Flush();

        Assert.Equal(2, Preferences.GetInt("theme"));
        Assert.Single(Complaints);
        Assert.True(Preferences.Trouble != null);
    }

    [Fact]
    public void OnlyWhatDeadWritesHaveLeftBehindIsClearedUp()
    {
        string folder = Directory.CreateDirectory(Path.GetDirectoryName(PathOfFile)!).FullName;
        // Kept are the preferences themselves, a .tmp without the 32 hex digits and a .tmp that
        // belongs to another file.
        string[] kept = ["preferences.json", "preferences.json.mine.tmp", "crash.log.0123456789abcdef0123456789abcdef.tmp"];
        string[] leftovers = ["preferences.json.0123456789abcdef0123456789abcdef.tmp", "preferences.json.bak.0123456789abcdef0123456789abcdef.tmp"];
        foreach (string name in kept.Concat(leftovers)) File.WriteAllText(Path.Combine(folder, name), "{}");
        Preferences.Open(PathOfFile);
        Preferences.ClearUp();
        Assert.Equal(kept.Order(), Directory.GetFiles(folder).Select(file => Path.GetFileName(file)).Order());
    }
}
