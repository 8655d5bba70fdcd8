namespace Authoring;

/// <summary>
/// Makes some of the shipped files, or something that other steps need. Every class that implements this and has a constructor
/// without arguments is found by itself. Several run at once, so they share no state. A step runs again only when its inputs, the
/// results of a step that it needs, its own results or this tool have changed. Files that it no longer writes are removed.
/// </summary>
public interface IBuildStep
{
    /// <summary>Unique in the build, and fit for a file name.</summary>
    string Name => GetType().Name;

    /// <summary>Files and folders below content/ that the step reads.</summary>
    IEnumerable<string> Inputs { get; }

    /// <summary>Anything besides the inputs that changes the result, such as an installed tool.</summary>
    string Circumstances => "";

    /// <summary>Whether the other step must be done first, so that this one can read its results.</summary>
    bool Needs(IBuildStep other) => false;

    /// <summary>Whether it takes much longer than its few inputs let expect, and so must not be begun last.</summary>
    bool TakesLong => false;

    /// <summary>
    /// Which results of the needed steps it reads, by their paths below build/. A change of the others does not concern it.
    /// </summary>
    bool Uses(string result) => true;

    /// <exception cref="FormatException">The content is wrong; the message says where.</exception>
    void Run(BuildContext build);
}

/// <summary>Steps whose number depends on the content, such as one for each folder. Found by itself, as a step is.</summary>
public interface IStepFamily
{
    IEnumerable<IBuildStep> Steps(string contentFolder);
}
