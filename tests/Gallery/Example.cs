/*
 * Finds the methods marked with ExampleAttribute in this assembly and runs one in a freshly reset
 * world. Start invokes the method, and Settle then waits for its task, if any, and for the set
 * seconds.
 */
using System.Reflection;

namespace Gallery;

/// <summary>One scene of the gallery.</summary>
public sealed record Example(ExampleAttribute Settings, MethodInfo Method)
{
    public static IReadOnlyList<Example> All { get; } =
    [
        .. from type in typeof(Example).Assembly.GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
           let settings = method.GetCustomAttribute<ExampleAttribute>()
           where settings != null
           orderby settings.Name
           select new Example(settings, method),
    ];

    public string Name => Settings.Name;

    /// <summary>Empties the world and builds the example. It stands when the returned task has ended.</summary>
    public TaskHandle Start()
    {
        World.Reset();
        Preferences.Open(null);
        Host.Options = new();
        Templates.RegisterAll(typeof(Veltis.Program).Assembly);
        // A method that returns nothing gives null here, which Settle skips. Exceptions from the
        // example arrive unwrapped.
        var task = Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [], null) as IEnumerator<Wait>;
        // The object that runs the task must outlive scene loads, or an example that loads a scene
        // would end its own wait.
        return new SceneObject("Example") { SurvivesLoads = true }.Add<Stagehand>().StartTask(Settle(task));
    }

    private IEnumerator<Wait> Settle(IEnumerator<Wait>? task)
    {
        if (task != null) yield return Wait.For(task);
        yield return Wait.Seconds(Settings.Seconds);
    }

    private sealed class Stagehand : Component;
}
