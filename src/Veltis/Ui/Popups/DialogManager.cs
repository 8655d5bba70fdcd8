namespace Veltis.Ui;

/// <summary>
/// Plain messages and prompts that stand above everything else, one at a time and in the order they were asked for.
/// A dialog that is dismissed without a button reports nothing.
/// </summary>
public static class DialogManager
{
    /// <summary>The environment variable that holds the address of the program's review page.</summary>
    public const string ReviewPageSetting = "VELTIS_REVIEW_URL";

    private const string RegisterCounterKey = "_RegisterCounterAppOpen";

    // The first is on screen.
    private static readonly Queue<Popup> waiting = [];

    static DialogManager() => World.OnReset(waiting.Clear);

    /// <summary>Shows two buttons at most; the first is the positive one. The callback gets the pressed button's text.</summary>
    public static void MultiButtonDialog(string title, string message, string[] buttons, Action<string>? callback)
    {
        Log.Message($"MultiButtonDialog - title: {title} message: {message}");
        ShowAlert(title, message, [.. buttons.Take(2).Reverse()], callback);
    }

    /// <summary>Of two buttons, the second is the positive one.</summary>
    public static void showAlertWithTitleMessageAndButtons(string title, string message, string[] buttons) =>
        ShowAlert(title, message, [.. buttons.Take(2)], null);

    public static void PromptDialog(string title, string message, string placeholder, Action<string>? callback)
    {
        Log.Message("PromptDialog 1");
        PromptDialogWithText(title, message, "", placeholder, callback);
        Log.Message("PromptDialog 2");
    }

    public static void PromptDialogWithText(string title, string message, string text, string placeholder, Action<string>? callback)
    {
        var hint = Following(placeholder);
        Show(title, message, card => card.AddInputFieldElementLocalized(hint, InputContentType.Standard).Text = text,
            [new("cancel"), new("ok", window => callback?.Invoke(window.Typed)) { Highlighted = true }]);
    }

    /// <summary>False when no web address is set, or nothing opens it.</summary>
    public static bool OpenAppStoreReviewPage() =>
        Uri.TryCreate(Environment.GetEnvironmentVariable(ReviewPageSetting), UriKind.Absolute, out var page)
        && page.Scheme is "https" or "http" && Host.Desktop.Open(page);

    /// <summary>Offers the newsletter from call number <paramref name="launchCount"/> on, until it is declined.</summary>
    /// <param name="buttonCallback">Gets four button texts: pressed, remind (always empty), decline and accept.</param>
    public static void ShowRegisterDialog(
        string title, string message, string placeholder, Action<string> textCallback,
        Action<string, string, string, string> buttonCallback,
        int launchCount = 1, string declineTextID = "no_thanks", string acceptTextID = "register")
    {
        int counter = Preferences.GetInt(RegisterCounterKey, 1);
        if (counter < launchCount) Preferences.SetInt(RegisterCounterKey, counter + 1);
        if (counter != launchCount) return;

        string decline = LocalizationManager.Text(declineTextID), accept = LocalizationManager.Text(acceptTextID);
        MultiButtonDialog(title, message, [accept, decline], pressed =>
        {
            buttonCallback(pressed, "", decline, accept);
            if (pressed == accept) PromptDialog(title, message, placeholder, textCallback);
            else Preferences.SetInt(RegisterCounterKey, launchCount + 1);
        });
    }

    private static void ShowAlert(string title, string message, string[] leftToRight, Action<string>? callback)
    {
        ArgumentOutOfRangeException.ThrowIfZero(leftToRight.Length);
        Show(title, message, null,
        [
            .. leftToRight.Select((text, place) => new PopupAnswer(IdOf(text) ?? "", _ => callback?.Invoke(text))
            {
                Words = IdOf(text) == null ? text : null,
                Highlighted = place == leftToRight.Length - 1,
            }),
        ]);
    }

    private static void Show(string title, string message, Action<PopupCard>? elements, PopupAnswer[] buttons)
    {
        var (heading, body) = (Following(title), Following(message));
        waiting.Enqueue(new(PopupID.None, "")
        {
            Elements = card =>
            {
                card.SetTitle(heading);
                if (message != "") card.AddLocalizedTextElement(body);
                elements?.Invoke(card);
            },
            Buttons = buttons,
            Layer = UiLayers.Dialogs,
        });
        if (waiting.Count == 1) ShowFirst();
    }

    private static void ShowFirst()
    {
        // Beside the popup layer, which is hidden at times.
        var window = PopupWindow.Open(waiting.Peek(), PopupManager.Required.Object.Parent!.AsUi());
        window.Gone.Add(() =>
        {
            waiting.Dequeue();
            if (waiting.Count > 0) ShowFirst();
        });
    }

    private static string? IdOf(string text) => LocalizationManager.instance?.uiTextHash.IdOf(text);

    /// <summary>Callers pass finished words. Those that are UI texts follow the language; all others are shown letter for letter.</summary>
    private static Func<string> Following(string words) =>
        IdOf(words) is { } id ? () => LocalizationManager.Text(id) : () => RichText.Escape(words);
}
