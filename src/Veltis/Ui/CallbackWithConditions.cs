/*
 * Holds the state of one closing action, from ready through executed to complete, which
 * CallbackStack reads to decide on popping and removal.
 */
namespace Veltis.Ui;

/// <summary>One entry of a <see cref="CallbackStack"/>. A condition that is null always holds.</summary>
public sealed class CallbackWithConditions(string id, Action? callback, Func<bool>? readyCondition, Func<bool>? completeCondition)
{
    public string ID => id;
    public bool Executed { get; set; }
    public bool Ready { get; set; }
    public bool Complete { get; set; }
    public bool ForceCompletion { get; set; }

    public void Execute(bool invokeCallback)
    {
        // Set before the callback runs, so an ordinary Pop from inside it won't run it again.
        Executed = true;
        if (invokeCallback) callback?.Invoke();
    }

    public void Evaluate()
    {
        if (Complete) return;
        // Once true, Ready stays true even if the condition later fails.
        if (!Ready && (readyCondition?.Invoke() ?? true)) Ready = true;
        if (Executed && (completeCondition?.Invoke() ?? true)) Complete = true;
    }

    public void ResetExecution() => (Executed, Ready, Complete) = (false, true, false);
}
