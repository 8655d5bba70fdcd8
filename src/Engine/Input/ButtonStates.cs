namespace Engine.Input;

/// <summary>Which of a set of keys or buttons are held, and which changed in this frame.</summary>
internal sealed class ButtonStates
{
    private readonly HashSet<int> held = [], changed = [];

    public bool AnyHeld => held.Count > 0;
    public bool AnyChanged => changed.Count > 0;
    public bool AnyWentDown => changed.Overlaps(held);

    public bool IsHeld(int code) => held.Contains(code);
    public bool WentDown(int code) => changed.Contains(code) && held.Contains(code);
    public bool WentUp(int code) => changed.Contains(code) && !held.Contains(code);

    public void NextFrame() => changed.Clear();

    /// <summary>False when the button has already changed in this frame: the second change belongs to the next one.</summary>
    public bool TrySet(int code, bool down)
    {
        if (down == held.Contains(code)) return true;
        if (!changed.Add(code)) return false;
        return down ? held.Add(code) : held.Remove(code);
    }

    public void ReleaseAll()
    {
        changed.UnionWith(held);
        held.Clear();
    }
}
