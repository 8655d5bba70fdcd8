namespace Engine.Scene;

/// <summary>An event that is raised over a snapshot of its listeners, in the order they were added.</summary>
public abstract class SignalBase<TListener> where TListener : Delegate
{
    // A raise holds on to this stretch, so an array is only ever written to beyond it.
    private ArraySegment<Entry> entries = ArraySegment<Entry>.Empty;

    public int Count => entries.Count(entry => !entry.IsSpent);

    public void Add(TListener listener) => Append(new(listener, null, once: false));

    /// <summary>Listens for as long as <paramref name="owner"/> lives, active or not.</summary>
    public void Add(Component owner, TListener listener) => Append(new(listener, owner, once: false));

    /// <summary>Listens to the next raise only.</summary>
    public void Once(TListener listener) => Append(new(listener, null, once: true));

    public void Remove(TListener listener) => entries = entries.Where(entry => !entry.Listener.Equals(listener)).ToArray();

    public void Clear() => entries = ArraySegment<Entry>.Empty;

    protected void Deliver<TState>(TState state, Action<TListener, TState> call)
    {
        foreach (var entry in entries)
        {
            if (entry.Claim()) call(entry.Listener, state);
        }
    }

    /// <summary>Spent entries go only when the room is used up: every label listens to the language, which makes thousands.</summary>
    private void Append(Entry entry)
    {
        var (room, count) = (entries.Array!, entries.Count);
        if (count == room.Length)
        {
            room = Array.FindAll(room, old => !old.IsSpent);
            count = room.Length;
            Array.Resize(ref room, count + count / 16 + 1);
        }
        room[count] = entry;
        entries = new(room, 0, count + 1);
    }

    private sealed class Entry(TListener listener, Component? owner, bool once)
    {
        private bool used;

        public TListener Listener => listener;
        public bool IsSpent => used || owner is { IsDestroyed: true };

        public bool Claim()
        {
            if (IsSpent) return false;
            used = once;
            return true;
        }
    }
}

public sealed class Signal : SignalBase<Action>
{
    public void Raise() => Deliver(0, static (listener, _) => listener());
}

public sealed class Signal<T> : SignalBase<Action<T>>
{
    public void Raise(T value) => Deliver(value, static (listener, v) => listener(v));
}

public sealed class Signal<T1, T2> : SignalBase<Action<T1, T2>>
{
    public void Raise(T1 first, T2 second) => Deliver((first, second), static (listener, v) => listener(v.first, v.second));
}
