/*
 * Shows the slice counter and the back, next and flip buttons, and hands presses on to the
 * CrossSectionManager, which holds the state. Step compares the manager's slice with the one last
 * shown and refreshes the row when they differ. A press passes through Press, which drops it while
 * the stack moves and otherwise reports it before acting.
 */
namespace Veltis.Modes;

/// <summary>The info box's row that steps through the slices of a cross section, and turns one over.</summary>
[InfoBoxPart(ModeSections.CrossSection, Order = InfoBoxPartAttribute.Header + 1, SizedByMode = true)]
public sealed class CrossSectionControl : CarouselControl<CrossSectionControl>
{
    /// <summary>
    /// Null until the first UpdateButtons, so that the first Step refreshes the row whatever the
    /// slice, -1 included.
    /// </summary>
    private int? shownFor;

    public AnimatedButton flipButton { get; private set; } = null!;

    private static CrossSectionManager Manager => CrossSectionManager.Required;

    /// <param name="slice">Its index; negative while the stack moves.</param>
    public void UpdateButtons(int slice)
    {
        shownFor = slice;
        // Of 5 slices, index 0 offers next and flip, index 4 offers back and flip, and -1 offers
        // none of the three.
        previousButton.Reflect(isOn: false, isOffered: slice > 0);
        nextButton.Reflect(isOn: false, isOffered: slice >= 0 && slice + 1 < Manager.GetCurrentTotalSlices());
        flipButton.Reflect(isOn: false, isOffered: slice >= 0);
        UpdateText();
    }

    public override void UpdateText() => text.Text = $"{Manager.GetCurrentSliceIndex() + 1}/{Manager.GetCurrentTotalSlices()}";

    public void PreviousButton() => Press("CS: Back", Manager.PreviousSlice);

    public void NextButton() => Press("CS: Next", Manager.NextSlice);

    public void FlipButton() => Press("CS: Flip", Manager.Flip);

    public override void PreviousStepButton() => PreviousButton();

    public override void NextStepButton() => NextButton();

    protected override void Build()
    {
        base.Build();
        flipButton = nextButton.Rect.Parent!.AddButton("xs_flip", FlipButton).Tall(nextButton.Rect.Height);
        flipButton.Get<LinearGroup>()!.Padding = (Space.M, 0);
        previousButton.Wide(1.3f * Metrics.Touch);
        nextButton.Wide(1.3f * Metrics.Touch);
    }

    protected override void Step()
    {
        base.Step();
        // Movement counts as -1, so the buttons go when it starts and return when it ends, even on
        // the same slice after a flip.
        int slice = Manager.IsAnimating() ? -1 : Manager.currSlice;
        if (slice != shownFor) UpdateButtons(slice);
    }

    private static void Press(string reportedAs, Action act)
    {
        // The manager refuses such a press too, but testing here keeps it out of the statistics.
        if (Manager.IsAnimating()) return;
        PemrodAnalyticsWrapper.doEventHit(CrossSectionSliceViewer.ControlsCategory, reportedAs);
        act();
    }
}
