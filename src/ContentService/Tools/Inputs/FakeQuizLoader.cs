using System.Xml;
using System.Xml.Serialization;

namespace ContentService.Tools.Inputs;

/// <summary>The structure quizzes of one system in one language, as an XML file has them.</summary>
public sealed class FakeQuizCollection
{
    [XmlArray("Quizzes"), XmlArrayItem("Quiz")]
    public List<FakeQuiz> quizzes { get; } = [];

    /// <exception cref="FormatException">The file holds something else.</exception>
    public static FakeQuizCollection Load(string path)
    {
        try
        {
            using XmlReader reader = XmlFiles.Open(path);
            return (FakeQuizCollection)new XmlSerializer(typeof(FakeQuizCollection)).Deserialize(reader)!;
        }
        catch (InvalidOperationException fault)
        {
            throw new FormatException($"{path}: {fault.Message}", fault);
        }
    }
}

public sealed class FakeQuiz
{
    [XmlAttribute]
    public string id { get; set; } = "";

    [XmlArray("Questions"), XmlArrayItem("Question")]
    public List<FakeQuizQuestion> questions { get; } = [];
}

public sealed class FakeQuizQuestion
{
    public string prompt { get; set; } = "";

    /// <summary>Object ids.</summary>
    [XmlArray("Answers"), XmlArrayItem("answer")]
    public List<string> answers { get; } = [];
}

/// <summary>One question with its prompt by language.</summary>
public sealed record FakeQuizQuestionToUpload(string quizID, string id, OrderedDictionary<string, string> prompt, List<string> answers);

/// <summary>Merges the quiz files of all languages: the same place in the same quiz is the same question.</summary>
public sealed class FakeQuizLoader
{
    private static readonly string[] Systems = ["circulatory", "muscular"];

    /// <summary>Reads the files that are in the folder.</summary>
    public FakeQuizLoader(string folder)
    {
        foreach (string system in Systems)
            foreach (string language in Entry.Locales.Order(StringComparer.Ordinal))
                if (Path.Combine(folder, $"{system}_quizzes_{language}.xml") is var file && File.Exists(file))
                    MakeQuestionsForFile(language, file);
    }

    public OrderedDictionary<string, FakeQuizQuestionToUpload> questions { get; } = [];

    /// <summary>The answers are those of the first file that has the question; of two prompts in one language the first counts.</summary>
    public void MakeQuestionsForFile(string language, string file)
    {
        foreach (FakeQuiz quiz in FakeQuizCollection.Load(file).quizzes)
            foreach ((int index, FakeQuizQuestion question) in quiz.questions.Index())
            {
                string key = $"{quiz.id.Replace("quiz_", "ques_")}_{index + 1}";
                questions.TryAdd(key, new FakeQuizQuestionToUpload(quiz.id, key, [], [.. question.answers]));
                questions[key].prompt.TryAdd(language, question.prompt);
            }
    }
}
