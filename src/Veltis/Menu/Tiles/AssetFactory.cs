using System.Reflection;

namespace Veltis.Menu;

/// <summary>The groups of the content search, in the order in which they are shown.</summary>
public enum AssetContainerType { Physiology, Pathology, Views, Structures }

/// <summary>Turns the items of a list into the tile contents of their kinds.</summary>
public static class AssetFactory
{
    private static readonly Dictionary<string, ConstructorInfo> makers = [];

    static AssetFactory() => World.OnReset(makers.Clear);

    /// <summary>Null, after an error in the log, for a type that has no tile.</summary>
    public static AssetContainerContent? GetContent(string? type, string? system, string? id, ContentfulContent? data = null)
    {
        (system, id) = (system ?? "", id ?? "");
        if (type == StructureContent.Type && !XMLFunctions.Required.objectIDHash.ContainsKey(id)) type = SensesStructureContent.Type;
        if (MakerOf(type ?? "") is { } maker)
            return (AssetContainerContent)maker.Invoke(maker.GetParameters().Length == 2 ? [system, id] : [system, id, data]);

        Log.Message(type ?? "");
        Log.Error("ERRORRRRRR");
        return null;
    }

    public static AssetContainerContent? GetContent(PemrodAsset hit) => GetContent(hit.type, hit.system, hit.id, hit.data);

    /// <summary>Numbered from 1; an item without a tile takes no number.</summary>
    public static List<AssetContainerContent> MakeContentFromList(IEnumerable<PemrodAsset> hits)
    {
        List<AssetContainerContent> contents = [.. hits.Select(GetContent).OfType<AssetContainerContent>()];
        foreach (var (index, content) in contents.Index()) content.numberStr = $"{index + 1}. ";
        return contents;
    }

    public static List<AssetContainer> ConvertSearchContent(IEnumerable<KeyValuePair<AssetContainerType, List<PemrodAsset>>> groups) =>
        [.. groups.Where(group => group.Value.Count > 0).Select(group => NewSearchGroup(group.Key, MakeContentFromList(group.Value)))];

    /// <summary>The text id of a group's heading.</summary>
    public static string GetSearchNameFromType(AssetContainerType type) => type switch
    {
        AssetContainerType.Physiology => "physiology",
        AssetContainerType.Pathology => "pathology",
        AssetContainerType.Views => "explore",
        AssetContainerType.Structures => "structures",
        _ => "ERROR",
    };

    private static AssetContainer NewSearchGroup(AssetContainerType type, List<AssetContainerContent> contents) =>
        type == AssetContainerType.Structures
            ? new StructureAssetContainer(contents, GetSearchNameFromType(type))
            : new MainThumbRowAssetContainer(contents, GetSearchNameFromType(type));

    private static ConstructorInfo? MakerOf(string type)
    {
        if (makers.TryGetValue(type, out var maker)) return maker;
        if (Parts.Find<TileKindAttribute>(type)?.Member is not Type kind) return null;
        return makers[type] = kind.GetConstructor([typeof(string), typeof(string), typeof(ContentfulContent)])
            ?? kind.GetConstructor([typeof(string), typeof(string)])
            ?? throw new InvalidOperationException($"{kind.Name} cannot be made from a system and an id.");
    }
}
