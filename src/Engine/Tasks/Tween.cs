namespace Engine.Tasks;

/// <summary>One number that eases from wherever it stands to a target; a new target replaces the running one without a jump.</summary>
public sealed class Tween(Component host, Func<float> get, Action<float> set)
{
    private readonly Clip clip = new(host);

    public bool IsPlaying => clip.IsPlaying;

    public void To(float target, float seconds, Action? whenEnded = null) => clip.Clear().Add(get(), target, seconds, set).Play(whenEnded);

    /// <summary>Stops and sets the value at once.</summary>
    public void Jump(float value)
    {
        Stop();
        set(value);
    }

    public void Stop() => clip.Clear();

    /// <summary>Brings a running tween to its end now.</summary>
    public void Finish()
    {
        if (IsPlaying) clip.Finish();
    }
}
