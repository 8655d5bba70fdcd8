/*
 * Moves the tray's frame to the place of a state and fades its card in or out. BeginEnter animates
 * there and ends in ForceEnter, which sets the exact final values, so both ways in give the same
 * result.
 */
namespace Veltis.Toolbar;

/// <summary>A place of the tray. It fades as it leaves, since the bar that it slides behind is not quite opaque.</summary>
public abstract class SystemsTrayState(SystemsTray tray, Func<Vector2> place, bool inSight, float seconds = 0.3f) : State
{
    protected const float TabletSeconds = 0.4f;

    public override void BeginEnter()
    {
        base.BeginEnter();
        var look = tray.card.Object.GetOrAdd<FadeGroup>();
        // Switched on before it fades in; a departing card stays active until ForceEnter.
        if (inSight) tray.card.Object.SetActive(true);
        // Starts from the present position and alpha, so a reversal in mid-slide does not jump.
        tray.animation.Clear()
            .Add(tray.Rect.X, place().X, defaultAnimationSpeed, x => tray.Rect.X = x)
            .Add(tray.Rect.Y, place().Y, seconds, y => tray.Rect.Y = y)
            .Add(look.Alpha, inSight ? 1 : 0, seconds, alpha => look.Alpha = alpha)
            .Play(ForceEnter);
        if (this is SystemsTrayClosedStateIPhone) LeftUnsafeAreaManager.instance?.FadeIn(force: false);
        else LeftUnsafeAreaManager.instance?.FadeOut(force: false);
    }

    public override void ForceEnter()
    {
        tray.animation.Clear();
        // The place is worked out again, as the screen may have changed during the slide.
        tray.Rect.AnchoredPosition = place();
        tray.card.Faded(inSight ? 1 : 0).Object.SetActive(inSight);
        FinishEnter();
    }
}

public sealed class SystemsTrayInactiveState(SystemsTray tray)
    : SystemsTrayState(tray, tray.GetOffPosition, inSight: false, UniversalAppMaster.IsIPad() ? TabletSeconds : 0.3f);

public sealed class SystemsTrayOpenStateIPad(SystemsTray tray) : SystemsTrayState(tray, tray.GetOnPosition, inSight: true, TabletSeconds);

public sealed class SystemsTrayOpenStateIPhone(SystemsTray tray) : SystemsTrayState(tray, tray.GetOnPosition, inSight: true);

/// <summary>
/// Looks the same as inactive on the phone, but IsActive counts it.
/// </summary>
public sealed class SystemsTrayClosedStateIPhone(SystemsTray tray) : SystemsTrayState(tray, tray.GetOffPosition, inSight: false);

/// <summary>
/// Leaves to the left at the open height, on the tablet too.
/// </summary>
public sealed class SystemsTrayOffScreenState(SystemsTray tray) : SystemsTrayState(tray, tray.GetOffScreenEnterPosition, inSight: false);
