/*
 * Holds the rows of the team's input as objects, one class for each kind of content. The
 * constructors clean the cells, trimming texts and tidying lists parted by bars, so that later
 * comparisons do not trip over stray blanks. TextsFor then pairs each text with the name of the
 * entry field it belongs in, which lets code that writes entries treat the kinds alike through
 * ContentfulContent. Values that are no text of the entry itself, such as child rows and ids of
 * other entries, are plain properties that TextsFor leaves out.
 */
namespace ContentService.Tools.Inputs;

/// <summary>The texts of one row in one language.</summary>
public abstract class ContentfulContent(string p_id)
{
    /// <summary>
    /// Trimmed here once for all kinds, so rows match by id despite blanks around the cell.
    /// </summary>
    public string id { get; } = p_id.Trim();

    /// <summary>The fields of an entry that its texts go into.</summary>
    public abstract IEnumerable<(string Field, string Text)> TextsFor(Json entry);

    /// <summary>Without blanks beside the bars.</summary>
    protected static string Normalized(string words) => string.Join('|', words.Split('|', StringSplitOptions.TrimEntries));
}

public sealed class AssetTitleData(string p_id, string p_title, string p_associatedWords) : ContentfulContent(p_id)
{
    public string title { get; } = p_title.Trim();
    /// <summary>
    /// Empty parts keep their place: "heart | left |" becomes "heart|left|".
    /// </summary>
    public string associatedWords { get; } = Normalized(p_associatedWords);

    /// <summary>
    /// The title goes into the first of the two fields that the entry has: "title" if both are
    /// there, "name" if that is the only one. With neither, just the associated words are answered.
    /// </summary>
    public override IEnumerable<(string, string)> TextsFor(Json entry) =>
        [.. ((string[])["title", "name"]).Where(entry["fields"].Has).Take(1).Select(field => (field, title)),
            ("associatedWords", associatedWords)];
}

public sealed class IllustrationSlideData(string p_id, string p_title, string p_caption, string p_associatedWords) : ContentfulContent(p_id)
{
    /// <summary>
    /// Trimmed only at construction; a value set later is kept as given, and the same holds for the
    /// caption.
    /// </summary>
    public string title { get; set; } = p_title.Trim();
    public string caption { get; set; } = p_caption.Trim();
    public string associatedWords { get; } = Normalized(p_associatedWords);
    /// <summary>
    /// Starts empty and is filled by the caller. Each label has its own id and its own TextsFor, so
    /// the slide's texts do not include them.
    /// </summary>
    public List<IllustrationLabelData> labels { get; } = [];

    public override IEnumerable<(string, string)> TextsFor(Json entry) =>
        [("title", title), ("caption", caption), ("associatedWords", associatedWords)];
}

public sealed class IllustrationLabelData(string p_id, string p_text) : ContentfulContent(p_id)
{
    public string text { get; } = p_text.Trim();

    public override IEnumerable<(string, string)> TextsFor(Json entry) => [("text", text)];
}

public sealed class ModelTourStopData(string p_id, string p_title, string p_storyText, string p_associatedWords) : ContentfulContent(p_id)
{
    public string title { get; } = p_title.Trim();
    public string storyText { get; } = p_storyText.Trim();
    public string associatedWords { get; } = Normalized(p_associatedWords);

    /// <summary>By value, unlike <see cref="Equals"/>.</summary>
    public static bool operator ==(ModelTourStopData left, ContentfulContent? right) => right is ModelTourStopData other
        && (left.id, left.title, left.storyText, left.associatedWords) == (other.id, other.title, other.storyText, other.associatedWords);

    public static bool operator !=(ModelTourStopData left, ContentfulContent? right) => !(left == right);

    /// <summary>
    /// Sets and dictionaries therefore keep two rows with the same texts apart, although == calls
    /// them equal. Code that looks for changed texts must use the operator.
    /// </summary>
    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    /// <summary>
    /// Goes with Equals: the hash is that of the object's identity, not of its texts.
    /// </summary>
    public override int GetHashCode() => base.GetHashCode();

    public override IEnumerable<(string, string)> TextsFor(Json entry) =>
        [("title", title), ("storyText", storyText), ("associatedWords", associatedWords)];
}

/// <summary>Its definition goes into an entry of its own.</summary>
public sealed class Structure(string p_id, string p_name, string p_definition, string p_associatedWords) : ContentfulContent(p_id)
{
    public string name { get; } = p_name.Trim();
    public string definition { get; } = p_definition.Trim();
    public string associatedWords { get; } = Normalized(p_associatedWords);

    public override IEnumerable<(string, string)> TextsFor(Json entry) => [("name", name), ("associatedWords", associatedWords)];
}

public sealed class StructureDefinitionData(string p_id, string p_objectIDs, string p_text) : ContentfulContent(p_id)
{
    /// <summary>
    /// Passed on exactly as the cell has it, blanks included, and not among the texts.
    /// </summary>
    public string objectIDs => p_objectIDs;
    public string text { get; } = p_text.Trim();

    public override IEnumerable<(string, string)> TextsFor(Json entry) => [("text", text)];
}

public sealed class StructureNameData(string p_id, string p_name) : ContentfulContent(p_id)
{
    public string name { get; } = p_name.Trim();

    /// <summary>
    /// Answers the name alone, so unlike a Structure it says nothing about the associated words.
    /// </summary>
    public override IEnumerable<(string, string)> TextsFor(Json entry) => [("name", name)];
}

public sealed class MCQuiz(string p_id, string p_title, string p_associatedWords, List<MCQuizQuestion> p_questions)
    : ContentfulContent(p_id)
{
    public string title { get; } = p_title.Trim();
    public string associatedWords { get; } = Normalized(p_associatedWords);
    /// <summary>
    /// The caller's own list, not a copy: questions added to it later appear here too.
    /// </summary>
    public List<MCQuizQuestion> questions => p_questions;

    public override IEnumerable<(string, string)> TextsFor(Json entry) => [("title", title), ("associatedWords", associatedWords)];
}

public sealed class MCQuizQuestion(string p_id, string p_quizContentfulID, string p_prompt, string p_correctAnswer, string p_distractors)
    : ContentfulContent(p_id)
{
    public string quizContentfulID => p_quizContentfulID;
    public string prompt { get; } = p_prompt.Trim();
    public string correctAnswer { get; } = p_correctAnswer.Trim();

    /// <summary>Bars alone are three empty cells, which must not replace what the service has.</summary>
    public string distractors { get; } = Normalized(p_distractors) is var all && all.Trim('|') != "" ? all : "";

    /// <summary>
    /// The correct answer goes into the field "answer". A distractors cell of " | | " is normalized
    /// to "||" and arrives here as "", while "a | | b" stays "a||b" with its empty middle.
    /// </summary>
    public override IEnumerable<(string, string)> TextsFor(Json entry) =>
        [("prompt", prompt), ("answer", correctAnswer), ("distractors", distractors)];
}
