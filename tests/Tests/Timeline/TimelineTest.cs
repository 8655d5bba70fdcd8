/*
 * Gives the timeline tests their common ground: access to the program's managers, a picture of the
 * body as text, and random deeds of a user. A test usually opens a script with Open, takes the
 * picture with OnScreen, changes or replays something, and compares with AssertOnScreen.
 * DoSomething performs one deed and, where the control itself does not, records it in the history,
 * so that a walk leaves steps to play back.
 */
namespace Tests.Timeline;

/// <summary>The real body, and the deeds of a user who does not know what comes next.</summary>
public abstract class TimelineTest : ProgramTest
{
    /// <summary>
    /// Front only places the camera, with a flight of length 0. A view that starts with it has no
    /// flight to wait for, and shows just what the actions after it ask for.
    /// </summary>
    protected const string Front = "{0|0|c|0|0|0|0|0|57}", Ribcage = "001160";

    private static readonly string[] Systems =
        ["skeletal", "muscular", "digestive", "respiratory", "nervous", "urogenital", "integumentary", "arteries", "veins"];
    /// <summary>
    /// The whole body stands here twice, so it is drawn half of the time.
    /// </summary>
    private static readonly string[] Regions = ["full_body", "full_body", "thorax", "headneck"];

    protected static TimelineManagerFunctions Player => TimelineManagerFunctions.Required;
    protected static HistoryManager History => HistoryManager.Required;
    protected static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;
    protected static GUIFunctions Commands => GUIFunctions.Required;

    /// <summary>
    /// Leaves on the layer of the other sex are left out, since they are not part of the present
    /// body.
    /// </summary>
    private static IEnumerable<SceneObject> OfThisSex =>
        Leaves.Where(leaf => leaf.Layer == BodyLayers.Default || leaf.Layer == Gender.Layer);

    /// <summary>One line for each structure that can be seen, and one for what the info box describes.</summary>
    protected static string[] OnScreen() =>
    [
        .. OfThisSex.Where(Looks.IsVisible).Select(leaf => $"{leaf.Name}: {Looks.AlphaState(leaf)} {Looks.IsSelected(leaf)}"),
        $"{Gender.getGender()}, described: {Selecting.LastSelectedObject}",
    ];

    protected static void AssertOnScreen(string[] expected, string when)
    {
        string[] actual = OnScreen();
        // The order of the lines counts too. Equal lines in another order fail with both lists in
        // the message empty.
        Assert.True(expected.SequenceEqual(actual),
            $"{when}\nmissing: {string.Join("; ", expected.Except(actual).Take(5))}\nunexpected: {string.Join("; ", actual.Except(expected).Take(5))}");
    }

    protected static void Open(string script) => Assert.True(ViewLoader.Required.executeView(new(script, "qv_test", "Test")));

    /// <summary>Does something to the body and records it the way the program's controls do. Says what it was.</summary>
    protected static string DoSomething(Random random)
    {
        // The ids are read before the deed, because the deed may change the selection and the
        // record must name what it was applied to.
        string ids = string.Join('|', Ids(Selecting.SelectedObjects));
        // Both are drawn even when the deed does not use them. Any draw added or taken away
        // changes the whole walk that a seed stands for.
        string system = Systems[random.Next(Systems.Length)], region = Regions[random.Next(Regions.Length)];
        (string Name, Action Do)[] deeds =
        [
            ("fade", () => { Commands.transparentSelectedObjects(); History.RecordEvent(toFade: ids); }),
            ("hide", () => { Commands.hideSelectedObjects(); History.RecordEvent(toSolid: ids, toHide: ids); }),
            ("show", () => { Commands.solidSelectedObjects(); History.RecordEvent(toShow: ids); }),
        ];
        (string Name, Action Do)[] rareDeeds =
        [
            ($"{system} on in {region}", () => SystemAndRegionManager.Required.TurnSystemOn(system, region)),
            ($"{system} off in {region}", () => SystemAndRegionManager.Required.TurnSystemOff(system, region)),
            ("tap nothing", () => Tap(null)),
            ("select others", () => Selecting.SelectOthers()),
            ("show all", () => Commands.showAll()),
            ("other sex", () => { Gender.setGender(Gender.IsGenderMale() ? "female" : "male"); History.RecordGenderSwap(); }),
        ];
        // Of ten draws, four go to the common deeds, two to the rare ones and four to taps.
        // RandomTap runs only in its own arm, which matters because it sets the selection modes at
        // once.
        var (name, deed) = random.Next(10) switch
        {
            < 4 => deeds[random.Next(deeds.Length)],
            < 6 => rareDeeds[random.Next(rareDeeds.Length)],
            _ => RandomTap(random),
        };
        deed();
        // Waits zero to two frames, so that some deeds come before the work of the last one has
        // ended.
        Frames(random.Next(3));
        return name;
    }

    /// <summary>Mostly where the trouble is: on structures that have companions, a second copy or a twin.</summary>
    private static (string, Action) RandomTap(Random random)
    {
        SceneObject[] visible = [.. OfThisSex.Where(Looks.IsVisible)];
        SceneObject[] choice = random.Next(5) switch
        {
            0 => [.. visible.Where(leaf => XMLFunctions.Required.AllExceptionGroups.Any(leaf.IsWithin))],
            1 => [.. visible.Where(leaf => SystemLoader.Required.DuplicateOf(leaf) is not null)],
            2 => [.. visible.Where(leaf => VisibilityFunctions.Reach(leaf).Count() > 1)],
            3 => [.. visible.Where(Looks.IsSelected)],
            _ => visible,
        };
        // If no visible structure is of the chosen kind, any visible one will do.
        string[] ids = Ids(choice.Length > 0 ? choice : visible);
        // With nothing visible, Next(0) gives 0 and the id is null, which makes this a tap on
        // nothing.
        string? id = ids.ElementAtOrDefault(random.Next(ids.Length));
        (Selecting.ForceMultiSelect, Selecting.ParentSelect) = (random.Next(3) == 0, random.Next(4) == 0);
        // The modes are already set here, but the tap itself waits until the caller runs the deed.
        return ($"tap {id} (multi {Selecting.MultiSelect}, parent {Selecting.ParentSelect})", () => Tap(id));
    }
}
