namespace Authoring.Records;

/// <summary>Every group and leaf of the body and of the close-ups. An id stands for one of them only.</summary>
public sealed class Structures
{
    private readonly OrderedDictionary<string, BodyPart> byId = [];
    private readonly Dictionary<string, string> scenes = [];

    public Structures(BuildContext build)
    {
        Body = new BodyTables(build.Content("body"));
        foreach (BodyPart part in Body.Parts)
            byId.Add(part.Id, part);
        foreach (string scene in CloseUpStep.NamesIn(build.Content(".")))
            foreach (BodyPart part in build.ReadTable($"{CloseUpStep.Folder}/{scene}/body.tsv").Rows.Select(row => new BodyPart(row)))
            {
                if (!byId.TryAdd(part.Id, part))
                    throw new FormatException($"{part.Where}: the id {part.Id} is also that of {byId[part.Id].Where}.");
                scenes[part.Id] = scene;
            }
    }

    /// <summary>What a step that asks for the structures depends on.</summary>
    public static IEnumerable<string> Inputs => ["body/body.tsv", $"{CloseUpStep.Folder}/*/body.tsv"];

    public BodyTables Body { get; }

    public IEnumerable<BodyPart> Parts => byId.Values;

    public IReadOnlyDictionary<string, BodyPart> ById => byId;

    /// <summary>The ids in a text of a block, each of which must be a structure.</summary>
    public string[] IdsIn(string text, Block block)
    {
        string[] ids = Numbers.Parts(text, ' ');
        return Array.Find(ids, id => !byId.ContainsKey(id)) is { } unknown ? throw block.Fault($"names {unknown}, which is no structure") : ids;
    }

    /// <summary>These structures and what shows them in the close-ups.</summary>
    public string[] WithCopies(IReadOnlyCollection<string> ids) =>
    [
        .. ids.Concat(byId.Values.Where(part => SceneOf(part) != null && Lineage(part).Any(same => ids.Contains(same.Id))).Select(part => part.Id)).Distinct(),
    ];

    /// <summary>The close-up that holds a structure; null for the body.</summary>
    public string? SceneOf(BodyPart part) => scenes.GetValueOrDefault(part.Id);

    /// <summary>The structure, then the one that it is the same as, and so on.</summary>
    public IEnumerable<BodyPart> Lineage(BodyPart part)
    {
        var seen = new HashSet<BodyPart>();
        for (BodyPart? same = part; same is not null && seen.Add(same); same = byId.GetValueOrDefault(same.SameAs))
            yield return same;
    }
}
