/*
 * Yields an entry for each definition block, then a link for each part whose lineage holds a
 * structure that some block names. The dictionary filled in the first pass feeds the second, so no
 * link may be made before all blocks are read. The link goes to the first defined member in the
 * lineage's order.
 */
namespace Authoring.Records;

/// <summary>The definitions, and each structure's link to its own.</summary>
public sealed class DefinitionEntries : EntryStep
{
    /// <summary>The block that is shown where neither a structure nor any group above it has one.</summary>
    private const string DefaultKey = "default";

    private const string Source = "definitions", OfCloseUps = CloseUpStep.Folder + "/*/definitions.txt";

    public override IEnumerable<string> Inputs => [.. Structures.Inputs, Source, OfCloseUps];

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        var structures = new Structures(build);
        var defined = new Dictionary<string, Entry>();
        foreach (Block block in Block.Unique(Block.Read([.. build.Files(Source, "*.txt"), .. build.Files(OfCloseUps)])))
        {
            block.Expect("");
            string entryId = block.Key == DefaultKey ? ContentfulDownloader.DefaultDefinitionID : "d_" + block.Key;
            Entry definition = new Entry("definition", entryId)
                .With("id", "def_" + block.Key)
                .WithEach("text", language => block.Text(language).Value);
            // One structure can have only one definition: TryAdd refuses the second claim, and the
            // fault names the entry that holds the first.
            foreach (string id in structures.IdsIn(block.Head, block))
                if (!defined.TryAdd(id, definition))
                    throw block.Fault($"names {id}, which already has the definition {defined[id].Id}");
            yield return definition;
        }
        // A part without a defined structure in its lineage yields nothing here, not even a link
        // to the default entry.
        foreach (BodyPart part in structures.Parts)
            if (structures.Lineage(part).FirstOrDefault(same => defined.ContainsKey(same.Id)) is { } source)
                yield return Entries.Structure(part.Id).With("definition", defined[source.Id].Link);
    }
}
