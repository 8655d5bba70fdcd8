/*
 * Builds lessons in a scratch content folder and checks the shipped entries, which steps an edit
 * runs again, and the messages for faulty input. The constructor writes the starting content
 * before each test case; a test then adds, replaces or deletes files and calls Build. Build puts
 * RealBody beside the entry steps, and results are read back through Shipped or from the build's
 * work folder. The last test reads the project's own content instead and builds nothing.
 */
using System.Text.RegularExpressions;
using Authoring;
using Authoring.Lessons;
using Authoring.Models;
using Authoring.Records;
using Authoring.Slideshows;
using Authoring.Texts;
using Authoring.Views;

namespace Tests.Authoring;

/// <summary>The content is the examples of content/README.md, so that they stay true; the body is the real one.</summary>
public class LessonTests : RoadTest
{
    private const string Tour = "[tour t]\nin: renal/urinary_tract\nshow: Kidney\nen: T\n", Stop = "[stop s]\nen: S | Story.\n";
    private const string Quiz = "[quiz q]\nin: renal/urinary_tract\nshow: Kidney\nen: Q\n[question 1]\n";
    private const string Slide = "[slideshow s]\nin: renal/urinary_tract\nthumbnail: a 0,0,9\nen: S\n[slide a]\nen: A | Caption. | One\n";

    private static readonly string RealContent = Path.Combine(ProjectRoot, "content");

    public LessonTests()
    {
        // Takes only fenced text blocks whose first line is "# " and a path. Group 2 is the path
        // to write to and group 1 the whole block, that heading included. The pattern expects
        // plain \n line ends.
        foreach (Match example in Regex.Matches(
            File.ReadAllText(Path.Combine(RealContent, "README.md")), @"```text\n(# (\S+)\n.*?)```", RegexOptions.Singleline))
            Write(example.Groups[2].Value, example.Groups[1].Value);
        // Copies the bytes directly, because Write would turn each ";" in a table into a tab.
        foreach (string file in Directory.GetFiles(Path.Combine(RealContent, "texts"))
            .Append(Path.Combine(RealContent, ViewReader.TwinsTable)))
            SafeFile.Write(Path.Combine(Scratch, "content", Path.GetRelativePath(RealContent, file)), File.ReadAllBytes(file));
    }

    [Fact]
    public void AUnitWithABucketAndATourShipsInSevenLanguagesWithItsThumbnail()
    {
        // Without these two examples the unit is left with one bucket and the bucket with one
        // tour, which both Assert.Single calls below rely on.
        File.Delete(Path.Combine(Scratch, "content/views/urinary.txt"));
        File.Delete(Path.Combine(Scratch, "content/quizzes/renal.txt"));
        // Handing Build an extra step also makes RealBody ship the files that the program needs
        // for drawing.
        Build(new PhotoStep(Path.Combine(AppContext.BaseDirectory, "Veltis.dll")));

        var titles = new List<string>();
        foreach (string language in LocalizationManager.supportedLanguages)
        {
            Json bucket = Assert.Single(Shipped($"units/unit_renal_{language}")["fields"]["content"].Items)["fields"];
            Json tour = Assert.Single(bucket["content"].Items)["fields"];
            Assert.Equal(["stop_way_of_the_urine_kidneys", "stop_way_of_the_urine_ureters"], Each(tour["stops"], "id"));
            titles.AddRange(tour["title"].Text, tour["stops"][1]["fields"]["storyText"].Text);
            Assert.Contains(bucket["titleLink"].Text, Each(Shipped($"uiText/uiText_{language}")["fields"]["uiText"], "id"));

            string thumbnail =
                Path.Combine(ShippedFolder, "Contentful/modelTours/thumbnails", tour["thumbnail"]["fields"]["file"]["fileName"].Text);
            Assert.True(Picture.Decode(File.ReadAllBytes(thumbnail))!.Pixels.Distinct().Count() > 100, "The thumbnail is blank.");
        }
        // Seven languages times two texts, a tour title and the second stop's story. Fourteen
        // different texts mean that no language repeats another's.
        Assert.Equal(14, titles.Distinct().Count());
    }

    [Fact]
    public void ViewsToursAndQuizzesGoWhereTheProgramLooksForThem()
    {
        // This tour has no "in:", which an ordinary tour must have. "sample: yes" sends it to the
        // sample tours instead, and it turns up in the French file though only English is written.
        Write("tours/sample.txt", "[tour sample]\nsample: yes\ncategory: pathology\nsex: female\nshow: Kidney\nen: Sample\n" + Stop);
        Build();

        // The view lands in bucket 0, explore, and the authored bucket with tour and quiz follows
        // as bucket 1; the indexes below depend on that order.
        Json buckets = Shipped("units/unit_renal_en")["fields"]["content"], tour = buckets[1]["fields"]["content"][0]["fields"];
        Assert.Equal(["explore", "bucket_renal_urinary_tract"], Each(buckets, "titleLink"));
        Assert.Equal(["view_kidneys_from_behind"], Each(buckets[0]["fields"]["content"], "id"));
        Assert.Equal(["tour_way_of_the_urine", "quiz_urinary_tract"], Each(buckets[1]["fields"]["content"], "id"));
        Assert.Equal(("kidney|ureter", "physiology"), (tour["associatedWords"].Text, tour["category"].Text));
        Assert.Equal("The two kidneys filter the blood day and night. What the body does not take back is urine.",
            Each(tour["stops"], "storyText")[0]);
        Assert.Contains("{0||s|~484001}", Each(tour["stops"], "timeline")[0]);
        // A unit without lessons still gets its file, with an empty list.
        Assert.Empty(Shipped("units/unit_nervous_en")["fields"]["content"].Items);

        Json view = Shipped("quickviews/quickviews_urinary_ja")["fields"]["quickviews"][0]["fields"];
        Assert.Equal(("後ろから見た腎臓", "腰|脇腹", "urinary", "none"),
            (view["name"].Text, view["associatedWords"].Text, view["system"].Text, view["scene"].Text));
        Assert.Equal(["s_484001", "s_484006"], view["associatedStructures"].Items.Select(link => link["sys"]["id"].Text));

        Json quiz = Shipped("quizzes/renal_quizzes_de")["fields"]["content"][0]["fields"], question = quiz["questions"][0]["fields"];
        Assert.Equal(("multiple choice", "Der Harnleiter", "Die Harnröhre|Die Nierenvene"),
            (quiz["type"].Text, question["answer"].Text, question["distractors"].Text));

        Json sample = Assert.Single(Shipped("sample_tours/sample_tours_fr")["fields"]["content"].Items)["fields"], stop =
            sample["stops"][0]["fields"];
        Assert.Equal(("pathology", "female", false), (sample["category"].Text, stop["gender"].Text, stop["genderToggleEnabled"].Bool));

        // No PhotoStep takes part in this build, so what is checked is the table in which each of
        // the two steps lists the pictures it wants, with exactly one row apiece.
        Assert.Equal(
            ["Contentful/quizzes/thumbnails/quiz_urinary_tract.png", "universal_assets/thumbs/view/qv_urinary_1.png"],
            new[] { "QuizEntries", "ViewEntries" }.Select(step =>
                Table.Read(Path.Combine(Scratch, $"build/work/photos/{step}.tsv")).Rows.Single()["path"]));
    }

    [Fact]
    public void AnEditOfOneStoryLeavesViewsQuizzesAndInterfaceTextsAlone()
    {
        Write("tours/t.txt", Tour + Stop);
        Build();
        Write("tours/t.txt", Tour + Stop.Replace("Story", "Tale"));
        // Sorting the names leaves the running order out of the comparison. TourEntries runs
        // because its source changed, and the unit and sample tour files are put together again
        // after it.
        Assert.Equal(["SampleTourFiles", "TourEntries", "UnitFiles"], Build().Order());
    }

    [Theory]
    [InlineData("tours/t.txt", Tour, "t.txt:1: [tour t] has no stop")]
    [InlineData("tours/z.txt", Stop, "z.txt:1: [stop s] is neither a tour nor a stop below one")]
    [InlineData("tours/t.txt", Tour + Stop + Stop, "t.txt:7: [stop s] is also the key at")]
    [InlineData("tours/t.txt", Tour + "[stop s]\nen: S", "t.txt:6: \"en:\" needs \"title | story")]
    [InlineData("tours/t.txt", Tour + Stop + "selct: Kidney", "t.txt:7: \"selct:\" is no language, nor one of")]
    [InlineData("tours/t.txt", Tour + "thumbnail: x\n" + Stop, "t.txt:5: \"thumbnail:\" names no stop")]
    [InlineData("tours/t.txt", Tour + "in: renal/nowhere\n" + Stop, "t.txt:5: \"in:\" names renal/nowhere")]
    [InlineData("tours/t.txt", "[tour t]\nen: T\n" + Stop, "t.txt:1: [tour t] needs \"in:")]
    [InlineData(
        "quizzes/q.txt", Quiz + "en: Why? | Yes | No\nde: Warum? | Ja | Nein | Doch", "q.txt:7: \"de:\" has another number of answers")]
    [InlineData("quizzes/q.txt", Quiz + "en: Why? | Yes | No | Yes", "q.txt:6: \"en:\" has the same answer twice")]
    [InlineData("quizzes/q.txt", "[quiz q]\nshow: Kidney\nen: Q\n[question 1]\nen: Why? | Yes | No", "q.txt:1: [quiz q] needs \"in:")]
    [InlineData("slideshows/s.txt", Slide + "label: beside 1,2", "s.txt:7: \"label:\" needs \"side x,y")]
    [InlineData("slideshows/s.txt", Slide, "s.txt:6: \"en:\" has 1 labels, not 0")]
    [InlineData("slideshows/s.txt", Slide + "label: left 1,2 to 3,4", "s.txt:5: [slide a] needs the drawing")]
    [InlineData("views/kidneys.txt", "[view v]\nshow: Kidney\nen: V", "kidneys.txt:1: [view v] must stand in a file named after")]
    [InlineData("units/nervous.txt", "[bucket explore]\nen: B", "nervous.txt:1: [bucket explore] is a bucket of this unit already")]
    public void AFaultNamesItsFileAndLine(string file, string text, string message)
    {
        Write(file, text);
        Assert.Contains(message, Assert.Throws<FormatException>(() => Build()).Message);
    }

    /// <summary>
    /// Gathers every gap as "place lacks code", so one failure lists them all. Views inside
    /// slideshows are exempt from the check.
    /// </summary>
    [Fact]
    public void EveryAuthoredLessonHasAllLanguages() => Assert.Empty(
        from folder in new[] { "units", "views", "tours", "quizzes", "slideshows" }
        from block in Block.Read(new BuildContext(RealContent, Scratch, Scratch).Files(folder, "*.txt"))
        from language in Language.All
        where block[language.Code] == "" && (folder, block.Kind) != ("slideshows", "view")
        select $"{block.Where} lacks {language.Code}");

    /// <summary>
    /// Entries wrap their values in "fields", so this reads one such value from each entry, in
    /// shipped order.
    /// </summary>
    private static string[] Each(Json entries, string field) => [.. entries.Items.Select(entry => entry["fields"][field].Text)];

    /// <summary>
    /// RealBody gets true as soon as there is an extra step, and then ships far more than the body;
    /// plain builds copy only the tree, meshes and woman files.
    /// </summary>
    private IReadOnlyList<string> Build(params IBuildStep[] more) =>
        BuildWith([new RealBody(more.Length > 0), new UiTextEntries(), new UnitEntries(), new ViewEntries(), new TourEntries(),
            new QuizEntries(), new SlideshowEntries(), .. more]);

    /// <summary>Takes the body from the real build, and all else that the program needs to start if it is to draw.</summary>
    private sealed class RealBody(bool withProgramFiles) : ModelStep("none", "real"), IBuildStep
    {
        /// <summary>
        /// Implementing the interface again sends the build's call here instead of to the work of
        /// ModelStep, while other steps still meet a ModelStep.
        /// </summary>
        void IBuildStep.Run(BuildContext build)
        {
            // The longer pattern takes the program's models, Contentful without pronunciations,
            // universal_assets without thumbs, and files at the top level, which "[^/]*$" picks
            // because their path has no slash.
            string wanted = withProgramFiles
                ? "^(Models/(full_body|lab_table|beating_heart_ecg)|Contentful/(?!pronunciations)|universal_assets/(?!thumbs)|[^/]*$)"
                : "^Models/full_body_(tree|meshes|woman)";
            // Paths are brought to "/" first, so the patterns work on Windows too. "is var path"
            // matches whatever it is given and only names the value.
            foreach (string file in Directory.GetFiles(Resources.Folder, "*", SearchOption.AllDirectories))
                if (Path.GetRelativePath(Resources.Folder, file).Replace('\\', '/') is var path && Regex.IsMatch(path, wanted))
                    build.Write(path, File.ReadAllBytes(file));
        }
    }
}
