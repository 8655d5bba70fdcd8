/*
 * Steps through the authored tours on several screens and judges whether the subject of each stop
 * is in view, large enough and uncovered. The tour files are read into blocks, and the player must
 * arrive at the same stops in the same order. FaultOf measures one stop against the space that
 * FreeRoom finds beside or below the info box. Two further tests check how the text box behaves on
 * a phone. The program is not started by the constructor, because device and screen size must be
 * set before Start.
 */
using Authoring.Texts;
using Tests.Timeline;

namespace Tests.Guided;

/// <summary>Plays every stop of content/tours as a user steps through them, and looks whether its subject can be seen.</summary>
public class ShippedTourTests() : ProgramTest(start: false)
{
    /// <summary>Of the outline of what is selected. In a cut model much of a layer lies behind the cut.</summary>
    private const float LeastUncovered = 0.25f;

    /// <summary>Its stop is about the thinnest layer there is, most of which lies behind others from any side.</summary>
    private const string ThinLayer = "stop_gas_exchange_barrier";

    /// <summary>
    /// Applies in place of LeastUncovered to the ThinLayer stop alone.
    /// </summary>
    private const float LeastUncoveredOfThin = 0.15f;

    /// <summary>Of the shorter side of the room beside the info box.</summary>
    private const float LeastSize = 0.15f;

    /// <summary>Of what the text names, in shares of that room: a square of 20 pixels on a tablet.</summary>
    private const float LeastNamed = 0.0006f;

    /// <summary>These words lead beyond the picture, or mean something else.</summary>
    private static readonly HashSet<(string Stop, string Name)> OnlyMentioned =
        [("pressure", "optic nerve"), ("nerve", "retina"), ("passed", "urine"), ("whole", "axis")];

    /// <summary>
    /// Read once for all cases, in the order of file names. Each head is a tour, and its members
    /// are its stops.
    /// </summary>
    private static readonly List<(Block Head, List<Block> Members)> Tours =
        Block.Grouped(Block.Read(Directory.GetFiles(Path.Combine(ProjectRoot, "content/tours"), "*.txt").Order()), "tour", "stop");

    private static ModelTourManager Player => ModelTourManager.Required;

    [Theory]
    [InlineData("IPAD", 1280, 800, GenderController.Male)]
    [InlineData("IPAD", 820, 1180, GenderController.Female)]
    [InlineData("IPHONE", 390, 844, GenderController.Female)]
    [InlineData("IPHONE", 844, 390, GenderController.Male, 47, 21)]
    public void WhatAStopIsAboutCanBeSeenBesideTheBox(string device, int width, int height, string sex, int notch = 0, int foot = 0)
    {
        Host.Options = new() { Device = device };
        Screen.Set(width, height, insets: new(notch, foot, notch, 0));
        Start();

        // Faults are gathered and shown at the end, so one run names every bad stop.
        var faults = new List<string>();
        foreach (var (tour, stops) in Tours)
        {
            Assert.True(Player.OpenTour("tour_" + tour.Key), tour.Key);
            foreach (Block stop in stops)
            {
                // Measuring while the stop changes or the camera moves would judge a passing
                // picture.
                Until(() => !Player.IsChangingStops && !CameraFunctions.Required.animating);
                // Guards against the player and the authored text falling out of step, which would
                // hold a stop to the wrong subject.
                Assert.Equal($"stop_{tour.Key}_{stop.Key}", Player.CurrentTourStop!.Id);
                Seconds(0.2f);
                if (FaultOf(stop) is { } fault) faults.Add($"{tour.Key}, {stop.Key}: {fault}");
                // Set again after each stop is judged, so that the next one is reached from this
                // sex even if a stop has switched it.
                Gender.setGender(sex, skipGenderTimelineSwitch: true);
                // The last stop is not left here; opening the next tour takes over from it.
                if (stop != stops[^1]) Player.GoNext();
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(Complaints);
    }

    [Theory]
    [InlineData(390, 844)]
    [InlineData(844, 390)]
    public void OnAPhoneTheTextStaysAsItsReaderLeavesIt(int width, int height)
    {
        Host.Options = new() { Device = "IPHONE" };
        Screen.Set(width, height);
        Start();
        var line = DefinitionsAndDiseasesControl.Required.AboutThisViewButton;
        Assert.True(Player.OpenTour("tour_heart_in_the_chest"));
        Seconds(2);
        Assert.False(line.IsExpanded);

        Click("About This View");
        Player.GoNext();
        Seconds(2);
        Assert.True(line.IsExpanded);
        // The opening twenty characters are enough to tell which text is shown. A shorter story
        // would throw here.
        Assert.Contains(Player.CurrentStoryText[..20], DefinitionsAndDiseasesControl.Required.definitionText.Text);

        // The third stop selects a structure, and so does a reader who taps one.
        Player.GoNext();
        Seconds(2);
        Assert.NotEmpty(SelectionFunctions.Required.SelectedObjects);
        Assert.True(line.IsExpanded);
        Tap(UtilityFunctions.getID(SelectionFunctions.Required.LastSelectedObject!));
        Player.GoNext();
        Seconds(2);
        Assert.True(line.IsExpanded);

        // A definition is read in between.
        foreach (Action goOn in (Action[])[() => Tap(null), Player.GoNext])
        {
            // The Definition button needs a selection, so the first visible structure is tapped if
            // there is none.
            if (SelectionFunctions.Required.LastSelectedObject == null) Tap(Ids(Leaves.Where(Looks.IsVisible))[0]);
            Seconds(1);
            Click("Definition");
            Seconds(1);
            goOn();
            Seconds(2);
            Assert.Contains(Player.CurrentStoryText[..20], DefinitionsAndDiseasesControl.Required.definitionText.Text);
        }

        Player.ExitAndCleanUp();
        Assert.True(Player.OpenTour("tour_heart_in_the_chest"));
        Seconds(2);
        // The reader's choice lasts for one tour, and a newly opened one begins folded.
        Assert.False(line.IsExpanded);
    }

    [Theory]
    [InlineData("tour_heartbeat", "de")]
    [InlineData("tour_heart_in_the_chest", "fr")]
    public void OnAPhoneOnItsSideALongNameLeavesTextAndButtonsInReach(string tour, string language)
    {
        Host.Options = new() { Device = "IPHONE" };
        Screen.Set(844, 390, insets: new(47, 21, 47, 0));
        Start();
        LocalizationManager.Required.ChangeLanguage(language);
        Assert.True(Player.OpenTour(tour));
        Seconds(2);

        // Takes the visible structure with the longest name in the chosen language, the worst case
        // for the room left to text and buttons.
        Tap(UtilityFunctions.getID(Leaves.Where(Looks.IsVisible).MaxBy(leaf => SelectedObjectInfoControl.NameOf(leaf).Length)!));
        Seconds(1);
        Assert.All(((string[])["about_this_view", "fade", "definition"]).Select(LocalizationManager.Text), text => Assert.True(Shows(text), text));
        Click(LocalizationManager.Text("definition"));
        Seconds(1);
        Assert.InRange(DefinitionsAndDiseasesControl.Required.Data.TargetHeight, 100, 300);
        Assert.InRange(InfoBox.Required.TargetHeight, 300, InfoBox.Required.MaxHeight);
    }

    /// <summary>
    /// Returns the first fault found, or null for a good stop. The order matters, as size and
    /// visibility mean little for a subject that is missing or outside the room.
    /// </summary>
    private static string? FaultOf(Block stop)
    {
        var framed = AuthoredSubject.FramedBy(stop);
        if (!framed.IsThere) return "what it frames is not there";
        Rect outline = framed.Outline, room = FreeRoom(below: InfoBoxPositioner.Required.StandsAboveBody);
        // What is wide may have gone below the box on any screen.
        if (outline.Max.X > room.Max.X) room = FreeRoom(below: true);
        if (!room.Contains(outline.Min) || !room.Contains(outline.Max)) return $"it lies in {outline}, and only {room} is free";
        // The longer side of the subject is held against the shorter side of the room: in a room
        // of 800 by 600 it must reach 90 pixels.
        if (MathF.Max(outline.Width, outline.Height) < MathF.Min(room.Width, room.Height) * LeastSize) return "it is too small";
        // A share of the area: 800 by 600 pixels times 0.0006 is 288 pixels.
        float least = LeastNamed * room.Width * room.Height;
        var unseen = AuthoredSubject.NamedIn(Player.CurrentStoryText)
            .Where(named => !OnlyMentioned.Contains((stop.Key, named.Name)) && named.Subject.PixelsSeenIn(room) < least).ToArray();
        if (unseen is [var (name, _), ..]) return $"its text names the {name}, which is there but can hardly be seen";
        // A stop that selects nothing has no outline to judge and is good at this point.
        if (!stop.Lines("select").Any()) return null;

        var selected = AuthoredSubject.Selected();
        if (!selected.IsThere) return "what it selects is not there";
        if (!room.Contains(selected.Outline.Center)) return "what it selects is out of sight";
        // With a fifth uncovered, an ordinary stop fails against 0.25, while the thin layer passes
        // against 0.15.
        float leastUncovered = Player.CurrentTourStop!.Id == ThinLayer ? LeastUncoveredOfThin : LeastUncovered;
        return selected.Uncovered is var uncovered && uncovered < leastUncovered ? $"only {uncovered:P0} of what it selects is uncovered" : null;
    }

    /// <summary>In pixels: between the bars, and left of the box or below it.</summary>
    internal static Rect FreeRoom(bool below)
    {
        // Pixels per scaled unit. The bars are measured in scaled units and the box in pixels, so
        // just the bars are multiplied.
        float pixels = Screen.Height / ScalingManager.ScaledScreenHeight();
        Rect box = InfoBox.Required.Rect.ScreenArea;
        // Heights count from the bottom. Below the box the room ends at its lower edge; beside it,
        // at its left edge and under the top bar.
        Vector2 far = below ? new(Screen.Width, box.Min.Y) : new(box.Min.X, Screen.Height - ScreenRoom.Taken.Top * pixels);
        return Rect.Between(new Vector2(ScreenRoom.Taken.Left, ScreenRoom.Taken.Bottom) * pixels, far);
    }
}
