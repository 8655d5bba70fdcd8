/*
 * Lets a test read the order of life-cycle calls, as the hooks of a witness add their moment and
 * its name to a list handed in by the test.
 */
namespace Tests.Engine.Scene;

/// <summary>Writes down the moments of its life.</summary>
internal class Witness(List<string> story, string name) : Component
{
    public Action? WhenStepping { get; set; }

    protected override void Wake() => story.Add($"wake {name}");
    protected override void Begin() => story.Add($"begin {name}");
    protected internal override void LateStep() => story.Add($"late {name}");
    protected override void Removed() => story.Add($"removed {name}");

    /// <summary>
    /// The note is written first, so whatever WhenStepping sets off appears after it.
    /// </summary>
    protected internal override void Step()
    {
        story.Add($"step {name}");
        WhenStepping?.Invoke();
    }
}

[Order(-1)]
internal sealed class EarlyWitness(List<string> story, string name) : Witness(story, name);

internal sealed class Idler : Component;
