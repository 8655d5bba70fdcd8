/*
 * Describes the current stop in link parameters and opens a tour from them again, for share links
 * and for resuming. DescribeStop writes the state for both uses, and ConfigureTourStop applies it
 * to a copy of the stop. OpenShared and Resume differ in how they find the tour, then load it with
 * that copy, so the registered stop keeps its own settings.
 */
namespace Veltis.Guided;

// A stop as it is on screen, for somebody else or for the next start. Both are told in the parameters of a link.
public sealed partial class ModelTourManager : ILinkedMode, IResumedMode
{
    private const string LinkKind = "mt";

    int IResumedMode.Place => m_currentIndex;

    /// <summary>
    /// A copy of the stop in the state that the link tells. What the link lacks, or has in a damaged form, stays the stop's own.
    /// </summary>
    public static ModelTourStop ConfigureTourStop(ModelTourStop tourStop, LinkParameters link)
    {
        var copy = tourStop.Copy();
        // The view is used if it shows something in the stop's scene; otherwise timeline and
        // gender both stay the stop's own, as they change together.
        if (link.View is { } view && view.ShowsAnythingIn(copy.Scene == ModelTourStop.None ? "" : copy.Scene)) (copy.Timeline, copy.Gender) = (view.ToString(), link.Gender);
        if (copy is BeatingHeartTourStop heart) HeartSettingsCode.Apply(link, heart);
        return copy;
    }

    void ILinkedMode.Describe(LinkParameters link)
    {
        var (tour, stop) = (CurrentModelTour!, CurrentTourStop!);
        // A tour with an id is told by id and index. Failing that, a registered stop is told by
        // its own id, and if neither can be looked up, the plain view is described.
        if (tour.Id != ContentfulContent.Absent) DescribeStop(link.AddContent(LinkKind, tour.Id, m_currentIndex));
        else if (ModelTourLoader.Required.GetStopWithID(stop.Id) != null) DescribeStop(link.AddContent(LinkKind, stop.Id));
        else guiMenu.Required.DescribePlainView(link);
    }

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveContentChange(CurrentModelTour!);
        state.SaveStopChange(m_currentIndex);
        state.contentSettings = DescribeStop(new()).ToString();
    }

    [ShareLinkTarget(LinkKind)]
    private static bool OpenShared(string id, LinkParameters link)
    {
        var tours = ModelTourLoader.Required;
        if (tours.GetContentWithID(id) is { } tour) return OpenAt(tour, link.Place, link);
        // A stop found by its own id is opened as a tour made from its configured copy.
        if (tours.GetStopWithID(id) is ModelTourStop stop) return Required.LoadModelTour(ModelTour.Of(ConfigureTourStop(stop, link)));
        Log.Warning("Unable to parse model tour content when decoding a share link. Provided ID : " + id);
        return false;
    }

    [ResumeStep(ModelTour.Type)]
    private static bool Resume(SaveState state)
    {
        var tours = ModelTourLoader.Required;
        // A tour without an id is in no registry, so it is rebuilt from the JSON saved with the
        // state.
        var tour = state.ContentID == ContentfulContent.Absent
            ? tours.ParseJSON(state.contentJSON)
            : tours.GetContentWithID(state.ContentID);
        var settings = new LinkParameters(state.contentSettings);
        // Fails when the index has no stop or its scene is unknown, before anything is loaded.
        return tour?.Stops.ElementAtOrDefault(state.stopIndex) is ModelTourStop stop
            && (stop.Scene == ModelTourStop.None || ExtraScenes.Knows(stop.Scene)) && OpenAt(tour, state.stopIndex, settings);
    }

    private static bool OpenAt(ModelTour tour, int index, LinkParameters link)
    {
        // An index past the end starts the tour over: 5 in a tour of three stops becomes 0. A
        // negative index, or a tour without stops, finds no stop and gives false.
        if (index >= tour.Stops.Count) index = 0;
        return tour.Stops.ElementAtOrDefault(index) is ModelTourStop stop
            && Required.LoadModelTour(tour, index, ConfigureTourStop(stop, link));
    }

    private LinkParameters DescribeStop(LinkParameters link)
    {
        // Reads the heart's settings as shown now, so changes made on the panel go into the link;
        // other stops add just the view.
        if (CurrentTourStop!.AsShownNow() is BeatingHeartTourStop heart) HeartSettingsCode.Describe(heart, link);
        return link.AddView();
    }
}
