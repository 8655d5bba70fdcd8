namespace Veltis.Guided;

public interface ITour
{
    /// <summary>In the order in which they are shown.</summary>
    List<TourStop> Stops { get; }

    void AddStop(TourStop stop);
}

public class Tour : ContentfulContent, ITour
{
    public Tour(Json entry) : base(entry) => IgnoreContentSearch = entry["fields"]["ignoreContentSearch"].Bool;

    public Tour(
        string? contentTypeID, string? sysId, string? id, string? title, string? category, string? associatedWords,
        bool ignoreContentSearch, Sprite? thumbnail, List<TourStop>? stops = null)
        : base(contentTypeID, sysId, id, title, category, associatedWords, thumbnail) =>
        (IgnoreContentSearch, Stops) = (ignoreContentSearch, stops ?? []);

    public List<TourStop> Stops { get; } = [];
    public bool IgnoreContentSearch { get; set; }

    /// <summary>Only appends it: a saved stop keeps the link to the tour that it was saved from.</summary>
    public void AddStop(TourStop stop) => Stops.Add(stop);
}

public class TourStop : ContentfulContent
{
    public const int Unplaced = -1;

    public TourStop() { }

    public TourStop(Json entry) : base(entry) { }

    public TourStop(
        string? contentTypeID, string? sysId, string? id, string? title, string? category, string? associatedWords, Sprite? thumbnail,
        int index = Unplaced, ITour? associatedTour = null)
        : base(contentTypeID, sysId, id, title, category, associatedWords, thumbnail) =>
        (Index, AssociatedTour) = (index, associatedTour);

    public int Index { get; set; } = Unplaced;
    public ITour? AssociatedTour { get; set; }
}

/// <summary>A lesson: prepared views of the models, one after another, each with its story.</summary>
public sealed class ModelTour : Tour
{
    public const string Type = "modelTour";

    public ModelTour() : base(Json.None) => ContentTypeID = Type;

    public ModelTour(Json entry) : base(entry) { }

    /// <summary>A tour of this one stop.</summary>
    public static ModelTour Of(TourStop stop) => new() { Stops = { stop } };

    public override Json GenerateJSON()
    {
        var entry = base.GenerateJSON();
        if (Stops.Count > 0) entry["fields"]["stops"] = Json.Array(Stops.Select(stop => stop.GenerateJSON()));
        return entry;
    }
}
