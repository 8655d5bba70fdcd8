/*
 * Checks tour records on their way from JSON to objects and back, and what the loader does with
 * them afterwards. Tours are made through ParseJSON and written with GenerateJSON; registered ones
 * are then found, searched and updated by the loader. Nothing is played here, so no test has to
 * wait.
 */
namespace Tests.Guided;

public class TourRecordTests : TourTest
{
    [Fact]
    public void StopsAreReadInTheirOrderAndByTheirKindWithTheDefaults()
    {
        // The given stopIndex of 5 loses to the place in the list, an empty scene becomes "none",
        // and the story is trimmed.
        var tour = TourOf(
            Stop("a", fields: [("stopIndex", 5), ("scene", ""), ("storyText", " Told. \n")]), Entry(BeatingHeartTourStop.Type, "b"),
            Entry("slide", "c"));

        Assert.Equal([0, 1, 2], tour.Stops.Select(stop => stop.Index));
        Assert.All(tour.Stops, stop => Assert.Same(tour, stop.AssociatedTour));
        Assert.True(tour.Stops[0] is ModelTourStop { Scene: "none", StoryText: "Told.", HasGenderToggle: true, HasBreadcrumbTrail: true });
        Assert.True(tour.Stops[1] is BeatingHeartTourStop
        {
            BPM: 64, StartFrame: 0, EndFrame: 84, SavedStartFrame: -1, BloodOn: true, BloodArrowsOn: true, ConductionOn: true,
            HeartSoundsOn: false, HeartSoundsEnabled: true, EKGOn: false, PlayOnStart: true, LoopWhenDone: true,
            BPMDialRange: "16|40-100:4", StoryText: "NULL", HealthDataType: "none",
        });
        Assert.IsType<ModelTourStop>(tour.Stops[2]);
        // Compared before the broken text below is parsed, so the unknown type "slide" alone
        // accounts for the one complaint.
        Assert.Equal(["Unsupported tour stop type. Assuming model tour stop for now."], Complaints);
        Assert.Null(Loader.ParseJSON("[1"));
    }

    [Fact]
    public void AWrittenTourReadsBackTheSameAndACopyOfAStopKeepsItsTour()
    {
        // The custom data replaces the story: the text id "next" is read as "Next", not as "Story
        // a", and the two numbers become the stage.
        var tour = TourOf(
            Stop("a", fields: [("customData", Json.Parse("""{"android":{"info_text_id":"next"},"stage":[0.5,0.25]}""")!)]),
            Entry(BeatingHeartTourStop.Type, "b", ("bpm", 90), ("blood", false), ("savedStartFrame", 37.5f), ("gender", "male")));

        string written = tour.GenerateJSON().ToString();
        var read = Loader.ParseJSON(written)!;

        // Writing what was read must give the same text again, so a field lost on the way in or
        // out is noticed.
        Assert.Equal(written, read.GenerateJSON().ToString());
        Assert.True(read.Stops[1] is BeatingHeartTourStop { BPM: 90, BloodOn: false, SavedStartFrame: 37.5f, Gender: "male" });
        var first = (ModelTourStop)read.Stops[0];
        Assert.Equal(("Next", new Vector2(0.5f, 0.25f)), (first.StoryText, first.Stage));
        // A copy still names its tour, a stop without a tour writes "NULL", and a tour without
        // stops writes no list at all.
        Assert.Equal("made", first.Copy().GenerateJSON()["fields"]["modelTourReferenceId"].Text);
        Assert.Equal("NULL", new ModelTourStop().GenerateJSON()["fields"]["modelTourReferenceId"].Text);
        Assert.False(new ModelTour().GenerateJSON()["fields"].Has("stops"));
    }

    [Fact]
    public void NewerRecordsBringOnlyTheirTextsAlsoToATourMadeOfSavedStops()
    {
        var first = TourOf(Stop("a"));
        var stop = (ModelTourStop)first.Stops[0];
        var own = new ModelTour();
        // A tour of the user's own holds a copy, which registering the newer record doesn't reach;
        // GetUpdatedContent brings it up to date in place.
        own.AddStop(stop.Copy());
        var updated = new List<TourStop>();
        Loader.onTourStopUpdated.Add(Loader, updated.Add);

        Loader.Register(first);
        // Same id "made", but another text and another structure. The first object stays
        // registered and takes the text, while its timeline keeps the left tibia.
        Loader.Register(TourOf(Stop("a", FibulaLeft, ("storyText", "Neu"))));

        Assert.Same(first, Loader.GetContentWithID("made"));
        Assert.Equal([stop], updated);
        Assert.Equal(("Neu", true), (stop.StoryText, stop.Timeline.Contains(TibiaLeft)));
        Assert.Same(own, Loader.GetUpdatedContent(own));
        Assert.Equal("Neu", ((ModelTourStop)own.Stops[0]).StoryText);
    }

    [Fact]
    public void TheStopsOfAnIgnoredTourAreStillFound()
    {
        var tour = TourOf(Stop("a"), Stop("b", fields: [("ignoreContentSearch", true)]));
        tour.IgnoreContentSearch = true;
        Loader.Register(tour);

        // Both stops match by title. Stop b is left out by its own flag, whereas the flag of the
        // tour hides the tour itself and not stop a.
        Assert.Equal(["a"], Loader.Search("title ").Select(hit => hit.data!.Id));
        Assert.DoesNotContain(Loader.GetAllContentAsPemrodAssets(), hit => hit.data == tour);
    }
}
