namespace Veltis.Ui;

/// <summary>A state machine that others reach through <see cref="instance"/>, as they do a <see cref="Singleton{T}"/>.</summary>
public abstract class SingleStateMachine<T> : StateMachine where T : SingleStateMachine<T>
{
    private static T? current;

    public static T? instance => current.Alive() ? current : null;

    public static T Required => instance ?? throw new InvalidOperationException($"There is no {typeof(T).Name}.");

    protected override void Wake() => current = (T)this;
}
