namespace Veltis.Search;

/// <summary>Leads from a disease, which is what patients know the name of, to the structures that it strikes.</summary>
internal sealed class DiseaseIndex
{
    private readonly (Wording Name, int[] Structures)[] diseases;

    public DiseaseIndex(IReadOnlyList<AnatomySearchResult> structures)
    {
        var struck = structures.Index().SelectMany(structure => structure.Item.Diseases.Select(link => (link, structure.Index)))
            .ToLookup(pair => pair.link.getLinkEntryID());
        diseases = [.. struck.Select(strikes => (Disease: NIHDiseaseJSON.CreateFromLink(strikes.First().link), strikes))
            .Where(entry => entry.Disease != null)
            .Select(entry => (NamesOf(entry.Disease!.fields.name), InOrder(entry.Disease, entry.strikes.Select(pair => pair.Index))))];

        // What an author names first is struck most. The healthy body comes before the close-ups.
        int[] InOrder(NIHDiseaseJSON disease, IEnumerable<int> indices)
        {
            var places = disease.fields.structuresThatApplyToAllChildren.Concat(disease.fields.structuresThatAreSpecific)
                .Select(link => link.getLinkEntryID() ?? "").Distinct().Index().ToDictionary(entry => entry.Item, entry => entry.Index);
            return [.. indices.OrderBy(index => structures[index].scene != "")
                .ThenBy(index => places.GetValueOrDefault(structures[index].EntryID, places.Count))];
        }
    }

    /// <summary>What those diseases strike that go by the query.</summary>
    public IEnumerable<int> Called(Question question) => diseases
        .Where(disease => disease.Name.CompareWith(question) is { Surplus: 0 })
        .SelectMany(disease => disease.Structures);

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

    private static Wording NamesOf(string name)
    {
        string[] parts = name.Split(['(', ')', '（', '）'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        return Wording.Of(parts.Append(name));
    }
}
