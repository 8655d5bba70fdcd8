/*
 * Describes the commands of a command line as data: what each is called, what its help says, and
 * which method of the uploader or downloader it calls. Building the tables runs no command, as
 * each row only holds a delegate that waits for its uploader or downloader. A Tool is found by
 * group and name together, a Download by its name alone. The help on input files is partly written
 * by hand and partly put together from the Import definitions by Columns.
 */
using ContentService.Downloads;
using ContentService.Tools.Uploads;

namespace ContentService.Tools.CommandLine;

/// <summary>One command over the uploader. <c>Run</c> gets the values of the command's <c>Arguments</c>.</summary>
public sealed record Tool(string Group, string Name, string Does, string Reads, Func<ContentfulUploader, string[], Task> Run)
{
    /// <summary>
    /// Lets rows whose command takes no values pass a lambda with one parameter; the values are
    /// dropped on the way to Run. The compiler picks the constructor by the number of lambda
    /// parameters, so "u =&gt; ..." comes here and "(u, given) =&gt; ..." goes to the primary one.
    /// </summary>
    public Tool(string group, string name, string does, string reads, Func<ContentfulUploader, Task> run)
        : this(group, name, does, reads, (uploader, _) => run(uploader))
    {
    }

    /// <summary>
    /// Names the values in the order in which Run reads them. For "fix spacing", "content-type" is
    /// given[0], "field" is given[1] and "language" is given[2]. That lambda indexes the array
    /// without looking at its length, so a caller must pass one value for each name, and a change
    /// to the order here has to be made in the lambda as well.
    /// </summary>
    public string[] Arguments { get; init; } = [];

    /// <summary>The others change entries. These answer in their log, which is therefore shown.</summary>
    public bool OnlyLooks => Group is "verify" or "inspect";
}

/// <summary>One command over the downloader.</summary>
public sealed record Download(string Name, string Does, Func<ContentfulDownloader, Task<bool>> Run);

/// <summary>
/// The tables are built once, on first use of the class, in the order in which they are written.
/// The texts they share are constants and so are ready whatever their place; as static fields
/// standing below Tools they would still be null when its rows are made. Tools also reads the
/// Import definitions and ContentfulUploader.CorrectionColumns at that moment, so a failure there
/// makes the whole class unusable.
/// </summary>
public static class ToolTable
{
    /// <summary>
    /// Shared by "upload tour-stops" and "verify tour-stops", which therefore promise the same
    /// layout. In "1/2 title" the title is cell 1 of the English file and cell 2 of the others.
    /// This is help text only: nothing here ties it to the code that reads the cells, so a change
    /// of layout has to be made in both places.
    /// </summary>
    private const string Stops = "tour_stops_LANG.csv: 0 id, 1/2 title, 3/4 story, 5/6 search words";
    /// <summary>
    /// A number without a slash, such as 2 for the name, holds for the files of all languages,
    /// English included.
    /// </summary>
    private const string Names = "structures_LANG.csv: 0 object id, 2 name";
    /// <summary>
    /// Serves the upload and verify commands for structure definitions. "update definitions" reads
    /// another file, whose columns come from Import.Definitions, so a change to one layout does not
    /// carry over to the other.
    /// </summary>
    private const string Definitions = "definitions_LANG.csv: 0 object ids, 2 definition id, 4 text";
    /// <summary>
    /// Two files work together here: cell 0 of a question names the quiz that it belongs to, by the
    /// id in cell 0 of the first file. The three wrong answers stand in cells 6, 8 and 10 for
    /// English and in 7, 9 and 11 for the other languages.
    /// </summary>
    private const string Quizzes = "quizzes_LANG.csv: 0 id, 1/2 title, 3/4 search words; "
        + "quiz_questions_LANG.csv: 0 quiz id, 1 id, 2/3 prompt, 4/5 answer, 6/7, 8/9 and 10/11 wrong answers";

    /// <summary>
    /// Enumerates in the order written here, which a plain Dictionary does not promise. The keys
    /// are the Group values of the rows in Tools, and nothing checks that they agree, so a new
    /// group needs an entry here too. Tool.OnlyLooks compares with "verify" and "inspect"
    /// literally; renaming either means changing this table, the rows and that property together.
    /// </summary>
    public static IReadOnlyDictionary<string, string> Groups { get; } = new OrderedDictionary<string, string>
    {
        ["upload"] = "Write the translators' files into the service. They are quoted CSV under a header row, one for each language LANG; "
            + "cells count from 0, and 2/3 is cell 2 in the English file and cell 3 in the others.",
        ["verify"] = "Compare the translators' files with what the service holds.",
        ["update"] = "Make and change entries from simple CSV files: a header row and no quotes, with [COM] for a comma and [NR] for a "
            + "line break. A new entry stays unpublished until it is saved again.",
        ["import"] = "Bring in whole batches of new material.",
        ["fix"] = "Clean up a field in every entry of a kind.",
        ["inspect"] = "Look at the service without changing it.",
    };

    /// <summary>
    /// Names must stay unique, as there is no group to tell two rows apart. Both "unit-quizzes" and
    /// "structure-quizzes" call DownloadQuizzesButton, and only the downloadFiles argument
    /// separates them: without it, the first would make the same call as the second. That argument
    /// and downloadMedia are false wherever they appear. "structures" stands first because, as its
    /// text says, definitions, diseases and landmarks are fetched by the structures. Each delegate
    /// returns a Task&lt;bool&gt;, unlike those of the tools, which give no result.
    /// </summary>
    public static IReadOnlyList<Download> Downloads { get; } =
    [
        new("structures", "The records of all structures; definitions, diseases and landmarks are fetched by them.", d =>
            d.DownloadStructuresButton()),
        new("structure-sort", "The sort file of the structures.", d => d.DownloadStructureSortButton()),
        new("definitions", "The definitions that the structures link.", d => d.DownloadDefinitionsButton()),
        new("diseases", "The diseases that the structures link.", d => d.DownloadNIHDiseasesButton()),
        new("muscle-details", "The detail views of the muscles.", d => d.DownloadMuscleDetailsButton()),
        new("bony-landmarks", "The landmark views of the bones.", d => d.DownloadBonyLandmarkViewsButton()),
        new("dental-landmarks", "The landmark views of the teeth.", d => d.DownloadDentalLandmarkViewsButton()),
        new("generic-landmarks", "The other landmark views.", d => d.DownloadGenericLandmarkViewsButton()),
        new("ui-texts", "The texts of the interface.", d => d.DownloadUITextListButton()),
        new("units", "The units with their buckets.", d => d.DownloadUnitsButton(downloadFiles: false)),
        new("unit-quizzes", "The multiple-choice quizzes.", d => d.DownloadQuizzesButton(downloadFiles: false)),
        new("sample-tours", "The sample tours.", d => d.DownloadSampleToursButton(downloadMedia: false)),
        new("views", "The lists of predefined views.", d => d.DownloadQuickviewsButton()),
        new("structure-quizzes", "The lists of structure quizzes.", d => d.DownloadQuizzesButton()),
        new("muscle-actions", "The muscle actions.", d => d.DownloadMuscleActionsButton()),
        new("cross-sections", "The cross sections.", d => d.DownloadCrossSectionsButton()),
        new("animation-packs", "The packs of films.", d => d.DownloadAnimationPackListButton()),
        new("onboarding", "The slideshows of the first start and the help.", d => d.DownloadOnboardingButton()),
        new("promoted-apps", "The list of other apps.", d => d.DownloadPromotedAppListButton()),
        new("test", "Only asks whether the service answers.", d => d.DownloadTest()),
        new("test-media", "Fetches the one film that serves as a test.", d => d.TestDownloadMediaAsset()),
    ];

    /// <summary>
    /// A name may recur in another group but not in its own: "quizzes" is both uploaded and
    /// verified, and "animation-names" stands under update and inspect. The group also sets
    /// OnlyLooks, so a command that changes entries must not be listed under "verify" or "inspect".
    /// Go by the lambda and not by the likeness of names when looking for the code of a command:
    /// "slice-names" runs UploadTest, and "structure-quiz-questions" runs DoQuizFix. An empty Reads
    /// text marks a row that names no input file.
    /// </summary>
    public static IReadOnlyList<Tool> Tools { get; } =
    [
        new("upload", "structure-names", "Names of structures.", Names, u => u.UploadStructureNames()),
        new("upload", "structure-definitions", "Texts of definitions.", Definitions, u => u.UploadStructureDefinitions()),
        new("upload", "titles", "Titles of films, slideshows, tours and cross sections. After films, run update animation-names.",
            "titles_LANG.csv: 0 id, 2/3 title, 4/5 search words", u => u.UploadAssetTitles()),
        new("upload", "tour-stops", "Texts of tour stops.", Stops, u => u.UploadModelTourStops()),
        new("upload", "pathology-tours", "Texts of the stops on diseases of muscles and bones.",
            "tours_LANG.csv: 0 id, 2/3 title, 4/5 story, 6/7 search words; muscles_pathology_lookup.csv: 0 id, 1 NAME, for stops whose "
            + "title and story stand in data/LANG/pathology_info/NAME.xml", u => u.UploadMusculoskeletalPathologyTours()),
        new("upload", "slides", "Texts of slides and their labels.",
            "illustration_text_LANG.csv: 0 id, 1 \"slide title\", \"caption\" or \"label\", 2/3 text, 4/5 search words", u =>
                u.UploadIllustrationSlides()),
        new("upload", "renal-structures", "Names and definitions of the structures in the kidney's scenes.",
            "with the object id in cell 0: acute_tubular_necrosis_LANG.csv: 1/3 name, 2/4 definition; healthy_kidney_LANG.csv: 1/4 name, "
            + "2/5 search words, 3/6 definition; kidney_stones_LANG.csv and polycystic_kidney_LANG.csv: 1/2 name, 3/4 definition",
            u => u.UploadStructuresAndDefinitions()),
        new("upload", "quizzes", "Multiple-choice quizzes; those that the service lacks are made.", Quizzes, u => u.UploadQuizzes()),

        new("verify", "structure-names", "Names of structures.", Names, u => u.VerifyStructureNames()),
        new("verify", "structure-definitions", "Texts of definitions.", Definitions, u => u.VerifyStructureDefinitions()),
        new("verify", "tour-stops", "Texts of tour stops.", Stops, u => u.VerifyModelTourUpload()),
        new("verify", "quizzes", "Multiple-choice quizzes.", Quizzes, u => u.VerifyQuizzes()),

        new("update", "structures", "Structures. A field that a row gives is replaced in all languages.", Columns(Import.Structures), u =>
            u.UpdateStructuresButton()),
        new("update", "definitions", "Definitions, linked from what they define.", Columns(Import.Definitions), u =>
            u.UpdateDefinitionsButton()),
        new("update", "pronunciations", "Sounds, linked from what they name.", Columns(Import.Pronunciations), u =>
            u.UpdatePronunciationsButton()),
        new("update", "ui-texts", "New texts of the interface; those that exist are left alone.", Columns(Import.UiTexts), u =>
            u.UpdateUITextButton()),
        new("update", "generic-landmarks", "Names of landmarks. Row k, from 0, links the definition genericLandmark_def_k.",
            "generic_landmarks_definitions.csv: generic_landmark_ID, name_en, name_de, name_es, name_fr, name_it, name_ja, name_zhHans",
            u => u.UpdateGenericLandmarkDataButton()),
        new("update", "views", "Search words and structures of predefined views.",
            "update_quickviews.csv: id, en, de, es, fr, it, ja, zh-Hans, structureIDs", u =>
                u.UpdateQuickviewAssociatedWordsAndStructuresButton()),
        new("update", "related-content", "The views that structures lead to.", "related_content.csv: objectId, ids", u =>
            u.LinkStructuresToRelatedContentButton()),
        new("update", "japanese-sort", "The order of the structures in Japanese.", "japanese_sort.csv: id, string, index", u =>
            u.UpdateChineseJapaneseSortButton()),
        new("update", "landmark-pronunciations", "Links each sound from the bony landmarks that it names.", "", u =>
            u.LinkPronunciationsToLandmarks()),
        new("update", "animation-names", "Copies each film's name into the interface text that shows it.", "", u =>
            u.DownloadAndEvaluateAnimationsButton()),
        new("update", "slice-names", "Names each slice after the interface text of its id.", "", u => u.UploadTest()),

        new("import", "brain-structures", "Structures of the brain.", Columns(Import.BrainStructures), u => u.AddNewBrainStructures()),
        new("import", "brain-definitions", "Their definitions.", Columns(Import.BrainDefinitions), u => u.AddNewBrainDefinitions()),
        new("import", "brain-latin", "Their Latin names.", Columns(Import.BrainLatin), u => u.AddNewBrainLatinTerms()),
        new("import", "brain-pronunciations", "Their sounds.", Columns(Import.BrainPronunciations), u => u.AddNewBrainPronunciations()),
        new("import", "pathology-structures", "Structures of muscle diseases. Every run makes them anew.",
            "structures_LANG.xml: <structure id system=\"pathology\">name; definitions/ID.xml: <LANG>text, or <l>another id", u =>
                u.Funtimes()),
        new("import", "pathology-timelines", "Scripts of the stops on muscle diseases.",
            "timelines/*.xml: any element with an id holds a script; \"Musculoskeletal Tour Stop IDs - Sheet1.csv\": 0 stop id, 1 script id",
            u => u.UploadMusclePathologyTimelines()),
        new("import", "structure-quiz-questions", "Questions of the structure quizzes. Every run makes them anew.",
            "circulatory_quizzes_LANG.xml, muscular_quizzes_LANG.xml: FakeQuizCollection/Quizzes/Quiz id/Questions/Question with prompt "
            + "and Answers/answer", u => u.DoQuizFix()),
        new("import", "test-structure", "One made-up structure with a definition, to try the access.", "", u => u.StartFuntimes()),

        new("fix", "definition-line-breaks", "&#183; and &#13; in definitions.", "", u => u.FixDefinitionLineBreaks()),
        new("fix", "definition-quotes", "&apos; and &quot; in definitions.", "", u => u.RemoveHTMLEntitiesFromDefinitionsButton()),
        new("fix", "disease-line-breaks", "[br] in the texts of diseases.", "", u => u.RemoveHTMLEntitiesFromNIHButton()),
        new("fix", "view-numbers", "Removes all up to the first full stop from the names of views.", "", u =>
            u.RemoveQuickviewNumbersButton()),
        new("fix", "quiz-numbers", "Leading numbers in the names of structure quizzes.", "", u => u.RemoveQuizNumbersButton()),
        new("fix", "latin-abbreviations", "Writes out A., Mm. and their like.", "", u => u.ReplaceLatinAbbreviationsButton()),
        new("fix", "finger-bones", "Names each finger in the scripts that named all five.", "", u => u.FixFingerBones()),
        new("fix", "spacing", "Blanks after wide punctuation, and emphasis in Chinese and Japanese, in one field.", "",
            (u, given) =>
                u.CheckAndReplaceFieldForContentType(given[0], given[1], given[2])) { Arguments = ["content-type", "field", "language"] },
        new("fix", "extra-spaces", "Changes nothing; see spacing.", "", u => u.UpdateContentfulEntriesWithExtraSpacesButton()),

        new("inspect", "dump", "Writes every entry into a file below --to.", "", u => u.DownloadAllContentFromContentful()),
        new("inspect", "animation-names", "Writes the names of all films to animations.json in --to.", "", u =>
            u.DownloadAllAnimationNamesButton()),
        new("inspect", "localized-fields", "Lists the content types that have translated fields.", "", u =>
            u.CheckAllContentTypesForLocalizedFields()),
        new("inspect", "japanese-diseases", "Shows the diseases with their misfiled Japanese texts put right.",
            $"medline_nih_japanese_correx.csv: {string.Join(", ", ContentfulUploader.CorrectionColumns)}", u =>
                u.FixJapaneseNIHDataButton()),
    ];

    /// <summary>
    /// Builds the help from the definition itself, so that a column added to an Import shows up
    /// without a change here, unlike in the constants above. An Import with the file "x" and the
    /// columns "a" and "b" gives "x.csv: a, b". The columns appear in the order in which the Import
    /// enumerates its keys. This runs only while Tools is being built, so the text stays as it was
    /// at that moment.
    /// </summary>
    private static string Columns(Import import) => $"{import.File}.csv: {string.Join(", ", import.Columns.Keys)}";
}
