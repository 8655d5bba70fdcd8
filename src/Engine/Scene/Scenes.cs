namespace Engine.Scene;

/// <summary>Marks a static void method without parameters that creates a scene's objects.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SceneAttribute(string name, int index = -1) : Attribute
{
    public string Name => name;
    public int Index => index;
}

/// <summary>A load that was asked for. It is carried out at the start of the next frame.</summary>
public sealed class SceneLoad(string name, int index, bool additive)
{
    public string Name => name;
    public int Index => index;
    public bool Additive => additive;
    public bool IsDone { get; internal set; }
}

/// <summary>Scenes by name or index. A root object belongs to the scene that created it.</summary>
public static class Scenes
{
    private static readonly Dictionary<string, (Action Build, int Index)> known = [];
    private static readonly Queue<SceneLoad> pending = [];
    private static readonly HashSet<string> loaded = [];
    private static string? building;

    static Scenes() => World.OnReset(() =>
    {
        pending.Clear();
        loaded.Clear();
        Loaded.Clear();
        (Current, building) = ("", null);
    });

    /// <summary>Raised after every load, when its components have woken and before they begin.</summary>
    public static Signal<SceneLoad> Loaded { get; } = new();

    /// <summary>The scene that was last loaded in place.</summary>
    public static string Current { get; private set; } = "";

    internal static string Receiving => building ?? Current;

    public static void Register(string name, Action build, int index = -1) => known[name] = (build, index);

    public static bool Exists(string name) => known.ContainsKey(name);

    public static bool IsLoaded(string name) => loaded.Contains(name);

    /// <summary>In place, every root goes that does not survive loads. An unknown name is a warning and gives null.</summary>
    public static SceneLoad? Load(string name, bool additive = false)
    {
        if (!known.TryGetValue(name, out var scene))
        {
            Log.Warning($"There is no scene \"{name}\".");
            return null;
        }
        var load = new SceneLoad(name, scene.Index, additive);
        pending.Enqueue(load);
        return load;
    }

    public static SceneLoad? Load(int index, bool additive = false) =>
        Load(known.FirstOrDefault(scene => index >= 0 && scene.Value.Index == index).Key ?? $"#{index}", additive);

    /// <summary>Destroys the scene's roots. What was moved below an object of another scene stays.</summary>
    public static void Unload(string name)
    {
        if (loaded.Remove(name)) DestroyRoots(root => root.SceneName == name);
    }

    internal static void FinishLoads()
    {
        for (int due = pending.Count; due > 0; due--) World.Guard(pending.Dequeue(), Finish);
    }

    private static void Finish(SceneLoad load)
    {
        if (!load.Additive)
        {
            DestroyRoots(_ => true);
            loaded.Clear();
            Current = load.Name;
        }
        building = load.Name;
        try
        {
            World.Build(known[load.Name].Build);
        }
        finally
        {
            building = null;
            loaded.Add(load.Name);
            load.IsDone = true;
        }
        Loaded.Raise(load);
    }

    private static void DestroyRoots(Func<SceneObject, bool> chosen)
    {
        foreach (var root in World.Roots.Where(root => !root.SurvivesLoads && chosen(root)).ToArray()) root.DestroyNow();
    }
}
