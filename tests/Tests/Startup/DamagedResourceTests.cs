/*
 * Starts the program on a copy of its resources in which some files are damaged or missing, and
 * checks that it says so. Copy builds that copy and opens it, and Start runs the program on it
 * after that; tests of a single reader call Copy alone. The constructor is told not to start the
 * program, since the damage has to be in place first. Failures show up in three places: the log of
 * complaints, the visible texts and Host.Failure.
 */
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
        // Looks for both messages at once, so the test fails if the wrong one appears or if both
        // do.
        Assert.Equal([said], UiFinder.VisibleTexts().Intersect([NoBody, NotAll]));
    }

    [Theory]
    [InlineData("unit_renal_en.txt")]
    [InlineData("crossSections_en.txt")]
    [InlineData("close_ups.tsv")]
    public void AFileThatHoldsNothingIsDamagedAndNotEmpty(string damaged)
    {
        // "{}" is valid JSON without any content, so a reader that checks nothing but the syntax
        // would let it pass.
        Start(damaged, copy => File.WriteAllText(copy, "{}"));
        Assert.Contains(NotAll, UiFinder.VisibleTexts());
    }

    [Fact]
    public void ATableThatHasLostItsLastRowsIsNotReadAsIfItWereWhole()
    {
        const string Ecg = "beating_heart_ecg";
        // The heading and the two rows are well formed, so the loss shows in their number alone.
        // The reader must give back nothing rather than the two values.
        Copy($"{Ecg}.tsv", copy => File.WriteAllText(copy, "millivolts\n0\n0.1\n"));
        Assert.Empty(HeartScene.LoadEcg());
        Assert.Contains(Complaints, line => line.Contains(Ecg));
        Assert.False(Resources.AreWhole);
    }

    [Fact]
    public void APictureThatIsGoneIsNoticedBeforeAnyoneLooksForIt()
    {
        // The empty action leaves the picture out of the copy. No scene that uses it is opened, so
        // the complaint has to come from a check at the start.
        Start("xs_knee_sagittal_scan.jpg", _ => { });
        Assert.Contains(Complaints, line => line.Contains("1 are missing") && line.Contains("xs_knee_sagittal_scan"));
        Assert.Contains(NotAll, UiFinder.VisibleTexts());
    }

    /// <summary>
    /// Without the German texts the menu is in English. The pattern with ?? takes the texts of
    /// every two-letter language, so even "Menu" is lost and the start fails. Without the palette
    /// it fails too, though the German texts are still there.
    /// </summary>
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

    /// <summary>It stays in the build's cache, which files it under all that it ought to show.</summary>
    [Theory]
    [InlineData("full_body_near.bin", false)]
    [InlineData("full_body_meshes.bin", false)]
    [InlineData("*.png", true)]
    public void APictureIsDrawnWithoutOtherPicturesButNotWithoutAMesh(string lost, bool isDrawn)
    {
        Copy(lost, _ => { });
        string orders = Path.Combine(Host.UserFolder, "orders.tsv"), picture = Path.Combine(Host.UserFolder, "skull.png");
        // One order under a heading of six columns: scene and sex stay empty, and the size is 64
        // by 64. Doubled braces in the interpolated string come out as single ones.
        File.WriteAllText(orders, "path\tscene\tsex\twidth\theight\tscript\n"
            + $"skull.png\t\t\t64\t64\t{{0|1|c|0.1|2.6|0|0|0|5}}{{0||e|~{Skeleton}}}");

        // Records the exception instead of letting it end the test, so that both outcomes can be
        // compared: with a mesh missing there must be an exception and no picture file.
        Exception? fault = Record.Exception(() => Photographer.Run(orders, Scratch));
        Assert.Equal(isDrawn, fault is null);
        Assert.Equal(isDrawn, File.Exists(picture));
    }

    private void Start(string pattern, Action<string> damage)
    {
        Copy(pattern, damage);
        Start();
        Seconds(0.6f);
    }

    /// <summary>The program reads a copy of what ships in which some files are damaged; left alone, they are missing.</summary>
    private void Copy(string pattern, Action<string> damage)
    {
        string shipped = Path.Combine(ProjectRoot, "build", "resources");
        foreach (string file in Directory.EnumerateFiles(shipped, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(Scratch, Path.GetRelativePath(shipped, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            // The action gets a path where nothing exists yet: writing there makes a damaged file,
            // doing nothing a missing one. The other files are linked to save copying, except on
            // Windows, where they are copied.
            if (FileSystemName.MatchesSimpleExpression(pattern, Path.GetFileName(file))) damage(copy);
            else if (OperatingSystem.IsWindows()) File.Copy(file, copy);
            else File.CreateSymbolicLink(copy, file);
        }
        // Comes after the loop, so that the resources are opened with the damage already in place.
        Resources.Open(Scratch);
    }
}
