using Authoring;
using Authoring.Road;

namespace Tests.Authoring;

/// <summary>Builds a small content folder of the test's own, from the tables through the downloads.</summary>
public abstract class RoadTest : WorldTest
{
    protected string ShippedFolder => Path.Combine(Scratch, "build", "resources");

    /// <summary>In a table, ";" stands for the tab.</summary>
    protected void Write(string path, string text) =>
        SafeFile.Write(Path.Combine(Scratch, "content", path), path.EndsWith(".tsv") ? text.Replace(';', '\t') : text);

    /// <summary>Answers the names of the steps that had to run.</summary>
    protected IReadOnlyList<string> BuildWith(params IBuildStep[] readers) =>
        new ContentBuild(Path.Combine(Scratch, "content"), Path.Combine(Scratch, "build"), [.. readers, .. new DownloadSteps().Steps("")]).Run();

    protected Json Shipped(string path) => Json.Parse(File.ReadAllText(Path.Combine(ShippedFolder, "Contentful", path + ".txt")))!;
}
