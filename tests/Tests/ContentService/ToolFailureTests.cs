/*
 * Checks how the command-line tools and the uploader behave when the service refuses, when entries
 * conflict, when input files are missing, or when nobody has confirmed a change. Faults are
 * injected through the request hook of the base class. Results are read from the tally line, the
 * exit code and the published fields, so a half-finished save shows up as well.
 */
using System.Net;
using ContentService;
using ContentService.Local;
using ContentService.Tools.CommandLine;
using ContentService.Tools.Uploads;

namespace Tests.ContentService;

public class ToolFailureTests : ToolTest
{
    /// <summary>
    /// The faults hit successive steps: finding the entry, reading content types, fetching or
    /// saving the entry, and publishing it. The OK case answers with an empty body, which must
    /// count as a failure too.
    /// </summary>
    [Theory]
    [InlineData("fields.objectId", HttpStatusCode.ServiceUnavailable)]
    [InlineData("content_types", HttpStatusCode.Unauthorized)]
    [InlineData("entries/s_1", HttpStatusCode.Conflict)]
    [InlineData("entries/s_1/published", HttpStatusCode.Forbidden)]
    [InlineData("entries/s_1", HttpStatusCode.OK)]
    public void WhatTheServiceDoesNotDoIsAFailureAndNeverASecondEntry(string request, HttpStatusCode status)
    {
        AddStructure("1");
        Input("structures.csv", "OBJECT ID,OBJECT NAME", "1,New");
        Fault = asked => asked.Contains(request) ? status : null;

        // "0 made" matters when the search itself fails: not finding the entry must not lead to a
        // new one.
        Assert.Equal("0 made, 0 changed, 0 skipped, 1 failed", Run("update structures --verbose"));
        Assert.Equal("en: Old", Published("structure", "1", "name"));
        Assert.DoesNotContain(Output, line => line.Contains(LocalContentService.Settings.ManagementToken));
    }

    [Fact]
    public async Task AnEntryThatSomeoneElseHasSavedMeanwhileIsNotOverwritten()
    {
        AddStructure("1");
        var uploader = new ContentfulUploader(Connection);
        // Both copies are read before either is saved, so the first save makes the second copy
        // outdated and the service answers it with 409.
        Json mine = (await uploader.GetEntry("s_1"))!, theirs = (await uploader.GetEntry("s_1"))!;
        (mine["fields"]["name"]["en"], theirs["fields"]["name"]["en"]) = ("Mine", "Theirs");

        Assert.NotNull(await uploader.SaveEntry(theirs));
        Assert.Null(await uploader.SaveEntry(mine));
        Assert.Equal("en: Theirs", Published("structure", "1", "name"));
        Assert.Equal(["SaveEntry - Failed: 409 Conflict"], Complaints);
    }

    /// <summary>
    /// With 5 failures the sixth request succeeds. With 9 the sixth still fails, and no seventh is
    /// made.
    /// </summary>
    [Theory]
    [InlineData(5, 0)]
    [InlineData(9, 1)]
    public async Task AnEntryIsAskedForSixTimes(int failures, int failed)
    {
        AddStructure("1");
        var uploader = new ContentfulUploader(Connection);
        // The current request is already in the list, so the first one sees a count of 1.
        Fault = _ => Requests.Count <= failures ? HttpStatusCode.BadGateway : null;

        Assert.Equal(failed == 0, await uploader.GetEntry("s_1") != null);
        Assert.Equal((6, failed), (Requests.Count, uploader.Tally.Failed));
    }

    [Fact]
    public void NoToolSucceedsWithoutItsFilesOrWithADeadService()
    {
        // The input folder exists but is empty, and "/" occurs in each request path, so no request
        // gets through.
        Directory.CreateDirectory(Path.Combine(Scratch, "in"));
        FailOn("/");
        IEnumerable<string> commands = ToolTable.Tools.Where(tool => tool.Name != "extra-spaces")
            .Select(tool => string.Join(' ', [tool.Group, tool.Name, .. tool.Arguments]))
            .Concat(ToolTable.Downloads.Select(download => "download " + download.Name));

        // The pattern asks for at least one failure and for nothing made, changed or skipped. Run
        // also checks that the exit code is 1.
        Assert.All(commands, command => Assert.Matches("^0 made, 0 changed, 0 skipped, [1-9][0-9]* failed$", Run(command)));
    }

    [Fact]
    public async Task ARealServiceIsNamedAndLeftAloneWithoutAYes()
    {
        var output = new StringWriter();
        // The .invalid domain is reserved and never resolves, so a request sent by mistake would
        // reach no host.
        var settings = new Dictionary<string, string>
        {
            [ServiceSettings.DeliveryVariable] = "https://read.invalid",
            [ServiceSettings.ManagementVariable] = "https://write.invalid",
            [ServiceSettings.SpaceVariable] = "space1",
            [ServiceSettings.DeliveryTokenVariable] = "d",
            [ServiceSettings.ManagementTokenVariable] = "m",
        };

        // No "--yes" is given, so the program must name the space and host and stop with 1.
        Assert.Equal(1, await new ToolsProgram(output, settings.GetValueOrDefault).Run("fix", "definition-quotes"));
        Assert.StartsWith("This changes the space space1 at write.invalid.\nerror: Nothing was done.", output.ToString());
    }
}
