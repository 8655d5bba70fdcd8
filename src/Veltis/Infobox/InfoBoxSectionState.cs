namespace Veltis.Infobox;

/// <summary>A look of a section: it fills the section, which then moves to the height that it wants.</summary>
public abstract class InfoBoxSectionState(IInfoBoxSection section) : State
{
    public override void BeginEnter()
    {
        base.BeginEnter();
        Fill();
        Resize();
    }

    public override void ForceEnter()
    {
        Fill();
        section.Data.MoveTo(TargetHeight(), 0, FinishEnter);
    }

    /// <summary>Follows a change of the content or of the room for it.</summary>
    public void Resize() => section.Data.MoveTo(TargetHeight(), defaultAnimationSpeed, FinishEnter);

    protected virtual void Fill() { }

    protected virtual float TargetHeight() => section.GetDesiredHeight();
}
