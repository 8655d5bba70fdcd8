/*
 * Keeps a strip as wide as the left screen inset and slides it out of view in full screen mode.
 * Begin ties it to the orientation and full screen signals. The strip starts transparent and
 * becomes visible through FadeIn, apart from where it has slid to. offScreen remembers which end
 * of the slide was asked for last, so a rotation can restore it at the new width.
 */
namespace Veltis.Toolbar;

/// <summary>Fills the strip under a notch at the phone's left edge while the tray is put away behind it.</summary>
public sealed class LeftUnsafeAreaManager : Singleton<LeftUnsafeAreaManager>
{
    private const float Seconds = 0.3f, OnScreenX = -1;

    private readonly UiRect strip;
    private readonly Tween slide, fade;
    private bool offScreen;

    private LeftUnsafeAreaManager(UiRect strip)
    {
        var look = strip.Faded(0).Get<FadeGroup>()!;
        this.strip = strip;
        slide = new(this, () => strip.X, x => strip.X = x);
        fade = new(this, () => look.Alpha, alpha => look.Alpha = alpha);
    }

    public static LeftUnsafeAreaManager AddTo(UiRect root)
    {
        var strip = root.AddFill("Left Unsafe Area", "systems_bg").Dock(Align.Left, 0).Passive();
        return strip.Object.Add(new LeftUnsafeAreaManager(strip.Rect));
    }

    public void UpdateFromRotation()
    {
        strip.Width = SetCanvasBounds.Required.Left();
        // Jumps because the hidden position depends on the width: a strip of 44 hides at -44,
        // which would be wrong after the width changes.
        slide.Jump(offScreen ? -strip.Width : OnScreenX);
    }

    public void AnimateOutForHideMenu()
    {
        offScreen = true;
        slide.To(-strip.Width, Seconds);
    }

    public void AnimateInForHideMenu()
    {
        offScreen = false;
        slide.To(OnScreenX, Seconds);
    }

    public void FadeIn(bool force) => FadeTo(1, force);

    public void FadeOut(bool force) => FadeTo(0, force);

    protected override void Begin()
    {
        // The strip was docked with width 0, so it needs its first measure here.
        UpdateFromRotation();
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        ToolBar.Current.fullScreenChanged.Add(this, on =>
        {
            if (on) AnimateOutForHideMenu();
            else AnimateInForHideMenu();
        });
    }

    private void FadeTo(float alpha, bool force)
    {
        if (force) fade.Jump(alpha);
        else fade.To(alpha, Seconds);
    }
}
