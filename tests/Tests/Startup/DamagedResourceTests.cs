namespace Tests.Startup;

public class DamagedResourceTests() : ProgramTest(start: false)
{
    [Theory]
    [InlineData("full_body_meshes.bin", true)]
    [InlineData("full_body_tree.tsv", true)]
    [InlineData("lab_table_tree.tsv", false)]
    [InlineData("structures_en.txt", false)]
    public void TheProgramStartsAnywayAndSaysWhenItHasNoBody(string damaged, bool hasNoBody)
    {
        string shipped = Path.Combine(ProjectRoot, "build", "resources");
        foreach (string file in Directory.EnumerateFiles(shipped, "*", SearchOption.AllDirectories).Where(IsReadAtStart))
        {
            string copy = Path.Combine(Scratch, Path.GetRelativePath(shipped, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            if (Path.GetFileName(file) == damaged) File.WriteAllText(copy, "Not what\nwas shipped");
            else if (OperatingSystem.IsWindows()) File.Copy(file, copy);
            else File.CreateSymbolicLink(copy, file);
        }
        Resources.Open(Scratch);

        Start();
        Seconds(0.6f);

        Assert.Contains(Complaints, line =>
            line.Contains(Path.GetFileNameWithoutExtension(damaged) + "\" is damaged") || line.Contains(damaged + " cannot be read"));
        Assert.Equal(hasNoBody, UiFinder.VisibleTexts().Contains("The body could not be loaded"));
    }

    private static bool IsReadAtStart(string file) => Path.GetFileName(Path.GetDirectoryName(file)) is not ("definitions" or "nih" or "pronunciations");
}
