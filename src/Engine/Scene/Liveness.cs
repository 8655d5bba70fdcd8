using System.Diagnostics.CodeAnalysis;

namespace Engine.Scene;

/// <summary>The one test for references that may outlive their object: null and destroyed both read as none.</summary>
public static class Liveness
{
    public static bool Alive([NotNullWhen(true)] this SceneObject? target) => target is { IsDestroyed: false };

    public static bool Alive([NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };
}
