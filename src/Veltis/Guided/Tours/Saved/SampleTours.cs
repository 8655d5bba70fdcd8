namespace Veltis.Guided;

/// <summary>Lists the tours that ship for the library there, and tells the library how a tour is made of views.</summary>
[MainScenePart]
public sealed class SampleTours : Component
{
    private const string FileOfLanguage = "Contentful/sample_tours/sample_tours_", FallbackLanguage = "en";

    private readonly Dictionary<string, LibraryEntry> listed = [];

    protected override void Begin()
    {
        var (library, texts) = (FavoritesManager.Required, LocalizationManager.Required);
        library.TourMaker = ModelTourLibraryEntry.FromViews;
        foreach (var tour in ReadAndRegister(texts.currentLanguage))
        {
            if (Preferences.GetInt(ModelTourLibraryEntry.DeletionKeyOf(tour.Id)) != 0) continue;
            var entry = listed[tour.Id] = new ModelTourLibraryEntry(tour.Title, tour);
            entry.thumbFileName = tour.Thumbnail?.Name ?? entry.thumbFileName;
            library.AddSample(entry);
        }

        // Before the units, whose loader then tells the open tour of its new texts.
        texts.languageChanging.Add(this, language =>
        {
            foreach (var tour in ReadAndRegister(language)) listed.GetValueOrDefault(tour.Id)?.name = tour.Title;
            library.onSampleToursUpdated.Raise();
        });
    }

    private static List<ModelTour> ReadAndRegister(string language)
    {
        string path = FileOfLanguage + (Resources.Exists(FileOfLanguage + language) ? language : FallbackLanguage);
        var file = Resources.LoadJson(path) ?? Json.None;
        var loader = ModelTourLoader.Required;
        List<ModelTour> tours =
            [.. file["fields"]["content"].Items.Select(entry => loader.ParseJSON(entry.ToString())).OfType<ModelTour>()];
        tours.ForEach(loader.Register);
        return tours;
    }
}
