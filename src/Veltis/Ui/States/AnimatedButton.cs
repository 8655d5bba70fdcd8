namespace Veltis.Ui;

/// <summary>Something that the user drags about; a click that ends such a drag switches none of its buttons on.</summary>
public interface IDragOwner
{
    bool IsDragging();
}

/// <summary>
/// The look of a push or toggle button. The click itself is raised by the plain <see cref="button"/> beside it, which is added
/// after this component, so that its listeners find the toggle already switched.
/// </summary>
public partial class AnimatedButton : StateMachine, IThemed
{
    /// <summary>Off makes a push button, which never stays on.</summary>
    public bool usesDownState = true;

    /// <summary>A click does not switch the button on; its owner does.</summary>
    public bool waitToGoToDownState;

    public bool onceOnStaysOn, allowedToPressWhileStayingOn;
    public bool usesSizeChanging = true;
    public bool pulsesWhileOn, pulseText;
    public string pulseImageID = "pulse_blue", pulseTextID = "pulse_blue";
    public float pulseSpeed = 0.75f, animationSpeed = 0.25f, sizeChangeAnimationSpeed = 0.25f;
    public float disabledAlphaMultiplier = 0.25f, sizeAdjustmentMultiplier = 0.8f;

    public Graphic? background, image, text;
    public ToggleCS? imageToggle;
    public readonly List<Graphic> extraBackgrounds = [], extraImages = [], extraTexts = [];

    public string bgUpNormalID = "", bgUpPressedID = "", bgDownNormalID = "", bgDownPressedID = "", bgDisabledID = "";
    public string imageUpNormalID = "", imageUpPressedID = "", imageDownNormalID = "", imageDownPressedID = "", imageDisabledID = "";
    public string textUpNormalID = "", textUpPressedID = "", textDownNormalID = "", textDownPressedID = "", textDisabledID = "";

    private bool initialized;
    private State? targetStateWhenInitialized;

    public AnimatedButton()
    {
        animation = new(this);
        Styled(ButtonStyle.Quiet);
    }

    public Clip animation { get; }

    public Button button => field ??= Object.GetOrAdd<Button>();

    /// <summary>For a button that was made with an icon.</summary>
    public void ShowIcon(string name) => ((Image)image!).Sprite = Icons.Get(name);

    /// <summary>Takes all fifteen colour ids from a style.</summary>
    public AnimatedButton Styled(ButtonStyle style)
    {
        (bgUpNormalID, bgUpPressedID, bgDownNormalID, bgDownPressedID, bgDisabledID) = style.Ground;
        (imageUpNormalID, imageUpPressedID, imageDownNormalID, imageDownPressedID, imageDisabledID) = style.Content;
        (textUpNormalID, textUpPressedID, textDownNormalID, textDownPressedID, textDisabledID) = style.Content;
        ApplyTheme();
        return this;
    }

    /// <summary>Makes this a button that stays on until it is clicked again, or with <paramref name="staysOn"/> a tab.</summary>
    public AnimatedButton Toggling(bool staysOn = false)
    {
        (usesDownState, onceOnStaysOn) = (true, staysOn);
        return this;
    }

    public void TurnOn(bool force = false, bool changeClicking = false) =>
        Switch(usesDownState ? new AnimatedDownNormalState(this) : new AnimatedUpNormalState(this), force, changeClicking);

    public void TurnOff(bool force = false, bool changeClicking = false) => Switch(new AnimatedUpNormalState(this), force, changeClicking);

    public void Disable(bool force = false, bool changeClicking = false) => Switch(new AnimatedDisabledState(this), force, changeClicking);

    /// <summary>A push button counts as on unless it is disabled.</summary>
    public bool IsOn() => usesDownState
        ? CurrentState is AnimatedDownNormalState or AnimatedDownPressedState
        : CurrentState is null or AnimatedUpNormalState or AnimatedUpPressedState;

    public bool IsPressed() =>
        CurrentState is AnimatedUpPressedState || (usesDownState ? CurrentState is AnimatedDownPressedState : !initialized);

    public bool IsActive() => CurrentState is not AnimatedDisabledState;

    /// <summary>Shows the current state anew, at once: after a change of theme, of colour ids or of elements.</summary>
    public void ApplyTheme() => CurrentState?.ForceEnter();

    public override void ChangeState(State newState, bool skipIfSame = true, bool simultaneous = false)
    {
        if (initialized) base.ChangeState(newState, skipIfSame, simultaneous);
        else targetStateWhenInitialized = newState;
    }

    protected override void Wake()
    {
        initialized = true;
        ForceState(targetStateWhenInitialized ?? new AnimatedUpNormalState(this));
        targetStateWhenInitialized = null;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (pulsesWhileOn) ApplyTheme();
    }

    private void Switch(State state, bool force, bool changeClicking)
    {
        isClicking |= changeClicking;
        if (!force && Object.ActiveSelf) ChangeState(state);
        else if (initialized) ForceState(state);
    }
}
