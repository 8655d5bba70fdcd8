namespace Veltis.Content;

/// <summary>What the menu and the search ask of a registry, whatever its kind.</summary>
public interface IContentRegistry
{
    List<PemrodAsset> GetAllContentAsPemrodAssets();

    List<PemrodAsset> Search(string searchValue);

    /// <summary>The search lists the hits of lower ones first.</summary>
    int SearchOrder { get; }
}

/// <summary>
/// The registry of one kind of content: one record for each content id, in the order in which they first came. The unit loader
/// hands it the entries of its content type.
/// </summary>
/// <param name="searchOrder">See <see cref="IContentRegistry.SearchOrder"/>.</param>
public abstract class ContentLoader<T>(string contentTypeID, int searchOrder = 100)
    : Singleton<ContentLoader<T>>, IUnitEntryReader, IContentRegistry
    where T : ContentfulContent
{
    private readonly OrderedDictionary<string, T> idToContent = [];

    public int SearchOrder => searchOrder;

    public Signal<T> onContentRegistered { get; } = new();

    /// <summary>Raised with the registered record, once it has taken the texts of a newer one.</summary>
    public Signal<T> onContentUpdated { get; } = new();

    /// <summary>Raised when all units have been read in a new language: whoever holds a record fetches it again.</summary>
    public Signal onContentLoaderUpdateComplete { get; } = new();

    /// <summary>A record that is not registered yet; null, after a warning, when the entry cannot be read.</summary>
    public abstract T? ParseJSON(string json);

    /// <summary>A record of a known content id only brings its texts; the first one stays.</summary>
    public virtual void Register(T content)
    {
        if (idToContent.TryAdd(content.Id, content))
        {
            onContentRegistered.Raise(content);
            return;
        }
        idToContent[content.Id].UpdateContent(content);
        onContentUpdated.Raise(idToContent[content.Id]);
    }

    public virtual T? GetContentWithID(string? id) => string.IsNullOrEmpty(id) ? null : idToContent.GetValueOrDefault(id);

    /// <summary>The registered record of the same content id, if there is one. A record without an id stands for itself.</summary>
    public virtual T? GetUpdatedContent(T? content) => string.IsNullOrEmpty(content?.Id) ? content : GetContentWithID(content.Id);

    public virtual List<PemrodAsset> GetAllContentAsPemrodAssets() => [.. idToContent.Values.Select(content => content.PemrodAsset)];

    public virtual List<T> GetAllContent() => [.. idToContent.Values];

    public virtual void LoaderUpdateComplete() => onContentLoaderUpdateComplete.Raise();

    public virtual List<PemrodAsset> Search(string searchValue) =>
        [.. idToContent.Values.SelectMany(Searchable).Where(record => record.SearchAgainstValue(searchValue))
            .Select(record => record.PemrodAsset)];

    void IUnitEntryReader.UnitsUpdated() => UnitsUpdated();

    PemrodAsset? IUnitEntryReader.Read(Json entry)
    {
        if (ParseJSON(entry.ToString()) is not { } content) return null;
        Register(content);
        return new PemrodAsset { type = content.ContentTypeID, id = content.Id, system = "", data = content };
    }

    /// <summary>The file name of the asset that a field of an entry holds.</summary>
    protected static string FileName(Json entry, string field) => entry["fields"][field]["fields"]["file"]["fileName"].Text;

    /// <summary>Null, after a warning that ends in the cause, when the text is no entry.</summary>
    protected static Json? ParseEntry(string json, string kinds)
    {
        if (Json.Parse(json) is { Kind: JsonKind.Object } entry) return entry;
        Log.Warning($"Unable to parse JSON for {kinds}.\nThe text is no JSON object.\n{typeof(T).Name}");
        return null;
    }

    /// <summary>The entry's main thumbnail; a missing one is a warning that names the entry by its title and kind.</summary>
    protected static Sprite? FindThumbnail(Json entry, string folder, string title, string kind)
    {
        string file = FileName(entry, "thumbnail"), name = file.LastIndexOf('.') is int dot and >= 0 ? file[..dot] : file;
        var thumbnail = Sprite.Find(folder + name);
        if (thumbnail == null) Resources.ReportLack($"Unable to load thumbnail for \"{title}\" {kind}.\nThumbnail name : {name}");
        return thumbnail;
    }

    protected override void Wake() => UnitLoader.Route(contentTypeID, this);

    /// <summary>For a registry that has yet to read other files in the new language.</summary>
    protected virtual void UnitsUpdated() => LoaderUpdateComplete();

    /// <summary>The records that the search asks on behalf of a registered one, such as a slideshow and then its slides.</summary>
    protected virtual IEnumerable<ContentfulContent> Searchable(T content) => [content];
}
