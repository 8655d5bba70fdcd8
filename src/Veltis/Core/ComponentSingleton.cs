namespace Veltis.Core;

/// <summary>Unlike with <see cref="Singleton{T}"/>, the first one stays: a second takes its whole object away as it wakes.</summary>
public abstract class ComponentSingleton<T> : Component where T : ComponentSingleton<T>
{
    public static T? instance { get => field.Alive() ? field : null; set; }

    protected override void Wake()
    {
        if (instance == null) instance = (T)this;
        else Object.DestroyNow();
    }
}
