namespace Veltis.Ui;

/// <summary>One popup from its opening to its end; a window is used once.</summary>
public sealed class PopupWindow : ModalPanel
{
    private readonly Popup popup;
    private bool isGone;

    private PopupWindow(Popup popup) => (this.popup, Layer) = (popup, popup.Layer);

    public PopupID popupID => popup.ID;

    /// <summary>What stands in its text field.</summary>
    public string Typed => Card.initialInputField?.Text ?? "";

    /// <summary>Raised once, when the window has left the screen.</summary>
    public Signal Gone { get; } = new();

    private static CallbackStack BackStack => AndroidBackButtonStack.Instance;

    /// <summary>Popups of the catalogue go through <see cref="PopupManager.Open"/>, which keeps each from opening twice.</summary>
    internal static PopupWindow Open(Popup popup, UiComponent parent)
    {
        var window = parent.AddChild(popup.ID + " Popup").Stretch().Object.Add(new PopupWindow(popup));
        window.Fill();
        window.SlideIn(popup.InPlace);
        if (popup.BackStackID is { } id) BackStack.PushCallback(id, window.GoBack, () => window.IsSettled, () => window.isGone);
        return window;
    }

    /// <summary>While a slide plays only a forced close is taken, which removes the window at once.</summary>
    public void Close(bool force = false)
    {
        if (force) DestroyPopupWindow();
        else if (!IsAnimating()) Leave();
    }

    /// <summary>Closes also in the middle of a slide, and goes on once the window has gone.</summary>
    public void CloseThen(Action? whenGone, bool force = false)
    {
        if (isGone) whenGone?.Invoke();
        else if (whenGone != null) Gone.Once(whenGone);

        if (force) DestroyPopupWindow();
        else Leave();
    }

    public void DestroyPopupWindow()
    {
        if (isGone) return;
        isGone = true;
        Hide();
        // An entry that outlived its window would swallow a press of the back button.
        if (popup.BackStackID is { } id) BackStack.Remove(id);
        Object.Destroy();
        Gone.Raise();
    }

    // Also popups without an entry on the stack take the press: it must not close a screen behind them.
    internal override bool TakeBackPress()
    {
        GoBack();
        return true;
    }

    private void GoBack()
    {
        if ((popup.Back ?? popup.Backdrop) is { } answer) Give(answer);
    }

    private void Fill()
    {
        Card.SetBackground(popup.BackdropColorID, popup.Backdrop is { } outside ? () => Give(outside) : null);
        if (popup.TitleTextID != "") Card.SetTitleText(popup.TitleTextID);
        if (popup.BodyTextID != null) Card.AddTextElement(popup.BodyTextID);
        popup.Elements?.Invoke(Card);
        foreach (var answer in popup.Buttons)
        {
            var button = Card.AddBottomBarButton(answer.TextID, answer.Highlighted, () => Give(answer));
            if (answer.Words != null) button.text!.Object.Add(new ComposedText { Compose = () => RichText.Escape(answer.Words) });
        }
        if (popup.UpperButton is { } upper) Card.AddUpperRowBottomBarButton(upper.TextID, upper.Highlighted, () => Give(upper));
    }

    private void Give(PopupAnswer answer)
    {
        if (!IsSettled) return;
        try
        {
            answer.Action?.Invoke(this);
        }
        finally
        {
            // Else an action that fails would hold the user behind the backdrop for good.
            if (answer.Ending != PopupEnding.LeftToAction) Close(force: answer.Ending == PopupEnding.Vanishes);
        }
        answer.Report?.send();
    }

    private void Leave()
    {
        if (isGone || IsLeaving) return;
        if (popup.BackStackID is { } id) BackStack.Pop(id, invokeCallback: false);
        SlideOut(DestroyPopupWindow);
    }
}
