/*
 * Each state sets up the name area in Fill by calling back into the owning control: with the trail
 * closed, with it open, or with the name alone. The off state fills nothing, and the control then
 * asks for no height.
 */
namespace Veltis.Infobox;

/// <summary>A look of the name area. The rows of a trail that is closing stay until it has folded away.</summary>
public abstract class SelectedObjectInfoState : InfoBoxSectionState
{
    protected SelectedObjectInfoState(SelectedObjectInfoControl owner) : base(owner) => (Names, defaultAnimationSpeed) = (owner, 0.25f);

    protected SelectedObjectInfoControl Names { get; }

    public override void FinishEnter()
    {
        Names.DestroyBreadcrumb();
        base.FinishEnter();
    }

    /// <summary>
    /// The button row is resized first, because on a low screen it folds away while the trail is
    /// open, and the trail's window is measured from the room that is left.
    /// </summary>
    protected override float TargetHeight()
    {
        VisibilityButtonsControl.instance?.Resize();
        return base.TargetHeight();
    }
}

public sealed class SelectedObjectInfoOffState(SelectedObjectInfoControl owner) : SelectedObjectInfoState(owner);

public sealed class SelectedObjectInfoBreadcrumbNormalState(SelectedObjectInfoControl owner) : SelectedObjectInfoState(owner)
{
    protected override void Fill() => Names.UpdateBreadcrumbTrailAvailability();
}

public sealed class SelectedObjectInfoBreadcrumbOpenState(SelectedObjectInfoControl owner) : SelectedObjectInfoState(owner)
{
    protected override void Fill()
    {
        Names.LoadBreadcrumb();
        Names.UpdateBreadcrumbTrailAvailability();
    }
}

public sealed class SelectedObjectInfoBreadcrumbTextOnlyState(SelectedObjectInfoControl owner) : SelectedObjectInfoState(owner)
{
    protected override void Fill() => Names.DisableBreadcrumbTrail();
}
