namespace Veltis.Toolbar;

// The change from one set of buttons to another: the old ones fade out, the new ones fade in a little later, and those of the set
// that is further from the main one slide out of their origin or back into it.
public sealed partial class BottomBarIPhone
{
    private const float FadeSeconds = 0.5f, IncomingDelay = 0.25f;

    private readonly Clip anim;
    private BarState currState, targetState;

    /// <summary>Raised with the old and the new set when a change begins.</summary>
    public Signal<BarState, BarState> stateChanging { get; } = new();

    /// <summary>The old set, until a change has ended.</summary>
    public BarState GetState() => currState;

    /// <summary>Meanwhile the buttons take no presses.</summary>
    public bool IsAnimating() => currState != targetState;

    public void AnimateToState(BarState type)
    {
        if (type == targetState) return;
        if (IsAnimating()) anim.Finish();
        targetState = type;
        foreach (var (state, set) in barStates) set.Back?.Hold(LeadsTo(state, type));

        var (from, to) = (barStates[currState], barStates[type]);
        bool foldsBack = LeadsTo(type, currState);
        anim.Clear();
        foreach (var (slot, button) in from.Offered.Index())
            Animate(button, new(1, 0, FadeSeconds), slot, foldsBack ? from.Origin : slot);
        foreach (var (slot, button) in to.Offered.Index())
        {
            // On top, or the old button would hold a finger that comes down just before the end and lifts after it.
            button.Object.SiblingIndex = slots.Object.Children.Count - 1;
            Animate(button, new(0, 1, FadeSeconds, Delay: IncomingDelay), foldsBack ? slot : to.Origin, slot);
        }
        anim.Play(FinishAnimating);
        stateChanging.Raise(currState, type);
    }

    /// <summary>What a set's back button does.</summary>
    public void GoBack(BarState set)
    {
        if (IsAnimating()) return;
        if (BackActions.TryGetValue(set, out var action)) action();
        else AnimateToState(barStates[set].Parent);
    }

    // For content that begins without the launcher.
    public void EnterIAPMode(bool val) => EnterTourMode(val || ContentModes.Has(ModeTraits.PlaysViews));

    public void EnterCrossSectionMode(bool val) => EnterTourMode(val);

    public void EnterTourMode(bool val)
    {
        if (val) AnimateToState(BarState.Main);
    }

    protected override void ReturnToMovement()
    {
        AnimateToState(BarState.Main);
        base.ReturnToMovement();
    }

    protected override void MakeWayForContent()
    {
        base.MakeWayForContent();
        AnimateToState(BarState.Main);
    }

    /// <summary>Whether a set lies on the way from the main one to another.</summary>
    private bool LeadsTo(BarState set, BarState goal) => set == goal || (goal != BarState.Main && LeadsTo(set, barStates[goal].Parent));

    private void Animate(AnimatedButton button, Curve alpha, float fromSlot, float toSlot)
    {
        button.StopInteracting();
        button.Faded(alpha.From).Object.SetActive(true);
        anim.Add(alpha, value => button.Faded(value)).Add(alpha with { From = fromSlot, To = toSlot }, slot => PutAt(button, slot));
    }

    private void FinishAnimating()
    {
        currState = targetState;
        ShowCurrentSet();
    }
}
