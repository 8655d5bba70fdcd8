namespace Veltis.Content;

/// <summary>A query, read once for all that it is compared with.</summary>
public sealed class Question
{
    /// <summary>A shorter word is not taken for the beginning of another.</summary>
    private const int LeastLetters = 3;

    private static readonly HashSet<string> Sides = [Vocabulary.MarkOf("left"), Vocabulary.MarkOf("right")];

    private static readonly HashSet<string> TellingApart =
    [
        .. Sides, .. ((string[])["muscular", "skeletal", "nervous", "arteries", "veins", "ligaments", "tendon", "vessel", "branch",
            "long", "short", "inner", "outer", "front"]).Select(Vocabulary.MarkOf),
    ];

    private static Question? last;

    private readonly string asked;
    private readonly Vocabulary vocabulary = Vocabulary.Current;

    static Question() => World.OnReset(() => last = null);

    private Question(string query)
    {
        (asked, Query) = (query, query.ToLowerInvariant());
        (List<string> Senses, string Text)[] said = query.Length > 1 || query.Any(Vocabulary.IsSign) ? [.. vocabulary.Senses(query)] : [];
        Words = [.. said.Select((word, index) => new Word(
            word.Text, word.Senses, index == said.Length - 1 && !Vocabulary.IsMarked(word.Senses[0]) ? [.. vocabulary.Completions(query)] : []))];
    }

    private Question(Question whole, Word[] words) => (asked, Query, Words) = (whole.asked, whole.Query, words);

    public string Query { get; }

    /// <summary>None for a single letter.</summary>
    public Word[] Words { get; }

    /// <summary>All kinds of content are asked the same, one after the other.</summary>
    public static Question Of(string query) =>
        last?.asked == query && last.vocabulary == Vocabulary.Current ? last : last = new(query);

    public bool SaysSide => Words.Any(SaysSideIn);

    /// <summary>"Right big toe" is a big toe. Itself where it says no side, or nothing else.</summary>
    public Question WithoutSide => field ??= SaysSide && Words.Any(word => !SaysSideIn(word))
        ? new(string.Join(Vocabulary.IsSign(asked[0]) ? "" : " ", Words.Where(word => !SaysSideIn(word)).Select(word => word.Text)))
        : this;

    /// <summary>The same without its other words.</summary>
    public Question Saying(IEnumerable<Word> words) => new(this, [.. words]);

    private static bool SaysSideIn(Word word) => Sides.Contains(word.Senses[0]);

    /// <param name="text">A <see cref="Wording.Text"/>.</param>
    public bool MayBeSaidIn(string text)
    {
        foreach (Word word in Words)
        {
            if (!word.MayBeIn(text)) return false;
        }
        return true;
    }

    public bool IsSaidBy(string[] name, string[] givens)
    {
        foreach (Word word in Words)
        {
            if (!word.IsIn(name) && !word.IsIn(givens)) return false;
        }
        return true;
    }

    /// <summary>Whether one of its words is this, and not just the beginning of it.</summary>
    public bool Says(string meaning)
    {
        foreach (Word word in Words)
        {
            if (word.Senses.Contains(meaning)) return true;
        }
        return false;
    }

    /// <param name="Text">As it was typed, but for accents.</param>
    /// <param name="Senses">All that it may mean, as <see cref="Vocabulary.Senses"/> has it.</param>
    /// <param name="Completions">What it may mean once it is finished.</param>
    public sealed record Word(string Text, List<string> Senses, string[] Completions)
    {
        private readonly bool isSign = Vocabulary.IsSign(Senses[0][0]);

        /// <summary>Of "gray" only "gra" is left, with which "gracilis" begins.</summary>
        private readonly bool mayBegin = !Vocabulary.IsMarked(Senses[0])
            && (Senses[0].Length > LeastLetters || (Senses[0].Length == LeastLetters && Text.Length == LeastLetters));

        /// <summary>Whether it only says which of several things is meant, or of what kind it is.</summary>
        public bool OnlyTellsApart => Senses[0] is [_, >= '0' and <= '9', ..] || TellingApart.Contains(Senses[0]);

        /// <summary>What the <see cref="Wording.Text"/> holds of all that says the word.</summary>
        public string[] Keys => field ??= isSign || mayBegin
            ? [isSign ? Senses[0] : " " + Senses[0], .. Completions.Select(Whole)]
            : [.. Senses.Select(Whole)];

        public bool MayBeIn(string text)
        {
            foreach (string key in Keys)
            {
                if (text.Contains(key, StringComparison.Ordinal)) return true;
            }
            return false;
        }

        public bool IsIn(string[] said)
        {
            foreach (string meaning in said)
            {
                bool begins = isSign ? meaning.Contains(Senses[0], StringComparison.Ordinal)
                    : mayBegin && meaning.StartsWith(Senses[0], StringComparison.Ordinal);
                if (begins || Senses.Contains(meaning) || Completions.Contains(meaning)) return true;
            }
            return false;
        }

        private static string Whole(string meaning) => $" {meaning} ";
    }
}
