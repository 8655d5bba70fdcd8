/*
 * Tests the local content service and the connection that chooses between it and a real one. Most
 * tests send requests through a ServiceConnection, either with Manage, which uses the management
 * address and token, or with a ContentfulDownloader, which reads what is delivered. One test puts
 * the local service behind an HTTP listener, so that the same downloader code runs over the
 * network. Settings come from a lookup function instead of the machine's environment, so a test
 * can set or leave out single variables.
 */
using System.Net;
using System.Net.Sockets;
using ContentService;
using ContentService.Downloads;
using ContentService.Local;

namespace Tests.ContentService;

public class LocalServiceTests : ServiceTest
{
    /// <summary>
    /// The plus sign must be escaped on its way into a query string, where a bare one reads as a
    /// blank; without that the token would not match.
    /// </summary>
    private const string Secret = "s3cret+token";

    [Fact]
    public async Task AChangeIsDeliveredOnlyOnceItIsPublishedAndOutlivesTheService()
    {
        // Both files hold the entry a of type note with different tags, and loading merges them
        // into one entry with x and y.
        SafeFile.Write(
            Path.Combine(Scratch, "note/a.json"), ContentSpace.Serialize([new Entry("note", "a").With("tags", Json.Array("x"))]));
        SafeFile.Write(
            Path.Combine(Scratch, "note/b.json"), ContentSpace.Serialize([new Entry("note", "a").With("tags", Json.Array("y"))]));
        using var service = ServiceConnection.To(new ContentSpace(Scratch));
        const string Body = """{"fields":{"tags":{"en":["z"]}}}""";
        Assert.Equal("""["x","y"]""", await Delivered());

        // The entry is at version 1, so a change that claims 7 conflicts. The next body is refused
        // because tags holds a bare number instead of values by locale. Neither refusal raises the
        // version, which is why the third call can still give 1 and gets 2 back.
        Assert.Equal("409 Conflict", (await Manage(service, HttpMethod.Put, "entries/a", Body, version: 7)).Error);
        Assert.Equal("422 Unprocessable Entity", (await Manage(service, HttpMethod.Put, "entries/a", """{"fields":{"tags":1}}""", version: 1)).Error);
        Assert.Equal(2, Json.Parse((await Manage(service, HttpMethod.Put, "entries/a", Body, version: 1)).Body)!["sys"]["version"].Int);
        Assert.Equal("""["x","y"]""", await Delivered());

        // Publishing has to name version 2, the one that the change produced; only now does the
        // delivered value move from x and y to z.
        Assert.Null((await Manage(service, HttpMethod.Put, "entries/a/published", " ", version: 2)).Error);
        Assert.Equal("""["z"]""", await Delivered());

        // Opens a new connection on the folder at each call, so it sees only what has reached the
        // disk. It asks for German although the tags exist in English alone, and still gets them.
        async Task<string> Delivered()
        {
            using var fresh = ServiceConnection.FromEnvironment(name => name == ServiceConnection.FolderVariable ? Scratch : null);
            return (await new ContentfulDownloader(fresh).GetEntry("a", "de", "sys.id,fields"))!["fields"]["tags"].ToString();
        }
    }

    [Fact]
    public async Task ACreatedEntryIsFoundByTheManagementInterfaceOnly()
    {
        Json made = Json.Parse((await Manage(Connection, HttpMethod.Post, "entries", """{"fields":{"id":{"en":"Left Femur"},"name":{"en":"A","de":"B"}}}""")).Body)!;
        async Task<Json> Get(string path) => Json.Parse((await Manage(Connection, HttpMethod.Get, path)).Body)!;

        // The entry has been created but not published, so delivery finds no note while the
        // management requests below do.
        Assert.Empty((await Downloader.GetAllEntriesWithContentType("note", "en", "sys.id"))!);
        Assert.Equal(made.ToString(), (await Get($"entries/{made["sys"]["id"].Text}")).ToString());
        // A match finds femur inside "Left Femur" whatever the case, whereas plain equality needs
        // the whole value and finds nothing for Femur.
        Assert.Equal(1, (await Get("entries?content_type=note&fields.id[match]=femur"))["total"].Int);
        Assert.Equal(0, (await Get("entries?content_type=note&fields.id=Femur"))["total"].Int);
        // The slash after entries and the empty select change nothing, and a locale reduces each
        // field to its value in that language.
        Assert.Equal("B", (await Get("entries/?select=&content_type=note&locale=de"))["items"][0]["fields"]["name"].Text);
        // The content type is worked out from the entries: name has a German value and counts as
        // localized, id has only an English one and does not.
        Assert.Equal(
            """[{"id":"id","type":"Text","localized":false},{"id":"name","type":"Text","localized":true}]""",
            (await Get("content_types/note"))["fields"].ToString());
        Assert.Contains("note", (await Get("content_types"))["items"].Items.Select(type => type["sys"]["id"].Text));
    }

    /// <summary>
    /// The delivery token may read but not write, so the POST is refused like a wrong token. An
    /// unknown space or entry gives 404, while a limit of 1001 or an unknown locale gives 400.
    /// </summary>
    [Theory]
    [InlineData("GET", "localcontent/entries?access_token=wrong", "401 Unauthorized")]
    [InlineData("POST", "localcontent/entries?access_token=local-delivery", "401 Unauthorized")]
    [InlineData("GET", "elsewhere/entries?access_token=local-delivery", "404 Not Found")]
    [InlineData("GET", "localcontent/entries/gone?access_token=local-management", "404 Not Found")]
    [InlineData("GET", "localcontent/entries?access_token=local-delivery&limit=1001", "400 Bad Request")]
    [InlineData("GET", "localcontent/entries?access_token=local-delivery&locale=xx", "400 Bad Request")]
    public async Task ItRefusesAsARealServiceDoes(string method, string path, string error) =>
        Assert.Equal(error, (await Connection.Send(new(new HttpMethod(method), $"{Downloader.baseServer}spaces/{path}"))).Error);

    [Fact]
    public async Task WithNothingSetUpTheDownloadsBringWhatTheBuildHasShipped()
    {
        // With no variable set the connection falls back to the content that ships with the build,
        // so each downloaded file must equal its shipped counterpart.
        using var local = ServiceConnection.FromEnvironment(_ => null);
        var downloader = new ContentfulDownloader(local) { DataFolder = Downloader.DataFolder };
        Assert.True(await downloader.DownloadUITextListForLocale("it") && await downloader.DownloadAllUnitsForLocale("it", true, false));
        Assert.All(Files.Select(file => file["data/".Length..]), file => Assert.Equal(ContentFolder.Shipped.ReadText(file), Saved(file)));
    }

    [Fact]
    public async Task ADamagedFolderIsAFailedRequestThatNamesTheFile()
    {
        SafeFile.Write(Path.Combine(Scratch, "notes.json"), "[{\"id\":");
        // The broken file must not throw out of the download: it returns false, and the single
        // complaint ends with the file's name.
        Assert.False(await new ContentfulDownloader(ServiceConnection.To(new ContentSpace(Scratch))).DownloadTest());
        Assert.EndsWith("notes.json is no list of entries.", Assert.Single(Complaints));
    }

    /// <summary>
    /// One variable is enough to ask for a real service. The missing token or unencrypted address
    /// must then raise an error that names the variable, not lead quietly to the local content.
    /// </summary>
    [Theory]
    [InlineData("https://example.org", "", "VELTIS_CONTENT_DELIVERY_TOKEN is not set.")]
    [InlineData("http://example.org", Secret, "VELTIS_CONTENT_DELIVERY_URL must be an https address.")]
    public void HalfASettingIsNotTakenForNone(string address, string token, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => FromEnvironment(address, token)).Message);

    [Fact]
    public async Task TheSameDownloaderTalksToAServiceOverHttpAndNeverShowsItsToken()
    {
        Add("uiTextList", "veltis_uitext_list", ("uiText", Links(Add("uiText", "bone").With("text", "ja", "骨").Id)));
        string address = $"http://127.0.0.1:{FreePort()}/";
        using var listener = new HttpListener { Prefixes = { address } };
        listener.Start();
        using var connection = FromEnvironment(address, Secret);
        // The server task is not awaited. It takes the first connection's settings as the accepted
        // ones, so the client with the longer token below gets 401.
        _ = Task.Run(() => Serve(listener, new LocalContentService(Space) { Accepted = connection.Settings }));
        ContentfulDownloader On(ServiceConnection service) => new(service) { DataFolder = Downloader.DataFolder };

        Assert.False(connection.IsLocal);
        Assert.True(await On(connection).DownloadUITextList());
        Assert.False(await On(FromEnvironment(address, Secret + "2")).DownloadUITextListForLocale("ja"));
        listener.Close();
        // With the listener closed this request can't connect at all. The check on the Japanese
        // file further down shows that neither failure damaged it.
        Assert.False(await On(connection).DownloadUITextListForLocale("ja"));

        Assert.Equal("骨", SavedFields("uiText/uiText_ja.txt")["uiText"][0]["fields"]["text"].Text);
        // The message has the standard words for 401, not the description that Serve sends along.
        Assert.Equal("WWW failed: 401 Unauthorized", Complaints[0]);
        Assert.DoesNotContain(Log.Recent, line => line.Text.Contains("s3cret"));
    }

    /// <summary>
    /// GetValueOrDefault serves as the lookup, so a variable that isn't listed gives null, just as
    /// an unset one would.
    /// </summary>
    private static ServiceConnection FromEnvironment(string address, string token) =>
        ServiceConnection.FromEnvironment(new Dictionary<string, string>
        {
            [ServiceSettings.DeliveryVariable] = address,
            [ServiceSettings.SpaceVariable] = "abcdefghij01",
            [ServiceSettings.DeliveryTokenVariable] = token,
        }.GetValueOrDefault);

    /// <summary>
    /// Port 0 lets the system pick a free port. The number is read before the probe is disposed,
    /// which frees the port for the listener.
    /// </summary>
    private static int FreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }

    /// <summary>
    /// Passes each request on to the service in process, one at a time. Only the address is
    /// forwarded, not the headers, so the token has to travel in the query. Closing the listener
    /// ends the loop, if need be by an exception in the waiting call, which stays in the discarded
    /// task.
    /// </summary>
    private static async Task Serve(HttpListener listener, LocalContentService service)
    {
        using var client = new HttpClient(service);
        while (listener.IsListening)
        {
            var call = await listener.GetContextAsync();
            using var answer = await client.GetAsync(call.Request.Url);
            (call.Response.StatusCode, call.Response.StatusDescription) = ((int)answer.StatusCode, "In its own words");
            call.Response.Close(await answer.Content.ReadAsByteArrayAsync(), willBlock: true);
        }
    }

    /// <summary>
    /// Sends the content type and version headers with each request, even a GET, with version 0
    /// unless one is given. A null body means no content at all.
    /// </summary>
    private static Task<ServiceAnswer> Manage(ServiceConnection service, HttpMethod method, string path,
        string? body = null, int version = 0) =>
        service.Send(new HttpRequestMessage(method, $"{service.Settings.ManagementAddress}spaces/{service.Settings.SpaceID}/{path}")
        {
            Headers = { { "Authorization", $"Bearer {service.Settings.ManagementToken}" }, { "X-Contentful-Content-Type", "note" },
                { "X-Contentful-Version", $"{version}" } },
            Content = body == null ? null : new StringContent(body),
        });
}
