/*
 * Three tests list the views, tour stops and slices that can be seen in both sexes, and pass each
 * as a name and an opening action to one shared check. The check opens each content in either sex,
 * notes which structures are visible, then presses the sex button twice and notes them after each
 * press. Differences between switching to a sex and opening in it are gathered over the whole list
 * and reported together.
 */
namespace Tests.Startup;

/// <summary>Opens whatever shows either sex, and presses the sex button there and back.</summary>
public class SexButtonTests : ProgramTest
{
    private static readonly string[] Sexes = [GenderController.Female, GenderController.Male];

    [Fact]
    public void AfterAChangeOfSexAViewShowsWhatItShowsWhenOpenedInIt()
    {
        // The next statement enumerates viewsByID at once, so the loader has to be done before it.
        Until(() => ViewLoader.Required.doneLoading);
        AssertSwitches(ViewLoader.Required.viewsByID.Values.Where(view => view is { gender: "", scene: "" })
            .Select(view => (view.id, (Action)(() => guiMenu.Required.DoQuickviewStuff(view.System, view)))));
    }

    [Fact]
    public void AfterAChangeOfSexAStopShowsWhatItShowsWhenOpenedInIt() => AssertSwitches(
        from tour in ModelTourLoader.Required.GetAllContent()
        from stop in tour.Stops.OfType<ModelTourStop>()
        where stop is { Gender: "", HasGenderToggle: true }
        select (stop.Id, (Action)(() => ModelTourManager.Required.OpenTour(tour.Id, stop.Index))));

    [Fact]
    public void AfterAChangeOfSexASliceShowsWhatItShowsWhenOpenedInIt() => AssertSwitches(
        from slice in VeltisCrossSectionLoader.Required.GetAllContent()
        where slice.HasGenderToggle
        select (slice.Id, (Action)(() => VeltisCrossSectionManager.Required.OpenSlice(slice.Id))));

    private static void AssertSwitches(IEnumerable<(string Name, Action Open)> contents)
    {
        var faults = new List<string>();
        int count = 0;
        foreach (var (name, open) in contents)
        {
            count++;
            var opened = new Dictionary<string, HashSet<string>>();
            // Comparison waits until both sexes have been opened: the first press after opening in
            // Female shows Male, for which there is no entry in opened yet.
            var switched = new List<(string Sex, HashSet<string> Seen)>();
            foreach (string sex in Sexes)
            {
                Gender.setGender(sex, skipGenderTimelineSwitch: true);
                open();
                Seconds(0.4f);
                Until(() => !ExtraScenes.Required.IsLoading);
                opened[sex] = OnScreen();
                // Two presses go to the other sex and back, which makes four comparisons for each
                // content.
                for (int press = 0; press < 2; press++)
                {
                    guiMenu.Required.genderButton();
                    HistoryManager.Required.RecordGenderSwap();
                    Frames(2);
                    switched.Add((Gender.getGender(), OnScreen()));
                }
            }
            faults.AddRange(switched.Where(change => !change.Seen.SetEquals(opened[change.Sex])).Select(change =>
                $"{name}, {change.Sex}: {string.Join(", ", change.Seen.Except(opened[change.Sex]))} instead of "
                + string.Join(", ", opened[change.Sex].Except(change.Seen))));
        }
        // An empty list would give no faults and pass, so at least one content is required.
        Assert.NotEqual(0, count);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Fading and selection are part of the text, so a structure that is visible in both cases but
    /// faded in one counts as a difference. Structures with the same name and state merge into one
    /// entry.
    /// </summary>
    private static HashSet<string> OnScreen() =>
        [.. from structure in BodyState.Structures()
            where structure.Get<Renderer>() is not null && Looks.IsVisible(structure) && !BodyState.IsOfOtherSex(structure)
            select $"{structure.Name}{(Looks.IsFaded(structure) ? " faded" : "")}{(Looks.IsSelected(structure) ? " selected" : "")}"];
}
