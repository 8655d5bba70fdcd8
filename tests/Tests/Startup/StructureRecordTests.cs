/*
 * These tests cover the records that describe structures: how their JSON fields are read, sorted,
 * translated and looked up by id. Those on parsing and sorting build small records through the
 * Record helper and need no running program, which is why the base class does not start it. The
 * others call Start and query the loaded records through StructureManager and the content reports.
 */
namespace Tests.Startup;

public sealed class StructureRecordTests() : ProgramTest(start: false)
{
    [Fact]
    public void WhatARecordLeavesOutReadsAsNotSet()
    {
        // Each field is absent in its own way. The scene "none" reads as an empty string, an empty
        // list of systems and a missing list of regions both read as null, and the related entry
        // without "sys" is skipped.
        var record = Record(
            """{"scene": "none", "systems": [], "relatedGenderObjects": [{}, {"sys": {"id": "twin"}}], "associatedWords": " shin | leg bone ||"}""");

        Assert.Equal("", record.fields.scene);
        Assert.Null(record.GetSystems());
        Assert.Null(record.GetRegions());
        Assert.Equal(["twin"], record.GetRelatedGenderEntryIDs());
        Assert.Empty(record.GetRelatedGenderObjectIDs());
        // The text is split at the bars, trimmed and rid of empty pieces, so " shin | leg bone ||"
        // gives two words.
        Assert.Equal(["shin", "leg bone"], record.GetSearchWords());
        Assert.Equal("eye", Record("""{"scene": "eye"}""").fields.scene);
    }

    [Fact]
    public void DigitsSortAfterLettersAndAsianNamesByTheirNumber()
    {
        // The indices are stored as text but must sort as numbers: 2, 9, 10. Sorted as text they
        // would come as 10, 2, 9.
        StructureJSON[] records = [.. new[] { ("1st rib", 9), ("Ulna", 10), ("atlas", 2) }.Select(r => Record(
            $$"""{"name": "{{r.Item1}}", "alphabeticalSortIndex": "{{r.Item2}}"}"""))];

        // "atlas" comes before "Ulna" although a capital has the lower character code, so case
        // does not count here.
        Assert.Equal(["atlas", "Ulna", "1st rib"], records.Order(new StructureSortComparerEditor()).Select(record => record.fields.name));
        Assert.Equal(["atlas", "1st rib", "Ulna"],
            records.Order(new StructureSortAsianComparerEditor()).Select(record => record.fields.name));
    }

    [Fact]
    public void AChangeOfLanguageBringsItsNamesAtOnce()
    {
        Start();
        string? english = StructureManager.GetStructureName(TibiaLeft);
        var reloads = new List<bool>();
        // Added after Start, so the first load is not in the list, and the single true below
        // stands for the change of language.
        StructureManager.onLoaded.Add(reloads.Add);

        // No frame runs between this call and the checks, so the new names must be in place when
        // it returns.
        LocalizationManager.Required.ChangeLanguage("de");

        Assert.Equal("Tibia (shinbone), L", english);
        Assert.Contains("Schienbein", StructureManager.GetStructureName(TibiaLeft));
        Assert.Equal([true], reloads);
        Assert.True(StructureManager.doneLoading);
    }

    [Fact]
    public void RecordsAreFoundByEntryAndByTheIdOfACopyAndAnUnknownIdIsAWarning()
    {
        Start();
        guiMenu.Required.currExtraScene = "femur";
        // The id carries a suffix, and with convertFirst it still leads to the record of the plain
        // femur.
        var record = StructureManager.getStructureJSONByObjectID(FemurMale + "_section", convertFirst: true)!;

        Assert.Same(Structure(FemurMale), StructureManager.getStructureSceneObject(record.getContentfulEntryID()!));
        Assert.Null(StructureManager.GetStructureName("x"));
        Assert.False(StructureManager.DoesStructureHaveMuscleDetails("y"));
        Assert.Equal(["GetStructureName - No structure found with Object ID: x", "No structure found with Object ID: y"], Complaints);
    }

    [Fact]
    public void EveryStructureOfTheBodyHasARecordAndADefinitionAndOneThatLacksThemIsReported()
    {
        Start();
        // The stray object is named so that its id is 0. The first report lists what it misses by
        // id, the second by full name, and an empty report means that nothing is missing.
        var (body, stray) = (World.Find(Main_QX.ComponentName)!, new SceneObject("Stray#~0"));
        stray.Add(new Renderer());

        Assert.Equal(("", "\n0"),
            (ContentReports.FindObjectsWithoutStructureLists(body), ContentReports.FindObjectsWithoutStructureLists(stray)));
        Assert.Equal(("", "\nStray#~0"),
            (ContentReports.FindObjectsWithoutDefinitions(body), ContentReports.FindObjectsWithoutDefinitions(stray)));
        Assert.Equal("Stray#~0\n", ContentReports.determineAllMissingSounds(stray));
    }

    [Theory]
    [InlineData(FemurMale, "")]
    [InlineData("001421", "unique")]
    [InlineData("400864", "muscle")]
    [InlineData("302939", "landmarks")]
    public void ARecordKnowsWhatElseThereIsToSee(string id, string expected)
    {
        Start();
        (string Name, bool Holds)[] facts =
        [
            ("unique", Gender.IsUniqueToGender(id)), ("muscle", StructureManager.DoesStructureHaveMuscleDetails(id)),
            ("landmarks", StructureManager.DoesStructureHaveGenericLandmark(id)),
        ];
        // All facts that hold are joined, so a row also fails when a fact it does not name turns
        // out to be true.
        Assert.Equal(expected, string.Join(' ', facts.Where(fact => fact.Holds).Select(fact => fact.Name)));
    }

    private static StructureJSON Record(string fields) => StructureJSON.CreateFromJSON($$"""{"fields": {{fields}} }""");
}
