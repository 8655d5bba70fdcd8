namespace Veltis.Infobox;

/// <summary>What the area under the main buttons holds.</summary>
public abstract class DefinitionsAndDiseasesState : InfoBoxSectionState
{
    protected DefinitionsAndDiseasesState(DefinitionsAndDiseasesControl owner) : base(owner) => Area = owner;

    protected DefinitionsAndDiseasesControl Area { get; }

    protected override float TargetHeight()
    {
        VisibilityButtonsControl.instance?.Resize();
        SelectedObjectInfoControl.instance?.MakeWayForText();
        MainButtonsControl.instance?.Resize();
        RelatedContentButton.instance?.Resize();
        Area.TakingRoom.Raise();
        // By now it shows whether the others leave room for both, text and buttons.
        VisibilityButtonsControl.instance?.Resize();
        // An area that is folding away keeps its text where it is.
        if (!Area.IsOn()) return 0;
        Area.UpdateScrollbar();
        return Area.GetAllowedHeight();
    }
}

/// <summary>The last content stays until the area has folded away.</summary>
public sealed class DefinitionsAndDiseasesNotExpandedState(DefinitionsAndDiseasesControl owner) : DefinitionsAndDiseasesState(owner)
{
    public override void FinishEnter()
    {
        Area.Clear();
        base.FinishEnter();
    }
}

public sealed class DefinitionsAndDiseasesExpandedForDefinitionsState(DefinitionsAndDiseasesControl owner)
    : DefinitionsAndDiseasesState(owner)
{
    protected override void Fill() => Area.UpdateContentWithDefinitions();
}

public sealed class DefinitionsAndDiseasesExpandedForDiseasesState(DefinitionsAndDiseasesControl owner, bool nihNeedsUpdate)
    : DefinitionsAndDiseasesState(owner)
{
    protected override void Fill() => Area.UpdateContentWithDiseases(nihNeedsUpdate);
}

public sealed class DefinitionsAndDiseasesExpandedForInfoState(DefinitionsAndDiseasesControl owner) : DefinitionsAndDiseasesState(owner)
{
    protected override void Fill() => Area.UpdateInfoTextArea();
}
