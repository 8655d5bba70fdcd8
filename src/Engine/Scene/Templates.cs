using System.Reflection;

namespace Engine.Scene;

/// <summary>Marks a static method without parameters that builds a template and returns its root.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class TemplateAttribute(string path) : Attribute
{
    public string Path => path;
}

/// <summary>Builders of ready-made pieces, found by path like a resource.</summary>
public static class Templates
{
    private static readonly Dictionary<string, Func<SceneObject>> builders = [];

    /// <exception cref="InvalidOperationException">Another builder has that path.</exception>
    public static void Register(string path, Func<SceneObject> build)
    {
        if (builders.TryGetValue(path, out var first) && first.Method != build.Method)
            throw new InvalidOperationException($"Two templates have the path \"{path}\".");
        builders[path] = build;
    }

    public static bool Exists(string path) => builders.ContainsKey(path);

    /// <summary>Null when there is no such template. The instance keeps its local frame and wakes below its parent.</summary>
    public static SceneObject? Instantiate(string path, SceneObject? parent = null)
    {
        if (!builders.TryGetValue(path, out var build)) return null;
        return World.Build(() =>
        {
            var root = build();
            root.Name += "(Clone)";
            root.SetParent(parent);
            return root;
        });
    }

    /// <summary>Registers every method of an assembly that is marked as a template or a scene, and its <see cref="Parts"/>.</summary>
    public static void RegisterAll(Assembly assembly)
    {
        const BindingFlags statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var type in assembly.GetTypes()) Parts.Register(type);
        foreach (var method in assembly.GetTypes().SelectMany(type => type.GetMethods(statics)))
        {
            Parts.Register(method);
            foreach (var template in method.GetCustomAttributes<TemplateAttribute>())
                Register(template.Path, method.CreateDelegate<Func<SceneObject>>());
            if (method.GetCustomAttribute<SceneAttribute>() is { } scene)
                Scenes.Register(scene.Name, method.CreateDelegate<Action>(), scene.Index);
        }
    }
}
