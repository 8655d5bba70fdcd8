/*
 * Checks which definition and which diseases a structure gets from its own record, from the groups
 * above it or from the pieces below. The constructor writes a small set of content files to the
 * scratch folder, opens it as the resource store and picks German; the tests then ask the
 * localization manager. Link and Record build the JSON, in which records and diseases refer to
 * each other by id.
 */
namespace Tests.Content;

/// <summary>A made-up leg with made-up texts, so that the rules are seen apart from what the writers have written.</summary>
public class DefinitionTests : ProgramTest
{
    private const string Leg = "400340", Legs = "000852", Appendicular = "000756";

    public DefinitionTests()
    {
        // The definition and the disease called "gone" have no file. The right tibia has no record
        // at all, unlike the skeleton, whose record is there but names nothing.
        Write("structures/structures_de", $$"""
            {"structures":[{{Record(TibiaLeft, "own", "fracture", "gone", "gout")}}, {{Record(FibulaLeft)}}, {{Record(Leg)}},
                {{Record(Legs, "group", "gout", "flat", "limp")}}, {{Record(FemurMale, "gone")}},
                    {{Record(Appendicular)}}, {{Record(Skeleton)}}]}
            """);
        // The break marks differ in case and in the width of their brackets, and the Chinese key
        // has a space before its colon; the tests below need both oddities.
        Write("definitions/own", """{"fields":{"text":{"de":"a[br]b[Br]c［br］d［Br］e","zh-Hans" : "胫骨"}}}""");
        Write("definitions/group", """{"fields":{"text":{"de":"Bein"}}}""");
        Write("definitions/" + StructureTexts.defaultDefinitionID, """{"fields":{"text":{"de":"Nichts"}}}""");
        // Gout and limp apply to everything under the legs. The other two link to the bare "s",
        // which is no record's id, so they apply only where they are named.
        foreach (var (disease, all) in new[] { ("fracture", ""), ("gout", Legs), ("flat", ""), ("limp", Legs) })
        {
            Write($"nih/{disease}_de", $$$"""
                {"sys":{"id":"{{{disease}}}"},"fields":{"name":"{{{disease}}}","structuresThatApplyToAllChildren":[{{{Link("s" + all)}}}]}}
                """);
        }
        Resources.Open(Scratch);
        Texts.ChangeLanguage("de");
    }

    private static LocalizationManager Texts => LocalizationManager.Required;

    /// <summary>
    /// A definition that is named but has no file still counts as had, though its text is null. The
    /// default text does not count as had.
    /// </summary>
    [Theory]
    [InlineData(TibiaLeft, "a\nb\nc\nd\ne", true)]
    [InlineData(FibulaLeft, "Bein", true)]
    [InlineData(TibiaRight, "Bein", true)]
    [InlineData(Appendicular, "Nichts", false)]
    [InlineData(FemurMale, null, true)]
    [InlineData("nothing", null, false)]
    public void ADefinitionIsTheOwnTheNearestGroupsOrTheDefault(string id, string? text, bool has) =>
        Assert.Equal((text, has), (Texts.readDefinition(id), Texts.HasDefinition(id)));

    /// <summary>
    /// A star marks a row that holds for all children. The left tibia names gout itself, so its row
    /// has no star, while limp comes only from the group; flat is not handed down.
    /// </summary>
    [Theory]
    [InlineData(TibiaLeft, "fracture gout limp*")]
    [InlineData(FibulaLeft, "gout* limp*")]
    [InlineData(Legs, "gout* flat limp*")]
    [InlineData(Appendicular, "gout flat limp fracture")] // has none of its own, but its pieces have
    [InlineData(Skeleton, null)]
    [InlineData(TibiaRight, null)]
    public void DiseasesAreTheOwnAndThoseThatGroupsDeclareForAll(string id, string? expected) =>
        Assert.Equal(expected, Texts.readNIH(Structure(id)) is { } rows
            ? string.Join(' ', rows.Select(row => row.disease + (row.all ? "*" : ""))) : null);

    /// <summary>
    /// The id is still recognised within the copy's longer name, but with no group above it limp is
    /// not inherited.
    /// </summary>
    [Fact]
    public void AClimbFromOutsideTheBodyEndsAtTheTop() =>
        Assert.Equal(["fracture", "gout"], Texts.readNIH(new("Copy#~" + TibiaLeft + "-2", new("Elsewhere")))!.Select(row => row.disease));

    [Fact]
    public void TheChineseKeyIsReadHoweverItIsSpaced() => Assert.Equal(
        "胫骨", DefinitionJSON.CreateFromJSON(Resources.LoadText("Contentful/definitions/own")!).fields.text.ReturnStringForLocale("zh-Hans"));

    /// <summary>
    /// The digit is the number and 0 means none. Numbered rows come first, and Ä sorts beside a,
    /// where plain character codes would put it after b.
    /// </summary>
    [Theory]
    [InlineData("a2 b1", "b a")]
    [InlineData("b0 a3 Ä0", "a Ä b")]
    public void NumberedDiseasesGoByNumberAndOthersByName(string rows, string expected) => Assert.Equal(expected, string.Join(' ',
        new NIHItemComparer().Sorted(rows.Split(' ').Select(row => new NIHItem("", "", row[..1], "", false, row[1] - '0')))
            .Select(row => row.disease)));

    private static string Link(string id) => $$$"""{"sys":{"id":"{{{id}}}"}}""";

    private static string Record(string id, string definition = "", params string[] diseases) => $$$"""
        {"sys":{"id":"s{{{id}}}"},"fields":{"objectId":"{{{id}}}","definition":{{{Link(definition)}}},
            "nihDiseases":[{{{string.Join(',', diseases.Select(Link))}}}]}}
        """;

    private void Write(string path, string text)
    {
        // Resources are asked for without an ending, but the files carry .txt.
        string file = Path.Combine(Scratch, "Contentful", path + ".txt");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }
}
