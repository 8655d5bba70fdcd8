using Authoring;

namespace Tests.Body;

/// <summary>The shipped body as the later steps of the content build find it.</summary>
public static class FinishedBody
{
    public static BuildContext Build => new(Path.Combine(WorldTest.ProjectRoot, "content"), Path.Combine(WorldTest.ProjectRoot, "build/resources"), "")
    {
        Received = ((string[])["tree.tsv", "meshes.bin", "near.bin", "woman.tsv"]).ToDictionary(file => $"resources/Models/full_body_{file}", _ => ""),
    };
}
