/*
 * Shows a tour as a tile and opens it on a click, at the found stop if the tile stands for one.
 * Once displayed, the tile listens for the tour loader's updates and then refreshes its data and
 * text.
 */
namespace Veltis.Guided;

/// <summary>The tile of a tour, or of one of its stops that the search has found.</summary>
[TileKind(ModelTour.Type), TileKind(ModelTourStop.Type), TileKind(BeatingHeartTourStop.Type)]
public sealed class ModelTourContent(string s, string i, ContentfulContent? d) : AssetContainerContent(s, i, d)
{
    private AssetContainerContentElement? listeningFor;

    public override TileBadge Badge => TileBadge.Lesson;

    protected override ContentfulContent? Pictured => Tour;

    /// <summary>
    /// Null when the data is neither a tour nor a stop that belongs to one.
    /// </summary>
    private ModelTour? Tour => data as ModelTour ?? (data as ModelTourStop)?.AssociatedTour as ModelTour;

    public override void OnClick()
    {
        if (Tour is not { } tour)
        {
            Log.Error($"Loading the wrong type ({data?.GetType().Name}) of data as ModelTourContent.");
            return;
        }
        // A tile of a whole tour starts at index 0, while a found stop with index 3 opens the tour
        // at its fourth stop.
        ModelTourManager.Required.LoadModelTour(tour, (data as ModelTourStop)?.Index ?? 0,
            report: () => PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Model Tour: " + data!.Id, data.Title));
    }

    public override void UpdateDisplay(SceneObject tileObject)
    {
        base.UpdateDisplay(tileObject);
        // The display can be updated many times for one element; remembering it avoids adding the
        // listener again.
        if (myElement is not { } element || element == listeningFor) return;
        listeningFor = element;
        ModelTourLoader.Required.onContentLoaderUpdateComplete.Add(element, OnContentLoaderUpdateComplete);
    }

    public void OnContentLoaderUpdateComplete()
    {
        // A tour is exchanged for its updated record; a stop keeps its object and just has its
        // text redrawn.
        if (data is ModelTour tour) data = ModelTourLoader.Required.GetUpdatedContent(tour);
        myElement?.ForceTextUpdate();
    }

    [LibraryPage(Order = 10)]
    private static MenuState Page() => new(ModelTour.Type, "lessons") { Icon = TileBadge.Lesson.Icon };
}
