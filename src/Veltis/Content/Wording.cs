namespace Veltis.Content;

/// <summary>What the names of one thing say, by which a query finds it that says the same.</summary>
public sealed class Wording
{
    /// <summary>The surplus where the words of a query stand in several names.</summary>
    public const int Scattered = 100;

    /// <summary>What it is called, and behind that the hints.</summary>
    private readonly string[][] names;

    private readonly int calledSo;
    private readonly string[] givens;

    private Wording(string[][] names, string[][] hints, string[] givens) =>
        (this.names, calledSo, this.givens) = ([.. names, .. hints], names.Length, givens);

    public static Wording None { get; } = new([], [], []);

    /// <summary>All that it says, each meaning between two spaces.</summary>
    public string Text => field ??= $" {string.Join(' ', names.SelectMany(name => name).Concat(givens).Distinct())} ";

    /// <param name="hints">Further names, which find the thing but never count as what it is called.</param>
    /// <param name="givens">What goes without saying, such as that a biceps is a muscle, and its side.</param>
    public static Wording Of(IEnumerable<string> names, IEnumerable<string>? hints = null, string[]? givens = null) =>
        new([.. names.Select(Vocabulary.Current.Read)], [.. (hints ?? []).Select(Vocabulary.Current.Read)], givens ?? []);

    /// <summary>Of a name whose two halves, outside and inside its brackets, are names by themselves.</summary>
    public static Wording OfName(string name, params string[] hints) =>
        Of([.. PartsOf(name), name], hints);

    /// <summary>What stands outside and inside the brackets of a name.</summary>
    public static string[] PartsOf(string name) =>
        name.Split(['(', ')', '（', '）'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    public Wording With(Wording other) => new(
        [.. names[..calledSo], .. other.names[..other.calledSo]], [.. names[calledSo..], .. other.names[other.calledSo..]], givens);

    /// <summary>
    /// How much the closest name says beyond the query; null where none says it. Most things say nothing of a query, and one text
    /// shows that sooner than many names do.
    /// </summary>
    public int? SurplusOver(string query)
    {
        var question = Question.Of(query);
        return question.MayBeSaidIn(Text) ? CompareWith(question)?.Surplus : null;
    }

    public bool Says(Question.Word word) => word.MayBeIn(Text);

    /// <summary>Which of the words each name says, as the bits of a number.</summary>
    public IEnumerable<int> Saying(Question.Word[] words) =>
        names.Select(name => words.Index().Sum(word => word.Item.IsIn(name) ? 1 << word.Index : 0));

    /// <summary>Whether a query names this by what it lies on, as in "acromion of the scapula".</summary>
    public bool SaysOn(Wording place, Question question) => question.Words.Any(word => Says(word) && !place.Says(word))
        && question.Words.All(word => Says(word) || place.Says(word));

    /// <summary>How much the first name says beyond the query.</summary>
    public int Unsaid(Question question) => names[0].Count(meaning => !givens.Contains(meaning) && !question.Says(meaning));

    /// <summary>How close the names come to saying what a query does, no more and no less. Null where they do not say all of it.</summary>
    public Likeness? CompareWith(Question question)
    {
        if (question.Words.Length == 0) return null;
        Likeness? best = null;
        for (int i = 0; i < names.Length; i++)
        {
            // "Left" is no name, though a structure is found by it.
            if (!question.IsSaidBy(names[i], givens) || (i > 0 && names[i].All(givens.Contains))) continue;
            int known = 0, surplus = i < calledSo ? 0 : 1;
            foreach (string meaning in names[i])
            {
                if (IsPlace(meaning) || question.Says(meaning)) continue;
                if (givens.Contains(meaning)) known++;
                else surplus++;
            }
            if (best == null || surplus < best.Value.Surplus) best = new(surplus, i, known);
        }
        return best ?? (question.IsSaidBy([.. names.SelectMany(name => name)], givens) ? new(Scattered, names.Length, 0) : null);
    }

    /// <summary>"C5" also reads as "5".</summary>
    private static bool IsPlace(string meaning) => meaning is ['=', >= 'a' and <= 'z', >= '0' and <= '9', ..];
}

/// <param name="Surplus">How much the name says beyond the query; 0 where both say the same.</param>
/// <param name="Name">The place of the name among the others.</param>
/// <param name="Unsaid">How much of what goes without saying the name says nevertheless.</param>
public readonly record struct Likeness(int Surplus, int Name, int Unsaid);
