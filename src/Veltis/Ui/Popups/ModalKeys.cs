namespace Veltis.Ui;

/// <summary>
/// Works a card with the keyboard: Tab and the arrows move a ring over its controls, Space presses the one in the ring, and Enter
/// presses the button in the ring or else the highlighted one.
/// </summary>
internal sealed class ModalKeys(PopupCard card)
{
    private const float RingGap = 7, RingWidth = 4;

    private Selectable? ringed;
    private PemrodImageCS? ring;

    public void Update(bool listening)
    {
        if (ringed is { HasFocus: false }) PutRingOn(null);
        bool submitted = card.TakeSubmission();
        if (!listening) return;

        if (submitted || Inputs.WentDown(Key.Enter) || Inputs.WentDown(Key.KeypadEnter)) Press(ringed as Button ?? card.DefaultButton);
        // On release: the scene acts on the release too, and would get it if the press had already removed the card.
        else if (Inputs.WentUp(Key.Space)) Press(ringed);
        else if (Inputs.WentDown(Key.Tab)) MoveFocus(Inputs.Modifiers.HasFlag(KeyModifiers.Shift) ? -1 : 1);
        else if (Inputs.WentDown(Key.Right) || Inputs.WentDown(Key.Down)) MoveFocus(1);
        else if (Inputs.WentDown(Key.Left) || Inputs.WentDown(Key.Up)) MoveFocus(-1);
    }

    public void MoveFocus(int direction)
    {
        var controls = card.windowObj.Object.GetAllInChildren<Selectable>().FindAll(it => it.AcceptsInput && it is not ScrollBar);
        if (controls.Count == 0) return;

        int current = controls.FindIndex(control => control.HasFocus);
        if (current < 0 && direction < 0) current = 0;
        var next = controls[(current + direction + controls.Count) % controls.Count];
        if (next is InputField field) field.Activate();
        else next.Select();

        // A field shows the focus by itself.
        PutRingOn(next is InputField ? null : next);
        card.Reveal(ring?.Rect ?? next.Rect);
    }

    private static void Press(Selectable? control) => (control as IPointerClick)?.OnPointerClick(new PointerEvent());

    private void PutRingOn(Selectable? control)
    {
        ring?.Object.DestroyNow();
        ringed = control;
        ring = control?.AddFill("Focus Ring", "clear").Floating().Stretch(-RingGap).Passive()
            .Rounded(Metrics.Radius + RingGap).Outlined("accent", RingWidth);
    }
}
