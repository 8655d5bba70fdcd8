/*
 * Runs the upload and verify commands on small CSV files and checks the fields that end up
 * published. Each test adds entries to the space, writes its input files, runs a command, and
 * compares the tally line and then the content. The file name gives the language, and a header row
 * gives the number of cells that rows must have. Verifying before and after an upload shows that
 * both commands read the files in the same way.
 */
using ContentService.Tools.Inputs;

namespace Tests.ContentService;

public class TranslationToolTests : ToolTest
{
    /// <summary>
    /// Header rows of a given width. Their cells are mere numbers, because columns are taken by
    /// position.
    /// </summary>
    private const string Three = "0,1,2", Five = "0,1,2,3,4", Six = Five + ",5", Seven = Six + ",6", Eight = Seven + ",7";
    private const string Twelve = Eight + ",8,9,10,11";

    [Theory]
    [InlineData("a,\"b, c\",d", "a|b, c|d")]
    [InlineData("\"a, b\",\"say \"\"hi\"\"\",\"\"", "a, b|say \"hi\"|")]
    [InlineData(",\"b\" , c ", "|b|c")]
    [InlineData("a,\"one  \n\ntwo\nthree\",c", "a|one\n\ntwothree|c")]
    public void AQuotedRowIsReadWholeAndLeavesTheNextAlone(string row, string cells)
    {
        // The empty line yields no row, and the last row shows that reading resumes at the right
        // place.
        Input("t.csv", Three, row, "", "x,y,z");

        // Any complaint from the reader fails the test at once.
        List<QuotedRow> rows = CsvFiles.ReadQuoted(Path.Combine(Scratch, "in/t.csv"), Assert.Fail);

        Assert.Equal(["0|1|2", cells, "x|y|z"], rows.Select(read => string.Join('|', read.Cells)));
    }

    [Fact]
    public void AMalformedRowIsNamedAndTheOthersGoUp()
    {
        AddStructure("1");
        AddStructure("2");
        Input("structures_de.csv", Three, "1,\"A\nB\",Eins", "7,short", "2,B,Zwei", "9,C,Neun", "1,D,\"never closed", "2,E,Swallowed");

        Assert.Equal("0 made, 2 changed, 0 skipped, 3 failed", Run("upload structure-names"));
        Assert.Equal(
        [
            "error: structures_de.csv:4: 2 cells where the header has 3; the row is skipped.",
            "error: structures_de.csv:7: a quote is not closed; the row is skipped.", "error: UNKNOWN CONTENT TYPE FOR ID : 9",
        ], Output[1..^1]);
        Assert.Equal("de: Zwei; en: Old", Published("structure", "2", "name"));
    }

    [Fact]
    public void StopsOfBothKindsAreUploadedAndThenVerified()
    {
        Add("modelTourStop", "a", ("title", "Old"));
        Add("beatingHeartTourStop", "b", ("title", "Old"));
        // The second row for "a" is the one skipped: the first keeps its title. The empty title of
        // "b" leaves the old one in place and is not reported as a mismatch when verified.
        Input("tour_stops_en.csv", Seven, "a,Valves,,Story,,x | y,", "b,,,Beat,,,", "a,Again,,,,,");
        Input("tour_stops_de.csv", Seven, "a,Valves,Klappen,Story,Text,,");

        Run("verify tour-stops");
        // The old title is English only, so the remote German title is empty.
        Assert.Contains("error: a has a matching error: local title Klappen does not match remote title ; "
            + "local storyText Text does not match remote storyText ; ", Output);
        // One error for each entry and language: "a" and "b" in English and "a" in German.
        Assert.Contains("Test complete, 3 errors", Output);
        Assert.Equal("0 made, 2 changed, 1 skipped, 0 failed", Run("upload tour-stops"));
        Run("verify tour-stops");

        Assert.Contains("Test complete, no errors", Output);
        Assert.Equal("de: Klappen; en: Valves", Published("modelTourStop", "a", "title"));
        Assert.Equal("en: x|y", Published("modelTourStop", "a", "associatedWords"));
        Assert.Equal("en: Old", Published("beatingHeartTourStop", "b", "title"));
    }

    [Fact]
    public void ATitleGoesIntoTheFieldThatItsKindHas()
    {
        Add("animation", "animation_a_model_tour", ("name", "Old"));
        Add("modelTour", "b_model_tour", ("title", "Old"));
        Add("modelTour", "tour_c", ("title", "Old"));
        Add("definition", "d", ("text", "Old"));
        // Two ids end in "_model_tour" but belong to different types, so one title goes into
        // "name" and the other into "title". "other" has no entry and is skipped, not failed.
        Input("titles_fr.csv", Six, "animation_a_model_tour,,A,Film,,mot", "b_model_tour,,B,Visite,,", "other,,C,Autre,,",
            "tour_c,,C,Visite,,");
        // Here the entry's id is in the third cell and the translation in the fifth.
        Input("definitions_ja.csv", Five, "1,,d,,定義");

        Assert.Equal("0 made, 3 changed, 1 skipped, 0 failed", Run("upload titles"));
        Assert.EndsWith("1 failed", Run("verify structure-definitions"));
        Assert.Equal("0 made, 1 changed, 0 skipped, 0 failed", Run("upload structure-definitions"));
        Assert.Equal("en: Old; fr: Film", Published("animation", "animation_a_model_tour", "name"));
        Assert.Equal("en: Old; fr: Visite", Published("modelTour", "b_model_tour", "title"));
        Assert.Equal("en: Old; ja: 定義", Published("definition", "d", "text"));
    }

    [Fact]
    public void APathologyStopTakesItsTextFromItsInfoFileButNoOtherFile()
    {
        foreach (string id in (string[])["a", "b", "c", "d"])
            Add("modelTourStop", id, ("title", "Old"));
        // Maps a stop to its info file. "b" has none and uses the text of its own row. The path
        // for "c" climbs from data/de/pathology_info to secret.xml in the input folder, a file
        // that exists and would be readable.
        Input("muscles_pathology_lookup.csv", "0,1", "a,tear", "c,../../../secret", "d,entity");
        Input("tours_de.csv", Eight, "a,,,,,,,Wort", "b,,,Titel,,Text,,", "c,,,,,,,", "d,,,,,,,");
        const string Info = "<PathologyInfo name='Riss'><TextEntries><TextEntry>Es reißt.</TextEntry></TextEntries></PathologyInfo>";
        Input("data/de/pathology_info/tear.xml", Info);
        Input("secret.xml", Info);
        // Valid content, but behind a document type declaration, which makes the file fail.
        Input("data/de/pathology_info/entity.xml", "<!DOCTYPE x [<!ENTITY e 'x'>]>" + Info);

        // "c" and "d" count both as changed and as failed, yet their titles stay as they were.
        Assert.Equal("0 made, 4 changed, 0 skipped, 2 failed", Run("upload pathology-tours"));
        Assert.Equal(["de: Riss; en: Old", "de: Titel; en: Old", "en: Old", "en: Old"],
            "abcd".Select(id => Published("modelTourStop", $"{id}", "title")));
        Assert.Equal("de: Es reißt.", Published("modelTourStop", "a", "storyText"));
    }

    [Fact]
    public void ASlideIsSavedWithTheLabelsThatItLinks()
    {
        Add("illustrationLabel", "label_1");
        Add("illustrationLabel", "label_2");
        Add("illustrationSlide", "s", ("labels", Links("label_1", "label_2")));
        // The second cell says which field a row fills. Of the two values for associated words,
        // "uno" comes first and is kept. label_2 has no row and is not counted.
        Input("illustration_text_es.csv", Six, "s,slide title,,Título,,uno", "s,caption,,Pie,,dos", "label_1,label 1,,Hígado,,");

        Assert.Equal("0 made, 2 changed, 0 skipped, 0 failed", Run("upload slides"));
        Assert.Equal(["es: Título", "es: Pie", "es: uno"],
            ((string[])["title", "caption", "associatedWords"]).Select(field => Published("illustrationSlide", "s", field)));
        Assert.Equal("es: Hígado", Published("illustrationLabel", "label_1", "text"));
    }

    [Fact]
    public void RenalRowsAreMergedAndAStructureWithoutADefinitionGetsOne()
    {
        AddStructure("1").With("definition", Add("definition", "kept").Link);
        AddStructure("2");
        // The ids 1_a and 1_b both mean structure 1. The first name, "Tubule", is kept, and the
        // second file only adds what was still missing, the words and the definition.
        Input("acute_tubular_necrosis_en.csv", Five, "1_a,Tubule,,,");
        Input("healthy_kidney_en.csv", Seven, "1_b,Other,tube,A pipe.,,,");
        Input("kidney_stones_it.csv", Five, "2,Stone,Calcolo,Hard.,Duro.", "3,Gone,Via,,");

        // Made is the definition D2, named after object id 2. Changed are both structures and the
        // definition "kept". Skipped is object id 3, which has no structure.
        Assert.Equal("1 made, 3 changed, 1 skipped, 0 failed", Run("upload renal-structures"));
        Assert.Equal(("en: Tubule", "en: tube"), (Published("structure", "1", "name"), Published("structure", "1", "associatedWords")));
        Assert.Equal(("en: A pipe.", "it: Duro."), (Published("definition", "kept", "text"), Published("definition", "D2", "text")));
        Assert.Equal("en: >D2", Published("structure", "2", "definition"));
    }

    [Fact]
    public void ANewQuizIsMadeOnceEvenIfTheFirstRunIsBrokenOff()
    {
        Input("quizzes_en.csv", Five, "gi_physiology,Gut,,a | b,");
        Input("quizzes_de.csv", Five, "gi_physiology,Gut,Darm,,");
        Input("quiz_questions_en.csv", Twelve, "gi_physiology,q1,Why?,,So,, a ,,b,,,", "gi_physiology,q2,How?,,Thus,,c,,d,,e,");
        Input("quiz_questions_de.csv", Twelve, "gi_physiology,q1,,Warum?,,Darum,,,,,,");
        // Entries can be created but not published, so the quiz and its two questions each count
        // as made and as failed.
        FailOn("/published");
        Assert.Equal("3 made, 0 changed, 0 skipped, 3 failed", Run("upload quizzes"));
        // Matches no request here and so lifts the fault.
        FailOn("nothing");
        Assert.EndsWith("1 failed", Run("verify quizzes"));

        // The unpublished entries are found again and completed, not made a second time.
        Assert.Equal("0 made, 3 changed, 0 skipped, 0 failed", Run("upload quizzes"));

        Assert.Equal(("en: [>q1 >q2]", "en: physiology"),
            (Published("quiz", "gi_physiology", "questions"), Published("quiz", "gi_physiology", "category")));
        Assert.Equal("de: Warum?; en: Why?", Published("multipleChoiceQuizQuestion", "q1", "prompt"));
        // The cells " a ", "b" and an empty one are trimmed and joined, and the empty third place
        // is kept.
        Assert.Equal("en: a|b|", Published("multipleChoiceQuizQuestion", "q1", "distractors"));
        Assert.EndsWith("0 failed", Run("verify quizzes"));
        // Overwrites the German file. Both differences belong to q1 and so make one error, while
        // the unchanged explanation "Darum" is not mentioned.
        Input("quiz_questions_de.csv", Twelve, "gi_physiology,q1,,Wieso?,,Darum,,x,,y,,z");
        Run("verify quizzes");
        Assert.Contains("error: q1 has a matching error: local prompt Wieso? does not match remote prompt Warum?; "
            + "local distractors x|y|z do not match remote distractors ; ", Output);
        Assert.Contains("Test complete, 1 error", Output);
    }
}
