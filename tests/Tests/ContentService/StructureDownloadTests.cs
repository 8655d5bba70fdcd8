/*
 * Checks what the downloader writes for structures and for the definitions, diseases and landmark
 * views that they link. The constructor fills the space with two structures and the lists that
 * order them, and each test changes these entries before it downloads. Structures have to be
 * downloaded first, because the later downloads find their links in the saved structure file.
 * Failures show in the returned bool and in Complaints.
 */
using ContentService;
using ContentService.Downloads;

namespace Tests.ContentService;

public class StructureDownloadTests : ServiceTest
{
    private const string English = "structures/structures_en.txt";

    private readonly Entry femur, tibia;

    public StructureDownloadTests()
    {
        // The German value must not surface: the German file is expected to hold "Os femoris" all
        // the same.
        Json latin = Add("latinName", "latin", ("name", "Os femoris"))
            .With("name", "de", "falsch").Link, clip = Add("pronunciationFile", "clip").Link;
        femur = Add("structure", "femur", ("objectId", "1"), ("latinName", latin), ("pronunciation", clip));
        // This structure has both a clip entry and a clip file. The file wins, and its name up to
        // the first dot, "shin", becomes the pronunciation.
        tibia = Add("structure", "tibia", ("objectId", "2"), ("pronunciation", clip), ("pronunciationFile", Asset("shin.v2.ogg")));
        // Read through the lists, the order is 2, 1, then 1 again, which must give tibia and femur
        // once each. The unknown list in between is passed over without a complaint.
        Add("fbxStructureList", "leg", ("structures", "2|1"));
        Add("fbxStructureList", "thigh", ("structures", "1"));
        Add("appFbxList", "veltis_fbx_list", ("fbxStructureLists", Links("leg", "unknown", "thigh")));
    }

    [Fact]
    public async Task StructuresComeInTheModelsOrderWithTheirLatinNamesAndClips()
    {
        // In no list, so it must be absent from the files.
        Add("structure", "unused", ("objectId", "3"));
        Assert.True(await Downloader.DownloadStructuresButton());

        Assert.Equal(
            """{"structures":[{"sys":{"id":"tibia"},"fields":{"id":"tibia","objectId":"2","pronunciation":"shin","pronunciationFile":{"sys":{"id":"shin.v2.ogg"}}}},"""
            + """{"sys":{"id":"femur"},"fields":{"id":"femur","objectId":"1","latinName":"Os femoris","pronunciation":"clip"}}]}""",
            Saved("structures/structures_de.txt"));
        Assert.Equal("shin.v2.ogg", Saved("pronunciations/shin.v2.ogg"));
        // One request for the clip file in the whole run.
        Assert.Single(Requests, request => request == "/shin.v2.ogg");
        Assert.Empty(Complaints);
    }

    [Fact]
    public async Task WhatIsMissingIsReportedAndTheRestIsWritten()
    {
        // These links lead to no entry, nor does the asset link below. Each costs one complaint
        // but does not fail the download. The Latin name stays in the file as the bare link, while
        // the pronunciation becomes an empty text.
        femur.With("latinName", Link("x")).With("pronunciation", Link("y"));
        tibia.With("pronunciationFile", Entry.LinkTo("z", "Asset"));
        Assert.True(await Downloader.DownloadAllStructuresForLocale("en", [Json.Parse("""{"fields":{"structures":"1|9|2"}}""")!]));

        Assert.Equal(
            [
                "Missing Latin ID: x", "Missing Pronunciation ID: y", "DownloadAsset - Failed: Provided JSON was null",
                "The following structure entry is required by the FBX but isn't part of all structures: 9",
            ],
            Complaints);
        Assert.Contains("\"latinName\":{\"sys\":{\"id\":\"x\"}}", Saved(English));
        Assert.Contains("\"pronunciation\":\"\"", Saved(English));
    }

    /// <summary>
    /// The first four values are parts of requests that fail. The last two change the content
    /// instead: "twin" adds a second structure with object id 1, and "no list" empties the list of
    /// model lists.
    /// </summary>
    [Theory]
    [InlineData("content_type=structure")]
    [InlineData("content_type=latinName")]
    [InlineData("content_type=fbxStructureList")]
    [InlineData("assets")]
    [InlineData("twin")]
    [InlineData("no list")]
    public async Task AFailedOrEmptySourceLeavesTheGoodFile(string fault)
    {
        // A file from an earlier run, which has to survive the failed one unchanged.
        Downloader.Save(English, "good", true);
        FailOn(fault);
        if (fault == "twin") Add("structure", "twin", ("objectId", "1"));
        if (fault == "no list") Space.Find("veltis_fbx_list")!.With("fbxStructureLists", Links());
        Assert.False(await Downloader.DownloadAllStructures());
        Assert.Equal("good", Saved(English));
    }

    [Fact]
    public async Task TheSortTableHasSevenCellsARowOrIsNotWritten()
    {
        // The comma and the line break would split a cell or a row, so they are expected as [COM]
        // and [NL].
        femur.With("name", "ja", "大腿,骨").With("name", "zh-Hans", "股\n骨").With("alphabeticalSortIndex", "ja", "12")
            .With("alphabeticalString", "ja", "だい");
        tibia.With("name", "ja", "脛骨");
        // Tibia has no Chinese name yet, and one missing name is enough to keep the whole table
        // from being written.
        Assert.False(await Downloader.DownloadStructureSortButton());
        Assert.Empty(Files);

        // With both names present, the gaps that remain are filled: a missing sort index becomes 0
        // and a missing sort string stays empty, so each row keeps its seven cells.
        tibia.With("name", "zh-Hans", "胫骨").With("alphabeticalSortIndex", "zh-Hans", 3);
        Assert.True(await Downloader.DownloadStructureSortButton());
        Assert.Equal(
            "Object ID,Japanese Name,Japanese Sort Index,Japanese Sort String,Chinese Name,Chinese Sort Index,Chinese Sort String\n"
            + "1,大腿[COM]骨,12,だい,股[NL]骨,0,\n2,脛骨,0,,胫骨,3,",
            Saved("structureSort/structureSort.csv"));
    }

    [Fact]
    public async Task OnlyWhatAStructureLinksIsWrittenAndTheDefaultDefinition()
    {
        Add("definition", "unlinked");
        // No structure links this one, yet it is expected among the files, unlike the unlinked
        // entry above.
        Add("definition", ContentfulDownloader.DefaultDefinitionID);
        // The name contains the quoted word "definition", which must not be mistaken for the field
        // that holds the link.
        femur.With("name", "The \"definition\"")
            .With("definition", Add("definition", "d").With("text", "en", "Bone").With("text", "de", "Knochen").Link);
        femur.With(
            "nihDiseases", Links(Add("nihDisease", "n1", ("structuresThatAreSpecific", Links("femur"))).Id, Add("nihDisease", "n2").Id));
        tibia.With("nihDiseases", Links()).With("muscleDetailsView", Add("muscleDetailsView", "m").Link);
        // Writes the structure files from which the downloads below take their links.
        await Downloader.DownloadAllStructures();

        Assert.True(await Downloader.DownloadDefinitionsButton() && await Downloader.DownloadAllDefinitionsForLocale("de"));
        Assert.True(await Downloader.DownloadAllNIHDiseasesForLocale("fr") && await Downloader.DownloadMuscleDetailsButton());
        // Strict comparison also fails on extra files, such as one for the unlinked definition.
        // The slice turns "data/definitions/d.txt" into "definitions/d".
        Assert.Equivalent(
            new[] { "definitions/d", "definitions/d_de", "definitions/40MhjAkBnWYu4mmI4WU04G", "nih/n1_fr", "nih/n2_fr",
                "muscleDetailsViews/m" },
            Files.Where(file => file.EndsWith(".txt") && !file.Contains("structures_"))
                .Select(file => file["data/".Length..^".txt".Length]), strict: true);
        // Without a locale in its name, a file holds the text of each language by key; with one,
        // it holds just that language's text.
        Assert.Equal("""{"en":"Bone","de":"Knochen"}""", SavedFields("definitions/d.txt")["text"].ToString());
        Assert.Equal("Knochen", SavedFields("definitions/d_de.txt")["text"].Text);
        Assert.Equal("""[{"sys":{"id":"femur"}}]""", SavedFields("nih/n1_fr.txt")["structuresThatAreSpecific"].ToString());
    }

    /// <summary>
    /// With null no structures are downloaded, so the file to read links from is missing. "gone" is
    /// linked but has no entry. The last id does have an entry, but as a file name it would lead
    /// out of the definitions folder and onto the structure file.
    /// </summary>
    [Theory]
    [InlineData(null, "File not found: structures/structures_en.txt")]
    [InlineData("gone", "The linked entry \"gone\" is not among those listed.")]
    [InlineData("../structures/structures_en", "cannot name a file.")]
    public async Task ALinkThatLeadsNowhereOrOutsideEndsTheRun(string? id, string error)
    {
        Add("definition", "../structures/structures_en");
        if (id != null)
        {
            femur.With("definition", Link(id));
            await Downloader.DownloadAllStructures();
        }
        Assert.False(await Downloader.DownloadAllDefinitions());
        Assert.EndsWith(error, Assert.Single(Complaints));
    }

    /// <summary>
    /// The key under which a structure links its view does not follow from the kind: "landmarkView"
    /// for bony landmarks, but "genericLandmark" for generic ones.
    /// </summary>
    [Theory]
    [InlineData("bonyLandmark", "landmarkView", false)]
    [InlineData("dentalLandmark", "dentalLandmarkView", true)]
    [InlineData("genericLandmark", "genericLandmark", true)]
    public async Task ALandmarkViewHoldsItsLandmarksInFull(string kind, string linkKey, bool withDefinitions)
    {
        Entry head =
            Add(kind, "head", ("latinName", Link("latin")), ("pronunciation", Link("clip")), ("definition", Add("definition", "d").Link));
        Add(kind + "View", "unlinked");
        femur.With(linkKey, Add(kind + "View", "v", ("nodes", Links("head")), ("rainbowMaps", Json.Array(Asset("map.png")))).Link);
        await Downloader.DownloadAllStructures();
        Task<bool> Download() => kind switch
        {
            "bonyLandmark" => Downloader.DownloadBonyLandmarkViewsButton(),
            "dentalLandmark" => Downloader.DownloadDentalLandmarkViewsButton(),
            _ => Downloader.DownloadGenericLandmarkViewsButton(),
        };

        // One landmark with an unknown Latin name fails the download before any view is written,
        // whereas for a structure the same gap is only reported.
        head.With("latinName", Link("gone"));
        Assert.False(await Download());
        Assert.DoesNotContain(Files, file => file.Contains("Views/"));

        head.With("latinName", Link("latin"));
        Assert.True(await Download());
        Json view = SavedFields($"{kind}Views/v_de.txt");
        // The node is written out in place of its link, with Latin name and pronunciation as text.
        // Its definition remains a link.
        Assert.Equal("""{"id":"head","latinName":"Os femoris","pronunciation":"clip","definition":{"sys":{"id":"d"}}}""", view["nodes"][0]["fields"].ToString());
        Assert.Equal(7, Files.Count(file => file.Contains("Views/") && file.EndsWith(".txt")));
        // Dental and generic views bring the definitions of their landmarks along; bony ones do
        // not.
        Assert.Equal(withDefinitions ? ["data/definitions/d.txt"] : [], Files.Where(file => file.Contains("definitions")));
        // Only generic views have the map's link replaced by its file name and the image saved
        // beside them.
        bool hasMap = kind == "genericLandmark";
        Assert.Equal(
            (hasMap, hasMap), (view["rainbowMaps"][0].Text == "map.png", Files.Contains("data/genericLandmarkViews/rainbowMaps/map.png")));
    }
}
