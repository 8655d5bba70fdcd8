namespace Veltis.Ui;

/// <summary>The ring that shows which button the keyboard would press.</summary>
public sealed class FocusRing
{
    private const float Width = 4, PageShare = 0.85f;

    private PemrodImageCS? ring;
    private Selectable? goal, target;
    private bool hasEnter;

    static FocusRing() => World.OnReset(() => IsInUse = false);

    /// <summary>The user goes by keys, and has not touched a pointer since.</summary>
    public static bool IsInUse { get; private set; }

    public Selectable? Target => target.Alive() ? target : null;

    /// <summary>Its button is gone for good, as what has been deleted is.</summary>
    public bool IsOrphaned => IsInUse && (goal ?? target) is { } lost && !lost.Alive();

    /// <summary>The button to which it will come back by itself.</summary>
    public Selectable? Awaited => goal.Alive() ? goal : null;

    /// <summary>
    /// Comes in every frame. A pointer takes the ring away for good, and whatever else covers its button or takes the keyboard, until that
    /// has gone.
    /// </summary>
    /// <param name="listens">The keyboard is this ring's.</param>
    public void Follow(bool listens, bool hasPointer, Func<Selectable, bool> isReachable)
    {
        hasEnter &= listens;
        IsInUse &= !hasPointer;
        bool isLost = Target is { } ringed && (hasPointer || !listens || !isReachable(ringed));
        if (hasPointer) goal = null;
        else if (isLost) goal ??= Target;
        if (isLost) Put(null);
        if (listens && goal.Alive() && isReachable(goal)) MoveTo(goal);
    }

    /// <summary>Also scrolls the button into view. Null takes the ring away.</summary>
    public void MoveTo(Selectable? button)
    {
        goal = null;
        IsInUse |= button != null;
        Put(button);
    }

    /// <summary>Moves to the button as soon as that can be reached.</summary>
    public void GoTo(Selectable button) => goal = button;

    /// <summary>What Tab does: on to the next of these, with Shift to the one before.</summary>
    public void StepThrough(List<Selectable> buttons) => StepThrough(buttons, Inputs.Modifiers.HasFlag(KeyModifiers.Shift) ? -1 : 1);

    public void StepThrough(List<Selectable> buttons, int direction)
    {
        if (buttons.Count == 0) return;
        int now = Target == null ? -1 : buttons.IndexOf(Target);
        MoveTo(buttons[now < 0 && direction < 0 ? buttons.Count - 1 : (now + direction + buttons.Count) % buttons.Count]);
    }

    /// <summary>What Page Up, Page Down, Home and End do. The ring goes, or it would scroll out of sight.</summary>
    /// <param name="list">Finds the one that is on show.</param>
    public void Scroll(Func<ScrollView?> list)
    {
        float pages = Inputs.WentDown(Key.PageDown) ? 1 : Inputs.WentDown(Key.PageUp) ? -1
            : Inputs.WentDown(Key.End) ? float.MaxValue : Inputs.WentDown(Key.Home) ? float.MinValue : 0;
        if (pages == 0 || list() is not { Range.Y: > 0 } view) return;
        MoveTo(null);
        view.VerticalPosition = Math.Clamp(view.VerticalPosition - pages * (PageShare * view.Rect.Height / view.Range.Y), 0, 1);
    }

    /// <summary>
    /// On release, or the field that the press brings up would take the same key. A key that went down elsewhere has been used there.
    /// </summary>
    /// <param name="usual">Finds what Enter presses while there is no ring.</param>
    public void PressOnEnter(Func<Selectable?>? usual = null)
    {
        hasEnter |= Inputs.WentDown(Key.Enter) || Inputs.WentDown(Key.KeypadEnter);
        if (!hasEnter || !(Inputs.WentUp(Key.Enter) || Inputs.WentUp(Key.KeypadEnter))) return;
        hasEnter = false;
        var pressed = Target ?? usual?.Invoke();
        if (pressed is InputField field) field.Activate();
        else (pressed as IPointerClick)?.OnPointerClick(new PointerEvent { Position = pressed!.Rect.ScreenArea.Center });
    }

    private void Put(Selectable? button)
    {
        ring?.Object.DestroyNow();
        target = button;
        ring = button?.AddFill("Focus Ring", "clear").Floating().Stretch().Passive().Rounded(Metrics.Radius).Outlined("accent", Width);
        // On a button that is filled with the accent only this line is seen.
        ring?.AddFill("Edge", "clear").Stretch(Width).Passive().Rounded(Metrics.Radius - Width).Outlined("panel", Width - 1);
        for (var rect = button?.Rect.Parent; rect != null; rect = rect.Parent) rect.Get<ScrollView>()?.Reveal(button!.Rect);
    }
}

/// <summary>Marks the button that Enter presses unless the ring is on another.</summary>
public sealed class TakesEnter : Component;

/// <summary>Marks a button that only spares the pointer a drag. The ring takes the list along by itself, and passes the button over.</summary>
public sealed class SparesDrag : Component;
