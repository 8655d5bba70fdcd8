namespace Veltis.Guided;

/// <summary>One stop of a tour as it looked when the user saved it. Its texts follow the language; its view is the user's.</summary>
[LibraryKind(".modelTourStop")]
public sealed class ModelTourStopLibraryEntry : LibraryEntry
{
    public string modelTourStopJSON = "{}";

    public ModelTourStopLibraryEntry() { }

    public ModelTourStopLibraryEntry(string name, string timeline, string gender, ModelTourStop stop) : base(name)
    {
        var copy = stop.AsShownNow();
        (copy.Timeline, copy.Gender) = (timeline, gender);
        modelTourStopJSON = copy.GenerateJSON().ToString();
    }

    public override bool IsView => true;

    public override TileBadge Badge => TileBadge.Lesson;

    /// <summary>An empty stop when the file holds none.</summary>
    public ModelTourStop CreateTourStop()
    {
        if (Json.Parse(modelTourStopJSON) is not { } entry || ModelTourStop.Read(entry) is not { } stop) return new();
        var tours = ModelTourLoader.Required;
        var registered = tours.GetStopWithID(stop.Id);
        if (stop.GetType().IsInstanceOfType(registered)) stop.UpdateContent(registered);
        stop.AssociatedTour = tours.GetContentWithID(entry["fields"]["modelTourReferenceId"].Text);
        return stop;
    }

    public override bool Open(Action? report = null) =>
        CreateTourStop() is { Timeline: not "" } stop && ModelTourManager.Required.LoadModelTour(ModelTour.Of(stop), report: report);
}
