/*
 * Compiles the program's sources in memory and reports each file that names a class from a higher
 * floor, lies in an unlisted folder or has a namespace foreign to its folder. Faults builds the
 * compilation and hands its syntax trees to FaultsIn, which compares floors through FloorOf. One
 * test runs this over the real sources, the other over two made-up files to show that the search
 * finds hidden uses.
 */
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Tests;

/// <summary>
/// A folder of the program names only its own floor and those below; what must travel upward is a signal or a registration.
/// The sources are asked, not the built program, in which a constant no longer shows where it came from.
/// </summary>
public sealed class FloorTests
{
    /// <summary>From the ground up.</summary>
    private static readonly string[][] Floors =
    [
        ["Core", "Content"],
        ["Ui", "Input"],
        ["Body", "Selection", "Timeline"],
        ["Menu", "Library", "Toolbar", "Annotation", "Infobox", "Search", "Services"],
        ["Modes", "Media", "Guided", "Ar"],
        ["Startup"],
    ];

    /// <summary>Upward uses that are simpler than their cure, as "Folder/File.cs uses Class", each with its reason.</summary>
    private static readonly string[] Exceptions = [];

    private static readonly string Source = Path.Combine(WorldTest.ProjectRoot, "src", "Veltis");

    [Fact]
    public void NoFolderNamesAFloorAboveIt()
    {
        // Paths are made relative and given forward slashes because the first segment is taken as
        // the folder on any platform.
        var files = Directory.EnumerateFiles(Source, "*.cs", SearchOption.AllDirectories)
            .Select(file => (Path.GetRelativePath(Source, file).Replace('\\', '/'), File.ReadAllText(file)));
        string[] faults = [.. Faults(files).Order()];
        // The comparison goes both ways, so an exception whose fault has gone must be removed from
        // the list too.
        string[] wrong = [.. faults.Except(Exceptions), .. Exceptions.Except(faults).Select(cured => $"No longer true: {cured}")];
        // An assertion on the list itself would show only its beginning.
        Assert.True(wrong.Length == 0, string.Join('\n', wrong.Prepend("")));
    }

    [Theory]
    [InlineData("int Use() => High.Number;")]
    [InlineData("Action Use() => () => _ = new High();")]
    [InlineData("IEnumerable<object> Use() { yield return new List<High>(); }")]
    [InlineData("void Use() => 1.Extend();")]
    public void AUseIsSeenWhereverItHides(string member)
    {
        const string Above = """
            namespace Veltis.Menu;
            class High { public const int Number = 1; }
            static class Extensions { public static void Extend(this int number) { } }
            """;
        // Menu is on floor 3 and Ui on floor 1. Both High and Number in "High.Number" lead to the
        // class High, and Distinct makes one fault of them.
        var fault = Assert.Single(Faults([("Menu/High.cs", Above), ("Ui/Low.cs", $"using Veltis.Menu; namespace Veltis.Ui; class Low {{ {member} }}")]));
        Assert.StartsWith("Ui/Low.cs uses ", fault);
    }

    private static IEnumerable<string> Faults(IEnumerable<(string Path, string Text)> files)
    {
        // The sources lean on the generated global usings, so the program must have been built
        // before. They join under an empty path, which FaultsIn passes over.
        string usings = Directory.GetFiles(Path.Combine(WorldTest.ProjectRoot, "build", "obj", "Veltis"), "*.GlobalUsings.g.cs", SearchOption.AllDirectories)[0];
        // The built Veltis.dll is left out so that its types come from the parsed sources, as only
        // those have a source tree to tell their folder.
        var libraries = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Where(library => Path.GetFileName(library) != "Veltis.dll")
            .Select(library => MetadataReference.CreateFromFile(library));
        var trees = files.Append(("", File.ReadAllText(usings))).Select(file => CSharpSyntaxTree.ParseText(file.Item2, path: file.Item1));
        var program = CSharpCompilation.Create("Veltis", trees, libraries);
        // The parallel query gives no fixed order, which is why the caller sorts.
        return program.SyntaxTrees.AsParallel().SelectMany(tree => FaultsIn(program.GetSemanticModel(tree))).Distinct();
    }

    private static IEnumerable<string> FaultsIn(SemanticModel model)
    {
        string file = model.SyntaxTree.FilePath, folder = file.Split('/')[0];
        // A file directly in the source folder has no slash in its path and belongs to no floor.
        if (folder == file) yield break;
        // The search goes on at floor -1, so uses of any listed folder are reported as well.
        if (FloorOf(file) < 0) yield return $"{folder} stands on no floor";

        var nodes = model.SyntaxTree.GetRoot().DescendantNodes().ToList();
        // The closing dot lets Veltis.Menu and Veltis.Menu.Parts pass for the folder Menu, but not
        // Veltis.Menus.
        if (nodes.OfType<BaseNamespaceDeclarationSyntax>().Any(space => !$"{space.Name}.".StartsWith($"Veltis.{folder}.")))
            yield return $"{file} is not in the namespace of its folder";

        foreach (var name in nodes.OfType<SimpleNameSyntax>())
        {
            var symbol = model.GetSymbolInfo(name).Symbol;
            // A member counts for the class that holds it, which catches constants and extension
            // methods whose class is not written out. A namespace has neither and is skipped.
            var type = symbol as INamedTypeSymbol ?? symbol?.ContainingType;
            if (type?.Locations.FirstOrDefault()?.SourceTree is { } home && FloorOf(home.FilePath) > FloorOf(file))
                yield return $"{file} uses {type.Name}";
        }
    }

    /// <summary>
    /// Gives -1 for a folder that is on no floor.
    /// </summary>
    private static int FloorOf(string file) => Array.FindIndex(Floors, floor => floor.Contains(file.Split('/')[0]));
}
