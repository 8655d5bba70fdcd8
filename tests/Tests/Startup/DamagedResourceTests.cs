using System.IO.Enumeration;

namespace Tests.Startup;

public class DamagedResourceTests() : ProgramTest(start: false)
{
    private const string NoBody = "The body could not be loaded", NotAll = "Some content is missing";

    [Theory]
    [InlineData("full_body_meshes.bin", NoBody)]
    [InlineData("full_body_tree.tsv", NoBody)]
    [InlineData("lab_table_tree.tsv", NotAll)]
    [InlineData("structures_en.txt", NotAll)]
    [InlineData("unit_renal_en.txt", NotAll)]
    public void TheProgramStartsAnywayAndSaysWhatItLacks(string damaged, string said)
    {
        Start(damaged, copy => File.WriteAllText(copy, "Not what\nwas shipped"));

        Assert.Contains(Complaints, line => line.Contains(Path.GetFileNameWithoutExtension(damaged)));
        Assert.Equal([said], UiFinder.VisibleTexts().Intersect([NoBody, NotAll]));
    }

    [Theory]
    [InlineData("unit_renal_en.txt")]
    [InlineData("crossSections_en.txt")]
    [InlineData("close_ups.tsv")]
    public void AFileThatHoldsNothingIsDamagedAndNotEmpty(string damaged)
    {
        Start(damaged, copy => File.WriteAllText(copy, "{}"));
        Assert.Contains(NotAll, UiFinder.VisibleTexts());
    }

    [Fact]
    public void APictureThatIsGoneIsNoticedBeforeAnyoneLooksForIt()
    {
        Start("xs_knee_sagittal_scan.jpg", _ => { });
        Assert.Contains(Complaints, line => line.Contains("1 are missing") && line.Contains("xs_knee_sagittal_scan"));
        Assert.Contains(NotAll, UiFinder.VisibleTexts());
    }

    [Theory]
    [InlineData("uiText_de.txt", "Menu", false)]
    [InlineData("uiText_??.txt", "NULL", true)]
    [InlineData("palette.tsv", "Menü", true)]
    public void WithoutItsTextsOrColoursTheProgramSpeaksEnglishOrGivesUpWithAWord(string lost, string seen, bool givesUp)
    {
        Preferences.SetString("_qx_lang", "de");
        Start(lost, _ => { });
        Assert.Equal(givesUp, Host.Failure != null);
        Assert.Contains(seen, UiFinder.VisibleTexts());
    }

    /// <summary>The program reads a copy of what ships in which some files are damaged; left alone, they are missing.</summary>
    private void Start(string pattern, Action<string> damage)
    {
        string shipped = Path.Combine(ProjectRoot, "build", "resources");
        foreach (string file in Directory.EnumerateFiles(shipped, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(Scratch, Path.GetRelativePath(shipped, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            if (FileSystemName.MatchesSimpleExpression(pattern, Path.GetFileName(file))) damage(copy);
            else if (OperatingSystem.IsWindows()) File.Copy(file, copy);
            else File.CreateSymbolicLink(copy, file);
        }
        Resources.Open(Scratch);

        Start();
        Seconds(0.6f);
    }
}
