using System.Collections.Concurrent;

namespace Authoring.Body.Muscles;

/// <summary>Makes the muscles of muscles.tsv from the deep to the superficial, each over those that it names.</summary>
public sealed class Layering(BodyTables tables, IReadOnlyDictionary<string, Shape> shaped, BuildCache cache)
{
    private readonly ConcurrentDictionary<string, Lazy<Shape>> laid = [];

    /// <summary>The man's leaves of the left side and the middle, by their own labels and those of their groups.</summary>
    private readonly ILookup<string, BodyPart> byLabel = tables.Parts
        .Where(part => part.IsLeaf && part.Side != "R" && part.Sex != "female")
        .SelectMany(leaf => Lineage(tables, leaf), (leaf, group) => (group.PlainLabel, Leaf: leaf))
        .Distinct().ToLookup(entry => entry.PlainLabel, entry => entry.Leaf);

    public Shape Of(BodyPart part) => Of(part, []);

    private Shape Of(BodyPart part, BodyPart[] above)
    {
        if (above.Contains(part))
            throw new FormatException($"{part.Label} lies on itself.");
        if (part.MirrorOf != "")
            return Of(tables.ById[part.MirrorOf], above).MirroredAs(part);
        if (!tables.Muscles.Has(part.Id))
            return shaped[part.Id];

        // The bed is gathered outside the lock, so that muscles that lie on each other are reported and do not wait for ever.
        if (laid.TryGetValue(part.Id, out Lazy<Shape>? known))
            return known.Value;
        Dictionary<string, Shape[]> bed = tables.Muscles.BedOf(part.Id).ToDictionary(label => label, label => byLabel.Contains(label)
            ? byLabel[label].Select(leaf => Of(leaf, [.. above, part])).ToArray()
            : throw new FormatException($"Nothing is called \"{label}\"."));
        return laid.GetOrAdd(part.Id, _ => new(() => Lay(part, bed))).Value;
    }

    private Shape Lay(BodyPart part, Dictionary<string, Shape[]> bed)
    {
        Shape? rest = shaped.GetValueOrDefault(part.Id);
        string bedKey = string.Join('|', bed.Values.Select(shapes => string.Concat(shapes.Select(shape => shape.Key))));
        return Shape.Cached(cache, part, $"{part.Tissue} {tables.Muscles.TextOf(part.Id)} {rest?.Key} on {bedKey}", Build);

        Surface Build()
        {
            Surface whole = tables.Muscles.Build(part.Id, label => bed[label].Select(shape => shape.Surface));

            // What is tendon throughout keeps the first tone of its look.
            if (part.Tissue != "muscle")
                foreach (ref SurfacePoint point in whole.PointSpan)
                    point.Tendon = 0;
            whole.Append(rest?.Surface ?? new Surface());
            return whole;
        }
    }

    private static IEnumerable<BodyPart> Lineage(BodyTables tables, BodyPart? part)
    {
        for (; part is not null; part = tables.ById.GetValueOrDefault(part.ParentId))
            yield return part;
    }
}
