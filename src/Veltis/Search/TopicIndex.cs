namespace Veltis.Search;

/// <summary>How closely a topic comes to a query.</summary>
internal enum TopicMatch { SaysMore, SaysTheSame, IsTyped }

/// <summary>Leads from what people look for that is no structure itself, such as a region or an operation, to those that answer it.</summary>
internal sealed class TopicIndex
{
    private const string Authored = "search-topics", OfMuscles = "search-muscles", Structures = "structures";

    private readonly List<(Wording Names, int[] Structures)> topics = [];

    /// <summary>The topics that an author has given just these words.</summary>
    private readonly Dictionary<string, List<int>> typedTopics = [];

    private readonly TextIndex meanings;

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
                foreach (string typed in table == Authored ? names.Select(SearchFolding.Loosen).Distinct() : [])
                {
                    typedTopics.TryAdd(typed, []);
                    typedTopics[typed].Add(topics.Count);
                }
                topics.Add((Wording.Of(names, givens: givens), structures));
            }
        }
        meanings = new(topics.Select(topic => topic.Names.Text));
    }

    /// <summary>The structures of the topics that say the query, those of the closest first.</summary>
    public ILookup<TopicMatch, int> Answers(Question question)
    {
        List<int> typed = typedTopics.GetValueOrDefault(SearchFolding.Loosen(question.Query).Trim()) ?? [];
        var answers =
            from place in typed.Union(MaySay(question)).Order()
            let topic = topics[place]
            let isTyped = typed.Contains(place)
            let surplus = isTyped ? 0 : topic.Names.CompareWith(question)?.Surplus
            where surplus != null
            orderby surplus
            let match = isTyped ? TopicMatch.IsTyped : surplus == 0 ? TopicMatch.SaysTheSame : TopicMatch.SaysMore
            from structure in topic.Structures
            select (match, structure);
        return answers.Concat(OfTheKind(question)).Concat(OnTheSide(question))
            .ToLookup(answer => answer.match, answer => answer.structure);
    }

    /// <summary>The topics that hold each word of a question, in whichever of their names.</summary>
    private IEnumerable<int> MaySay(Question question) => question.Words is [var first, ..]
        ? first.Keys.SelectMany(meanings.Holding).Distinct().Where(place => question.MayBeSaidIn(topics[place].Names.Text))
        : [];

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
        return from topic in MaySay(place).Order().Select(index => topics[index])
               where topic.Names.CompareWith(place) is { Surplus: 0 }
               from structure in topic.Structures
               where saysKind[true].All(word => word.Senses.Intersect(kinds[structure]).Any())
               select (TopicMatch.SaysTheSame, structure);
    }

    public bool IsTyped(string query) => typedTopics.ContainsKey(SearchFolding.Loosen(query));

    /// <summary>Which of the words each name of a topic says, as the bits of a number.</summary>
    public IEnumerable<int> Saying(Question.Word[] words) => topics.SelectMany(topic => topic.Names.Saying(words));
}
