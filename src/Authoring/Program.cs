using System.Globalization;

namespace Authoring;

/// <summary>Turns content/ of the given checkout into build/resources.</summary>
internal static class AuthoringProgram
{
    private static int Main(string[] arguments)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        string root = Path.GetFullPath(arguments.FirstOrDefault() ?? ".");
        var build = new ContentBuild(Path.Combine(root, "content"), Path.Combine(root, "build"));
        var steps = typeof(IBuildStep).Assembly.GetTypes()
            .Where(type => type.IsAssignableTo(typeof(IBuildStep)) && !type.IsAbstract)
            .OrderBy(type => type.Name, StringComparer.Ordinal);
        try
        {
            foreach (var step in steps) build.Run((IBuildStep)Activator.CreateInstance(step)!);
            return 0;
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"error: {fault.Message}");
            return 1;
        }
    }
}
