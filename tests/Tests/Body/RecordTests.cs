/*
 * Checks the records that describe each structure: the shipped ones against the body's tables, and
 * the build steps that make them against small tables written here. Build writes those tables and
 * runs the structure, definition and disease steps; Fields and Shipped then read what came out, so
 * Build has to run first. The two tests of spoken names and of sound need no tables.
 */
using Authoring.Models;
using Authoring.Records;
using Engine.Audio;
using Tests.Authoring;

namespace Tests.Body;

public class RecordTests : RoadTest
{
    public static TheoryData<string> Languages => [.. Language.All.Select(language => language.Code)];

    [Theory]
    [MemberData(nameof(Languages))]
    public void EveryObjectHasOneRecordAndEveryLinkLeadsSomewhere(string language)
    {
        IReadOnlyList<Json> records = Resources.LoadJson($"Contentful/structures/structures_{language}")!["structures"].Items;
        string content = Path.Combine(ProjectRoot, "content");
        // Each close-up scene has a body table of its own, whose ids follow those of the main body
        // in the records.
        IEnumerable<string> closeUpIds = CloseUpStep.NamesIn(content)
            .SelectMany(scene => Table.Read(Path.Combine(content, CloseUpStep.Folder, scene, "body.tsv")).Rows).Select(row => row["id"]);
        // Compares both sequences in order, so a record that is missing, extra, doubled or
        // misplaced fails.
        Assert.Equal(BodyTreeTests.Tables.Parts.Select(part => part.Id).Concat(closeUpIds), records.Select(record => record["fields"]["objectId"].Text));

        Dictionary<string, Json> byEntry = records.ToDictionary(EntryId, record => record["fields"]);
        Assert.All(byEntry, record =>
        {
            Json fields = record.Value;
            // A name must have at least one character and none of "#", "^" and "|"; the second "^"
            // in the brackets is a plain character.
            Assert.Matches("^[^#^|]+$", fields["name"].Text);
            // A definition and a pronunciation may be absent, but a link that is there must lead
            // to a resource. Definitions hold all languages in one file, while disease files have
            // the language in their name.
            Assert.True(!fields["definition"].Exists || Resources.Exists($"Contentful/definitions/{EntryId(fields["definition"])}"));
            Assert.True(!fields["pronunciation"].Exists || Resources.Exists($"Contentful/pronunciations/{fields["pronunciation"].Text}"));
            Assert.All(fields["nihDiseases"].Items, link => Assert.True(Resources.Exists($"Contentful/nih/{EntryId(link)}_{language}")));
            // Links between twins must go both ways: the twin has to list this record in turn. A
            // twin without a record fails at the lookup.
            Assert.All(fields["relatedGenderObjects"].Items, twin =>
                Assert.Contains(record.Key, byEntry[EntryId(twin)]["relatedGenderObjects"].Items.Select(EntryId)));
        });
        Assert.NotEmpty(Resources.LoadJson("Contentful/definitions/40MhjAkBnWYu4mmI4WU04G")!["fields"]["text"][language].Text);
    }

    [Fact]
    public void RecordsAreMadeFromTheAuthoredTables()
    {
        Build();
        Json femur = Fields("de", "000002"), uterus = Fields("de", "000004");
        // The German cell is "Oberschenkelknochen|Femur" and the label ends in ", L". The first
        // name gets the side and becomes the name; the second goes to the associated words,
        // followed by the words for left.
        Assert.Equal(("Oberschenkelknochen, links", "Femur|links linker linkes"), (femur["name"].Text, femur["associatedWords"].Text));
        Assert.Equal("Femur, L", Fields("fr", "000002")["name"].Text);
        Assert.Equal("thigh bone|left", Fields("en", "000002")["associatedWords"].Text);
        // "Right colic artery" and its German name already tell the side, so none is added. The
        // label "Colic artery, R" differs from the English name and is kept among the associated
        // words, with and without its side.
        Assert.Equal("Arteria colica dextra", Fields("de", "000006")["name"].Text);
        Assert.Equal(("Right colic artery", "Colic artery, R|Colic artery|right"), (Fields("en", "000006")["name"].Text, Fields("en", "000006")["associatedWords"].Text));
        Assert.Equal(["s_000003"], femur["relatedGenderObjects"].Items.Select(EntryId));
        // The male femur has a twin in twins.tsv and so is not unique to its sex; the uterus has
        // none and is.
        Assert.Equal((false, true), (femur["isUniqueToGender"].Bool, uterus["isUniqueToGender"].Bool));
        // Only the first colon parts the language from the text, so "A bone: long." stays whole.
        // Italian has no text of its own and gets the English one.
        Assert.Equal("A bone: long.", Shipped($"definitions/{EntryId(femur["definition"])}")["fields"]["text"]["it"].Text);

        // A disease's line holds name, text and reading, parted by "|". Structures after "all:"
        // and after "only:" end up in two separate lists.
        Json disease = Shipped($"nih/{EntryId(Fields("ja", "000001")["nihDiseases"][0])}_ja")["fields"];
        Assert.Equal(("骨折", "折れる。", "こっせつ"), (disease["name"].Text, disease["text"].Text, disease["hiraganaText"].Text));
        Assert.Equal("s_000001", EntryId(disease["structuresThatApplyToAllChildren"].Items.Single()));
        Assert.Equal("s_000002", EntryId(disease["structuresThatAreSpecific"].Items.Single()));
    }

    [Fact]
    public void AnEditOfADefinitionMakesOnlyTheDefinitionsAgain()
    {
        Build();
        // The second Build writes every table again, but only the definitions differ, so files
        // with unchanged content must not set off their steps. Steps with Landmark in their name
        // are left out of the comparison.
        Assert.Equal(
            ["DefinitionEntries", "DefinitionFiles"],
            Build("[femur] 000002 000003\nen: The thigh bone.").Where(step => !step.Contains("Landmark")));
        Assert.Equal("The thigh bone.", Shipped("definitions/d_femur")["fields"]["text"]["en"].Text);
    }

    [Theory]
    [InlineData("ja", "000001 000004 000002")]
    [InlineData("zh-Hans", "000002 000001 000004")]
    public void LanguagesWithoutAnAlphabetAreSortedByReading(string language, string order)
    {
        Build();
        // Japanese goes by the reading column: こっかく, しきゅう, だいたいこつ. Chinese has no such column and
        // goes by the sound of its characters: gu, jian, zi.
        Assert.Equal(order.Split(' '), new[] { "000001", "000002", "000004" }.OrderBy(id => Fields(language, id)["alphabeticalSortIndex"].Int));
    }

    /// <summary>
    /// In order: an unknown structure, a structure defined twice, a key used twice, no English text
    /// for other languages to fall back on, a line that belongs to nothing, and a key that is unfit
    /// to name a file. The last two must give the file and line.
    /// </summary>
    [Theory]
    [InlineData("[a] 000009\nen: x", "000009, which is no structure")]
    [InlineData("[a] 000001\nen: x\n\n[b] 000001\nen: y", "already has the definition")]
    [InlineData("[a]\nen: x\n\n[a]\nen: y", "is also the key")]
    [InlineData("[a] 000001\nde: x", "has no English text")]
    [InlineData("[a] 000001\nen: x\nstray", "bones.txt:3")]
    [InlineData("[../a] 000001\nen: x", "bones.txt:1")]
    public void AFaultyDefinitionStopsTheBuildAndSaysWhere(string definitions, string message) =>
        Assert.Contains(message, Assert.Throws<FormatException>(() => Build(definitions)).Message);

    [Fact]
    public void AMissingTabDoesNotShiftTheLanguages()
    {
        // The German and Spanish cells have run together, which leaves 8 cells for 9 columns. Were
        // the row accepted, each later name would land one language too early, the Italian one
        // under French.
        Write("structures/more.tsv", "ids;en;de;es;fr;it;ja;zh-Hans;ja-reading\n000005;Femur;Femur Fémur;Fémur;Femore;大腿骨;股骨;だいたいこつ");
        Assert.Contains("more.tsv:2: 8 cells for 9 columns", Assert.Throws<FormatException>(() => Build()).Message);
    }

    /// <summary>
    /// The side at the end is dropped, and so are notes in brackets, but "(skin)" is kept as a
    /// word. Abbreviations and Roman numerals are written out, and vertebrae lose their leading
    /// zero.
    /// </summary>
    [Theory]
    [InlineData("Femur (thigh), L", "Femur")]
    [InlineData("Oropharynx* (see also: digestive system)", "Oropharynx")]
    [InlineData("Uterus, L half", "Uterus")]
    [InlineData("CN 10 (X) Vagus, R", "Cranial nerve 10, Vagus")]
    [InlineData("C07-T01 Intervertebral disc", "C 7 to T 1 Intervertebral disc")]
    [InlineData("Liver, segment VIII", "Liver, segment 8")]
    [InlineData("Male (skin) thigh, R", "Male skin, thigh")]
    public void ANameIsSpokenAsOneWouldSayIt(string name, string spoken) => Assert.Equal(spoken, SpokenName.Of(name).Text);

    [Fact]
    public void SpeechSurvivesBeingMadeSmall()
    {
        float[] samples = [0, 0.004f, -0.02f, 0.3f, -0.7f, 1, -1, 0];
        Sound heard = Sound.Decode(Wave.Encode(new Sound(samples, 22050, 1), small: true))!;
        // The error allowed grows with loudness: 0.0003 at silence, and 0.0003 + 0.04 · 0.3 =
        // 0.0123 for the sample 0.3.
        Assert.Equal(samples, heard.Samples, (said, got) => MathF.Abs(said - got) <= 0.0003f + 0.04f * MathF.Abs(said));
    }

    /// <summary>
    /// Records and the links to them hold their id in the same place, so this serves for both.
    /// </summary>
    private static string EntryId(Json entry) => entry["sys"]["id"].Text;

    /// <summary>
    /// Writes the same small body each time, with only the definitions open to change, and returns
    /// the names of the steps that were made again. A test that needs another table writes it under
    /// another file name before calling this, since the files named here are overwritten.
    /// </summary>
    private IReadOnlyList<string> Build(string definitions = "[femur] 000002 000003\nen: A bone: long.")
    {
        Write("body/body.tsv", """
            id;label;tag;parent;kind;sex;systems;regions;latin;words;tissue;mirror_of
            000001;Skeleton;;;group;both;skeletal;pelvis
            000002;Femur, L;male;000001;leaf;male;skeletal;leg_l;Femur;thigh bone
            000003;Femur, L;female;000001;leaf;female;skeletal;leg_l
            000004;Uterus;female;000001;leaf;female;urogenital;pelvis
            000005;Femur, R;;000001;leaf;both;skeletal;leg_r
            000006;Colic artery, R;;000001;leaf;both;arteries;abdomen
            """);
        Write("body/twins.tsv", "male;female\n000002;000003");
        Write("structures/all.tsv", """
            ids;en;de;es;fr;it;ja;zh-Hans;ja-reading
            000001;Skeleton;;;;;骨格;肩胛骨;こっかく
            000002 000003 000005;Femur;Oberschenkelknochen|Femur;;;;大腿骨;股骨;だいたいこつ
            000004;Uterus;;;;;子宮;子宫;しきゅう
            000006;Right colic artery;Arteria colica dextra;;;;;;
            """);
        Write("definitions/bones.txt", definitions);
        Write("diseases/bones.txt", "[fracture] all: 000001; only: 000002\nen: Fracture | Broken.\nja: 骨折 | 折れる。 | こっせつ");
        return BuildWith(new StructureEntries(), new DefinitionEntries(), new DiseaseEntries());
    }

    /// <summary>
    /// Single makes a lookup fail both when the structure has no record and when it has two.
    /// </summary>
    private Json Fields(string language, string id) =>
        Shipped($"structures/structures_{language}")["structures"].Items.Select(record => record["fields"]).Single(fields => fields["objectId"].Text == id);
}
