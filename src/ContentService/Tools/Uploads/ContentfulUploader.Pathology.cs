/*
 * Uploads three kinds of material: kidney structures from CSV files, muscle pathology structures
 * from XML files, and timelines for the stops of a tour. In all three the input is read in full
 * before the first entry is fetched, created or saved. Both kinds of structures end in
 * SaveDefined, which stores the definition and then links the structure to it. The renal tool
 * updates structures that exist, and the pathology tool creates new ones. Reading methods log many
 * input faults and carry on with what they have, but some faults end the run.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace ContentService.Tools.Uploads;

// The material on diseases of the kidneys and the muscles, each in a form of its own.
public sealed partial class ContentfulUploader
{
    private const string MuscleStructures = "musculoskeletal/structures", MuscleScripts = "musculoskeletal/scripts";
    private const double ZoomFactor = 1.5;

    /// <summary>The cells of name, definition and search words: first in the English file, then in the others.</summary>
    private static readonly (string Scene, int[] English, int[] Translated)[] RenalScenes =
    [
        ("acute_tubular_necrosis", [1, 2], [3, 4]),
        ("healthy_kidney", [1, 3, 2], [4, 6, 5]),
        ("kidney_stones", [1, 3], [2, 4]),
        ("polycystic_kidney", [1, 3], [2, 4]),
    ];

    /// <summary>
    /// Long command names and the short codes that replace them in a timeline. Matching is
    /// case-sensitive.
    /// </summary>
    private static readonly Dictionary<string, string> ActionCodes = new()
    {
        ["cameraMove"] = "c",
        ["enableRender"] = "e",
        ["select"] = "s",
        ["transparent"] = "t",
        ["rotate"] = "r",
        ["arconfig"] = "a",
        ["limitcamera"] = "l",
    };

    public Task UploadStructuresAndDefinitions() => Run(StartUploadingStructuresAndDefinitions);

    public Task Funtimes() => Run(UploadMusclePathologyStructures);

    public Task UploadMusclePathologyTimelines() => Run(BeginUploadMusclePathologyTimelines);

    public async Task StartUploadingStructuresAndDefinitions()
    {
        foreach ((string id, var texts) in Counted(ReadRenalStructures()))
        {
            if (await Fetch(["structure"], "objectId", id, () => Tally.Skipped++) is not { } structure)
                continue;
            // A definition that is already linked is reused. Otherwise one is found or created
            // under "D" and the structure's ID, so structure "K1" gets "DK1".
            Json? definition = structure.Field("definition").SysID() is { Length: > 0 } linked
                ? await GetEntry(linked)
                : await FindOrCreate("definition", EntryFields.Body().Set("id", "D" + id));
            if (definition == null)
                continue;
            // Languages without a definition are left out, so an empty cell does not overwrite a
            // text that is already stored.
            foreach ((string language, Structure record) in texts.Where(text => text.Value.definition != ""))
                definition.Set("text", language, record.definition);
            await SaveDefined(Translated(structure, texts), definition);
        }
    }

    public async Task UploadMusclePathologyStructures()
    {
        // The structure is created first, and without it no definition is made. The link can be
        // set only once both exist, so SaveDefined saves the structure a second time.
        foreach ((string id, (Json structureBody, Json definitionBody)) in Counted(ReadPathologyStructures()))
            if (await CreateEntry("structure", structureBody) is { } structure
                && await CreateEntry("definition", definitionBody) is { } definition)
                await SaveDefined(structure, definition);
    }

    public async Task BeginUploadMusclePathologyTimelines()
    {
        // Read before any stop is touched: a timeline that can't be shortened throws here, and no
        // stop has been saved by then.
        Dictionary<string, string> timelines = ReadTimelines();
        string list = Input(MuscleScripts, "Musculoskeletal Tour Stop IDs - Sheet1.csv");
        foreach ((int index, string line) in Counted([.. File.ReadLines(list).Index().Where(line => line.Item.Trim() != "")]))
        {
            // The line is split at every comma, without regard to quotes, and cells after the
            // second are ignored.
            if (line.Split(',') is not [string stopID, string timelineID, ..])
                Error($"{list}:{index + 1}: a stop and a timeline are needed; the row is skipped.");
            else if (!timelines.TryGetValue(timelineID, out string? timeline))
                (index == 0 ? (Action<string>)SkipHeader : Error)("Couldn't find timeline for - " + timelineID);
            else if (await Fetch(["modelTourStop"], "id", stopID) is { } stop)
                await SaveEntry(stop.Set("timeline", timeline));
        }

        // A first line whose timeline is unknown is taken for the header and goes to Skip, while
        // the same mismatch further down is an Error. A file without a header works too, as its
        // first line is then handled like the others.
        void SkipHeader(string text) => Skip(text, LogLevel.Error);
    }

    /// <summary>Only whole commands are shortened: "deselect" is no "des".</summary>
    private static string? Shortened(string timeline)
    {
        string text = ActionCodes.Aggregate(timeline, (sofar, code) => sofar.Replace($"|{code.Key}|", $"|{code.Value}|"));
        // Finds the number between the last '|' before the first '}' and that '}'. In "5|c|2}" end
        // is 5 and start is 4, so "2" is read and the result is "5|c|3.000}". Without a '|' the
        // number starts at 0. Without a '}' the result is null, and the test of end below comes
        // first so that the slice is not taken. Later actions keep their numbers.
        int end = text.IndexOf('}'), start = end < 0 ? 0 : text.LastIndexOf('|', end) + 1;
        return end >= 0 && double.TryParse(text[start..end], CultureInfo.InvariantCulture, out double zoom)
            ? text[..start] + (zoom * ZoomFactor).ToString("F3", CultureInfo.InvariantCulture) + text[end..]
            : null;
    }

    /// <summary>
    /// The search stops at an element with an ID, so IDs nested inside it do not become timelines
    /// of their own but stay part of its content.
    /// </summary>
    private static IEnumerable<XElement> OutermostWithID(XElement element) =>
        element.Attribute("id") != null ? [element] : element.Elements().SelectMany(OutermostWithID);

    /// <summary>
    /// The definition goes first because the link is made from the entry that saving it returns. If
    /// that fails, the structure is not saved, not even with its other changes.
    /// </summary>
    private async Task SaveDefined(Json structure, Json definition)
    {
        if (await SaveEntry(definition) is { } saved)
            await SaveEntry(structure.Set("definition", MakeEntryLink(saved)));
    }

    /// <summary>
    /// Collects by language and then turns the result round, so that callers get the languages of
    /// each structure ID. A fault in one scene's file is logged, and the other scenes and languages
    /// are still read.
    /// </summary>
    private OrderedDictionary<string, OrderedDictionary<string, Structure>> ReadRenalStructures()
    {
        var byLanguage = new OrderedDictionary<string, OrderedDictionary<string, Structure>>();
        foreach (string language in UploadLanguages)
        {
            byLanguage[language] = [];
            foreach ((string scene, int[] english, int[] translated) in RenalScenes)
            {
                try
                {
                    ReadRenalScene(scene, language, language == English ? english : translated, byLanguage[language]);
                }
                catch (Exception fault) when (IsInputFault(fault))
                {
                    // A missing file is only warned about; other input faults also count as
                    // failures.
                    Tally.Failed += fault is FileNotFoundException ? 0 : 1;
                    Write(LogLevel.Warning, $"Something went wrong when parsing structures and definitions.\n{fault.Message}");
                }
            }
        }
        // Having read nothing is an error, as the run would otherwise end as if it had succeeded.
        return ReverseDictionary(byLanguage) is { Count: > 0 } structures
            ? structures
            : throw new FormatException("No structure was read.");
    }

    /// <summary>A structure of several scenes keeps its first name, and the first definition and words that are not empty.</summary>
    private void ReadRenalScene(string scene, string language, int[] cells, OrderedDictionary<string, Structure> structures)
    {
        // The highest cell index plus one is the number of cells a row needs for the reads below:
        // [4, 6, 5] needs 7.
        List<QuotedRow> rows = Rows(Input("renal/structures", $"{scene}_{language}.csv"), cells.Max() + 1);
        Say($"----- PARSE {scene} {language} BEGIN -----");
        foreach (QuotedRow row in rows)
        {
            // The ID is what stands before the first '_', so "K1_left" and "K1_right" both belong
            // to "K1" and are merged. Scenes with only two cells have no search words.
            var read = new Structure(row[0].Split('_')[0], row[cells[0]], row[cells[1]], cells.Length > 2 ? row[cells[2]] : "");
            // On the first meeting with an ID, the record just read stands in as its own
            // predecessor, so the merge below needs no special case.
            Structure first = structures.GetValueOrDefault(read.id, read);
            structures[read.id] = new Structure(read.id, first.name,
                first.definition == "" ? read.definition : first.definition,
                first.associatedWords == "" ? read.associatedWords : first.associatedWords);
        }
        Say($"----- PARSE {scene} {language} END -----");
    }

    /// <summary>
    /// The languages of one ID gather in a single pair of bodies. An input fault in a structures
    /// file ends the reading there, and the bodies gathered so far are still returned.
    /// </summary>
    private OrderedDictionary<string, (Json Structure, Json Definition)> ReadPathologyStructures()
    {
        var bodies = new OrderedDictionary<string, (Json Structure, Json Definition)>();
        try
        {
            foreach (string language in Entry.Locales)
                foreach (XElement element in XmlFiles.Read(Input(MuscleStructures, $"structures_{language}.xml"))
                    .DescendantsAndSelf("structure"))
                    if (element.Attribute("system")?.Value == "pathology" && element.Attribute("id")?.Value is { } id)
                        Take(id, language, element.InnerXml());
        }
        catch (Exception fault) when (IsInputFault(fault))
        {
            Error($"Parsing issue :\n{fault.Message}");
        }
        return bodies;

        void Take(string id, string language, string name)
        {
            // Adds the pair only when the ID is new; later languages are set on the bodies that
            // are already there.
            bodies.TryAdd(id, (EntryFields.Body().Set("objectId", id), EntryFields.Body().Set("id", "D" + id)));
            (Json structure, Json definition) = bodies[id];
            // The first name for an ID and language wins, and a repeated element does not read the
            // definition again.
            if (structure.Field("name", language).Exists)
                return;
            structure.Set("name", language, name.Replace('"', '\''));
            // Makes sure the definition has a text field even if no language turns out to have a
            // text.
            if (!definition["fields"].Has("text"))
                definition["fields"]["text"] = Json.Object();
            if (ReadPathologyDefinition(id, language, isLinked: false) is { } text)
                definition.Set("text", language, text);
            else
                Error($"Couldn't find \"{language}\" definition for object ID: {id}");
        }
    }

    /// <summary>An element "l" names another file that holds the text.</summary>
    private string? ReadPathologyDefinition(string id, string language, bool isLinked)
    {
        string? text = null;
        try
        {
            foreach (XElement element in XmlFiles.Read(XmlFiles.Named(Input(MuscleStructures, "definitions"), id)).DescendantsAndSelf())
            {
                // A link is followed only from the first file, so two files that name each other
                // can't cause endless recursion. It is not read when a text has already been
                // found. In the first file, a text in the wanted language that comes after another
                // text, its own or a linked one, throws; in a linked file the first text simply
                // wins.
                if (element.Name == "l" && !isLinked)
                    text ??= ReadPathologyDefinition(element.InnerXml(), language, isLinked: true);
                else if (element.Name == language)
                    text = text == null || isLinked
                        ? text ?? element.InnerXml()
                        : throw new FormatException($"{id} has two texts in {language}.");
            }
        }
        catch (Exception fault) when (IsInputFault(fault))
        {
            Error($"{(isLinked ? "Issue with linked definition:" : "Issue with definition reader:")}\n{fault.Message}");
        }
        // After a logged fault this is the text found before it, or null if there was none.
        return text;
    }

    private Dictionary<string, string> ReadTimelines()
    {
        var timelines = new Dictionary<string, string>();
        // File order is fixed by ordinal comparison, because the first timeline with an ID is kept
        // and the listing itself promises no order.
        foreach (string file in Directory.GetFiles(Input(MuscleScripts, "timelines"), "*.xml").Order(StringComparer.Ordinal))
            foreach (XElement element in OutermostWithID(XmlFiles.Read(file)))
            {
                string id = element.Attribute("id")!.Value;
                // A timeline without a leading zoom number throws and ends the reading, whereas a
                // repeated ID is only reported.
                string text = Shortened(element.InnerXml())
                    ?? throw new FormatException($"{file}:{((IXmlLineInfo)element).LineNumber}: the first action does not end in a number.");
                if (!timelines.TryAdd(id, text))
                    Error($"ID \"{id}\" already exists. This probably shouldn't be happening.");
            }
        return timelines;
    }
}
