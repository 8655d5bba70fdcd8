using System.Globalization;

namespace Authoring;

/// <summary>Turns content/ of the given checkout into build/resources. A second argument names the only step to run.</summary>
internal static class AuthoringProgram
{
    private static int Main(string[] arguments)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        string root = Path.GetFullPath(arguments.FirstOrDefault() ?? ".");
        var build = new ContentBuild(Path.Combine(root, "content"), Path.Combine(root, "build"));
        var steps = typeof(IBuildStep).Assembly.GetTypes()
            .Where(type => type.IsAssignableTo(typeof(IBuildStep)) && !type.IsAbstract && type.GetConstructor([]) is not null)
            .OrderBy(type => type.Name, StringComparer.Ordinal)
            .Select(type => (IBuildStep)Activator.CreateInstance(type)!)
            .Concat(CloseUpStep.All(Path.Combine(root, "content")))
            .Where(step => arguments.Length < 2 || step.Name == arguments[1]);
        try
        {
            foreach (var step in steps) build.Run(step);
            return 0;
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"error: {fault.Message}");
            return 1;
        }
    }
}
