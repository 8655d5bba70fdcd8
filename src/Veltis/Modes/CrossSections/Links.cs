/*
 * Stores the open slice in the SaveState and opens it again at the next start, or from a link.
 * Each manager's Remember writes what its own Resume reads, and both Resume methods look the slice
 * up by its id and return false when it is not found.
 */
namespace Veltis.Modes;

// How the next start, and a link, find back to a slice.
public sealed partial class CrossSectionManager : IResumedMode
{
    internal const string Kind = "xsection";

    /// <summary>
    /// Two numbers for each slice: slice 3 gives 7, or 6 when its bottom is shown.
    /// </summary>
    int IResumedMode.Place => 2 * currTargetSlice + (currFlippedBottom ? 0 : 1);

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveViewChange(Kind);
        state.xsectionSlice = currentCrossSection!.slices[currTargetSlice].id;
        state.SaveTimelineAndFlipChange(IsAnimating() ? "" : state.viewTimeline, currFlippedBottom);
    }

    [DeepLinkTarget("xs")]
    private static bool CalledCrossSection(string id)
    {
        // An id that is not found here may belong to a unit's slice, so the other manager decides
        // the result.
        if (Required.FindSlice(id) is not { } slice) return VeltisCrossSectionManager.Required.OpenSlice(id);
        PemrodAnalyticsWrapper.doEventHit("Cross Sections via Link", slice.crossSection.id, LocalizationManager.Text(id));
        Required.DoCrossSectionStuff(slice);
        return true;
    }

    [ResumeStep(Kind)]
    private static bool Resume(SaveState state)
    {
        if (Required.FindSlice(state.xsectionSlice) is not { } shipped) return false;
        var copy = new CrossSectionObject(shipped);
        if (state.View is { } view)
        {
            // What it says is shown would hide the other slices for good.
            var slice = copy.crossSection.slices.Find(each => each.id == state.xsectionSlice)!;
            // The saved view replaces only the timeline of the side that is resumed; the other
            // side keeps its own.
            ref string timeline = ref state.xsectionFlip ? ref slice.bottomTimeline : ref slice.topTimeline;
            timeline = view.Without(TimelineCommand.EnableRender).ToString();
        }
        Required.DoCrossSectionStuff(copy, state.xsectionFlip);
        return true;
    }
}

public sealed partial class VeltisCrossSectionManager : IResumedMode
{
    void IResumedMode.Remember(SaveState state)
    {
        state.SaveViewChange();
        state.SaveContentChange(CurrentSlice!);
    }

    [ResumeStep(VeltisCrossSectionSlice.Type)]
    private static bool Resume(SaveState state) => VeltisCrossSectionLoader.Required.GetContentWithID(state.ContentID) is { } slice
        && new CrossSectionLibraryEntry("", state.View?.ToString() ?? slice.Timeline, slice).Open();
}
