namespace Veltis.Search;

/// <summary>Leads from a disease, which is what patients know the name of, to the structures that it strikes.</summary>
internal sealed class DiseaseIndex
{
    private readonly List<(string[] Typed, Wording Name, int[] Structures)> diseases = [];

    public DiseaseIndex(IReadOnlyList<AnatomySearchResult> structures)
    {
        foreach (var struck in structures.Index().SelectMany(structure => structure.Item.Diseases.Select(link => (link, structure.Index)))
            .GroupBy(pair => pair.link.getLinkEntryID()))
        {
            if (NIHDiseaseJSON.CreateFromLink(struck.First().link) is not { fields: var disease }) continue;

            // What an author names first is struck most. The healthy body comes before the close-ups.
            var places = disease.structuresThatApplyToAllChildren.Concat(disease.structuresThatAreSpecific)
                .Select(link => link.getLinkEntryID() ?? "").Distinct().Index().ToDictionary(entry => entry.Item, entry => entry.Index);
            var order = from pair in struck
                        let structure = structures[pair.Index]
                        orderby structure.scene != "", places.GetValueOrDefault(structure.EntryID, places.Count)
                        select pair.Index;
            diseases.Add(([.. Wording.PartsOf(disease.name).Select(SearchFolding.Loosen)], Wording.OfName(disease.name), [.. order]));
        }
    }

    /// <summary>What those diseases strike that go by the query, first what it names, as in "torn meniscus".</summary>
    /// <param name="saying">The structures that say each word of the query.</param>
    public IEnumerable<int> Called(Question question, HashSet<int>[] saying) =>
        Struck(disease => question.MayBeSaidIn(disease.Name.Text) && disease.Name.CompareWith(question) is { Surplus: 0 }, saying);

    /// <summary>The same for a disease that bears the very words of the query for its name.</summary>
    public IEnumerable<int> Named(string query, HashSet<int>[] saying)
    {
        string typed = SearchFolding.Loosen(query).Trim();
        return Struck(disease => disease.Typed.Contains(typed), saying);
    }

    /// <summary>
    /// What those strike whose names say the query or most of it, where a structure says the rest, as in "arthritis of the hip".
    /// </summary>
    /// <param name="saying">The structures that say each word of the query.</param>
    public IEnumerable<int> Holding(Question question, HashSet<int>[] saying) =>
        from disease in diseases
        let said = question.Words.Select(disease.Name.Says).ToArray()
        let count = said.Count(isSaid => isSaid)
        where count > 0
        orderby count descending, disease.Name.CompareWith(question)?.Surplus
        from structure in disease.Structures
        where said.Index().All(word => word.Item || saying[word.Index].Contains(structure))
        select structure;

    /// <summary>Which of the words each name of a disease says, as the bits of a number.</summary>
    public IEnumerable<int> Saying(Question.Word[] words) => diseases.SelectMany(disease => disease.Name.Saying(words));

    private IEnumerable<int> Struck(Func<(string[] Typed, Wording Name, int[] Structures), bool> isMeant, HashSet<int>[] saying) => diseases
        .Where(isMeant).SelectMany(disease => disease.Structures)
        .OrderByDescending(structure => saying.Count(word => word.Contains(structure)));
}
