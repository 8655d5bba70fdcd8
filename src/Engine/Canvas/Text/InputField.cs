namespace Engine.Canvas.Text;

/// <summary>A field to type into, of one line or of many. Made with <see cref="Lettering.AddInputField"/>.</summary>
public sealed partial class InputField : Selectable, IDragHandler, IScrollHandler, ILayoutSize
{
    private const float BlinkSeconds = 0.53f, LinesPerNotch = 2;

    private readonly TextEditor editor = new();
    private readonly InputFieldView view;
    private string composition = "", reportedText = "", reportedDraft = "";
    private int compositionCaret;
    private double restingSince;
    private long focusFrame;
    private bool needsShowing = true;
    private Rect? announcedCaret;

    internal InputField(InputFieldView view) => (this.view, Tints) = (view, StateTints.None);

    /// <summary>Raised after every change of the text, also when code sets it; not for unfinished composed input.</summary>
    public Signal<string> ValueChanged { get; } = new();

    /// <summary>Raised after every change of <see cref="Draft"/>, and when a composition is finished without one.</summary>
    public Signal<string> DraftChanged { get; } = new();

    /// <summary>Is offered each editing key first, and answers true to keep it from the field. Not asked during a composition.</summary>
    public Func<Key, bool>? Intercepts { get; set; }

    /// <summary>Raised by Enter in a field of one line, which then gives up the focus.</summary>
    public Signal<string> Submitted { get; } = new();

    public string Text
    {
        get => editor.Text;
        set
        {
            DropComposition();
            Change(() => editor.Load(value ?? ""));
        }
    }

    /// <summary>The text as it is shown: with what an input method has not finished yet.</summary>
    public string Draft => Text.Insert(editor.Caret, composition);

    public bool IsComposing => composition != "";

    public Box Background => Get<Box>()!;

    /// <summary>Gives the text its font, size, colour and alignment; the caret takes its colour.</summary>
    public Label TextLabel => view.Text;

    /// <summary>Shown while the field is empty.</summary>
    public Label Placeholder => view.Placeholder;

    public Color SelectionColor { get; set; } = new(0.2f, 0.55f, 0.95f, 0.38f);
    public InputContentType ContentType { get => editor.ContentType; set => editor.ContentType = value; }

    /// <summary>0 for no limit.</summary>
    public int CharacterLimit { get => editor.CharacterLimit; set => editor.CharacterLimit = value; }

    /// <summary>The text can still be selected and copied.</summary>
    public bool IsReadOnly { get; set; }

    public bool IsMultiLine
    {
        get => editor.IsMultiLine;
        set => view.Arrange(editor.IsMultiLine = value, Padding);
    }

    public Edges Padding
    {
        get => view.Padding;
        set => view.Arrange(IsMultiLine, value);
    }

    public int Caret => editor.Caret;
    public string Selection => editor.Selection;

    public override bool TakesKeyboard => true;

    /// <summary>Takes the focus with all of the text selected, so that typing replaces it.</summary>
    public void Activate()
    {
        Select();
        if (HasFocus) Change(() => editor.Select(0, Text.Length));
    }

    public void Deactivate()
    {
        if (HasFocus) UiFocus.Clear();
    }

    public LayoutSize Measure(int axis) => axis == 0
        ? new(Min: Padding.Sum(0), Flexible: 1)
        : new(Preferred: TextLabel.PreferredHeightAt(Rect.Width - Padding.Sum(0)) + Padding.Sum(1));

    public override void OnPointerDown(PointerEvent pointer)
    {
        bool extends = HasFocus && Inputs.Modifiers.HasFlag(KeyModifiers.Shift);
        base.OnPointerDown(pointer);
        if (!HasFocus) return;
        CommitComposition();
        int place = view.PlaceAt(pointer.Position);
        Change(() =>
        {
            if (pointer.ClickCount >= 3) editor.SelectParagraphAt(place);
            else if (pointer.ClickCount == 2) editor.SelectWordAt(place);
            else editor.MoveTo(place, extends);
        });
    }

    // A finger that moves up or down means the list that the field stands in.
    bool IDragHandler.WantsDrag(PointerEvent pointer) => HasFocus && (pointer.Id == PointerEvent.MouseId || pointer.RunsAlong(0));

    void IDragHandler.OnDrag(PointerEvent pointer)
    {
        if (HasFocus) Change(() => editor.MoveTo(view.PlaceAt(pointer.Position), extend: true));
    }

    bool IScrollHandler.WantsScroll(PointerEvent pointer) => view.ScrollsVertically;

    void IScrollHandler.OnScroll(PointerEvent pointer) =>
        view.ScrollDown(-pointer.Scroll.Y * LinesPerNotch * TextLabel.FontSize * TextLine.HeightInEm);

    protected override void OnFocus()
    {
        Inputs.TextFocus = needsShowing = true;
        (focusFrame, restingSince) = (Clock.Frame, Clock.Time);
    }

    protected override void OnBlur()
    {
        Inputs.TextFocus = false;
        CommitComposition();
        Announce(null);
        Change(() => editor.MoveTo(editor.Caret));
    }

    protected internal override void Step()
    {
        // What was typed in the frame in which the focus came has been handled by the field that had it.
        if (!HasFocus || focusFrame == Clock.Frame) return;
        for (int i = 0; i < Inputs.Typed.Count; i++) (UiFocus.Selected as InputField)?.Take(Inputs.Typed[i]);
    }

    protected internal override void LateStep()
    {
        if (needsShowing || view.IsOutdated) Show();
        bool editing = HasFocus && !IsReadOnly;
        view.ShowCaret(editing && !editor.HasSelection && (Clock.Time - restingSince) % (2 * BlinkSeconds) < BlinkSeconds);
        if (HasFocus) Announce(editing ? view.CaretOnScreen : null);
    }

    private void Take(Typing typing)
    {
        if (typing.Key != Key.None)
        {
            // While an input method composes, the editing keys are its own.
            if (composition == "" && Intercepts?.Invoke(typing.Key) != true) Change(() => Obey(typing.Key, typing.Modifiers));
        }
        else if (!IsReadOnly)
        {
            (composition, compositionCaret) = (typing.Composition ?? "", typing.Caret);
            Change(() =>
            {
                if (typing.Text != null) editor.Insert(typing.Text);
                else if (composition != "" && editor.HasSelection) editor.DeleteTo(editor.Caret);
            });
        }
    }

    private void Change(Action change)
    {
        (previousColumn, columnToKeep) = (columnToKeep, null);
        change();
        (needsShowing, restingSince) = (true, Clock.Time);
        view.SetText(Draft);
        bool textChanged = Text != reportedText;
        if (textChanged) ValueChanged.Raise(reportedText = Text);
        if (textChanged || Draft != reportedDraft) DraftChanged.Raise(reportedDraft = Draft);
    }

    private void CommitComposition()
    {
        string unfinished = composition;
        DropComposition();
        if (unfinished != "") Change(() => editor.Insert(unfinished));
    }

    private void DropComposition()
    {
        // Stopping the text input is what makes the input method forget it too.
        if (composition != "") Announce(null);
        composition = "";
    }

    private void Show()
    {
        needsShowing = false;
        UiCanvas.UpdateLayout();
        if (composition != "")
        {
            view.Underline(Caret, Caret + composition.Length);
            view.PlaceCaret(Caret + (compositionCaret >= 0 ? Math.Min(compositionCaret, composition.Length) : composition.Length));
            return;
        }
        view.Highlight(editor.SelectionStart, editor.SelectionEnd, SelectionColor);
        view.PlaceCaret(HasFocus ? Caret : 0);
    }

    /// <summary>Tells the system where an input method may show its candidates, or with null that typing has ended.</summary>
    private void Announce(Rect? caret)
    {
        if (caret == announcedCaret) return;
        announcedCaret = caret;
        if (caret is { } place) Host.Desktop.StartTextInput(place);
        else Host.Desktop.StopTextInput();
    }
}
