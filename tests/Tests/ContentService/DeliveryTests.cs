/*
 * Checks the downloader's requests, paging, error handling and saving against a simulated service.
 * A test fills Space, may set Fault to answer chosen requests with a status, and calls Downloader;
 * afterwards it compares Requests, Complaints and Files. The downloader leaves its latest results
 * in currentJSON and currentJSONList, so these must be read before the next call. One test also
 * runs a download from a task of the program while frames go on.
 */
using System.Net;
using System.Text.RegularExpressions;
using ContentService.Downloads;

namespace Tests.ContentService;

public class DeliveryTests : ServiceTest
{
    [Fact]
    public async Task RequestsHaveTheFormThatTheServiceExpectsAndNoValueCanChangeIt()
    {
        // "&", space and "#" each have a meaning in a query and would cut this ID short if it were
        // sent as it is.
        Add("note", "a&b #c").With("title", "en", "Title").With("title", "de", "Titel");
        await Downloader.GetAllEntriesWithContentType("note", "*", "sys.id");
        await Downloader.GetAllEntriesOfType("note", "id", "x", "sys.id", 2, 50);
        await Downloader.GetEntry("e", "de", "sys.id", "note", 1);
        await Downloader.GetAsset("a", "en", "sys.id,fields");
        await Downloader.GetEntryByFieldID("note", "id", "a&b #c", "de", "sys.id,fields");

        // Whole strings are compared, so the order of the parameters counts as well. The common
        // path is cut off and the token shortened to "T".
        Assert.Equal(
            [
                "entries/?select=sys.id&include=0&limit=1000&skip=0&content_type=note&T&locale=*",
                "entries/?select=sys.id&content_type=note&T&include=2&skip=0&fields.id=x&limit=50",
                "entries/?sys.id=e&include=1&select=sys.id&content_type=note&T&locale=de",
                "assets/?sys.id=a&select=sys.id,fields&T&locale=en",
                "entries/?fields.id=a%26b%20%23c&include=0&select=sys.id,fields&content_type=note&T&locale=de",
            ],
            Requests.Select(request => request.Replace("/spaces/localcontent/", "").Replace("access_token=local-delivery", "T")));
        // The last call found the record by its odd ID. Since one locale was asked for, the title
        // is a plain text and not a list by locale.
        Assert.Equal("Titel", Downloader.currentJSON["fields"]["title"].Text);
    }

    /// <summary>
    /// An empty listing still takes one request. Exactly 1000 entries need no second one, while
    /// entry 1001 needs a page that skips 1000.
    /// </summary>
    [Theory]
    [InlineData(0, "0")]
    [InlineData(1000, "0")]
    [InlineData(1001, "0 1000")]
    public async Task AListingTakesAThousandAtATime(int count, string skips)
    {
        AddNotes(count);
        await Downloader.GetAllEntriesWithContentType("note", "en", "sys.id");
        Assert.Equal(skips, Asked("skip"));
        // Compares every ID in order, so an entry lost or repeated where two pages meet would
        // show.
        Assert.Equal(Enumerable.Range(0, count).Select(i => $"n{i}"), Downloader.currentJSONList.Select(entry => entry["sys"]["id"].Text));
    }

    /// <summary>
    /// A failure on the first page ends the listing at once. A later page gets five tries: after
    /// four failures the fifth succeeds, and after five the entries already fetched are dropped
    /// too.
    /// </summary>
    [Theory]
    [InlineData("skip=0", 1, "0", false)]
    [InlineData("skip=1000", 4, "0 1000 1000 1000 1000 1000", true)]
    [InlineData("skip=1000", 99, "0 1000 1000 1000 1000 1000", false)]
    public async Task ALaterPageIsTriedFiveTimesAndHalfAListingIsNone(string page, int failures, string skips, bool succeeds)
    {
        AddNotes(1001);
        // Only requests for the chosen page use up a failure, because the count is lowered after
        // the first condition holds. A null lets the service answer normally.
        Fault = request => request.Contains(page) && failures-- > 0 ? HttpStatusCode.ServiceUnavailable : null;
        var listing = await Downloader.GetAllEntriesWithContentType("note", "en", "sys.id");
        Assert.Equal((skips, succeeds, succeeds ? 1001 : 0), (Asked("skip"), listing != null, Downloader.currentJSONList.Count));
        Assert.Equal("GetAllEntriesWithContentType - Failed: 503 Service Unavailable", Complaints[0]);
    }

    [Fact]
    public async Task ARefusedPageShrinksAndThePagesAreMergedWithWhatTheyInclude()
    {
        // Nine notes and "last" make ten, which is more than one page of seven. The records that
        // "last" links to are included with the second page only, so they show whether merging
        // keeps them.
        AddNotes(9);
        Add("note", "last", ("picture", Asset("p.png")), ("author", Add("person", "ann").Link));
        Fault = request => request.EndsWith("limit=12") ? HttpStatusCode.BadRequest : null;
        Json merged = (await Downloader.GetAllEntriesOfType("note", "", "", "sys.id,fields", 1, 12))!;

        // The page of 12 is refused, so the listing asks again from 0 with a limit of 7 and then
        // goes on at 7: three requests, with seven and three entries in the last two.
        Assert.Equal(("12 7 7", "0 0 7", 10), (Asked("limit"), Asked("skip"), ContentfulDownloader.GetDictionaryOfContent(merged).Count));
        Assert.Equal(
            ("ann", "p.png"), (merged["includes"]["Entry"][0]["sys"]["id"].Text, merged["includes"]["Asset"][0]["sys"]["id"].Text));
    }

    /// <summary>
    /// Only a bad request makes the page smaller: 12, 7, 2 and then 1, where the listing gives up.
    /// Another error, or an answer that holds no list, ends it after one request.
    /// </summary>
    [Theory]
    [InlineData(
        HttpStatusCode.BadRequest, "12 7 2 1", "Pulling one entry is too much. Consider an alternate method. This is a HUGE red flag.")]
    [InlineData(HttpStatusCode.Unauthorized, "12", "WWW failed: 401 Unauthorized")]
    [InlineData(HttpStatusCode.OK, "12", "WWW failed: The answer is no list of records.")]
    public async Task ATypedListingGivesUp(HttpStatusCode status, string sizes, string error)
    {
        Fault = _ => status;
        Assert.Null(await Downloader.GetAllEntriesOfType("note", null, null, "sys.id", 0, 12));
        Assert.Equal((sizes, error), (Asked("limit"), Assert.Single(Complaints)));
    }

    [Fact]
    public async Task AFailedRequestLeavesNoEarlierRecordInTheSlot()
    {
        // The first request succeeds and fills the slot, so the test would notice if the failed
        // one left the old record there.
        Add("note", "a");
        await Downloader.GetEntry("a", "en", "sys.id");
        FailOn("sys.id=a");
        Assert.Null(await Downloader.GetEntry("a", "en", "sys.id"));
        Assert.False(Downloader.currentJSON.Exists);
        Assert.Equal(["GetEntry - Failed: 500 Internal Server Error"], Complaints);
    }

    /// <summary>
    /// Each row goes one level deeper towards a usable link and stops at the first piece that is
    /// missing, which the message names.
    /// </summary>
    [Theory]
    [InlineData("null", "JSON is null.")]
    [InlineData("{}", "JSON missing \"fields\" field.")]
    [InlineData("""{"fields":{}}""", "JSON missing \"f\" field within \"fields\" field.")]
    [InlineData("""{"fields":{"f":{}}}""", "JSON missing sys field within \"f\" field.")]
    [InlineData("""{"fields":{"f":{"sys":{}}}}""", "JSON missing sys id field within \"f\" field.")]
    public async Task WhatIsNoLinkIsNotAskedFor(string entry, string error)
    {
        // This call takes the record and a field name, the next one the link itself. Only the
        // complaint of the first is compared, but neither may send a request.
        Assert.Null(await Downloader.GetAssetJSONFromContentful(Json.Parse(entry), "f", "en", "sys.id"));
        Assert.Null(await Downloader.GetEntryJSONFromContentful(Json.Parse(entry)!["fields"]["f"], "en", "sys.id"));
        Assert.Equal("GetAssetJSONFromContentful - Failed: " + error, Complaints[0]);
        Assert.Empty(Requests);
    }

    /// <summary>
    /// An index of -1 replaces the whole field, and 0 or more replaces one element. Index 2 is
    /// already past the end of a list of two, so nothing changes, and an unknown field is not
    /// created.
    /// </summary>
    [Theory]
    [InlineData("f", -1, "\"x\"", null)]
    [InlineData("f", 1, "[1,\"x\"]", null)]
    [InlineData("f", 2, "[1,2]", "LinkJSON - Invalid index. Attempted to link to index \"2\" when only \"2\" exist.")]
    [InlineData("g", -1, "[1,2]", "LinkJSON - Entry JSON missing \"g\" field within \"fields\" field.")]
    public void LinkingReplacesWhatIsThereAndAddsNothing(string field, int index, string result, string? error)
    {
        var entry = Json.Parse("""{"fields":{"f":[1,2]}}""")!;
        Downloader.LinkJSON(entry, "x", field, index);
        Assert.Equal(($"{{\"f\":{result}}}", error), (entry["fields"].ToString(), Complaints.SingleOrDefault()));
    }

    [Fact]
    public void SavingReplacesTheFileAndItsNoBreakSpaces()
    {
        // A file that does not exist reads as an empty text and costs one complaint.
        Assert.Equal("", Downloader.Load("a/b.txt"));
        Downloader.Save("a/b.txt", "old", true);
        // The name holds U+00A0 before the question mark; it comes back as an ordinary space.
        Downloader.Save("a/b.txt", "Où\u00A0?", true);
        Assert.Equal("Où ?", Downloader.Load("a/b.txt"));
        Assert.Equal(["File not found: a/b.txt"], Complaints);
        // A path that leads out of the folder throws instead of being logged.
        Assert.Throws<IOException>(() => Downloader.Save("../b.txt", "", true));
    }

    /// <summary>
    /// For German the name is returned but no file is written. Folders in the name are dropped, so
    /// "../../a.png" is stored as "a.png", and a name with nothing left after that gives null and
    /// no file.
    /// </summary>
    [Theory]
    [InlineData("de", "a.png", "a.png", null)]
    [InlineData("en", "a.png", "a.png", "data/maps/a.png")]
    [InlineData("en", "../../a.png", "a.png", "data/maps/a.png")]
    [InlineData("en", "..\\..", null, null)]
    public async Task AMediaFileIsStoredForEnglishOnlyAndNeverOutsideItsFolder(string locale, string fileName, string? name, string? stored)
    {
        Asset("a.png");
        // Set after the asset is made, so that the ID stays "a.png" while the service reports
        // another file name.
        Space.Find("a.png")!.Fields["file"]["en"]["fileName"] = fileName;
        Assert.Equal(name, await Downloader.GetAndDownloadAsset("a.png", locale, "maps/", AssetType.Texture));
        Assert.Equal(stored, Files.SingleOrDefault());
    }

    [Fact]
    public void ATaskOfTheProgramWaitsForADownloadWhileFramesGoOn()
    {
        using var answerMayCome = new ManualResetEventSlim();
        // Holds back the answer until the test allows it. After 30 seconds it becomes a timeout,
        // so a mistake ends in a failed test and not in one that hangs.
        Fault = _ => answerMayCome.Wait(TimeSpan.FromSeconds(30)) ? null : HttpStatusCode.RequestTimeout;
        Add("contentBucket", "veltis_unit_renal");
        bool? written = null;
        var task = new SceneObject("host").Add<Tasker>().StartTask(Reload());
        Frames(3);
        // Three frames have passed and the download is still waiting, which shows that the task
        // does not block them.
        Assert.Null(written);

        answerMayCome.Set();
        Await(() => !task.IsRunning);
        Assert.True(written);
        // The local variant writes below "storage", not "data".
        Assert.Equal(["storage/units/unit_renal_de.txt"], Files);

        IEnumerator<Wait> Reload()
        {
            var download =
                new ContentfulDownloader.TaskWithResult<bool>(() => Downloader.DownloadUnitLocal("veltis_unit_renal", "renal", "de"));
            // The task rests here until the download has ended. Result is read only afterwards,
            // when it has its value.
            yield return download.Handle;
            written = download.Result;
        }
    }

    private void AddNotes(int count)
    {
        for (int i = 0; i < count; i++) Add("note", $"n{i}");
    }

    /// <summary>
    /// Gives the values of one parameter in the order of the requests, such as "0 1000" for "skip".
    /// The "&amp;" keeps a key from matching the end of a longer one.
    /// </summary>
    private string Asked(string key) =>
        string.Join(' ', Requests.Select(request => Regex.Match(request, $"&{key}=([0-9]+)").Groups[1].Value));

    private sealed class Tasker : Component;
}
