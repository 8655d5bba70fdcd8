namespace Authoring;

/// <summary>Ships a file, or all files of a folder, as they are.</summary>
public abstract class CopyStep(string from, string to) : IBuildStep
{
    public IEnumerable<string> Inputs => [from];

    public void Run(BuildContext build)
    {
        string source = build.Content(from);
        foreach (string file in build.Files(from))
            build.Write(file == source ? to : Path.Combine(to, Path.GetRelativePath(source, file)), File.ReadAllBytes(file));
    }
}
