namespace Authoring;

/// <summary>
/// Makes some of the shipped files. Every class that implements this is found and run by itself, again only when one of its
/// inputs or this tool has changed. Files that a step no longer writes are removed.
/// </summary>
public interface IBuildStep
{
    /// <summary>Tells steps of one class apart.</summary>
    string Name => GetType().Name;

    /// <summary>Files and folders below content/ that the step reads.</summary>
    IEnumerable<string> Inputs { get; }

    /// <summary>Anything besides the inputs that changes the result, such as an installed tool.</summary>
    string Circumstances => "";

    /// <exception cref="FormatException">The content is wrong; the message says where.</exception>
    void Run(BuildContext build);
}
