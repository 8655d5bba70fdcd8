namespace Veltis.Search;

/// <summary>How closely a topic comes to a query.</summary>
internal enum TopicMatch { SaysMore, SaysTheSame, IsTyped }

/// <summary>Leads from what people look for that is no structure itself, such as a region or an operation, to those that answer it.</summary>
internal sealed class TopicIndex
{
    private const string Authored = "search-topics", OfMuscles = "search-muscles", Structures = "structures";

    private readonly List<(HashSet<string> Typed, Wording Names, int[] Structures)> topics = [];

    /// <summary>What each structure is, such as a muscle.</summary>
    private readonly string[][] kinds;

    /// <summary>The side that each lies on; "" for none.</summary>
    private readonly string[] sides;

    private readonly HashSet<string> everyKind;

    public TopicIndex(IReadOnlyList<AnatomySearchResult> results, IReadOnlyDictionary<string, int> places)
    {
        string language = LocalizationManager.instance?.getLanguage() ?? "en";
        kinds = [.. results.Select(result => result.Kinds)];
        sides = [.. results.Select(result => result.Side)];
        everyKind = [.. kinds.SelectMany(kind => kind)];
        foreach (string table in (string[])[Authored, OfMuscles])
        {
            foreach (TableRow row in Resources.LoadTableIfAny(table, Structures, language)?.Rows ?? [])
            {
                int[] structures = [.. row.List(Structures).Where(places.ContainsKey).Select(id => places[id])];
                if (structures.Length == 0) continue;

                // "Muscles that bend the knee" says no more than "knee flexion" does.
                string[] names = row.List(language), givens = kinds[structures[0]];
                HashSet<string> typed = table == Authored ? [.. names.Select(SearchFolding.Loosen)] : [];
                topics.Add((typed, Wording.Of(names, givens: givens), structures));
            }
        }
    }

    /// <summary>The structures of the topics that say the query, those of the closest first.</summary>
    public ILookup<TopicMatch, int> Answers(Question question)
    {
        string typed = SearchFolding.Loosen(question.Query).Trim();
        var answers =
            from topic in topics
            let isTyped = topic.Typed.Contains(typed)
            let surplus = isTyped ? 0 : question.MayBeSaidIn(topic.Names.Text) ? topic.Names.CompareWith(question)?.Surplus : null
            where surplus != null
            orderby surplus
            let match = isTyped ? TopicMatch.IsTyped : surplus == 0 ? TopicMatch.SaysTheSame : TopicMatch.SaysMore
            from structure in topic.Structures
            select (match, structure);
        return answers.Concat(OfTheKind(question)).Concat(OnTheSide(question))
            .ToLookup(answer => answer.match, answer => answer.structure);
    }

    /// <summary>"Right big toe" asks for what answers "big toe" and lies on the right.</summary>
    private IEnumerable<(TopicMatch match, int structure)> OnTheSide(Question question)
    {
        if (question.WithoutSide == question) return [];
        return from answers in Answers(question.WithoutSide)
               from structure in answers
               where question.Says(sides[structure])
               select (answers.Key, structure);
    }

    /// <summary>"Nerve behind the knee" asks for the nerves among what lies there.</summary>
    private IEnumerable<(TopicMatch match, int structure)> OfTheKind(Question question)
    {
        ILookup<bool, Question.Word> saysKind = question.Words.ToLookup(word => everyKind.Contains(word.Senses[0]));
        if (!saysKind[true].Any() || !saysKind[false].Any()) return [];
        Question place = question.Saying(saysKind[false]);
        return from topic in topics
               where place.MayBeSaidIn(topic.Names.Text) && topic.Names.CompareWith(place) is { Surplus: 0 }
               from structure in topic.Structures
               where saysKind[true].All(word => word.Senses.Intersect(kinds[structure]).Any())
               select (TopicMatch.SaysTheSame, structure);
    }

    public bool IsTyped(string query)
    {
        string typed = SearchFolding.Loosen(query);
        return topics.Exists(topic => topic.Typed.Contains(typed));
    }

    /// <summary>Which of the words each name of a topic says, as the bits of a number.</summary>
    public IEnumerable<int> Saying(Question.Word[] words) => topics.SelectMany(topic => topic.Names.Saying(words));
}
