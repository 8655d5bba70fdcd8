namespace Engine.Canvas;

public enum ControlState { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>What a control's target graphic is multiplied by in each state.</summary>
public readonly record struct StateTints(Color Normal, Color Highlighted, Color Pressed, Color Selected, Color Disabled)
{
    public static readonly StateTints None = new(Color.White, Color.White, Color.White, Color.White, Color.White);
    public static readonly StateTints Standard = None with { Pressed = new(0.86f, 0.86f, 0.86f, 1), Disabled = new(1, 1, 1, 0.4f) };

    public Color For(ControlState state) => state switch
    {
        ControlState.Highlighted => Highlighted,
        ControlState.Pressed => Pressed,
        ControlState.Selected => Selected,
        ControlState.Disabled => Disabled,
        _ => Normal,
    };
}

/// <summary>A control that can be hovered, pressed, selected and disabled.</summary>
public class Selectable : UiComponent, IPointerEnter, IPointerExit, IPointerDown, IPointerUp
{
    private const float DisabledAlpha = 0.45f;

    // Mid grey shows on light and dark alike.
    private static readonly Color HoverWash = new(0.5f, 0.54f, 0.58f, 0.13f), PressWash = HoverWash with { A = 0.24f };

    private bool hovered, held;

    public bool Interactable { get; set { field = value; RefreshState(); } } = true;

    /// <summary>The graphic that shows the state: by its tint and, when it is a box, by a faint wash under the pointer.</summary>
    public Graphic? Target { get; set { field = value; ShowState(); } }

    public StateTints Tints { get; set { field = value; ShowState(); } } = StateTints.Standard;

    /// <summary>Fades the whole control, not only its target, while it is not interactable.</summary>
    public bool FadesWhenDisabled { get; set { field = value; ShowState(); } }

    public Signal<bool> FocusChanged { get; } = new();

    public ControlState State { get; private set; }

    public bool HasFocus => UiFocus.Selected == this;

    /// <summary>Whether keys are this control's alone while it is selected.</summary>
    public virtual bool TakesKeyboard => false;

    public virtual CursorShape Cursor => TakesKeyboard ? CursorShape.Text : CursorShape.Hand;

    /// <summary>Interactable itself and not switched off by a group above.</summary>
    public bool IsInteractable
    {
        get
        {
            for (var rect = IsAttached ? Rect : null; rect != null; rect = rect.Parent)
                if (rect.Object.Get<FadeGroup>() is { Enabled: true, Interactable: false }) return false;
            return Interactable;
        }
    }

    /// <summary>Shown, enabled and interactable.</summary>
    public bool AcceptsInput => IsRunning && IsInteractable;

    public void Select()
    {
        if (AcceptsInput) UiFocus.Select(this);
    }

    public virtual void OnPointerEnter(PointerEvent pointer) => Note(ref hovered, true);

    public virtual void OnPointerExit(PointerEvent pointer) => Note(ref hovered, false);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        Note(ref held, true);
        Select();
    }

    public virtual void OnPointerUp(PointerEvent pointer) => Note(ref held, false);

    protected virtual void OnFocus() { }

    protected virtual void OnBlur() { }

    /// <summary>Called on every change of state, and once when the control first runs.</summary>
    protected virtual void OnStateChanged(ControlState state) => ShowState();

    protected override void Begin() => OnStateChanged(State);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RefreshState();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        hovered = held = false;
        if (HasFocus) UiFocus.Clear();
        RefreshState();
    }

    internal void NoteFocus(bool focused)
    {
        if (focused) OnFocus();
        else OnBlur();
        FocusChanged.Raise(focused);
        RefreshState();
    }

    internal void RefreshState()
    {
        var state = !IsInteractable ? ControlState.Disabled
            : hovered ? held ? ControlState.Pressed : ControlState.Highlighted
            : HasFocus ? ControlState.Selected : ControlState.Normal;
        if (state == State) return;
        State = state;
        OnStateChanged(state);
        if (state == ControlState.Disabled && HasFocus) UiFocus.Clear();
    }

    private void Note(ref bool flag, bool value)
    {
        flag = value;
        RefreshState();
    }

    private void ShowState()
    {
        if (FadesWhenDisabled && IsAttached) Object.GetOrAdd<FadeGroup>().Alpha = State == ControlState.Disabled ? DisabledAlpha : 1;
        Target?.Tint = Tints.For(State);
        if (Target is Box box)
            box.Wash = State switch { ControlState.Highlighted => HoverWash, ControlState.Pressed => PressWash, _ => default };
    }
}
