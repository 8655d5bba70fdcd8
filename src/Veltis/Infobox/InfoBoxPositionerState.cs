/*
 * Each state slides the box to its Target and keeps dragging off on the way; arrival calls
 * FinishEnter, where the opened state alone turns dragging on. The off-screen and hide-menu states
 * add nothing to the base, so they differ only by type.
 */
namespace Veltis.Infobox;

/// <summary>A place of the info box; this base is the one off screen. The box can be dragged only once it has arrived in sight.</summary>
public abstract class InfoBoxPositionerState(InfoBoxPositioner owner) : State
{
    protected InfoBoxPositioner Positioner => owner;

    protected virtual float Target => owner.GetOffScreenPosition();

    public override void BeginEnter()
    {
        base.BeginEnter();
        owner.EnableInfoBoxDrag(false);
        owner.SlideTo(Target, defaultAnimationSpeed, FinishEnter);
    }

    public override void ForceEnter()
    {
        owner.EnableInfoBoxDrag(false);
        owner.SlideTo(Target, 0);
    }
}

public sealed class InfoBoxPositionerOpenedState(InfoBoxPositioner owner) : InfoBoxPositionerState(owner)
{
    protected override float Target => Positioner.GetReopenPosition();

    public override void BeginEnter()
    {
        base.BeginEnter();
        Positioner.ResetTrayReturn();
        if (InfoBoxPositioner.CheckForSystemTrayOverlap()) SystemsTray.Required.Close();
    }

    public override void FinishEnter()
    {
        Positioner.EnableInfoBoxDrag(true);
        base.FinishEnter();
    }

    public override void ForceEnter()
    {
        // Jumps to the open position, not to Target, which is the reopen position. No callback is
        // passed, so FinishEnter is called by hand; without it dragging would not be enabled here.
        Positioner.SlideTo(Positioner.GetOpenPosition(), 0);
        FinishEnter();
    }
}

public sealed class InfoBoxPositionerOffScreenState(InfoBoxPositioner owner) : InfoBoxPositionerState(owner);

public sealed class InfoBoxPositionerHideMenuState(InfoBoxPositioner owner) : InfoBoxPositionerState(owner);
