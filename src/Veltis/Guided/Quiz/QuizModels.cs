/*
 * Holds quizzes as data: a base quiz and base question, the question kinds with their extra
 * fields, and a multiple-choice quiz whose questions are reached by index. MultipleChoiceQuiz
 * wraps such a quiz in a content record. When a newer record arrives, its UpdateContent hands the
 * texts down to the quiz, which passes them to its questions by position, and the record's own
 * update follows if no question was left out. Questions stay the same objects with the same IDs
 * throughout, so references to them remain valid.
 */
namespace Veltis.Guided;

/// <summary>A titled list of questions of any kind.</summary>
public abstract class Quiz
{
    public string Title { get; set; } = "";
    public string Description { get; set; } = "";
    public string ThumbnailUrl { get; set; } = "";
    public List<QuizQuestion> Questions { get; set; } = [];
    public float TimeLimit { get; set; }
    public float Score { get; set; }
    public bool Randomized { get; set; }
}

public abstract class QuizQuestion
{
    public string Title { get; set; } = "";
    public string Prompt { get; set; } = "";
    public string CorrectAnswer { get; set; } = "";
    public string ChosenAnswer { get; set; } = "";
    public float Weight { get; set; }
    public bool FeedbackEnabled { get; set; }

    /// <summary>A text id, as is <see cref="IncorrectFeedback"/>.</summary>
    public string CorrectFeedback { get; set; } = "";

    public string IncorrectFeedback { get; set; } = "";
    public int Attempts { get; set; }

    public virtual void SetCorrectAnswer(string correctAnswer) => CorrectAnswer = correctAnswer;

    /// <summary>
    /// The stored answer is already readable here; a kind that stores something else overrides this
    /// and its counterpart for the chosen answer.
    /// </summary>
    public virtual string GetCorrectAnswerAsUserReadable() => CorrectAnswer;

    public virtual void SetChosenAnswer(string chosenAnswer) => ChosenAnswer = chosenAnswer;

    public virtual string GetChosenAnswerAsUserReadable() => ChosenAnswer;

    /// <summary>Of the template that shows the question.</summary>
    public virtual string GetPrefabPath() => "";
}

public class MultipleChoiceQuizQuestion : QuizQuestion
{
    public List<string> PossibleAnswers { get; set; } = [];
    public string ImageUrl { get; set; } = "";
}

public class ShortAnswerQuizQuestion : QuizQuestion
{
    public string ImageUrl { get; set; } = "";
}

public class DissectionQuizQuestion : QuizQuestion
{
    public string Timeline { get; set; } = "";
    public string System { get; set; } = "";
    public bool Gender { get; set; }
}

public sealed class VeltisMultipleChoiceQuestion : MultipleChoiceQuizQuestion
{
    /// <param name="distractors">The wrong answers, parted by "|". The right one follows them in the possible answers.</param>
    public VeltisMultipleChoiceQuestion(
        string id, string title, string prompt, string correctAnswer, string distractors, bool feedback = true, int attempts = 1)
    {
        (ID, Title, Prompt, CorrectAnswer) = (id, title, prompt, correctAnswer);
        // Distractors "a|b" with the right answer "c" give a, b, c, so the right one starts at the
        // last index. An empty text still splits into one empty answer, which then stands before
        // the right one.
        PossibleAnswers = [.. distractors.Split('|'), correctAnswer];
        (FeedbackEnabled, Attempts) = (feedback, attempts);
        (CorrectFeedback, IncorrectFeedback) = ("quizcorrect_veltis", "quizincorrect_veltis");
    }

    public string ID { get; }

    public override string GetPrefabPath() => MultipleChoiceQuestionContainer.Path;

    /// <summary>
    /// ID, weight, feedback and attempts stay as they are. The list of answers is taken over by
    /// reference, so both questions share it afterwards.
    /// </summary>
    public void UpdateContent(MultipleChoiceQuizQuestion updatedQuestion) => (Title, Prompt, CorrectAnswer, PossibleAnswers) =
        (updatedQuestion.Title, updatedQuestion.Prompt, updatedQuestion.CorrectAnswer, updatedQuestion.PossibleAnswers);
}

public sealed class VeltisMultipleChoiceQuiz : Quiz
{
    /// <summary>
    /// Keeps the given list itself, so later changes to it by the caller show in the quiz.
    /// </summary>
    public VeltisMultipleChoiceQuiz(string title, List<QuizQuestion> questions, float timeLimit = 0, bool randomized = true) =>
        (Title, Questions, TimeLimit, Randomized) = (title, questions, timeLimit, randomized);

    /// <summary>
    /// Throws when the question is of another kind, so the list must hold
    /// VeltisMultipleChoiceQuestion objects.
    /// </summary>
    public VeltisMultipleChoiceQuestion this[int index] => (VeltisMultipleChoiceQuestion)Questions[index];

    /// <summary>Question by question. False when the other has too few, and the last ones have kept their words.</summary>
    public bool UpdateContent(VeltisMultipleChoiceQuiz updatedQuiz)
    {
        Title = updatedQuiz.Title;
        // Pairs go by position and IDs are not compared. With five questions here and three in the
        // other, the first three are updated and the result is false; with three here and five
        // there, the two extra ones are ignored and the result is true.
        for (int i = 0; i < Math.Min(Questions.Count, updatedQuiz.Questions.Count); i++) this[i].UpdateContent(updatedQuiz[i]);
        return updatedQuiz.Questions.Count >= Questions.Count;
    }
}

/// <summary>The content record of a multiple-choice quiz.</summary>
public sealed class MultipleChoiceQuiz(
    string sysId, string id, string title, string category, string associatedWords, List<QuizQuestion> questions,
    Sprite? thumbnail = null, Sprite? maleThumbnail = null, Sprite? femaleThumbnail = null)
    : ContentfulContent(ContentType, sysId, id, title, category, associatedWords, thumbnail, maleThumbnail, femaleThumbnail)
{
    public const string ContentType = "quiz";

    /// <summary>
    /// Built with the default arguments: a time limit of 0, and randomized.
    /// </summary>
    public VeltisMultipleChoiceQuiz Quiz { get; } = new(title, questions);

    /// <summary>
    /// The comparison is exact, including case, and the first match wins.
    /// </summary>
    public VeltisMultipleChoiceQuestion? GetQuestionWithID(string id) =>
        Quiz.Questions.Cast<VeltisMultipleChoiceQuestion>().FirstOrDefault(question => question.ID == id);

    public override void UpdateContent(ContentfulContent updatedContent)
    {
        // The quiz is updated as part of the condition. If it has too few new questions, its title
        // and first questions have already changed, while the base record is left alone. A record
        // of another type changes nothing.
        if (updatedContent is MultipleChoiceQuiz updated && Quiz.UpdateContent(updated.Quiz)) base.UpdateContent(updated);
        else Log.Warning($"Something went wrong when updating the MultipleChoiceQuiz's content.\nQuestions are missing.\n{Id}");
    }
}
