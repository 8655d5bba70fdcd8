namespace Veltis.Guided;

/// <summary>A tour of plain views without stories. The three lists hold one item for each step.</summary>
[LibraryKind(".tour")]
public sealed class TourLibraryEntry : LibraryEntry
{
    /// <summary>Above 0 it names a shipped thumbnail.</summary>
    public int sampleNumber;

    public List<string> timelineList = [], genderList = [], sceneList = [];

    public TourLibraryEntry() { }

    public TourLibraryEntry(string name) : base(name) { }

    public override LibraryShelf Shelf => LibraryShelf.Tours;

    public override bool Open(Action? report = null) => ActivateTourStep(0, report: report);

    public override Picture? LoadThumbTex() =>
        sampleNumber > 0 ? Sprite.Find($"universal_assets/sprites/sample_tour_{sampleNumber}")?.Picture : base.LoadThumbTex();

    /// <summary>False, and nothing happens, for a step that cannot be read.</summary>
    /// <param name="step">Before the first comes the last, and after the last the first.</param>
    /// <param name="timeline">Is shown in place of the step's own script.</param>
    public bool ActivateTourStep(int step, string? timeline = "", Action? report = null)
    {
        if (timelineList.Count == 0) return false;
        step = step < 0 ? timelineList.Count - 1 : step >= timelineList.Count ? 0 : step;
        var view = new ViewLibraryEntry(name, string.IsNullOrEmpty(timeline) ? timelineList[step] : timeline,
            genderList.ElementAtOrDefault(step) ?? "", sceneList.ElementAtOrDefault(step) ?? "");
        // Opening the view leaves every mode, this tour too.
        return view.Open(() =>
        {
            ToursManager.SetTour(this, step);
            report?.Invoke();
        });
    }
}
