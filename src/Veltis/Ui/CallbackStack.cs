namespace Veltis.Ui;

/// <summary>
/// What is open, last on top, each with the action that closes it. An entry that was acted on stays until its closing is
/// complete, so that a second press during an animation closes nothing else.
/// </summary>
public class CallbackStack
{
    private readonly List<CallbackWithConditions> entries = [];

    /// <summary>Raised by a pop when there is nothing to close.</summary>
    public Signal onStackEmpty { get; } = new();

    /// <summary>From the bottom to the top.</summary>
    public IEnumerable<string> IDs => entries.Select(entry => entry.ID);

    private CallbackWithConditions? Top => entries.Count > 0 ? entries[^1] : null;

    /// <summary>Does nothing while an entry of that id is there, whatever its state.</summary>
    public virtual void PushCallback(string id, Action? callback, Func<bool>? readyCondition = null, Func<bool>? completeCondition = null)
    {
        if (!IDs.Contains(id)) entries.Add(new(id, callback, readyCondition, completeCondition));
    }

    /// <summary>For an entry whose turn comes only when all else is closed.</summary>
    public void PutAtBottom(string id, Action callback, Func<bool>? readyCondition = null)
    {
        Remove(id);
        entries.Insert(0, new(id, callback, readyCondition, null));
    }

    public virtual void Pop() => Pop(invokeCallback: true);

    public virtual void Pop(bool invokeCallback) => Pop(Top?.ID ?? "", invokeCallback);

    /// <summary>
    /// Acts on the top entry if it has this id. <paramref name="forceCompletion"/> lets it go without its complete condition;
    /// <paramref name="force"/> removes it now, ready or not.
    /// </summary>
    public virtual void Pop(string id, bool invokeCallback, bool forceCompletion = false, bool force = false)
    {
        if (Top is not { } top)
        {
            if (id == "") onStackEmpty.Raise();
        }
        else if (top.ID == id && force) Drop(top, invokeCallback);
        else if (top.ID == id && top is { Ready: true, Executed: false })
        {
            top.Execute(invokeCallback);
            top.ForceCompletion = forceCompletion;
        }
    }

    /// <summary>Drops every entry above the one with this id and pops that; without such an entry, drops all.</summary>
    public virtual void ForcePopUntilMatch(string id, bool invokeCallback)
    {
        while (Top is { } top && top.ID != id) Drop(top, invokeCallback);
        if (Top != null) Pop(id, invokeCallback);
    }

    /// <summary>Forgets an entry wherever it stands, for what has been closed in another way.</summary>
    public void Remove(string id) => entries.RemoveAll(entry => entry.ID == id);

    /// <summary>Arms an entry again whose closing was refused.</summary>
    public void ResetCallbackExecution(string id) => entries.Find(entry => entry.ID == id)?.ResetExecution();

    public void Update()
    {
        for (int i = 0; i < entries.Count; i++) entries[i].Evaluate();
        while (Top is { Executed: true } top && (top.Complete || top.ForceCompletion)) entries.Remove(top);
    }

    private void Drop(CallbackWithConditions entry, bool invokeCallback)
    {
        entry.Execute(invokeCallback);
        // The action may have pushed another entry on top.
        entries.Remove(entry);
    }
}
