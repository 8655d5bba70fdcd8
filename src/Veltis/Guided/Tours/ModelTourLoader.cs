/*
 * Reads tours from JSON and registers them along with their stops, so that both can be found by
 * id. ParseJSON builds a tour with its pictures and then its stops in order, linking each stop to
 * the tour and its index. PartsOf and Searchable tell the base loader which stops belong to a tour
 * and which records the search may show.
 */
namespace Veltis.Guided;

/// <summary>The registry of the tours, and of every stop in them.</summary>
[MainScenePart]
public sealed class ModelTourLoader() : PartedContentLoader<ModelTour, TourStop>(ModelTour.Type, searchOrder: 10)
{
    public const string ThumbnailFolder = "Contentful/modelTours/thumbnails/";

    /// <summary>
    /// The cast relies on the registered loader of tours being of this class.
    /// </summary>
    public static new ModelTourLoader? instance => (ModelTourLoader?)ContentLoader<ModelTour>.instance;

    public static new ModelTourLoader Required => (ModelTourLoader)ContentLoader<ModelTour>.Required;

    /// <summary>Raised with the registered stop, once it has taken the texts of a newer one.</summary>
    public Signal<TourStop> onTourStopUpdated => PartUpdated;

    public TourStop? GetStopWithID(string? id) => PartWithID(id);

    public override ModelTour? ParseJSON(string json)
    {
        if (ParseEntry(json, "model tours") is not { } entry) return null;
        // Cuts the extension at the last dot, so "heart.v2.png" looks for "heart.v2"; a name
        // without a dot is used whole. No file name gives no picture.
        Sprite? Variant(string field) => FileName(entry, field) is { Length: > 0 } file
            ? Sprite.Find(ThumbnailFolder + (file.LastIndexOf('.') is int dot and >= 0 ? file[..dot] : file))
            : null;

        var fields = entry["fields"];
        var tour = new ModelTour(entry)
        {
            Thumbnail = fields["thumbnail"].Exists ? FindThumbnail(entry, ThumbnailFolder, fields["title"].Text, "model tour") : null,
            MaleThumbnail = Variant("maleThumbnail"),
            FemaleThumbnail = Variant("femaleThumbnail"),
            HealthKitThumbnail = Variant("healthKitThumbnail"),
        };
        foreach (var stopEntry in fields["stops"].Items)
        {
            var stop = ModelTourStop.Read(stopEntry);
            if (stop == null) Log.Warning("Unsupported tour stop type. Assuming model tour stop for now.");
            // An unsupported entry still becomes a plain stop, so the indices of the stops after
            // it match the entry; links and saved states refer to stops by index.
            stop ??= new ModelTourStop(stopEntry);
            (stop.Index, stop.AssociatedTour) = (tour.Stops.Count, tour);
            // Comes after the index is taken from the count, so the first stop gets 0.
            tour.AddStop(stop);
        }
        return tour;
    }

    public override List<PemrodAsset> GetAllContentAsPemrodAssets() =>
        [.. GetAllContent().Where(tour => !tour.IgnoreContentSearch).Select(tour => tour.PemrodAsset)];

    protected override IEnumerable<TourStop> PartsOf(ModelTour content) => content.Stops;

    /// <summary>
    /// Each record is judged by its own flag, so a tour that is left out doesn't take its stops
    /// with it here.
    /// </summary>
    protected override IEnumerable<ContentfulContent> Searchable(ModelTour content) => base.Searchable(content)
        .Where(record => record is not (Tour { IgnoreContentSearch: true } or ModelTourStop { IgnoreContentSearch: true }));
}
