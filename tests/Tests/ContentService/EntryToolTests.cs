/*
 * Runs the content tools by their command lines against a small space of entries and checks what
 * they leave behind. A test first fills the space with Add or AddStructure and lays down source
 * files with Input, then calls Run, which returns the summary of made, changed, skipped and
 * failed. Find, Published, Output and Saved show the resulting entries, printed lines and written
 * files. Published gives a field as text, with a link as > and its id and a list in square
 * brackets. Two tests call text helpers directly instead.
 */
using ContentService.Tools.SourceText;
using ContentService.Tools.Uploads;

namespace Tests.ContentService;

public class EntryToolTests : ToolTest
{
    [Fact]
    public void RowsBecomeStructuresWithTypedFields()
    {
        // The French name must vanish and the scene must stay: a column replaces its whole field
        // with all locales, and fields without a column are left alone.
        AddStructure("1").With("name", "fr", "Vieux").With("scene", "eye");
        Input("structures.csv", "OBJECT ID,SYSTEM,LANDMARK,sortIndex_zhHans,Name_de", "1,a|b|,TRUE,12, Eins[COM] zwei[NR]drei ",
            "2,a,,,", "3,a,maybe,,", "4,a", ",a,,,");

        Assert.Equal("1 made, 1 changed, 0 skipped, 3 failed", Run("update structures"));
        Assert.Equal(["structures.csv:5", "structures.csv:4", "structures.csv:6"], Output[1..^1].Select(line => line.Split(": ")[1]));
        // [COM] becomes a comma and [NR] a backslash with an n, which JSON shows with the
        // backslash doubled. The second literal starts with a blank because a raw string can't
        // open with a quote mark; TrimStart binds to that literal alone, before the two are
        // joined.
        Assert.Equal("""{"objectId":{"en":"1"},"name":{"de":"Eins, zwei\\ndrei"},"scene":{"en":"eye"},"systems":{"en":["a","b"]},"""
            + """ "isLandmark":{"en":true},"alphabeticalSortIndex":{"zh-Hans":12}}""".TrimStart(), Find("structure", "1").PublishedFields.ToString());
        Assert.False(Find("structure", "2").PublishedFields.Exists);
    }

    /// <summary>
    /// The id landmark_1 belongs to a structure and to a bony landmark, and landmarkType says which
    /// one the command links. The count of 3 changed shows that the other stays as it was.
    /// </summary>
    [Theory]
    [InlineData("update definitions", "definitions", "Definition IDs,Object IDs,English Definition", "definition", "structure")]
    [InlineData("update pronunciations", "pronunciations", "Filename,Object ID", "pronunciation", "bonyLandmark")]
    [InlineData("import brain-definitions", "cerebral_definitions", "Definition ID,objectId,definition_en", "definition", "structure")]
    [InlineData("import brain-latin", "cerebral_latin", "Latin ID,objectId,Latin", "latinName", "structure")]
    [InlineData("import brain-pronunciations", "cerebral_pronunciations", "Pronunciation File Name,objectId", "pronunciation", "structure")]
    public void ANewEntryIsLinkedFromAllThatItsRowNames(string command, string file, string header, string field, string landmarkType)
    {
        AddStructure("a&b");
        AddStructure("landmark_1");
        Add("bonyLandmark", "landmark_1");
        Add("dentalLandmark", "dental_landmark_1");
        // Some headers have only two columns, so the third cell also shows that a surplus cell
        // does not fail the row. Of the ids, three exist and gone matches nothing; the empty one
        // after the last bar adds nothing to the 1 skipped.
        Input(file + ".csv", header, "new,a&b|landmark_1|dental_landmark_1|gone|,Text");

        Assert.Equal("1 made, 3 changed, 1 skipped, 0 failed", Run(command));
        Assert.All([("structure", "a&b"), (landmarkType, "landmark_1"), ("dentalLandmark", "dental_landmark_1")],
            target => Assert.Equal("en: >new", Published(target.Item1, target.Item2, field)));
    }

    /// <summary>
    /// An unknown id such as gone drops out of a list, a view's structure cell takes the id after
    /// #~, and the short row bad does not stop the row after it. The ui-texts case expects Old
    /// although its file says New, because the published text stays. Slice names need no rows,
    /// since the name comes from text already in the space.
    /// </summary>
    [Theory]
    [InlineData("update ui-texts", "new_ui_text", "id,en\nold,New", "uiText", "text", "en: Old")]
    [InlineData("update japanese-sort", "japanese_sort", "id,string,index\nold,ア,12", "structure", "alphabeticalSortIndex", "ja: 12")]
    [InlineData("update related-content", "related_content", "objectId,ids\nold,old|gone", "structure", "relatedContent", "en: [>old]")]
    [InlineData("update views", "update_quickviews", "id,en,de,es,fr,it,ja,zh-Hans,structureIDs\nold,w,,,,,,,Rib#~old| ",
        "quickview", "associatedStructures", "en: [>old]")]
    [InlineData("update generic-landmarks", "generic_landmarks_definitions",
        "generic_landmark_ID,name_en,name_de,name_es,name_fr,name_it,name_ja,name_zhHans\nbad\nold,a,b,c,d,e,f,g",
        "genericLandmark", "definition", "en: >genericLandmark_def_1")]
    [InlineData("import brain-structures", "cerebral_structure_list", "objectId,genericLandmark\nold,old", "structure",
        "genericLandmark", "en: >old")]
    [InlineData("update slice-names", "none", "", "crossSectionSlice", "name", "en: Old")]
    public void AToolSetsWhatItsFileSays(string command, string file, string text, string type, string field, string expected)
    {
        AddStructure("old");
        // These entries carry their type name as their own id, so the rows have to match on the id
        // field. Inside Tests.ContentService the plain name ContentService means the test
        // namespace, hence global::.
        foreach (string other in (string[])["uiText", "quickview", "genericLandmark", "genericLandmarkView", "crossSectionSlice"])
            Space.Add(new global::ContentService.Entry(other, other).With("id", "old").With("text", "Old"));
        Add("definition", "genericLandmark_def_1");
        Input(file + ".csv", text);

        Run(command);

        Assert.Equal(expected, Published(type, "old", field));
    }

    /// <summary>
    /// The saved count covers both entries, so 2 means that b is saved too although its text stays
    /// the same. For view-numbers the number and the first part, "3.Heart.", go; for quiz-numbers
    /// only the number does. The finger-bones case turns one command into five.
    /// </summary>
    [Theory]
    [InlineData("definition-line-breaks", "definition", "text", "A&#13;B&#183;", "A[br]B·", 1)]
    [InlineData("definition-quotes", "definition", "text", "&apos;&quot;", "'\"", 2)]
    [InlineData("disease-line-breaks", "nihDisease", "text", "X[br]Y", "X\nY", 2)]
    [InlineData("view-numbers", "quickview", "name", "3.Heart. Left", "Left", 2)]
    [InlineData("quiz-numbers", "quarrowSelectionQuiz", "name", "12.Bones of the arm. Two", "Bones of the arm. Two", 2)]
    [InlineData("latin-abbreviations", "latinName", "name", "Aa. digitales et n. ulnaris", "Arteriae digitales et nervus ulnaris", 1)]
    [InlineData("finger-bones", "muscleDetailsView", "detailsTimeline", "{0||t|~000760}",
        "{0||t|~000776}{0||t|~000772}{0||t|~000768}{0||t|~000764}{0||t|~000761}", 1)]
    [InlineData("spacing quiz title en", "quiz", "title", "あ。 <i>x</i>", "あ。<i>x</i>", 1)]
    [InlineData("extra-spaces", "quiz", "title", "あ。 ", "あ。 ", 0)]
    public void AFixerRewritesItsFieldAndSavesWhenItShould(string command, string type, string field,
        string before, string after, int saved)
    {
        Add(type, "a", (field, before));
        Add(type, "b", (field, "Plain"));

        Assert.StartsWith($"0 made, {saved} changed", Run("fix " + command));
        Assert.Equal(($"en: {after}", "en: Plain"), (Published(type, "a", field), Published(type, "b", field)));
    }

    /// <summary>
    /// For en the spacing case above keeps the i tags; for ja they go, along with the blanks.
    /// </summary>
    [Fact]
    public void JapaneseLosesItsEmphasis() => Assert.Equal("あ。いx", Rewrites.Spacing("あ。 い <i>x</i>", "ja"));

    [Fact]
    public void SoundsAreLinkedFromTheirLandmarks()
    {
        // Each id is trimmed and looked up with landmark_ in front: 0102 finds its landmark, 0101
        // has none and is the one skipped.
        Add("pronunciationFile", "p", ("structureIDs", "0101 | 0102"));
        Add("bonyLandmark", "landmark_0102");

        Assert.Equal("0 made, 1 changed, 1 skipped, 0 failed", Run("update landmark-pronunciations"));
        Assert.Equal("en: >p", Published("bonyLandmark", "landmark_0102", "pronunciation"));
    }

    /// <summary>
    /// The French list exists, yet its name is absent from the result, because reading ends at a
    /// missing list before it. That gap is the 1 failed, and what was read until then is still
    /// imported.
    /// </summary>
    [Fact]
    public void PathologyStructuresAreMadeFromTheListsUpToTheFirstThatIsMissing()
    {
        Input("structures_en.xml",
            "<s><structure id='007' system='pathology'>A \"tear\"</structure><structure id='8' system='x'>No</structure></s>");
        Input("structures_de.xml", "<s><structure id='007' system='pathology'>Riss</structure></s>");
        Input("structures_fr.xml", "<s><structure id='007' system='pathology'>Déchirure</structure></s>");
        // The l element names a further file, other.xml, whose German text joins the English one
        // in D007.
        Input("definitions/007.xml", "<d><en>It <b>tears</b>.</en><l>other</l></d>");
        Input("definitions/other.xml", "<d><de>Es reißt.</de></d>");

        Assert.Equal("2 made, 0 changed, 0 skipped, 1 failed", Run("import pathology-structures"));
        Assert.Equal(("de: Riss; en: A 'tear'", "en: >D007"),
            (Published("structure", "007", "name"), Published("structure", "007", "definition")));
        Assert.Equal("de: Es reißt.; en: It <b>tears</b>.", Published("definition", "D007", "text"));
        Assert.Equal("2 made, 0 changed, 0 skipped, 0 failed", Run("import test-structure"));
    }

    [Fact]
    public void ATimelineIsShortenedIntoAScriptThatTheProgramReads()
    {
        Add("modelTourStop", "stop");
        Input("timelines/a.xml", "<all><t id='t1'>{0|1|cameraMove|0|0|0|0|0|1000}{0||select|~000810}{0||deselect|~000760}</t></all>");
        Input("Musculoskeletal Tour Stop IDs - Sheet1.csv", "Stop,Timeline", "stop,t1");

        Assert.Equal("0 made, 1 changed, 1 skipped, 0 failed", Run("import pathology-timelines"));
        // The camera's 1000 comes out as 1500.000, and select shrinks to s while deselect keeps
        // its full name.
        Assert.Equal("en: {0|1|c|0|0|0|0|0|1500.000}{0||s|~000810}{0||deselect|~000760}", Published("modelTourStop", "stop", "timeline"));
    }

    [Fact]
    public void QuizQuestionsOfAllLanguagesAreMergedByTheirPlace()
    {
        static string Quiz(params string[] prompts) => "<FakeQuizCollection><Quizzes><Quiz id='quiz_heart'><Questions>"
            + string.Concat(prompts.Select(prompt =>
                $"<Question><prompt>{prompt}</prompt><Answers><answer>1</answer></Answers></Question>"))
            + "</Questions></Quiz></Quizzes></FakeQuizCollection>";
        AddStructure("1");
        Add("quarrowSelectionQuiz", "quiz_heart");
        // Questions carry no id, so their place joins them: the first German and first English
        // prompts form ques_heart_1, and the second English one forms ques_heart_2 alone.
        Input("circulatory_quizzes_de.xml", Quiz("Wo?"));
        Input("circulatory_quizzes_en.xml", Quiz("Where?", "And?"));

        Assert.Equal("2 made, 2 changed, 0 skipped, 0 failed", Run("import structure-quiz-questions"));
        Assert.Equal("en: [>ques_heart_1 >ques_heart_2]", Published("quarrowSelectionQuiz", "quiz_heart", "questions"));
        Assert.Equal("""{"de":"Wo?","en":"Where?"}""", Find("quarrowSelectionQuizQuestion", "ques_heart_1").Fields["question"].ToString());
    }

    [Fact]
    public void AnAnimationsNameIsDumpedAndCopiedIntoItsText()
    {
        // The text has a Spanish version that the animation's name lacks, and the name has
        // full-width brackets. The copy must add the German, empty the Spanish and write plain
        // brackets.
        Add("uiText", "film_name", ("text", "A[br]B")).With("text", "es", "Viejo");
        Add("animation", "film", ("name", "A［br］B"), ("nameLink", Link("film_name"))).With("name", "de", "Neu");
        Add("uiText", "veltis_only_name", ("text", "Kept"));
        Add("animation", "nameless", ("nameLink", Link("veltis_only_name")));
        Add("contentBucket", "bucket", ("content", Links("film", "nameless")));
        Add("uiTextList", "veltis_uitext_list", ("uiText", Links()));
        // Only renal leads anywhere, to a bucket that holds the animations, so the tool has to
        // follow a bucket inside a bucket.
        foreach (string unit in global::ContentService.Downloads.ContentfulDownloader.Units)
            Add("contentBucket", "veltis_unit_" + unit, ("content", unit == "renal" ? Links("bucket") : Links()));

        Assert.Equal("0 made, 1 changed, 1 skipped, 0 failed", Run("update animation-names --verbose"));
        Assert.Equal("en: Kept", Published("uiText", "veltis_only_name", "text"));
        Assert.Equal("de: Neu; en: A[br]B; es: ", Published("uiText", "film_name", "text"));
        Assert.Superset(new HashSet<string> { "Odd ball : film_name", "add amount = 2" }, Output.ToHashSet());
        Run("inspect animation-names");
        Assert.StartsWith("""{"animations":[{"sys":{"id":"film"},"fields":{"id":"film","name":{"en":"A［br］B","de":"Neu",""", Saved("animations.json"));
    }

    [Fact]
    public void LookingChangesNothingAndNoIdLeadsOutOfTheDump()
    {
        Add("nihDisease", "a", ("name", "Asthma"));
        Add("nihDisease", "b", ("name", "Gout"), ("hiraganaText", "ぜんそく")).With("name", "ja", "喘息");
        Add("quiz", "../../x");
        // The row pairs Asthma with Gout, so the entry printed for a shows the Japanese name and
        // reading that only b holds.
        Input("medline_nih_japanese_correx.csv", string.Join(',', ContentfulUploader.CorrectionColumns), "Asthma,Gout,,,");

        Assert.Equal("0 made, 0 changed, 1 skipped, 0 failed", Run("inspect japanese-diseases"));
        Assert.Contains("""{"id":{"en":"a"},"name":{"en":"Asthma","ja":"喘息"},"text":{"ja":""},"hiraganaText":{"en":"ぜんそく"}}""", Output[^3]);
        Run("inspect localized-fields");
        Assert.Equal(["}", "nihDisease"], Output[^3..^1]);
        // The quiz's id would lead above the dump folder, so it is the 1 failed while both
        // diseases are written.
        Assert.Equal("2 made, 0 changed, 0 skipped, 1 failed", Run("inspect dump"));
        Assert.Equal("""{"fields":{"id":{"en":"a"},"name":{"en":"Asthma"}},"sys":{"id":"a"}}""",
            Json.Parse(Saved("Contentful/contentful_dump/content/nihDisease/a.json"))!.ToString());
        Assert.All(Space.Entries, entry => Assert.Equal(1, entry.Version));
    }

    [Fact]
    public void SourceTextIsCutIntoWordsAndLines()
    {
        Assert.Equal(["alpha", "alpha", "beta", "beta"], ((int[])[0, 2, 5, 9]).Select(index => StringHelper.GetWord("alpha beta", index)));
        // Only the line feed parts lines: the carriage return stays, an empty line in the middle
        // counts, and the final line feed opens no further line.
        Assert.Equal(["a\r", "", "b"], StringHelper.GetLinesFromData("a\r\n\nb\n"));
        Assert.Equal([""], StringHelper.GetLinesFromData(null));
        Assert.Equal(('\0', -1), (StringHelper.GetNextNonWhitespaceChar("a \t", 1, out int at), at));
        // The first count takes tab, blank and line feed, the second stops at the line feed, and
        // the third finds the single blank at the end.
        Assert.Equal((3, 2, 1), (StringHelper.GetStartingWhitespaceNum("\t \na "),
            StringHelper.GetStartingWhitespaceNumIncludingTabs("\t \na "), StringHelper.GetEndingWhitespaceNum("\t \na ")));
        Assert.Equal(["a b", "c"], LineHelper.GetListWithoutEmpties([" a b\t", " \t", "", "c"]));
        Assert.Equal((false, true, "Boolean string[]"),
            (TypeHelper.IsArray("[]"), TypeHelper.IsArray("int[]"), TypeHelper.GetCSType("Boolean String[]")));
    }
}
