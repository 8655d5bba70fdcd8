namespace Veltis.Infobox;

/// <summary>The box's layout for one mode.</summary>
/// <param name="shown">Of the sections that are sized by the mode, the one beside the header that has a height in this one.</param>
public abstract class InfoBoxState(string? shown = null) : State
{
    public const string TopHeader = "TopHeader";

    /// <summary>Asking again in the same mode does not replay its entry.</summary>
    public virtual bool SkipIfSame => false;

    /// <summary>Something has changed about content that was open already. A box that the user has put aside then stays there.</summary>
    public bool GoesOn { get; set; }

    protected static InfoBox Box => InfoBox.Required;

    protected virtual bool OpensAfterAnimation => true;
    protected virtual bool OpensWhenForced => true;

    public override void BeginEnter()
    {
        base.BeginEnter();
        SizeSections(defaultAnimationSpeed);
        Relay();
        Box.StartTask(WaitForAnimation());
    }

    public override void FinishEnter()
    {
        // The mode may have been left meanwhile, and an empty box must not come back.
        if (OpensAfterAnimation && !GoesOn && (InfoBoxModes.KeepBoxOnScreen || InfoBoxModes.Selected != null)) InfoBoxPositioner.Required.Open();
        base.FinishEnter();
    }

    public override void ForceEnter()
    {
        SizeSections(seconds: 0);
        Box.UpdateSectionStates(force: true);
        if (OpensWhenForced) InfoBoxPositioner.Required.Open();
    }

    protected virtual void Relay() => Box.UpdateSectionStates(force: false);

    private void SizeSections(float seconds)
    {
        foreach (var section in Box.ModeSections)
            section.MoveTo(section.Object.Name == TopHeader || section.Object.Name == shown ? section.DesiredHeight : 0, seconds);
    }

    private IEnumerator<Wait> WaitForAnimation()
    {
        yield return Wait.Seconds(defaultAnimationSpeed);
        FinishEnter();
    }
}

/// <summary>For content whose loader opens the box and refreshes its sections itself, once it has loaded.</summary>
public abstract class InfoBoxLoadedContentState(string? shown = null) : InfoBoxState(shown)
{
    protected override bool OpensAfterAnimation => false;

    protected override void Relay() { }
}

public sealed class InfoBoxStandardViewState : InfoBoxState
{
    protected override bool OpensAfterAnimation => false;
    protected override bool OpensWhenForced => false;

    protected override void Relay() => Box.UpdateAfterSelectionChange();
}

public sealed class InfoBoxMicroanatomyState : InfoBoxLoadedContentState
{
    public override bool SkipIfSame => true;

    protected override bool OpensWhenForced => false;
}
