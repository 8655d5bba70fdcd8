/*
 * Builds tours as JSON and has the loader parse them, so tests use the same way in as real
 * records. Entry makes the common frame, Stop adds a story and a timeline, InScene replaces that
 * timeline by a bare camera, and TourOf wraps the stops into a tour with the id "made".
 */
namespace Tests.Guided;

/// <summary>The running program, and the words for making tours that nobody ships.</summary>
public abstract class TourTest(bool start = true) : ProgramTest(start)
{
    protected const string Camera = "{0|1|c|0|0|0|0|0|40}";

    protected static ModelTourLoader Loader => ModelTourLoader.Required;
    protected static ModelTourManager Player => ModelTourManager.Required;

    protected static Json Entry(string type, string id, params (string Key, Json Value)[] fields) => Json.Object(
        ("sys", Json.Object(("id", "e_" + id), ("contentType", Json.Object(("sys", Json.Object(("id", type))))))),
        ("fields", Json.Object([("id", id), ("title", "Title " + id), ("category", "physiology"), .. fields])));

    /// <summary>A stop that shows one structure of the body, from a side of its own.</summary>
    protected static Json Stop(string id, string shown = TibiaLeft, params (string Key, Json Value)[] fields)
    {
        // The first letter of the id sets the camera angle: a gives 00, b gives 10, c gives 20.
        // Ids must therefore start with a small letter.
        Json stop = Entry(ModelTourStop.Type, id, ("storyText", "Story " + id),
            ("timeline", $"{{0|1|c|0|0|0|{id[0] - 'a'}0|0|40}}{{0||e|~{shown}}}"));
        // Set last, so that a test's own fields replace the defaults above.
        foreach (var (key, value) in fields) stop["fields"][key] = value;
        return stop;
    }

    protected static Json InScene(string id, string scene) => Stop(id, fields: [("scene", scene), ("timeline", Camera)]);

    protected static ModelTour TourOf(params Json[] stops) =>
        Loader.ParseJSON(Entry(ModelTour.Type, "made", ("stops", Json.Array(stops))).ToString())!;
}
