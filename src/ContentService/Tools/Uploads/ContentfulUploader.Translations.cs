/*
 * Reads texts from one quoted file per language and writes them into entries that exist in
 * Contentful. ReadLanguages finds and checks the files, ReadRecords groups their rows by id and
 * then by language, and Upload fetches the entry for each id, folds the languages into it with
 * Translated and saves it once. Asset titles, pathology tours and illustration slides add steps of
 * their own: choosing the type from the id, taking texts from XML files, and following a slide's
 * links to its labels. The files are read in full before the first save, so a bad file that ends a
 * tool does so with nothing changed.
 */
using System.Xml.Linq;

namespace ContentService.Tools.Uploads;

// The translators deliver one quoted file for each language. These tools write them into entries that exist.
public sealed partial class ContentfulUploader
{
    private const string StopsFault = "Something when wrong when parsing model tour stops.",
        PathologyTours = "musculoskeletal/pathology/tours";

    /// <summary>
    /// Each code serves twice: it replaces {0} in a file name, and it is the language under which
    /// the text goes into the entry.
    /// </summary>
    private static readonly string[] UploadLanguages = [English, "de", "es", "it", "fr", "ja", "zh-Hans"];
    /// <summary>
    /// Fetch tries these in order and stops at the first type that has the id.
    /// </summary>
    private static readonly string[] StopTypes = ["modelTourStop", "beatingHeartTourStop"];

    /// <summary>The ids that content/ gives begin with their kind.</summary>
    private static readonly Dictionary<string, string> AuthoredTypes = new()
    {
        ["film"] = "animation",
        ["slides"] = "illustrationSlideshow",
        ["tour"] = "modelTour",
        ["xs"] = "crossSectionVeltis",
    };

    public Task UploadAssetTitles() => Run(StartUploadingAssetTitles);

    public Task UploadStructureNames() => Run(StartUploadingStructureNames);

    public Task UploadStructureDefinitions() => Run(StartUploadingStructureDefinitions);

    public Task UploadModelTourStops() => Run(StartUploadingModelTourStops);

    public Task UploadMusculoskeletalPathologyTours() => Run(StartUploadingMusculoskeletalPathologyTours);

    public Task UploadIllustrationSlides() => Run(StartUploadingIllustrationSlides);

    public async Task StartUploadingAssetTitles()
    {
        var titles = ReadRecords(Input("cardiovascular/titles", "titles_{0}.csv"), 5, 6,
            "Something went wrong when parsing the titles CSV.",
            (row, language) => new AssetTitleData(row[0], row.In(language, 2, 3), row.In(language, 4, 5)));
        foreach ((string id, var texts) in Counted(titles))
        {
            // The fixed prefix and endings are tested before the first part of the id. So
            // "tour_a_slide_show" is an illustrationSlideshow, while "tour_a" matches no ending
            // and becomes a modelTour through AuthoredTypes.
            string? type = id.StartsWith("animation_", StringComparison.Ordinal) ? "animation"
                : id.EndsWith("_slide_show", StringComparison.Ordinal) ? "illustrationSlideshow"
                : id.EndsWith("_model_tour", StringComparison.Ordinal) ? "modelTour"
                : id.EndsWith("_cross_section", StringComparison.Ordinal) ? "crossSectionVeltis"
                : AuthoredTypes.GetValueOrDefault(id.Split('_')[0]);
            // An id that fits no rule is skipped with a warning, and no request is made for it.
            if (type == null)
                Skip("Not sure what this is - " + id, LogLevel.Warning);
            else if (await Fetch([type], "id", id) is { } entry)
                await SaveEntry(Translated(entry, texts));
        }
    }

    public Task StartUploadingStructureNames() => Upload(ReadStructureNames(), ["structure"], "objectId");

    public Task StartUploadingStructureDefinitions() => Upload(ReadStructureDefinitions(), ["definition"], "id");

    public Task StartUploadingModelTourStops() => Upload(ReadTourStops(), StopTypes, "id");

    public Task StartUploadingMusculoskeletalPathologyTours()
    {
        // Leads from the id of a stop to the name of its XML file. An id that is not in the lookup
        // gives an empty group, not an exception, and its title and story then come from the CSV
        // row. If an id stands there twice, the first name counts.
        ILookup<string, string> infoFiles =
            Rows(Input(PathologyTours, "muscles_pathology_lookup.csv"), 2).ToLookup(row => row[0], row => row[1]);
        return Upload(ReadRecords(Input(PathologyTours, "tours_{0}.csv"), 7, 8, StopsFault, (row, language) =>
        {
            (string title, string story) = infoFiles[row[0]].FirstOrDefault() is { } name
                ? ReadPathologyInfo(name, language)
                : (row.In(language, 2, 3), row.In(language, 4, 5));
            // The last text is taken from the CSV row in either case.
            return new ModelTourStopData(row[0], title, story, row.In(language, 6, 7));
        }), ["modelTourStop"], "id");
    }

    public async Task StartUploadingIllustrationSlides()
    {
        OrderedDictionary<string, OrderedDictionary<string, IllustrationSlideData>> slides = [];
        OrderedDictionary<string, OrderedDictionary<string, IllustrationLabelData>> labelsByLanguage = [];
        // Without a fault text an unreadable file ends the tool, so both dictionaries hold the
        // same languages afterwards.
        ReadLanguages(Input("gastrointestinal/slideshows", "illustration_text_{0}.csv"), 5, 6, null, (language, rows) =>
            (slides[language], labelsByLanguage[language]) = ReadSlides(rows, language));

        // Turned from language and then id into id and then language, so that an entry gets its
        // languages in one save.
        var labels = ReverseDictionary(labelsByLanguage);
        foreach ((string id, var texts) in Counted(ReverseDictionary(slides)))
        {
            if (await Fetch(["illustrationSlide"], "id", id) is not { } slide)
                continue;
            // Labels are reached through the links of the fetched slide, so a label row that no
            // such slide links to is not uploaded. GetEntry reads the label anew for each link;
            // one that two slides share is thus saved the second time under its current version.
            foreach (Json link in slide.Field("labels").Items)
                if (await GetEntry(link.SysID()) is { } label && labels.TryGetValue(label.ContentID(), out var labelTexts))
                    await SaveEntry(Translated(label, labelTexts));
            await SaveEntry(Translated(slide, texts));
        }
    }

    /// <summary>
    /// Each language is applied to the result of the one before; with no texts the entry comes back
    /// as it was.
    /// </summary>
    private static Json Translated<T>(Json entry, OrderedDictionary<string, T> texts) where T : ContentfulContent =>
        texts.Aggregate(entry, (sofar, text) => UpdateJSON(text.Key, text.Value, sofar));

    /// <summary>
    /// These files have the same three columns in each language, so the language is not needed to
    /// choose a cell.
    /// </summary>
    private OrderedDictionary<string, OrderedDictionary<string, StructureNameData>> ReadStructureNames() =>
        ReadRecords(Input("gastrointestinal/structures", "structures_{0}.csv"), 3, 3, null, (row, _) =>
            new StructureNameData(row[0], row[2]));

    private OrderedDictionary<string, OrderedDictionary<string, StructureDefinitionData>> ReadStructureDefinitions() =>
        ReadRecords(Input("gastrointestinal/definitions", "definitions_{0}.csv"), 5, 5, null,
            (row, _) => new StructureDefinitionData(row[2], row[0], row[4]));

    /// <summary>
    /// Files in other languages have one column more than the English one, which moves each text by
    /// one: the title is cell 1 in English and cell 2 elsewhere.
    /// </summary>
    private OrderedDictionary<string, OrderedDictionary<string, ModelTourStopData>> ReadTourStops() =>
        ReadRecords(modelTourFileLocation, 6, 7, StopsFault,
            (row, language) => new ModelTourStopData(row[0], row.In(language, 1, 2), row.In(language, 3, 4), row.In(language, 5, 6)));

    /// <summary>
    /// Fetch gets no callback here, so an id without a published entry is logged as an error, and
    /// the next id follows.
    /// </summary>
    private async Task Upload<T>(OrderedDictionary<string, OrderedDictionary<string, T>> records, string[] contentTypes, string idField)
        where T : ContentfulContent
    {
        foreach ((string id, var texts) in Counted(records))
            if (await Fetch(contentTypes, idField, id) is { } entry)
                await SaveEntry(Translated(entry, texts));
    }

    /// <summary>
    /// The data rows of a file that must have so many columns. Rows without any text, as spreadsheets leave them, are none.
    /// </summary>
    private List<QuotedRow> Rows(string file, int columns) =>
        ParseCSVVeltis(file) is [var header, .. var rows] && header.Cells.Length >= columns
        ? rows.FindAll(row => row.Cells.Any(cell => cell != ""))
        : throw new FormatException($"{file}:1: {columns} columns are needed.");

    /// <summary>
    /// Hands over the rows of each language that has a file. With <paramref name="fault"/> a bad file is logged under that text and
    /// the next is read; without, it ends the tool.
    /// </summary>
    private void ReadLanguages(string pattern, int englishColumns, int columns, string? fault,
        Action<string, List<QuotedRow>> take, string what = "")
    {
        // A language without a file is passed over silently. If none has a file the tool ends,
        // even with a fault text, because that exception is thrown outside the try below.
        string[] languages = Array.FindAll(UploadLanguages, language => File.Exists(pattern.Replace("{0}", language)));
        if (languages.Length == 0)
            throw new FormatException($"There is no file {pattern.Replace("{0}", "<language>")}.");
        foreach (string language in languages)
        {
            try
            {
                // Just the header is measured. A German titles file with 5 header cells, where 6
                // are needed, fails with a message that ends in ":1: 6 columns are needed."
                List<QuotedRow> rows = Rows(pattern.Replace("{0}", language), language == English ? englishColumns : columns);
                Say($"----- PARSE {what}{language} BEGIN -----");
                // Runs inside the try, so a fault while records are built is treated like a bad
                // file. What take has stored by then is kept.
                take(language, rows);
                Say($"----- PARSE {what}{language} END -----");
            }
            catch (Exception reading) when (fault != null && IsInputFault(reading))
            {
                Error($"{fault}\n{reading.Message}");
            }
        }
    }

    /// <summary>By id, then by language. Of two rows with one id the first counts; tools that go on after a bad file also say so.</summary>
    private OrderedDictionary<string, OrderedDictionary<string, T>> ReadRecords<T>(
        string pattern, int englishColumns, int columns, string? fault, Func<QuotedRow, string, T> make, string what = "")
        where T : ContentfulContent
    {
        var byLanguage = new OrderedDictionary<string, OrderedDictionary<string, T>>();
        ReadLanguages(pattern, englishColumns, columns, fault, (language, rows) =>
        {
            // Stored before it is filled: if a later row fails and the tool goes on, the rows
            // before it still count.
            OrderedDictionary<string, T> records = byLanguage[language] = [];
            foreach (QuotedRow row in rows)
            {
                T record = make(row, language);
                if (record.id == "")
                    Error($"{row.Where}: the id is empty; the row is skipped.");
                else if (!records.TryAdd(record.id, record) && fault != null)
                    Skip("Found duplicate!\n" + string.Join(',', row.Cells));
            }
        }, what);
        return ReverseDictionary(byLanguage);
    }

    /// <summary>
    /// A slide is spread over several rows. The first row of an id makes the record, and rows of
    /// the kinds "slide title" and "caption" fill it in: "s1, slide title, Stomach" and "s1,
    /// caption, Seen from the front" become one slide with both texts.
    /// </summary>
    private (OrderedDictionary<string, IllustrationSlideData>, OrderedDictionary<string, IllustrationLabelData>) ReadSlides(
        List<QuotedRow> rows, string language)
    {
        OrderedDictionary<string, IllustrationSlideData> slides = [];
        OrderedDictionary<string, IllustrationLabelData> labels = [];
        foreach (QuotedRow row in rows)
        {
            (string id, string kind, string text) = (row[0], row[1], row.In(language, 2, 3));
            // TryAdd keeps the record of the first row and with it that row's cell 4 or 5; the
            // same cell in later rows of the slide has no effect.
            if (!id.Contains("label"))
                slides.TryAdd(id, new IllustrationSlideData(id, "", "", row.In(language, 4, 5)));
            bool isTitle = kind.Contains("slide title"), isSlideText = isTitle || kind.Contains("caption");
            // An id with "label" in it is not among the slides, so a title or caption row for it
            // falls through to the error below.
            if (isSlideText && slides.TryGetValue(id, out IllustrationSlideData? slide))
                (slide.title, slide.caption) = isTitle ? (text, slide.caption) : (slide.title, text);
            else if (isSlideText)
                Error($"{row.Where}: a label has no title or caption; the row is skipped.");
            else if (kind.Contains("label") && !labels.TryAdd(id, new IllustrationLabelData(id, text)))
                Error($"{row.Where}: the label {id} stands twice; the row is skipped.");
        }
        return (slides, labels);
    }

    private (string Title, string Story) ReadPathologyInfo(string name, string language)
    {
        try
        {
            string file = XmlFiles.Named(Input(PathologyTours, $"data/{language}/pathology_info"), name);
            XElement root = XmlFiles.Read(file);
            // The root must be PathologyInfo with a name attribute, which is the title, and at
            // least one TextEntry, the first of which is the story.
            return (root.Name == "PathologyInfo", root.Attribute("name"),
                root.Elements("TextEntries").Elements("TextEntry").FirstOrDefault())
                is (true, { } title, { } story)
                ? (title.Value, story.Value)
                : throw new FormatException($"{file} has no name or no text.");
        }
        catch (Exception fault) when (IsInputFault(fault))
        {
            Error($"Something went wrong when parsing xml file.\n{fault.Message}");
            // The caller still makes its record, with an empty title and story, so one bad XML
            // file does not stop the other rows of the language.
            return ("", "");
        }
    }
}
