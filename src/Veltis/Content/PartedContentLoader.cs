namespace Veltis.Content;

/// <summary>A registry of content that is made of parts, such as stops or slides, which are saved, shared and found by themselves.</summary>
public abstract class PartedContentLoader<T, TPart>(string contentTypeID, int searchOrder = 100)
    : ContentLoader<T>(contentTypeID, searchOrder)
    where T : ContentfulContent where TPart : ContentfulContent
{
    private readonly Dictionary<string, TPart> idToPart = [];

    /// <summary>Raised with the registered part, once it has taken the texts of a newer one.</summary>
    protected Signal<TPart> PartUpdated { get; } = new();

    public override void Register(T content)
    {
        foreach (var part in PartsOf(content))
        {
            if (idToPart.TryAdd(part.Id, part)) continue;
            idToPart[part.Id].UpdateContent(part);
            PartUpdated.Raise(idToPart[part.Id]);
        }
        base.Register(content);
    }

    /// <summary>Content that is not registered, such as that made of saved parts, takes the current texts part by part.</summary>
    public override T? GetUpdatedContent(T? content)
    {
        if (content == null) return null;
        if (GetContentWithID(content.Id) is { } known) return known;
        foreach (var part in PartsOf(content))
        {
            if (PartWithID(part.Id) is { } registered && registered != part) part.UpdateContent(registered);
        }
        return content;
    }

    protected abstract IEnumerable<TPart> PartsOf(T content);

    protected TPart? PartWithID(string? id) => string.IsNullOrEmpty(id) ? null : idToPart.GetValueOrDefault(id);

    protected override IEnumerable<ContentfulContent> Searchable(T content) => [content, .. PartsOf(content)];
}
