namespace Veltis.Ui;

/// <summary>A control with one current look, which enters the next only when the last has left.</summary>
public abstract class StateMachine : UiComponent
{
    /// <summary>Null until the control sets its first state, with <see cref="ForceState"/>, when it wakes.</summary>
    public State? CurrentState { get; private set; }

    /// <summary>Below a hidden parent no task or clip runs, so a change there is made at once, as on a hidden control.</summary>
    protected bool CanAnimate => Object.ActiveInHierarchy;

    public virtual void ChangeState(State newState, bool skipIfSame = true, bool simultaneous = false)
    {
        var current = CurrentState ?? throw new InvalidOperationException($"{GetType().Name} has no first state yet.");
        if (skipIfSame && current.GetType() == newState.GetType()) return;
        LeaveState(current);
        if (simultaneous || !CanAnimate) EnterNewState(newState);
        else StartTask(WaitToEnterNewState(newState));
    }

    /// <summary>Changes without any animation, also to a state of the current class.</summary>
    public void ForceState(State state)
    {
        CurrentState?.ForceExit();
        CurrentState = state;
        state.ForceEnter();
    }

    protected virtual void LeaveState(State state) => state.BeginExit();

    protected virtual void EnterNewState(State state)
    {
        CurrentState = state;
        if (CanAnimate) state.BeginEnter();
        else state.ForceEnter();
    }

    protected virtual IEnumerator<Wait> WaitToEnterNewState(State newState)
    {
        while (CurrentState!.transitioning) yield return Wait.NextFrame;
        EnterNewState(newState);
    }
}
