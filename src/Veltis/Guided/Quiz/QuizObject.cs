using System.Xml.Serialization;

namespace Veltis.Guided;

/// <summary>A quiz in which the user finds structures on the model. Its words are looked up, so that they follow the language.</summary>
public sealed class QuizObject
{
    [XmlAttribute] public string system = "", _id = "", gender = "";

    public string timeline = "", _name = "";
    public List<QuizQuestionObject> questions = [];

    /// <summary>What else it is found by.</summary>
    [XmlIgnore] public string[] associatedWords = [], associatedStructures = [];

    /// <summary>See <see cref="IStagedMode.Stage"/>.</summary>
    [XmlIgnore] public Vector2 stage = StageData.Usual;

    public string id => _id.ToLowerInvariant();

    public string name => LocalizationManager.Required.quizHash[system].Find(_id) ?? _name;
}

public sealed class QuizQuestionObject
{
    [XmlAttribute] public string id = "";
    [XmlIgnore] public string system = "";

    /// <summary>The ids of structures; any of them is right, and so is any of its pieces.</summary>
    public List<string> answers = [];

    public string prompt => LocalizationManager.Required.quizHash[system].Find(id) ?? "";
}

/// <summary>Quizzes as an XML file.</summary>
public sealed class QuizContainer
{
    public List<QuizObject> sections = [];

    /// <summary>Null when the resource is no such document.</summary>
    public static QuizContainer? Load(string path)
    {
        try
        {
            return new XmlSerializer(typeof(QuizContainer)).Deserialize(new StringReader(Resources.LoadText(path) ?? "")) as QuizContainer;
        }
        catch (InvalidOperationException)
        {
            return null;
        }
    }

    public void Save(string path)
    {
        using var bytes = new MemoryStream();
        new XmlSerializer(typeof(QuizContainer)).Serialize(new StreamWriter(bytes), this);
        SafeFile.Write(path, bytes.ToArray());
    }
}

/// <summary>The file of one system's quizzes in one language.</summary>
public sealed class QuizListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public QuizJSON[] quizzes { get; } = [.. entry["fields"]["quizzes"].Items.Select(quiz => new QuizJSON(quiz))];
}

public sealed class QuizJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public QuizJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class QuizJSONFields(Json json) : FindableJSONFields(json)
{
    public string system { get; } = json["system"].Text;
    public string gender { get; } = json["gender"].Text;
    public string timeline { get; } = json["timeline"].Text;
    public Vector2 stage { get; } = StageData.Find(json["customData"]) ?? StageData.Usual;
    public QuizQuestionJSON[] questions { get; } =
        [.. json["questions"].Items.Select(question => new QuizQuestionJSON(question["fields"]))];
}

public sealed class QuizQuestionJSON(Json fields)
{
    public string id { get; } = fields["id"].Text;
    public string question { get; } = fields["question"].Text;
    public ContentfulReferenceLinkJSON[] answers { get; } = ContentfulReferenceLinkJSON.ReadAll(fields["answers"]);
}
