/*
 * Builds three tables of named steps for driving the program: places to open, deeds to do there,
 * and rounds that change something and then take it back. Nothing runs while a table is built,
 * since the entries are lambdas. Deeds and rounds answer false when a step cannot be had, whereas
 * a missing tile, a failed save or a restart that never asks its question throws. Most places go
 * through Choose, which keeps the tile list in a field that Restart and MakeOwnContent clear.
 * MakeOwnContent has to come before the places that open the user's own tour, card and view.
 */
namespace Drive;

// Where a user may be, what can be done there, and the ways that lead back to the same.
internal sealed partial class Detours
{
    /// <summary>The answer of an end that cannot be had here.</summary>
    private const string NotOffered = "not offered";

    /// <summary>
    /// These titles are typed in when MakeOwnContent saves, and Choose later looks tiles up by
    /// them, so both sides must use the same constants.
    /// </summary>
    private const string OwnCard = "Detour card", OwnTour = "Detour tour";
    private static readonly string[] OwnViews = ["Detour eye", "Detour bone", "Detour body"];

    /// <summary>
    /// Places, Deeds and Rounds make tables of these shapes. They are methods because a field
    /// initializer cannot use instance members such as visitor.
    /// </summary>
    private readonly Dictionary<string, Action> places;
    private readonly Dictionary<string, Func<bool>> deeds;
    private readonly Dictionary<string, Round> rounds;
    /// <summary>
    /// Null means that the list must be fetched again. Whatever adds tiles or starts the program
    /// anew has to set it back to null, or Choose searches an old list.
    /// </summary>
    private AssetContainerContent[]? tiles;

    /// <param name="ModelOnly">The info box may tell of something else now, and the camera stand elsewhere.</param>
    private sealed record Round(Func<bool> Go, bool ModelOnly = false);

    /// <summary>
    /// A place has no answer: one that goes through Choose throws if its tile is missing. A second
    /// title, as in "heartbeat", is a button pressed once the tile is open. A key written twice
    /// would not fail here, as the later entry replaces the earlier.
    /// </summary>
    private Dictionary<string, Action> Places() => new()
    {
        // The menu's own way leads to the body as it was left.
        ["body"] = () => guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, "", "")),
        ["view"] = () => Choose("Muscles of the thigh"),
        ["heart"] = () => Choose("Heart from the front"),
        ["pelvis"] = () => guiMenu.Required.OpenQuickview("view_female_pelvis"),
        ["bone"] = () => Choose("Inside a long bone"),
        ["eye"] = () => guiMenu.Required.OpenQuickview("view_eye_cut_open"),
        ["skull"] = () => Choose("Disarticulated skull"),
        ["table"] = () => guiMenu.Required.OpenQuickview("view_cadaver_back"),
        ["disease"] = () => Choose("Atherosclerosis"),
        ["tour"] = () => ModelTourManager.Required.OpenTour("tour_atherosclerosis", 1),
        ["heartbeat"] = () => Choose("The heartbeat", "Next Step"),
        ["slides"] = () => Choose("Kinds of joint", "Next Slide"),
        ["film"] = () => Choose("One breath"),
        ["slice"] = () => Choose("Liver, stomach and spleen"),
        ["stack"] = () => Choose("The chest, slice by slice"),
        ["muscle"] = () => new MuscleAttachmentsContent("", "400863").OnClick(),
        ["action"] = () => Choose("Elbow flexion"),
        ["landmarks"] = () => new BonyLandmarksContent("1", "000982").OnClick(),
        ["tooth"] = () => new DentalLandmarksContent("1", "400030").OnClick(),
        ["lobes"] = () => new GenericLandmarksContent("1", "450000").OnClick(),
        ["quiz"] = () => Choose("The heart and its beat"),
        ["find"] = () => Choose("Find the bones of the skull"),
        ["owntour"] = () => Choose(OwnTour, "Next Step"),
        ["card"] = () => Choose(OwnCard),
        ["saved"] = () => Choose(OwnViews[1]),
    };

    /// <summary>
    /// The steps of a deed are chained with &amp;&amp;, so the first one refused ends it with
    /// false, and what was done before stays done. In "hidden" the "Show Me" button is optional:
    /// "|| true" lets the deed succeed with or without it.
    /// </summary>
    private Dictionary<string, Func<bool>> Deeds() => new()
    {
        ["select"] = () => visitor.Select(),
        ["more"] = () => visitor.PressAll("multi_select") && visitor.Select() && visitor.Select(1),
        ["near"] = () => visitor.Tap(how: "doubleclick"),
        ["fade"] = () => WithSelection("fade"),
        ["hide"] = () => WithSelection("hide"),
        ["others"] = () => WithSelection("select_others"),
        ["isolate"] = () => WithSelection("isolate"),
        ["details"] = () => WithSelection("Details"),
        ["related"] = () => WithSelection("Related content") && Visitor.Wait(0.5f) && visitor.Press(RelatedContentControl.Required.Items[0].Title),
        ["say"] = () => WithSelection("Pronunciation"),
        ["alone"] = () => (Visitor.HasSelection || visitor.Select()) && visitor.Do("key", "O"),
        ["dissect"] = () => visitor.PressAll("dissect") && visitor.Tap() && Visitor.Wait(0.4f) && visitor.Tap(1),
        ["systems"] = () => visitor.PressAll("systems", "Grid/muscular", "Grid/nervous") && visitor.Do("key", "Escape"),
        ["sex"] = () => visitor.Press("sex"),
        ["undo"] = () => visitor.Do("key", "Z"),
        ["redo"] = () => visitor.Do("key", "Shift+Z"),
        ["reset"] = () => visitor.Do("key", "R"),
        ["flip"] = () => visitor.Press("prone", "xs_flip") && Visitor.Wait(3),
        ["play"] = () => ShowFilmControls() && visitor.Press("Play Pause"),
        ["scrub"] = () => ShowFilmControls() && visitor.Press("Scrubber"),
        ["next"] = () => visitor.Press("Next Step", "Next Slide"),
        ["previous"] = () => visitor.Press("Previous Step", "Previous Slide"),
        ["pins"] = () => visitor.Press("xs_pins", "muscle_innervation") && Visitor.Wait(0.5f) && visitor.Tap(),
        ["answer"] = () => (visitor.Press("Choice") || visitor.Tap()) && Visitor.Wait(0.5f) && visitor.Press("submit", "Submit"),
        ["note"] = () => visitor.PressAll("bar_notes") && visitor.Press("add_note", "phone_note") && Visitor.Wait(0.5f) && visitor.Write("Note") && visitor.Do("key", "Escape"),
        ["draw"] = () => visitor.PressAll("bar_notes", "draw") && visitor.Do("press", "500 500") && visitor.Do("move", "540 540") && visitor.Do("release"),
        ["full"] = () => visitor.Press("full_screen"),
        ["nerve"] = () => visitor.Search("femoral nerve"),
        ["prostate"] = () => visitor.Search("prostate"),
        ["hidden"] = () => WithSelection("hide") && visitor.Search("femur") && Visitor.Wait(0.5f) && (visitor.Press("Show Me") || true),
        ["joystick"] = UseJoystick,
        ["turn"] = () => visitor.Do("key", "Right 12") && visitor.Do("key", "Up 6"),
        ["zoom"] = () => visitor.Do("move", "400 400") && visitor.Do("scroll", "3"),
        ["link"] = () => FollowLink("qxpath://open?i=qv_knee_joint"),
        ["exit"] = () => visitor.Press("exit", "Exit", "isolatemode"),
        ["escape"] = () => visitor.Do("key", "Escape"),
        ["ok"] = () => visitor.Press("ok"),
    };

    /// <summary>
    /// The conditions in front of a round refuse it before anything is touched. The second half of
    /// a round takes back the first, so a new one needs both. "undone search" and "undone other
    /// sex" wait 2.5 seconds before the undo, the buttons in Undone only 0.7.
    /// </summary>
    private Dictionary<string, Round> Rounds() => new()
    {
        ["menu"] = new(() => visitor.PressAll("menu", "resume")),
        ["settings"] = new(() => visitor.PressAll("settings", "close")),
        ["help"] = new(() => visitor.PressAll("help", "close")),
        ["systems"] = new(() => visitor.PressAll("systems") && visitor.Do("key", "Escape")),
        ["search"] = new(() => visitor.PressAll("search") && visitor.Do("key", "Escape")),
        ["notes"] = new(() => !AnnotateMode.Required.IsOn && visitor.PressAll("bar_notes") && visitor.Press(UniversalAppMaster.IsIPhone() ? "back" : "bar_notes")),
        ["full screen"] = new(() => visitor.PressAll("full_screen", "leave_full_screen")),
        ["details"] = new(() => visitor.PressAll("Details", "Exit")),
        // What only one sex has does not stay selected in the other.
        ["other sex"] = new(() => !HasSelectedOfOneSex && visitor.PressAll("sex") && visitor.Press("sex")),
        ["other window"] = new(() => Resize(new(Screen.Height * 0.8f, Screen.Height)) is var size && Visitor.Wait(1) && Resize(size) != size),
        // The settings are out of reach while the picture fills the screen.
        ["other language"] = new(() => !ToolBar.Current.isInFullScreenMode() && Speak("de") && Visitor.Wait(1) && Speak("en")),
        ["other theme"] = new(() => Paint("black") && Visitor.Wait(1) && Paint("white")),
        ["restart"] = new(() => !AnnotateMode.Required.IsOn && Visitor.Wait(1) && Restart(), ModelOnly: true),
        ["undone fade"] = Undone("fade"),
        ["undone hide"] = Undone("hide"),
        ["undone others"] = Undone("select_others"),
        ["undone search"] = new(() => CanUndo && visitor.Search("femoral nerve") && Visitor.Wait(2.5f) && visitor.Do("key", "Z")),
        ["undone other sex"] = new(() => CanUndo && visitor.Search("prostate") && Visitor.Wait(2.5f) && visitor.Do("key", "Z"), ModelOnly: true),
    };

    /// <summary>
    /// Worked out anew at each use, because the screen in front, the bar and isolate mode change
    /// during a run.
    /// </summary>
    private static bool CanUndo => SlidingScreens.Front == null && BarRules.History && !IsolateStructureManager.IsIsolateModeOn();

    /// <summary>
    /// One such object among several selected is enough to refuse the "other sex" round.
    /// </summary>
    private static bool HasSelectedOfOneSex => SelectionFunctions.Required.SelectedObjects
        .Select(UtilityFunctions.getID)
        .Any(id => GenderController.Required.IsGenderedObject(id) && GenderController.Required.IsUniqueToGender(id));

    /// <summary>
    /// Unlike WithSelection, this selects nothing itself: with no selection the round is refused.
    /// The undo is pressed only if the button was.
    /// </summary>
    private Round Undone(string button) => new(
        () => CanUndo && Visitor.HasSelection && visitor.Press(button) && Visitor.Wait(0.7f) && visitor.Do("key", "Z"), ModelOnly: true);

    /// <summary>
    /// Keeps a selection that is already there and makes one only if there is none, so a deed acts
    /// on what earlier deeds selected.
    /// </summary>
    private bool WithSelection(string button) => (Visitor.HasSelection || visitor.Select()) && visitor.Press(button);

    /// <summary>
    /// Two points 20 apart, so that the pointer really moves even if it already stood on the first.
    /// </summary>
    private bool ShowFilmControls() => visitor.Do("move", "400 300") && visitor.Do("move", "420 300");

    /// <summary>
    /// The result is kept in a variable so that the joystick is switched off again also when its
    /// button could not be pressed.
    /// </summary>
    private bool UseJoystick()
    {
        SettingsScreen.JoystickToggle(true);
        bool canUse = Visitor.Wait(0.3f) && visitor.Press("Pan left");
        SettingsScreen.JoystickToggle(false);
        return canUse;
    }

    /// <summary>
    /// Hands the link straight to the handler instead of pressing anything. The answer is that of
    /// the wait.
    /// </summary>
    private static bool FollowLink(string link)
    {
        AndroidShareLinkHandler.Required.handleSharedLinkReceived(link);
        return Visitor.Wait(1);
    }

    /// <summary>
    /// Answers the size before the change, which "other window" uses twice. From 1600 x 1000 it
    /// goes to 800 x 1000 and keeps 1600 x 1000; going back answers 800 x 1000, which differs, so
    /// the round counts. A window that was 800 x 1000 from the start gives no difference and the
    /// round answers false.
    /// </summary>
    private static Vector2 Resize(Vector2 size)
    {
        var before = Screen.Size;
        // The casts cut off fractions: a height of 1001 asks for a width of 800.8 and sets 800.
        Screen.Set((int)size.X, (int)size.Y, Screen.Dpi);
        return before;
    }

    /// <summary>
    /// Answers true only so that it can stand in a chain of &amp;&amp;.
    /// </summary>
    private static bool Speak(string language)
    {
        LocalizationManager.Required.ChangeLanguage(language);
        return true;
    }

    /// <summary>
    /// The comparison turns an assignment into a bool for the &amp;&amp; chain. In C# an assignment
    /// yields the value assigned; the property is not read again.
    /// </summary>
    private static bool Paint(string theme) => (Theme.Current = theme) == theme;

    /// <summary>Closes the program and starts it again, and wants to go on.</summary>
    private bool Restart()
    {
        // The old tiles belong to the program that is about to be closed.
        tiles = null;
        // A new start has a window of its own.
        Host.Desktop.FillsMonitor = false;
        World.Reset();
        Veltis.Program.Boot(asUser: true);
        // The question comes some frames after the start, so the world is stepped until its button
        // is found. After 1201 steps without it the journey fails instead of hanging.
        for (int frame = 0; UiFinder.Find("yes") == null; frame++, World.Step())
        {
            if (frame > 1200) throw new JourneyException("Nobody asks whether to go on.");
        }
        Visitor.Wait(0.5f);
        // Going on loads the saved state over several frames, so the round is not over until the
        // manager says it is loaded.
        visitor.Press("yes");
        while (!SaveStateManager.Required.IsLoaded()) World.Step();
        return true;
    }

    /// <summary>Through its tile, and on to the next step if it has one.</summary>
    private void Choose(string title, string next = "")
    {
        // Fetched on first use and then kept. With two tiles of one title, the first is taken.
        tiles ??= [.. Shelf.Tiles()];
        (Array.Find(tiles, tile => tile.Title == title) ?? throw new JourneyException($"There is no tile \"{title}\".")).OnClick();
        // Without a next button the method returns right after the click, and resting is left to
        // the caller.
        if (next == "") return;
        Rest();
        visitor.Press(next);
    }

    /// <summary>Three saved views, a tour of them and a notecard, made as a user makes them.</summary>
    private void MakeOwnContent()
    {
        // The tour is saved last, so its tile shows that the views and the card were made too.
        // This makes a second call harmless.
        if (Shelf.Tiles().Any(tile => tile.Title == OwnTour)) return;
        string[] shown = ["eye", "heart", "body"];
        // Places and names are paired by position, and Zip stops at the shorter array, so a new
        // view needs an entry in both.
        foreach (var (place, name) in shown.Zip(OwnViews))
        {
            Open(place);
            Save("bar_save_view", name);
        }
        visitor.PressAll("bar_notes");
        Save(UniversalAppMaster.IsIPhone() ? "keep_note" : "Save Note", OwnCard);
        inspection.GoToMenu(byPointer: true);
        visitor.PressAll("Tours Button", "Create Tour");
        // The views are picked by the names they were just saved under, so they must exist before
        // the tour is made.
        foreach (string name in OwnViews) visitor.Do("choose", name);
        Save("Save Tour", OwnTour);
        // Opening "heart" goes through Choose, which may have filled the list before the new tiles
        // existed.
        tiles = null;
    }

    /// <summary>
    /// Presses the button, types the name and confirms with Enter. It throws instead of answering
    /// false, since later places cannot be opened without this content.
    /// </summary>
    private void Save(string button, string name)
    {
        if (!visitor.PressAll(button) || !visitor.Write(name)) throw new JourneyException($"\"{name}\" cannot be saved.");
        visitor.Do("key", "Enter");
        Visitor.Wait(2);
        Rest();
    }
}
