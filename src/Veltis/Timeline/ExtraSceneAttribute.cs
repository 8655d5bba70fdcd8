namespace Veltis.Timeline;

/// <summary>
/// Marks a method <c>static bool Build(SceneObject root)</c> that makes an extra scene by code, and answers false when its files are
/// damaged. A shipped model needs none; a builder of the same name takes its place, to load it and add what else the scene has.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class ExtraSceneAttribute(string name) : KeyedPartAttribute(name);

/// <summary>
/// For scenes whose names only the content knows. Marks a method <c>static Func&lt;SceneObject, bool&gt;? BuilderOf(string scene)</c>,
/// which answers null for a name that is not one of its own.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ExtraSceneSourceAttribute : PartAttribute;
