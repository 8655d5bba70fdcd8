namespace Authoring.Records;

/// <summary>Every group and leaf of the body and of the close-ups. An id stands for one of them only.</summary>
public sealed class Structures
{
    private readonly OrderedDictionary<string, BodyPart> byId = [];
    private readonly Dictionary<string, string> scenes = [];
    private readonly Dictionary<string, HashSet<string>> wholes = [];

    public Structures(BuildContext build)
    {
        Body = new BodyTables(build.Content("body"));
        foreach (BodyPart part in Body.Parts)
            byId.Add(part.Id, part);
        foreach (string scene in CloseUpStep.NamesIn(build.Content(".")))
            foreach (BodyPart part in build.ReadTable($"{CloseUpStep.Folder}/{scene}/body.tsv").Rows.Select(row => new BodyPart(row)))
            {
                if (!byId.TryAdd(part.Id, part))
                    throw new FormatException($"{part.Where}: the id {part.Id} is also that of {byId[part.Id].Where}. The newer one needs another.");
                scenes[part.Id] = scene;
            }
        foreach (BodyPart part in byId.Values)
            if (SceneOf(part) != null && !byId.ContainsKey(part.SameAs))
                throw new FormatException(
                    $"{part.Where}: {part.Id} would be a copy of {part.SameAs}, which is no structure. Let \"same_as\" name what it shows.");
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

    /// <summary>
    /// What shows a piece of these groups in a close-up, but stands in none of them there: an ovary by itself is still one of the ovaries.
    /// </summary>
    public List<string> LonePiecesOf(IReadOnlyCollection<string> groups)
    {
        HashSet<string> within = [.. groups];
        List<string> alone = [];
        foreach (BodyPart part in byId.Values.Where(part => SceneOf(part) != null && !within.Contains(part.Id)))
        {
            if (within.Contains(part.ParentId))
                within.Add(part.Id);
            else if (WholesOf(part.Id).Overlaps(groups))
                alone.Add(part.Id);
        }
        return alone;
    }

    /// <summary>The close-up that holds a structure; null for the body.</summary>
    public string? SceneOf(BodyPart part) => scenes.GetValueOrDefault(part.Id);

    /// <summary>The structure, then the one that it is the same as, and so on.</summary>
    public IEnumerable<BodyPart> Lineage(BodyPart part)
    {
        var seen = new HashSet<BodyPart>();
        for (BodyPart? same = part; same is not null && seen.Add(same); same = byId.GetValueOrDefault(same.SameAs))
            yield return same;
    }

    /// <summary>The structure, what it is the same as, and every group that holds one of these.</summary>
    private HashSet<string> WholesOf(string id)
    {
        if (!wholes.TryGetValue(id, out HashSet<string>? found))
        {
            wholes[id] = found = [];
            Add(id);
        }
        return found;

        void Add(string next)
        {
            if (!byId.TryGetValue(next, out BodyPart? part) || !found.Add(next))
                return;
            Add(part.SameAs);
            Add(part.ParentId);
        }
    }
}
