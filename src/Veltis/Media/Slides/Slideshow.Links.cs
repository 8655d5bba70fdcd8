namespace Veltis.Media;

// The slide that is on screen, for somebody else or for the next start.
public sealed partial class Slideshow : ILinkedMode, IResumedMode
{
    private const string LinkKind = "ss";

    int IResumedMode.Place => CurrentIndex;

    private bool IsShipped => CurrentSlideshow!.Id != ContentfulContent.Absent;

    /// <summary>Opens a shipped slideshow, or one slide by itself. False when nothing has this id.</summary>
    public bool OpenByID(string id, int startingIndex = 0) =>
        Registry.GetContentWithID(id) is { } slideshow ? Open(slideshow, startingIndex)
        : Registry.GetSlideWithID(id) is { } slide && Open(new() { Slides = [slide] });

    void ILinkedMode.Describe(LinkParameters link)
    {
        if (IsShipped) link.AddContent(LinkKind, CurrentSlideshow!.Id, CurrentIndex);
        else link.AddContent(LinkKind, CurrentSlide!.Id);
    }

    void IResumedMode.Remember(SaveState state)
    {
        state.SaveContentChange(CurrentSlideshow!);
        state.SaveStopChange(CurrentIndex);
        state.contentSettings = IsShipped ? CurrentSlideshow!.Id : CurrentSlide!.Id;
    }

    [ShareLinkTarget(LinkKind)]
    private static bool OpenShared(string id, LinkParameters link)
    {
        if (Required.OpenByID(id, link.Place)) return true;
        Log.Warning("Unable to parse slideshow content when decoding a share link. Provided ID : " + id);
        return false;
    }

    [ResumeStep(IllustrationSlideshow.Type)]
    private static bool Resume(SaveState state) => Required.OpenByID(state.contentSettings, state.stopIndex);
}
