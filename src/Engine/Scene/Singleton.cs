namespace Engine.Scene;

/// <summary>A component that others reach through <see cref="instance"/>.</summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    private static T? current;

    /// <summary>Set just before the wake; null before that and once the object is destroyed, so it also answers "is there one".</summary>
    public static T? instance => current.Alive() ? current : null;

    /// <summary>The instance, for callers that cannot work without one.</summary>
    public static T Required => instance ?? throw new InvalidOperationException($"There is no {typeof(T)}.");

    internal sealed override void BeforeWake() => current = (T)this;
}
