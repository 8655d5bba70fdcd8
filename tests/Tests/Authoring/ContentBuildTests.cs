/*
 * Exercises the content build with tiny steps in a scratch folder, checking which steps run, what
 * they ship and what is removed. Sources go under content/notes and results under build/resources.
 * Build makes a new ContentBuild for each call, so the object itself carries nothing from one
 * build to the next. Run answers the names of the steps that ran, in running order, and several
 * tests compare that list to prove that a step was skipped.
 */
using System.Text;
using Authoring;

namespace Tests.Authoring;

public class ContentBuildTests : WorldTest
{
    private readonly Notes notes = new();

    [Fact]
    public void AStepRunsAgainOnlyWhenItMustAndLeavesNoStaleFile()
    {
        Author("a.txt", "one");
        Author("b.txt", "two");
        Assert.Equal(["Notes"], Build(notes));
        Assert.Empty(Build(notes));

        Author("a.txt", "uno");
        File.Delete(Source("b.txt"));
        Assert.Equal(["Notes"], Build(notes));
        Assert.Equal("uno", File.ReadAllText(Shipped("shipped/a.txt")));
        Assert.False(File.Exists(Shipped("shipped/b.txt")));
    }

    [Fact]
    public void WhatABuildLeftThatWasEndedFromOutsideIsRemovedByTheNext()
    {
        Author("a.txt", "one");
        Build(notes);
        // No step ships b.txt, so it stands for the leftover of a killed build. The next build has
        // to remove it even though no step runs.
        SafeFile.Write(Shipped("shipped/b.txt"), "two");
        Assert.Empty(Build(notes));
        Assert.Equal(["a.txt"], Directory.GetFiles(Shipped("shipped")).Select(Path.GetFileName));
    }

    /// <summary>
    /// The three cases are a missing file, one cut from three characters to two, and one of the
    /// same length with other content. The last shows that comparing lengths would not be enough.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("on")]
    [InlineData("eno")]
    public void AShippedFileThatIsGoneCutShortOrChangedIsMadeAgain(string? damaged)
    {
        Author("a.txt", "one");
        Build(notes);
        File.Delete(Shipped("shipped/a.txt"));
        if (damaged != null)
            File.WriteAllText(Shipped("shipped/a.txt"), damaged);

        Build(notes);
        Assert.Equal("one", File.ReadAllText(Shipped("shipped/a.txt")));
    }

    [Fact]
    public void AnEditGoesOnlyAsFarAsItChangesResults()
    {
        // Hands on a single byte, the length of a.txt. "one" and "two" both give 3, so count runs
        // again but stars does not; "three" gives 5 and therefore five stars.
        var count = new Step("count", "Notes", build => build.HandOn("counts/a", [(byte)build.ReadShipped("shipped/a.txt").Length]));
        var stars = new Step("stars", "count", build => build.Write("stars.txt", new string('*', File.ReadAllBytes(build.HandedOn("counts")[0])[0])));
        Author("a.txt", "one");
        // The steps are passed in reverse, so the order of the answer comes from Needs and not
        // from the arguments.
        Assert.Equal(["Notes", "count", "stars"], Build(stars, count, notes));

        Author("a.txt", "two");
        Assert.Equal(["Notes", "count"], Build(stars, count, notes));

        Author("a.txt", "three");
        Assert.Equal(["Notes", "count", "stars"], Build(stars, count, notes));
        Assert.Equal("*****", File.ReadAllText(Shipped("stars.txt")));
        Assert.False(Directory.Exists(Shipped("counts")));
    }

    [Fact]
    public void StepsCannotReadWhatTheyDoNotNeedNorNeedOneAnother()
    {
        Author("a.txt", "one");
        // The step names no step that it needs, so reading a file that Notes shipped must throw,
        // although the file exists.
        Assert.Throws<InvalidOperationException>(() => Build(notes, new Step("peek", "", build => build.ReadShipped("shipped/a.txt"))));
        Assert.Throws<InvalidOperationException>(() => Build(new Step("hen", "egg", _ => { }), new Step("egg", "hen", _ => { })));
    }

    [Fact]
    public void TheFilesOfAStepThatIsGoneOrBrokeOffGoUnlessAnotherShipsThem()
    {
        var old = new Step("old", "", build =>
        {
            build.Write("kept.txt", "old");
            build.Write("dropped.txt", "old");
            throw new FormatException();
        });
        Assert.Throws<FormatException>(() => Build(old));

        Build(new Step("new", "", build => build.Write("kept.txt", "new")));
        // The list holds path and length, here 3 for "new". It is itself the second of the two
        // files counted below, so dropped.txt must be gone.
        Assert.Equal("kept.txt\t3", File.ReadAllText(Shipped("shipped_files.txt")));
        Assert.Equal(2, Directory.GetFiles(Shipped("")).Length);
    }

    [Fact]
    public void ALaterStepHasTheFinishedModel()
    {
        var model = new Step("model", "", build =>
        {
            // toe lies below leg only by way of foot, so the expected "toe thigh" proves that
            // MeshesOf goes down more than one level and leaves out head.
            build.Write("Models/full_body_tree.tsv", "id\tparent\nleg\t\nfoot\tleg\ntoe\tfoot\nthigh\tleg\nhead\t\n");
            build.Write("Models/full_body_meshes.bin", MeshPack.Encode([new("toe", [], []), new("thigh", [], []), new("head", [], [])]));
        });
        var user = new Step("user", "model", build =>
            build.Write("leg.txt", Encoding.UTF8.GetBytes(string.Join(' ', new FinishedModel(build).MeshesOf("leg").Select(mesh => mesh.Name)))));
        Build(user, model);
        Assert.Equal("toe thigh", File.ReadAllText(Shipped("leg.txt")));
    }

    private string Source(string name) => Path.Combine(Scratch, "content", "notes", name);

    private string Shipped(string path) => Path.Combine(Scratch, "build", "resources", path);

    private void Author(string name, string text) => SafeFile.Write(Source(name), text);

    private IReadOnlyList<string> Build(params IBuildStep[] steps) =>
        new ContentBuild(Path.Combine(Scratch, "content"), Path.Combine(Scratch, "build"), steps).Run();

    /// <summary>
    /// Builds report this step as "Notes", like the class, while its source folder is "notes";
    /// Needed must use the first spelling.
    /// </summary>
    private sealed class Notes() : CopyStep("notes", "shipped");

    private sealed record Step(string Name, string Needed, Action<BuildContext> Work) : IBuildStep
    {
        /// <summary>
        /// With no inputs of their own, these steps run again in the tests above because of changed
        /// results of the step that they need.
        /// </summary>
        public IEnumerable<string> Inputs => [];

        public bool Needs(IBuildStep other) => other.Name == Needed;

        public void Run(BuildContext build) => Work(build);
    }
}
