namespace Veltis.Ui;

public partial class AnimatedButton : IPointerDown, IPointerUp, IPointerClick, IPointerEnter, IPointerExit
{
    // Hovering and fingerDown are kept up to date even while events are ignored: a mouse often rests on a button
    // at the moment it is enabled, and no second enter would come.
    private bool hovering, fingerDown, preventInteraction, isClicking;

    private bool Listens => IsActive() && !preventInteraction && button.AcceptsInput;

    private bool IgnoresPressWhileOn => onceOnStaysOn && !allowedToPressWhileStayingOn;

    public void StopInteracting() => preventInteraction = true;

    public void ResumeInteracting() => preventInteraction = false;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!Listens) return;
        (fingerDown, isClicking) = (true, false);
        ShowPress();
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        fingerDown = false;
        if (IsActive()) StartTask(WaitForPointers());
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (!Listens || !hovering) return;
        isClicking = true;
        bool dragged = Object.GetInParents<IDragOwner>()?.IsDragging() ?? false;
        if (!dragged && CurrentState is AnimatedUpPressedState && usesDownState && !waitToGoToDownState) ShowRest(on: true);
        else if (CurrentState is AnimatedDownPressedState && onceOnStaysOn && allowedToPressWhileStayingOn) ShowRest(on: true);
        else if (dragged || !IgnoresPressWhileOn) ShowRest(on: false);
    }

    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        hovering = true;
        if (fingerDown && Listens) ShowPress();
    }

    public virtual void OnPointerExit(PointerEvent pointer)
    {
        hovering = false;
        if (fingerDown && Listens) DropPress();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (fingerDown && this.Alive()) DropPress();
        hovering = fingerDown = false;
    }

    /// <summary>A release that brought no click, as when a list took the press over, leaves the button as it was before.</summary>
    private IEnumerator<Wait> WaitForPointers()
    {
        yield return Wait.EndOfFrame;
        if (!isClicking) DropPress();
        isClicking = false;
    }

    private void ShowPress()
    {
        if (CurrentState is AnimatedUpNormalState or AnimatedUpPressedState) ChangeState(new AnimatedUpPressedState(this));
        else if (!IgnoresPressWhileOn) ChangeState(new AnimatedDownPressedState(this));
    }

    private void DropPress()
    {
        if (CurrentState is AnimatedUpPressedState or AnimatedDownPressedState) ShowRest(on: CurrentState is AnimatedDownPressedState);
    }

    private void ShowRest(bool on) => ChangeState(on ? new AnimatedDownNormalState(this) : new AnimatedUpNormalState(this));
}
