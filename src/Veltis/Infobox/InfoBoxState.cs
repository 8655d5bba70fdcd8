namespace Veltis.Infobox;

/// <summary>The box's layout for one mode.</summary>
/// <param name="shown">The one section, beside the header, that has a height in this mode.</param>
public abstract class InfoBoxState(string? shown = null) : State
{
    public const string TopHeader = "TopHeader", Timeline = "Timeline Controls", ExploreMuscle = "Explore Muscle";
    public const string ExploreTeeth = "Explore Teeth", Tour = "Tour Controls", CrossSection = "Cross Section Controls";
    public const string ModelTour = "Model Tour Controls";

    /// <summary>The sections whose height the mode decides; all others size themselves.</summary>
    public static IReadOnlyList<string> ModeSections { get; } =
        [TopHeader, Timeline, ExploreMuscle, ExploreTeeth, Tour, CrossSection, ModelTour];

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
        if (OpensAfterAnimation) InfoBoxPositioner.Required.Open();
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
        foreach (string name in ModeSections)
        {
            if (Box.Section(name) is { } section) section.MoveTo(name == TopHeader || name == shown ? section.DesiredHeight : 0, seconds);
        }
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
    protected override bool OpensWhenForced => false;
}

public sealed class InfoBoxToursState() : InfoBoxState(Tour)
{
    protected override void Relay() { }
}

public sealed class InfoBoxModelTourState() : InfoBoxLoadedContentState(ModelTour);

public sealed class InfoBoxVeltisCrossSectionState : InfoBoxLoadedContentState;

public sealed class InfoBoxMuscleActionsState() : InfoBoxState(Timeline);

public sealed class InfoBoxBonyLandmarksState : InfoBoxState;

public sealed class InfoBoxCrossSectionsState() : InfoBoxState(CrossSection);

public sealed class InfoBoxAnimatedSceneState() : InfoBoxState(Timeline);

public sealed class InfoBoxMuscleDetailsState() : InfoBoxState(ExploreMuscle);

/// <summary>The teeth section keeps its desired height at 0 in the landmark views that are not dental.</summary>
public sealed class InfoBoxGenericLandmarksState() : InfoBoxState(ExploreTeeth);

public sealed class InfoBoxDentalDetailsState() : InfoBoxState(ExploreTeeth);

public sealed class InfoBoxQuizState : InfoBoxState;
