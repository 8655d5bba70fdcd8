using Authoring;

namespace Tests.Authoring;

public class ContentBuildTests : WorldTest
{
    [Fact]
    public void AStepRunsAgainOnlyWhenItMustAndLeavesNoStaleFile()
    {
        string Source(string name) => Path.Combine(Scratch, "content", "notes", name);
        string Shipped(string name) => Path.Combine(Scratch, "build", "resources", "shipped", name);
        var build = new ContentBuild(Path.Combine(Scratch, "content"), Path.Combine(Scratch, "build"));
        SafeFile.Write(Source("a.txt"), "one");
        SafeFile.Write(Source("b.txt"), "two");
        Assert.True(build.Run(new Notes()));
        Assert.False(build.Run(new Notes()));

        File.Delete(Shipped("a.txt"));
        Assert.True(build.Run(new Notes()));

        SafeFile.Write(Source("a.txt"), "uno");
        File.Delete(Source("b.txt"));
        Assert.True(build.Run(new Notes()));
        Assert.Equal("uno", File.ReadAllText(Shipped("a.txt")));
        Assert.False(File.Exists(Shipped("b.txt")));
    }

    private sealed class Notes() : CopyStep("notes", "shipped");
}
