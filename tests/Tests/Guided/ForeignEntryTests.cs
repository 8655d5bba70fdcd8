/*
 * Opens saved entries whose values have been spoiled at random, and then checks that the program
 * still works. The test opens shipped content of one kind, lets its mode make a saved entry, and
 * puts a freshly spoiled record into that entry in each round. Spoil walks the record and swaps
 * single values for nonsense.
 */
using Tests.Library;

namespace Tests.Guided;

/// <summary>A library file may come from anywhere, so each of its values is tried as nonsense.</summary>
public sealed class ForeignEntryTests : LibraryTest
{
    private static readonly Json[] Nonsense =
        [-1, 0, 0.4, 2_000_000_000, 1e30, "", "NaN", "../x", "1-2000000000:0", "{0|0|c|0|0|0|0|0|1e30}", Json.Array(), Json.Object()];

    [Theory]
    [InlineData("stop"), InlineData("slide"), InlineData("slice")]
    public void NoValueInASavedEntryStopsTheProgramOrBarsTheWayOn(string kind)
    {
        if (kind == "stop") ModelTourManager.Required.OpenTour("tour_your_heart_rate");
        else if (kind == "slide") Slideshow.Required.OpenByID("slides_kinds_of_joint");
        else VeltisCrossSectionManager.Required.OpenSlice("xs_neck");
        Seconds(2);
        var entry = ContentModes.First<ISavedMode>()!.NewEntry("Mine", TimelineLinkFunctions.Capture().ToString());
        // The entry types differ by kind, so the record is found by the ending of its field name,
        // which exactly one field must have.
        var payload = entry.GetType().GetFields().Single(field => field.Name.EndsWith("JSON"));
        string good = (string)payload.GetValue(entry)!;
        // The fixed seed repeats the same spoilings, so a failure can be run again.
        var random = new Random(5);
        for (int round = 0; round < 20; round++)
        {
            // Parsed anew each round, so that spoilings do not add up.
            Json record = Json.Parse(good)!;

            // Under an id that ships, the shipped record would stand in for most of it.
            record["fields"]["id"] = "foreign";
            Spoil(record["fields"], random);
            payload.SetValue(entry, record.ToString());
            entry.Open();
            Frames(12);
        }

        // A shipped tour must still open and play, with no mode left over beside it.
        Assert.True(ModelTourManager.Required.OpenTour("tour_heartbeat"));
        Until(() => BeatingHeartController.Required.IsPlaying);
        Assert.Single(ContentModes.Active);
    }

    private static void Spoil(Json node, Random random)
    {
        foreach (var item in node.Items) Spoil(item, random);
        // The keys are copied first because the loop assigns to the node it walks.
        foreach (string key in node.Members.Select(member => member.Key).ToArray())
        {
            if (node[key].Kind is JsonKind.Object or JsonKind.Array) Spoil(node[key], random);
            else if (key != "id" && random.Next(8) == 0) node[key] = Json.Parse(Nonsense[random.Next(Nonsense.Length)].ToString())!;
        }
    }
}
