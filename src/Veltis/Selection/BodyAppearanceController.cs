namespace Veltis.Selection;

public enum BodyAppearanceColorState
{
    Selected,
    NotSelected,

    /// <summary>Selected, but paler while the body is being moved.</summary>
    Suppressed,
}

public enum BodyAppearanceAlphaState { Shown, Faded, Hidden }

/// <summary>
/// Whether one structure is selected, and whether it is shown, faded or hidden. These two states are the truth for everyone;
/// the renderer only follows them, at once when forced and otherwise over a fraction of a second.
/// </summary>
public class BodyAppearanceController : Component
{
    /// <summary>What is being hidden fades this far and then goes.</summary>
    private const float hiddenValue = 0.3f;

    private TaskHandle? currentAnimation;
    private Look solidLook = Look.Plain;
    private Rgb? pickColor;

    public BodyAppearanceColorState colorState { get; private set; } = BodyAppearanceColorState.NotSelected;
    public BodyAppearanceAlphaState alphaState { get; private set; }

    /// <summary>The kind of scene it belongs to: "" for the body, or "Action: ", "Dental: ", "Extra: ".</summary>
    public string modelType { get; private set; } = "";

    public Renderer Renderer => field ??= Get<Renderer>()!;

    private static BodyHighlightManager Tuning => BodyHighlightManager.Required;

    /// <summary>Takes the renderer as it stands, with its look and its picking colour, as the one to come back to.</summary>
    public virtual void SetModelType(string type) => (modelType, solidLook, pickColor) = (type, Renderer.Look, Renderer.PickColor);

    public bool IsVisible() => !IsHidden();

    public bool IsShown() => alphaState == BodyAppearanceAlphaState.Shown;

    public bool IsFaded() => alphaState == BodyAppearanceAlphaState.Faded;

    public bool IsHidden() => alphaState == BodyAppearanceAlphaState.Hidden;

    public bool IsSelected() => colorState != BodyAppearanceColorState.NotSelected;

    public bool IsAnimating() => currentAnimation is { IsRunning: true };

    public void SelectObject(bool force) => SetColorState(BodyAppearanceColorState.Selected, force);

    public void DeselectObject(bool force) => SetColorState(BodyAppearanceColorState.NotSelected, force);

    public void SuppressObjectSelection(bool force)
    {
        if (IsSelected()) SetColorState(BodyAppearanceColorState.Suppressed, force, suppressingOrRestoring: true);
    }

    public void RestoreObjectSelection(bool force)
    {
        if (IsSelected()) SetColorState(BodyAppearanceColorState.Selected, force, suppressingOrRestoring: true);
    }

    public void SetAlphaState(BodyAppearanceAlphaState state, bool force)
    {
        if (state == alphaState) return;
        alphaState = state;
        // Already while it fades away, a tap goes through to what lies behind it.
        Renderer.PickColor = IsHidden() ? null : pickColor;
        BeginAnimating(force, suppressingOrRestoring: false);
    }

    public Color DetermineTargetColor()
    {
        var tint = colorState switch
        {
            BodyAppearanceColorState.Selected => Tuning.selectionColor,
            BodyAppearanceColorState.Suppressed => Color.Lerp(Color.White, Tuning.selectionColor, Tuning.suppressValue),
            _ => Color.White,
        };
        return tint.WithAlpha(IsShown() ? 1 : IsFaded() ? Tuning.fadeValue : hiddenValue);
    }

    /// <summary>Leaves the renderer as far on its way as it is, until the next change of state.</summary>
    public void StopAnimating() => currentAnimation?.Stop();

    /// <summary>Gives the renderer the look of the current state now.</summary>
    public void ForceUpdate()
    {
        StopAnimating();
        (Renderer.Tint, Renderer.Visible, currentAnimation) = (DetermineTargetColor(), IsVisible(), null);
    }

    public Look GetSolidMaterial() => solidLook;

    /// <summary>Takes off whatever a view has painted on the structure.</summary>
    public void ResetShader() =>
        (Renderer.Look, Renderer.Substitute, Renderer.Map, Renderer.MapColors, Renderer.ShowsMap) = (solidLook, null, null, null, false);

    // An inactive object loses its tasks; without this it would come back half faded.
    protected override void OnDisabled()
    {
        if (currentAnimation != null && Object.Alive()) ForceUpdate();
    }

    private void SetColorState(BodyAppearanceColorState state, bool force, bool suppressingOrRestoring = false)
    {
        if (state == colorState) return;
        colorState = state;
        Renderer.ShinesThrough = IsSelected();
        BeginAnimating(force, suppressingOrRestoring);
    }

    private void BeginAnimating(bool force, bool suppressingOrRestoring)
    {
        if (force || !IsRunning || (IsHidden() && !Renderer.Visible))
        {
            ForceUpdate();
            return;
        }
        var target = DetermineTargetColor();
        float seconds =
            suppressingOrRestoring ? Tuning.suppressSpeed : target.A > Renderer.Tint.A ? Tuning.fadeInSpeed : Tuning.fadeOutSpeed;
        StopAnimating();
        currentAnimation = StartTask(AnimateColorChange(target, seconds));
    }

    private IEnumerator<Wait> AnimateColorChange(Color targetColor, float maxTime)
    {
        Renderer.Visible = true;
        var start = Renderer.Tint;
        for (float elapsed = 0; elapsed < maxTime; elapsed += Clock.Delta)
        {
            Renderer.Tint = Color.Lerp(start, targetColor, elapsed / maxTime);
            yield return Wait.NextFrame;
        }
        ForceUpdate();
    }
}

/// <summary>Faded skin is drawn over all other glass, and hair over the skin.</summary>
public sealed class SkinAppearanceController : BodyAppearanceController
{
    private const int SkinQueue = 3010, HairQueue = 3012;

    public override void SetModelType(string type)
    {
        base.SetModelType(type);
        Renderer.Queue = Renderer.Look.Kind == "hair" ? HairQueue : SkinQueue;
    }
}
