/*
 * Checks how CompiledCode hashes code and follows calls, which decides when cached results of a
 * build still hold. One test compiles small sources in memory and compares their hashes; two
 * others follow calls from known starting points and check what is reached and what is not. The
 * last shows that BuildCache refuses a maker outside the code its keys cover.
 */
using System.Reflection;
using Authoring;
using Authoring.Body;
using Authoring.Body.Sculpting;
using Authoring.Code;
using Authoring.Heart;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Tests.Authoring;

public sealed class CompiledCodeTests : WorldTest
{
    private const string Code = """
        using System.Linq;
        namespace Other { class Beside { int Double(int[] all) => all.Sum(one => one * 2); } }
        namespace Drawn
        {
            class Picture { string Name => "a"; double Light(int[] all) => all.Select(one => one * 0.5).Sum(); }
        }
        """;

    /// <summary>
    /// Comments and changes to Beside, which is outside the hashed namespace, must keep the hash. A
    /// changed constant, string or call must alter it, also inside a lambda, as with 0.5 becoming
    /// 0.25.
    /// </summary>
    [Theory]
    [InlineData("class Picture", "/* A comment\n */ class Picture", true)]
    [InlineData("class Beside {", "class Beside { int Triple(int[] all) => all.Sum(one => one * 3);", true)]
    [InlineData("* 0.5", "* 0.25", false)]
    [InlineData("\"a\"", "\"b\"", false)]
    [InlineData(".Select(one", ".Skip(1).Select(one", false)]
    public void OnlyWhatTheCodeDoesChangesItsHash(string old, string now, bool same) =>
        Assert.Equal(same, HashOf(Code) == HashOf(Code.Replace(old, now)));

    [Fact]
    public void TheMesherReachesEveryFormAndNothingOfTheHeart()
    {
        CompiledCode mesher = CompiledCode.ReachedFrom(Shaper.Makers);
        var forms = typeof(Form).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Form))).ToArray();

        Assert.NotEmpty(forms);
        // DeclaredOnly limits the check to what each form itself overrides. A new form therefore
        // has to declare Distance or DistancesWithin and be reachable from the makers, or this
        // fails with its name.
        Assert.All(forms, form =>
        {
            MethodInfo[] measuring = [.. form.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .Where(method => method.Name is nameof(Form.Distance) or nameof(Form.DistancesWithin))];
            Assert.NotEmpty(measuring);
            Assert.All(measuring, method => Assert.True(mesher.Includes(method), form.Name));
        });
        Assert.False(mesher.Includes(typeof(HeartSounds).GetMethod(nameof(HeartSounds.Of))!));
    }

    [Fact]
    public void DrawingReachesWhatPaintsTheSceneAndNothingOfTheCanvas()
    {
        CompiledCode drawing = CompiledCode.ReachedFrom(typeof(FrameDrawer), typeof(Picture));

        // Inherited methods such as those of object would prove nothing, so the reached method has
        // to be declared by the painter itself.
        Assert.All([typeof(SurfacePass), typeof(ComposePass), typeof(Matcap), typeof(GrainChart), typeof(Bounds)], painter =>
            Assert.Contains(painter.GetMethods(), method => method.DeclaringType == painter && drawing.Includes(method)));
        Assert.DoesNotContain(typeof(Label).GetMethods(), drawing.Includes);
    }

    [Fact]
    public void ACacheTakesNothingFromAMakerThatItsKeysDoNotKnow()
    {
        var cache = new BuildCache(Path.Combine(Scratch, "cache"), CompiledCode.ReachedFrom(Shaper.Makers));
        // The lambda belongs to this test class and can't be reached from Shaper.Makers, so a
        // change to it would leave the keys as they are; the cache throws instead.
        Assert.Throws<ArgumentException>(() => cache.Get("femur", () => [1]));
    }

    private static string HashOf(string code)
    {
        var libraries = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Select(library => MetadataReference.CreateFromFile(library));
        var options = new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release);
        using var file = new MemoryStream();
        // The random assembly name keeps the compiled versions apart when they are loaded into one
        // process. Equal hashes thus also show that the name has no part in them.
        var made = CSharpCompilation.Create($"Code{Guid.NewGuid():N}", [CSharpSyntaxTree.ParseText(code)], libraries, options).Emit(file);
        Assert.True(made.Success, string.Join('\n', made.Diagnostics));
        return CompiledCode.HashOf(Assembly.Load(file.ToArray()).GetTypes().Where(type => type.Namespace == "Drawn"));
    }
}
