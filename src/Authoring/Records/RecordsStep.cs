/*
 * Writes one file of structure records for each language. The definitions and diseases are shipped
 * first, because doing so also answers the links that the records carry. One Writer then gathers
 * what does not depend on language, the twins and sound clips, and is shared by the parallel calls
 * of FileIn, each of which builds its own JSON objects.
 */
using System.Globalization;

namespace Authoring.Records;

/// <summary>Ships a record for every object of the body and the close-ups in every language, and the definitions and diseases that they link to.</summary>
public sealed class RecordsStep : IBuildStep
{
    public IEnumerable<string> Inputs => ["body/body.tsv", "body/twins.tsv", StructureNames.Folder, "definitions", "diseases", CloseUpStep.Folder];

    /// <summary>
    /// Whether a speaker is found changes the records, as they name clips only then, though no
    /// input file differs.
    /// </summary>
    public string Circumstances => Speaker.Find() ?? "";

    public void Run(BuildContext build)
    {
        var structures = new Structures(build);
        var records = new Writer(structures, new StructureNames(build, structures), Definitions.Ship(build, structures), Diseases.Ship(build, structures));
        build.InParallel("Records", Language.All, language =>
            build.Write($"Contentful/structures/structures_{language.Code}.txt", records.FileIn(language)));
    }

    private sealed class Writer(Structures structures, StructureNames names, Dictionary<string, string> definitions, ILookup<string, string> diseases)
    {
        private readonly ILookup<string, string> twins = ReadTwins(structures.Body);

        /// <summary>Without a speaker there are no clips, and a record that named one would offer a button that stays silent.</summary>
        private readonly Dictionary<string, string> clips = Speaker.Find() is null
            ? []
            : structures.Parts.ToDictionary(part => part.Id, part => SpokenName.Of(names.Of(part, Language.English).Text).Clip);

        public string FileIn(Language language)
        {
            (BodyPart Part, StructureName Name)[] named = [.. structures.Parts.Select(part => (part, names.Of(part, language)))];
            // Fields stand at the same index as their part in named; the sorting and the joining
            // below both rely on that.
            Json[] fields = Array.ConvertAll(named, item => Fields(item.Part, item.Name));
            if (language.Order is { } order)
            {
                // Indices are sorted, not the records, which keep the order of the parts. If the
                // part at index 5 has the first reading, it comes with rank 0 and fields[5] gets
                // "1". Equal readings keep the order of the parts, as OrderBy is stable.
                foreach ((int rank, int index) in Enumerable.Range(0, named.Length).OrderBy(i => named[i].Name.Reading, order).Index())
                {
                    fields[index]["alphabeticalSortIndex"] = (rank + 1).ToString(CultureInfo.InvariantCulture);
                    fields[index]["alphabeticalString"] = named[index].Name.Reading;
                }
            }
            var records = named.Select((item, i) => Entries.Entry(Entries.StructureEntryId(item.Part.Id), fields[i]));
            return Json.Object(("structures", Json.Array(records))).ToString();
        }

        /// <summary>What is not set is left out: the file is read at every start.</summary>
        private Json Fields(BodyPart part, StructureName name)
        {
            // The Latin name is the first one in the part's lineage that is not empty, or "" where
            // there is none.
            var fields = Json.Object(
                ("objectId", part.Id),
                ("name", name.Text),
                ("scene", structures.SceneOf(part) ?? "none"),
                ("latinName", structures.Lineage(part).Select(same => same.Latin).FirstOrDefault(latin => latin != "", "")));
            // Systems and region are given only to parts that belong to no scene.
            if (structures.SceneOf(part) is null)
                (fields["systems"], fields["region"]) = (Keys(part.Systems), Keys(part.Regions));
            // Twins go first: a part with a counterpart in the other sex links to it and is not
            // marked as unique. Without one, a part of a single sex is marked, unless its label
            // starts with '^'.
            if (twins.Contains(part.Id))
                fields["relatedGenderObjects"] = Entries.StructureLinks(twins[part.Id]);
            else if (part.Sex != BodyPart.BothSexes && !part.Label.StartsWith('^'))
                fields["isUniqueToGender"] = true;
            // The clip comes from the English name in every language, through the same SpokenName
            // that names the sound files, so the two must change together.
            if (clips.TryGetValue(part.Id, out string? clip))
                fields["pronunciation"] = clip;
            if (definitions.TryGetValue(part.Id, out string? definition))
                fields["definition"] = Entries.Link(definition);
            if (diseases.Contains(part.Id))
                fields["nihDiseases"] = Entries.Links(diseases[part.Id]);
            if (name.SearchWords.Length > 0)
                fields["associatedWords"] = string.Join('|', name.SearchWords);
            return fields;
        }

        private static Json Keys(string list) => Json.Array(Numbers.Parts(list, '|').Select(key => (Json)key));

        private static ILookup<string, string> ReadTwins(BodyTables body)
        {
            var pairs = new List<(string From, string To)>();
            // Each male structure of a row is paired with each female one, in both directions. A
            // row with male "a" and female "b c" links a to b and c, and b and c each to a.
            foreach (TableRow row in body.Rows("twins"))
                foreach (string male in Ids(row, "male"))
                    foreach (string female in Ids(row, "female"))
                        pairs.AddRange((male, female), (female, male));
            return pairs.ToLookup(pair => pair.From, pair => pair.To);

            // The column's name is also the sex that its structures must have. An id that the body
            // lacks gives null, which differs from it too, so unknown ids and those of the wrong
            // sex fail alike.
            IEnumerable<string> Ids(TableRow row, string sex) => row.List(sex, ' ').Select(id =>
                body.ById.GetValueOrDefault(id)?.Sex == sex ? id : throw new FormatException($"{row.Where}: {id} is no {sex} structure."));
        }
    }
}
