/*
 * Checks when a state machine moves on: a change waits until the current state has finished its
 * exit, and the next waits for the new state's entry. Simultaneous changes and hidden machines
 * skip the wait. Lingering is the state that holds its exit open until FinishExit.
 */
namespace Tests.Ui;

public class StateMachineTests : CanvasTest
{
    private readonly Machine machine;
    private readonly Lingering first = new();

    public StateMachineTests()
    {
        machine = Canvas.AddChild<Machine>("Machine");
        machine.ForceState(first);
    }

    [Fact]
    public void Changes_wait_for_an_animated_exit_and_enter_in_the_order_asked()
    {
        Plain second = new(), third = new();
        // Another state of the current one's type starts no exit. Were it kept in line, it would
        // come before `second` and hold at its own exit, so the later check of `second` would
        // fail.
        machine.ChangeState(new Lingering());
        Assert.False(first.transitioning);

        machine.ChangeState(second);
        machine.ChangeState(third);
        Frames(2);
        Assert.Same(first, machine.CurrentState);
        first.FinishExit();
        Frames(2);
        Assert.Same(second, machine.CurrentState);
        // A shown Plain is still in transition after it becomes current, so `third` has to wait
        // for this call.
        second.FinishEnter();
        Frames();
        Assert.Same(third, machine.CurrentState);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void A_simultaneous_or_hidden_change_does_not_wait(bool simultaneous, bool hidden)
    {
        Canvas.Object.SetActive(!hidden);
        var next = new Plain();
        machine.ChangeState(next, simultaneous: simultaneous);
        // Read without stepping a frame: `first` would otherwise hold the change at its exit.
        Assert.Same(next, machine.CurrentState);
        Assert.Equal(!hidden, next.transitioning);
    }

    private sealed class Machine : StateMachine;

    private sealed class Plain : State;

    private sealed class Lingering : State
    {
        public override void BeginExit() => transitioning = true;
    }
}
