namespace Veltis.Guided;

/// <summary>A whole tour: one that the user has put together, or a sample.</summary>
[LibraryKind(".modelTour")]
public sealed class ModelTourLibraryEntry : LibraryEntry
{
    public string modelTourJSON = "";

    public ModelTourLibraryEntry() { }

    public ModelTourLibraryEntry(string name, ModelTour tour) : base(name) => modelTourJSON = tour.GenerateJSON().ToString();

    public override LibraryShelf Shelf => LibraryShelf.Tours;

    /// <summary>The preference that keeps a sample tour off the list once the user has deleted it.</summary>
    public static string DeletionKeyOf(string tourID) => tourID + "_deleted";

    /// <summary>A saved view becomes a stop without a story, titled with its name.</summary>
    public static ModelTourLibraryEntry FromViews(string name, IReadOnlyList<LibraryEntry> views)
    {
        var tour = new ModelTour();
        foreach (var entry in views)
        {
            var stop = entry is ViewLibraryEntry view
                ? ModelTourStop.Showing(view.name, view.timeline, view.gender, view.scene)
                : ((ModelTourStopLibraryEntry)entry).CreateTourStop();
            stop.Index = tour.Stops.Count;
            tour.AddStop(stop);
        }
        return new(name, tour);
    }

    public ModelTour? CreateModelTour() => ModelTourLoader.Required.ParseJSON(modelTourJSON);

    public override bool Open(Action? report = null) => ModelTourManager.Required.LoadModelTour(CreateModelTour(), report: report);

    public override string GetThumbPath() => sample ? ModelTourLoader.ThumbnailFolder + thumbFileName : base.GetThumbPath();

    public override Picture? LoadThumbTex() => sample ? Sprite.Find(GetThumbPath())?.Picture : base.LoadThumbTex();

    public override void Delete()
    {
        base.Delete();
        if (sample && CreateModelTour() is { } tour) Preferences.SetInt(DeletionKeyOf(tour.Id), 1);
    }
}
