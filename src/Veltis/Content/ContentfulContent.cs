namespace Veltis.Content;

/// <summary>The base of every record that a content registry holds.</summary>
public class ContentfulContent
{
    /// <summary>What a string reads as when the entry lacks it.</summary>
    public const string Absent = "NULL";

    private const char WordSeparator = '|';

    private (string Title, string[] Words, string Text, Wording Wording) read = ("", [], "", Wording.None);

    public ContentfulContent() : this(Json.None) { }

    public ContentfulContent(Json entry)
    {
        var fields = entry["fields"];
        ContentTypeID = entry["sys"]["contentType"]["sys"]["id"].TextOrNull ?? Absent;
        SysId = entry["sys"]["id"].TextOrNull ?? Absent;
        Id = fields["id"].TextOrNull ?? Absent;
        Title = fields["title"].TextOrNull ?? Absent;
        Category = fields["category"].TextOrNull ?? Absent;
        AssociatedWords = SplitWords(fields["associatedWords"].TextOrNull);
        // The content service sends it as an object, and a saved record holds it as text.
        var customData = fields["customData"].Kind == JsonKind.Text ? Json.Parse(fields["customData"].Text) : fields["customData"];
        CustomData = customData is { Kind: JsonKind.Object } ? customData : null;
        PemrodAsset = NewHit(AppSearchPriority.None);
    }

    public ContentfulContent(
        string? contentTypeID, string? sysId, string? id, string? title, string? category, string? associatedWords, Sprite? thumbnail,
        Sprite? maleThumbnail = null, Sprite? femaleThumbnail = null, Sprite? healthKitThumbnail = null)
    {
        static string OrAbsent(string? value) => string.IsNullOrEmpty(value) ? Absent : value;

        (ContentTypeID, SysId, Id) = (OrAbsent(contentTypeID), OrAbsent(sysId), OrAbsent(id));
        (Title, Category) = (OrAbsent(title), OrAbsent(category));
        AssociatedWords = associatedWords == "" ? [] : SplitWords(associatedWords);
        (Thumbnail, MaleThumbnail, FemaleThumbnail, HealthKitThumbnail) = (thumbnail, maleThumbnail, femaleThumbnail, healthKitThumbnail);
        PemrodAsset = NewHit(AppSearchPriority.None);
    }

    public Signal<ContentfulContent> onContentUpdated { get; } = new();

    public string ContentTypeID { get; set; }

    /// <summary>The content service's id of the entry: what links point to.</summary>
    public string SysId { get; set; }

    /// <summary>The authors' readable id: the key in the registries.</summary>
    public string Id { get; set; }

    public string Title { get; set; }
    public string Category { get; set; }
    public string[] AssociatedWords { get; set; }
    public Sprite? Thumbnail { get; set; }
    public Sprite? MaleThumbnail { get; set; }
    public Sprite? FemaleThumbnail { get; set; }
    public Sprite? HealthKitThumbnail { get; set; }

    /// <summary>The record's own search hit; every search replaces it.</summary>
    public PemrodAsset PemrodAsset { get; set; }

    public Json? CustomData { get; set; }

    /// <summary>The record as a content entry. The user's library stores it, so its layout must not change.</summary>
    public virtual Json GenerateJSON()
    {
        var sys = Json.Object(("id", SysId), ("contentType", Json.Object(("sys", Json.Object(("id", ContentTypeID))))));
        var fields = Json.Object(
            ("id", Id), ("title", Title), ("category", Category), ("associatedWords", string.Join(WordSeparator, AssociatedWords)));
        (string Key, string? Value)[] optional =
        [
            ("thumbnailName", Thumbnail?.Name), ("maleThumbnail", MaleThumbnail?.Name), ("femaleThumbnail", FemaleThumbnail?.Name),
            ("healthKitThumbnail", HealthKitThumbnail?.Name), ("customData", CustomData?.ToString()),
        ];
        foreach (var (key, value) in optional.Where(field => field.Value != null)) fields[key] = value;
        return Json.Object(("sys", sys), ("fields", fields));
    }

    /// <summary>Whether the record matches. Either way <see cref="PemrodAsset"/> is a new hit that says how well.</summary>
    public virtual bool SearchAgainstValue(string searchValue) => Match(Title, searchValue);

    /// <summary>Takes the texts of a newer record of the same item.</summary>
    public virtual void UpdateContent(ContentfulContent updatedContent)
    {
        Title = updatedContent.Title;
        AssociatedWords = updatedContent.AssociatedWords;
        onContentUpdated.Raise(this);
    }

    public Sprite? GetThumbnail(string? currentGenderSetting, bool healthKitAvailable) =>
        (healthKitAvailable ? HealthKitThumbnail : null)
        ?? currentGenderSetting switch { "male" => MaleThumbnail, "female" => FemaleThumbnail, _ => null }
        ?? Thumbnail;

    /// <summary>
    /// The first of the title and the words that holds the query decides, not the best one. Where none does, they may still say it
    /// in other words.
    /// </summary>
    protected bool Match(string title, string searchValue)
    {
        if (read.Title != title || read.Words != AssociatedWords) Read(title);
        var priority = AppSearchPriority.None;

        // Most records hold nothing of a query, and one text shows that sooner than many words do.
        if (read.Text.Contains(searchValue, StringComparison.OrdinalIgnoreCase))
        {
            priority = NameMatch.Of(title, searchValue);
            for (int i = 0; i < AssociatedWords.Length && priority == AppSearchPriority.None; i++)
                priority = NameMatch.Of(AssociatedWords[i], searchValue);
        }
        int? surplus = priority == AppSearchPriority.None ? read.Wording.SurplusOver(searchValue) : null;
        PemrodAsset = NewHit(surplus == null ? priority : AppSearchPriority.WordSomewhere);
        PemrodAsset.surplus = surplus ?? 0;
        return PemrodAsset.priority != AppSearchPriority.None;
    }

    /// <summary>Read again once the texts have changed.</summary>
    private void Read(string title)
    {
        string[] names = [title, .. AssociatedWords];
        read = (title, AssociatedWords, string.Join(WordSeparator, names), Wording.Of(names, givens: [Vocabulary.MarkOf(ContentTypeID)]));
    }

    private static string[] SplitWords(string? words) => words?.Split(WordSeparator, StringSplitOptions.TrimEntries) ?? [];

    private PemrodAsset NewHit(AppSearchPriority priority) =>
        new() { type = ContentTypeID, id = SysId, system = "", data = this, priority = priority };
}
