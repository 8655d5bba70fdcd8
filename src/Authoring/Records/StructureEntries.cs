/*
 * Turns the structures of the body and the close-ups into entries. Read hands them to a Maker,
 * whose constructor first works out names, reading order, twins and landmarks; EntryOf then makes
 * one record per structure from these tables. As it runs it also collects the Latin names and
 * clips that the records link to, so Linked is complete only once EntryOf has run for every
 * structure. Read ends with a list of ids per model and one entry linking those lists.
 */
using System.Globalization;

namespace Authoring.Records;

/// <summary>An entry for every object of the body and the close-ups, with its names, and the lists of what each model holds.</summary>
public sealed class StructureEntries : EntryStep
{
    public override IEnumerable<string> Inputs => [.. Structures.Inputs, .. StructureNames.Inputs, "body/twins.tsv", LandmarkPlans.Folder];

    /// <summary>
    /// Finding a speaker or not changes the records though no input file has changed, so the result
    /// counts here.
    /// </summary>
    public override string Circumstances => base.Circumstances + Speaker.Find();

    /// <summary>
    /// Puts 00 in the file names, ahead of the default 50, so that these records come before what
    /// other steps add.
    /// </summary>
    protected override int Rank => 0;

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        var structures = new Structures(build);
        var maker = new Maker(structures, new StructureNames(build, structures), new LandmarkPlans(build, structures));
        Entry[] records = [.. structures.Parts.Select(maker.EntryOf)];
        Entry[] lists = [.. structures.Parts.GroupBy(part => structures.SceneOf(part) ?? FinishedModel.Body).Select(model =>
            Entries.Named("fbxStructureList", "model_" + model.Key).With("structures", string.Join('|', model.Select(part => part.Id))))];
        Entry allModels = Entries.Named("appFbxList", Entries.AppName + "_fbx_list").With("fbxStructureLists", lists.Links());
        return [.. records, .. maker.Linked, .. lists, allModels];
    }

    private sealed class Maker
    {
        private readonly Structures structures;
        private readonly ILookup<string, string> twins;
        private readonly ILookup<string, Landmark> landmarks;
        private readonly Dictionary<Language, Dictionary<BodyPart, StructureName>> names;
        private readonly Dictionary<Language, Dictionary<BodyPart, int>> places;
        private readonly OrderedDictionary<string, Entry> linked = [];

        /// <summary>Without a speaker there are no clips, and a record that named one would offer a button that stays silent.</summary>
        private readonly bool hasClips = Speaker.Find() != null;

        public Maker(Structures structures, StructureNames source, LandmarkPlans plans)
        {
            this.structures = structures;
            landmarks = plans.OnBones();
            twins = ReadTwins(structures.Body);
            names = Language.All.ToDictionary(language => language, language =>
                structures.Parts.ToDictionary(part => part, part => source.Of(part, language)));
            // Must follow names, since InReadingOrder sorts by the readings in it. A language
            // without an Order gets no sort fields.
            places = Language.All.Where(language => language.Order != null).ToDictionary(language => language, InReadingOrder);
        }

        /// <summary>The Latin names and clips of the entries made so far, each once.</summary>
        public IEnumerable<Entry> Linked => linked.Values;

        /// <summary>What is not set is left out: the shipped file is read at every start.</summary>
        public Entry EntryOf(BodyPart part)
        {
            // No search words gives null, not an empty text, so that WithEach can leave the field
            // out or mark it absent where English has one.
            Entry entry = Entries.Structure(part.Id)
                .With("objectId", part.Id)
                .WithEach("name", language => names[language][part].Text)
                .With("scene", structures.SceneOf(part) ?? "none")
                .WithEach("associatedWords", language => SearchWords(part, language) is { Length: > 0 } words ? words : null);
            // A copy without a Latin name takes the first one along its lineage. The id is made
            // from the name, so structures with equal names link to one entry.
            if (structures.Lineage(part).Select(same => same.Latin).FirstOrDefault(name => name != "") is { } latin)
                entry.With("latinName", LinkTo(new Entry("latinName", "l_" + BuildCache.Hash(latin)[..12]).With("name", latin)));
            if (structures.SceneOf(part) is null)
                entry.With("systems", Keys(part.Systems)).With("region", Keys(part.Regions));
            // Twins are asked for first: a part of one sex that has a counterpart is not unique to
            // it.
            if (twins.Contains(part.Id))
                entry.With("relatedGenderObjects", Entries.StructureLinks(twins[part.Id]));
            else if (part.Sex != BodyPart.BothSexes && !part.Label.StartsWith('^'))
                entry.With("isUniqueToGender", true);
            // The pattern only names the clip and always matches, so hasClips alone decides.
            if (hasClips && SpokenName.Of(names[Language.English][part].Text).Clip is var clip)
                entry.With("pronunciation", LinkTo(new Entry("pronunciationFile", "p_" + clip).With("id", clip)));
            foreach ((Language language, Dictionary<BodyPart, int> place) in places)
            {
                entry.With("alphabeticalSortIndex", language.Code, place[part].ToString(CultureInfo.InvariantCulture));
                entry.With("alphabeticalString", language.Code, names[language][part].Reading);
            }
            return entry;
        }

        /// <summary>
        /// Union drops repeats and keeps the name's own words first: a, b with landmarks b, c gives
        /// "a|b|c".
        /// </summary>
        private string SearchWords(BodyPart part, Language language) =>
            string.Join('|', names[language][part].SearchWords.Union(landmarks[part.Id].Select(landmark => landmark.Name(language))));

        private static Json Keys(string list) => Json.Array(Numbers.Parts(list, '|').Select(key => (Json)key));

        /// <summary>
        /// Pairs each male id of a row with each female one, in both directions, so a lookup works
        /// from either side: one male and two females give four pairs. An unknown id fails like one
        /// of the wrong sex.
        /// </summary>
        private static ILookup<string, string> ReadTwins(BodyTables body)
        {
            var pairs = new List<(string From, string To)>();
            foreach (TableRow row in body.Rows("twins"))
                foreach (string male in Ids(row, "male"))
                    foreach (string female in Ids(row, "female"))
                        pairs.AddRange((male, female), (female, male));
            return pairs.ToLookup(pair => pair.From, pair => pair.To);

            IEnumerable<string> Ids(TableRow row, string sex) => row.List(sex, ' ').Select(id =>
                body.ById.GetValueOrDefault(id)?.Sex == sex ? id : throw new FormatException($"{row.Where}: {id} is no {sex} structure."));
        }

        /// <summary>
        /// Places count from 1. The sort is stable, so equal readings, such as those of a left and
        /// right side, keep the order of Parts: readings b, a, a get 3, 1, 2.
        /// </summary>
        private Dictionary<BodyPart, int> InReadingOrder(Language language) =>
            structures.Parts.OrderBy(part => names[language][part].Reading, language.Order).Index()
                .ToDictionary(part => part.Item, part => part.Index + 1);

        /// <summary>
        /// The first entry with an id is kept; a later one is dropped, but its link still leads
        /// there.
        /// </summary>
        private Json LinkTo(Entry shared)
        {
            linked.TryAdd(shared.Id, shared);
            return shared.Link;
        }
    }
}
