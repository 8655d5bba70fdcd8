/*
 * Gives a button its five looks. Each state names three colour ids, and the shared base resolves
 * them and applies them to the background, image and text with their extras. BeginEnter fades
 * there on the button's one clip and then calls FinishEnter, while ForceEnter sets the end values
 * at once. Both go through Prepare first, which clears that clip, so two looks do not animate
 * against each other.
 */
namespace Veltis.Ui;

/// <summary>A look of an <see cref="AnimatedButton"/>. The five differ only in which of its colour ids they take.</summary>
public abstract class AnimatedButtonState : State
{
    protected readonly AnimatedButton button;

    /// <summary>
    /// The fade time is copied when the state is made, so a later change of animationSpeed reaches
    /// only states made after it.
    /// </summary>
    protected AnimatedButtonState(AnimatedButton button) => (this.button, defaultAnimationSpeed) = (button, button.animationSpeed);

    protected abstract (string Background, string Image, string Text) ColorIDs { get; }

    private bool IsDown => this is AnimatedDownNormalState or AnimatedDownPressedState;
    private bool IsPressed => this is AnimatedUpPressedState or AnimatedDownPressedState;
    private Vector2 IconScale => new(IsPressed ? button.sizeAdjustmentMultiplier : 1);

    public override void BeginEnter()
    {
        base.BeginEnter();
        var clip = Prepare();
        ForEachElement((element, color) => Fade(clip, element, color, defaultAnimationSpeed));
        // Starts from the scale the icon has now, so a press released halfway turns back without a
        // jump.
        if (button.usesSizeChanging && button.image?.Rect is { } icon)
            clip.Add(icon.LocalScale, IconScale, button.sizeChangeAnimationSpeed, scale => icon.LocalScale = scale);
        clip.Play(FinishEnter);
    }

    /// <summary>
    /// ApplyTheme calls this on the state already shown. Prepare has then cleared a running pulse,
    /// and FinishEnter starts it again.
    /// </summary>
    public override void ForceEnter()
    {
        Prepare();
        ForEachElement((element, color) => element.Color = color);
        button.image?.Rect.LocalScale = IconScale;
        FinishEnter();
    }

    protected static void Fade(Clip clip, Graphic element, Color to, float seconds)
    {
        // What is invisible has no hue to fade from or to.
        var from = element.Color.A == 0 ? to.WithAlpha(0) : element.Color;
        // Red to a clear colour ends as red with alpha 0, and clear to blue begins as blue with
        // alpha 0, so only the alpha moves.
        clip.Add(from, to.A == 0 ? from.WithAlpha(0) : to, seconds, color => element.Color = color);
    }

    protected virtual Color Resolve(string id, string offID) => ColorManager.GetColor(id);

    protected virtual Clip Prepare()
    {
        button.imageToggle?.setState(IsDown);
        // The pulse leaves the shared clip on PingPong; without this the next fade would run back
        // and forth.
        button.animation.Wrap = ClipWrap.Once;
        return button.animation.Clear();
    }

    private void ForEachElement(Action<Graphic, Color> apply)
    {
        var ids = ColorIDs;
        // The up-normal id goes along as a fallback, which only the disabled look uses.
        Apply(button.background, button.extraBackgrounds, Resolve(ids.Background, button.bgUpNormalID));
        Apply(button.image, button.extraImages, Resolve(ids.Image, button.imageUpNormalID));
        Apply(button.text, button.extraTexts, Resolve(ids.Text, button.textUpNormalID));

        void Apply(Graphic? main, List<Graphic> extras, Color color)
        {
            if (main != null) apply(main, color);
            foreach (var extra in extras) apply(extra, color);
        }
    }
}

public sealed class AnimatedUpNormalState(AnimatedButton owner) : AnimatedButtonState(owner)
{
    protected override (string, string, string) ColorIDs => (button.bgUpNormalID, button.imageUpNormalID, button.textUpNormalID);
}

public sealed class AnimatedUpPressedState(AnimatedButton owner) : AnimatedButtonState(owner)
{
    protected override (string, string, string) ColorIDs => (button.bgUpPressedID, button.imageUpPressedID, button.textUpPressedID);
}

public sealed class AnimatedDownPressedState(AnimatedButton owner) : AnimatedButtonState(owner)
{
    protected override (string, string, string) ColorIDs => (button.bgDownPressedID, button.imageDownPressedID, button.textDownPressedID);
}

public sealed class AnimatedDownNormalState(AnimatedButton owner) : AnimatedButtonState(owner)
{
    protected override (string, string, string) ColorIDs => (button.bgDownNormalID, button.imageDownNormalID, button.textDownNormalID);

    /// <summary>Starts the pulse. The next state's entry ends it by taking the clip over.</summary>
    public override void FinishEnter()
    {
        base.FinishEnter();
        // An inactive button starts no pulse here; OnEnabled enters the state anew through
        // ApplyTheme.
        if (!button.pulsesWhileOn || !button.Object.ActiveInHierarchy) return;
        var clip = button.animation.Clear();
        // The pulse swings between the colour just reached and the pulse colour. OfType drops a
        // missing background.
        foreach (var ground in button.extraBackgrounds.Prepend(button.background).OfType<Graphic>())
            Fade(clip, ground, ColorManager.GetColor(button.pulseImageID), button.pulseSpeed);
        if (button.pulseText && button.text != null) Fade(clip, button.text, ColorManager.GetColor(button.pulseTextID), button.pulseSpeed);
        clip.Wrap = ClipWrap.PingPong;
        clip.Play();
    }
}

public sealed class AnimatedDisabledState(AnimatedButton owner) : AnimatedButtonState(owner)
{
    protected override (string, string, string) ColorIDs => (button.bgDisabledID, button.imageDisabledID, button.textDisabledID);

    public override void BeginExit()
    {
        ForceExit();
        base.BeginExit();
    }

    public override void ForceExit() => button.button.Interactable = true;

    protected override Clip Prepare()
    {
        // Done here because both ways of entering pass through Prepare; both ways of leaving undo
        // it through ForceExit.
        button.button.Interactable = false;
        return base.Prepare();
    }

    /// <summary>
    /// A part without a disabled id keeps its up-normal hue and fades: at the default multiplier,
    /// alpha 0.8 becomes 0.2.
    /// </summary>
    protected override Color Resolve(string id, string offID) =>
        id != "" ? base.Resolve(id, offID) : ColorManager.GetColor(offID) * Color.White.WithAlpha(button.disabledAlphaMultiplier);
}
