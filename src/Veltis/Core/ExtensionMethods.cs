namespace Veltis.Core;

public static class ExtensionMethods
{
    /// <summary>The object's component of this kind, which is added when it has none.</summary>
    public static T AddOrGetComponent<T>(this SceneObject obj) where T : Component, new() => obj.GetOrAdd<T>();
}
