using System.Globalization;

namespace Authoring;

/// <summary>Turns content/ of the given checkout into build/resources. Further arguments name the only steps that are wanted.</summary>
internal static class AuthoringProgram
{
    private static int Main(string[] arguments)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        string root = Path.GetFullPath(arguments.FirstOrDefault("."));
        string[] only = [.. arguments.Skip(1)];
        string content = Path.Combine(root, "content");
        try
        {
            IBuildStep[] steps = ContentBuild.FindSteps(content);
            if (only.Except(steps.Select(step => step.Name)).FirstOrDefault() is { } unknown)
                throw new FormatException(
                    $"There is no step {unknown}. These there are: {string.Join(' ', steps.Select(step => step.Name))}");

            var build = new ContentBuild(content, Path.Combine(root, "build"), steps);
            if (only.Length == 0)
                build.Run();
            else
                build.Run(step => only.Contains(step.Name));
            return 0;
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"error: {fault.Message}");
            return 1;
        }
    }
}
