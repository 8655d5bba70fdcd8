namespace Veltis.Guided;

public static class Alphabet
{
    public static char GetLetterAtIndex(int index) => index is >= 0 and < 26 ? (char)('a' + index) : ' ';

    /// <summary>A choice as the user sees it.</summary>
    public static string Lettered(int position, string answer) => $"{GetLetterAtIndex(position)}.\u00A0{answer}";
}

/// <summary>The row of one choice. Right and wrong are told by a sign as well as by colour.</summary>
public sealed class MultipleChoiceAnswer : UiComponent
{
    private const string Plain = "quiz_text_default", Ground = "quiz_choice_background_default", Chosen = "quiz_choice_background_selected";

    private readonly PemrodImageCS backgroundFill, sign;
    private readonly ComposedText text;
    private bool standsOut;

    private MultipleChoiceAnswer(PemrodImageCS ground, Action pressed)
    {
        backgroundFill = ground.Rounded(Metrics.Radius).AsListRow().OnClick(pressed);
        text = ground.AddQuizText("Text", TextStyle.Body, () => "");
        sign = ground.AddIcon(null, Plain, Metrics.SmallIcon);
        Button = ground.Get<Button>()!;
        // A question that has been answered must not look greyed.
        Button.Tints = StateTints.Standard with { Disabled = Color.White };
    }

    public Button Button { get; }

    public static MultipleChoiceAnswer AddTo(UiRect list, Action pressed)
    {
        var ground = list.AddFill("Choice", Ground);
        return ground.Object.Add(new MultipleChoiceAnswer(ground, pressed));
    }

    public void SetText(string newText)
    {
        text.Compose = () => newText;
        UpdateFontStyle();
    }

    public void Select() => Show(Plain, Chosen, null);

    public void Deselect() => Show(Plain, Ground, null);

    public void MarkCorrect() => Show("quiz_text_correct", "quiz_choice_background_correct", "check");

    public void MarkIncorrect() => Show("quiz_text_incorrect", "quiz_choice_background_incorrect", "close");

    public void EnableInput() => Button.Interactable = true;

    public void DisableInput() => Button.Interactable = false;

    public void Reset()
    {
        Deselect();
        DisableInput();
    }

    // Heavy strokes would clog Chinese and Japanese characters.
    private void UpdateFontStyle()
    {
        var font = text.Label.Get<UITextCS>()!;
        font.useSemiBold = standsOut && !LocalizationManager.Required.UsingAsianLanguage();
        font.LoadFont();
    }

    private void Show(string inkID, string groundID, string? icon)
    {
        standsOut = groundID != Ground;
        UpdateFontStyle();
        ((PemrodTextCS)text.Label).colorID = sign.colorID = inkID;
        sign.Sprite = icon == null ? null : Icons.Get(icon);
        backgroundFill.Outlined(!standsOut ? "clear" : icon == null ? "accent" : inkID, 3).colorID = groundID;
    }
}

internal static class QuizWords
{
    /// <summary>Words from the left, letter for letter, with lines broken by the rules of the language.</summary>
    public static ComposedText AddQuizText(this UiComponent parent, string name, TextStyle style, Func<string> compose)
    {
        var text = parent.AddComposedText(name, style, compose);
        text.Label.Verbatim().Aligned(TextAnchor.MiddleLeft);
        return text;
    }

    /// <summary>For words that have changed although the language has not.</summary>
    public static void Recompose(this UiComponent ui) =>
        ui.Object.GetAllInChildren<ComposedText>().ForEach(text => text.Compose = text.Compose);
}

/// <summary>A press brings up another button in the same place; the second click of a double click is not meant for that.</summary>
internal sealed class DoubleClickGuard
{
    private const float Seconds = 0.4f;

    private double lastPress = double.NegativeInfinity;

    public Action Around(Action press) => () =>
    {
        if (Clock.Time - lastPress < Seconds) return;
        lastPress = Clock.Time;
        press();
    };
}
