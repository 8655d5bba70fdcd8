/*
 * Checks that classes marked with a keyed attribute are collected from an assembly, sorted and
 * found by key.
 */
namespace Tests.Engine.Scene;

public sealed class PartsTests : WorldTest
{
    [Fact]
    public void PartsComeByOrderAndThenByNameOnceEachAndAreFoundByKey()
    {
        Templates.RegisterAll(typeof(PartsTests).Assembly);
        // Registering the same assembly twice must not list its parts twice.
        Templates.RegisterAll(typeof(PartsTests).Assembly);

        // Zest leads through its order of -1, despite its key.
        Assert.Equal(["z", "a", "b"], Parts.All<SampleAttribute>().Select(part => part.Mark.Key));
        Assert.IsType<Banana>(Parts.Find<SampleAttribute>("b")!.Create<object>());
        Assert.Null(Parts.Find<SampleAttribute>("c"));
    }

    [AttributeUsage(AttributeTargets.Class)]
    private sealed class SampleAttribute(string key) : KeyedPartAttribute(key);

    [Sample("b")]
    private sealed class Banana;

    [Sample("a")]
    private sealed class Apple;

    [Sample("z", Order = -1)]
    private sealed class Zest;
}
