/*
 * Plays a careless user with seeded random deeds. Run goes through the bursts: each does some
 * deeds from the table in DoSomething, then Inspect looks the program over and now and then goes
 * home. Input goes through Hands or is posted directly, and frames pass by World.Step. What is
 * done is noted in done, which is emptied only after going home, so a fault reports the way since
 * then. The choices here come from one Random, so adding, dropping or reordering a single draw
 * changes everything a seed does afterwards.
 */
namespace Drive;

/// <summary>
/// For journeys: a careless user. Clicks, drags, touches and types at random without waiting for anything, and after each
/// burst has the <see cref="Inspection"/> look the program over. The same seed does the same again, but for the order of a quiz.
/// </summary>
internal sealed partial class Monkey(int seed)
{
    private const int BurstsBetweenReports = 100;

    /// <summary>
    /// An entry that stands twice is drawn twice as often, here as in Languages and in the short
    /// lists given to Any.
    /// </summary>
    private static readonly string[] Keys =
        "Z Z Shift+Z Control+Z Space Space H V V O R Escape Enter Tab Left Right Up Down PageDown Control+F W A = -".Split(' ');

    private static readonly string[] HeldKeys = ["Shift", "Control", "P", "T", "Space", "X", "Right", "D"];
    private static readonly string[] Queries = "pharynx heart prostat uter gyrus skin bladder musc lung <b> a".Split(' ');
    private static readonly string[] Systems = "skeletal muscular digestive respiratory nervous urogenital integumentary".Split(' ');
    private static readonly string[] Languages = ["en", "de", "es", "fr", "it", "ja", "ja", "zh-Hans", "zh-Hans"];
    private static readonly string[] ButtonNames = ["isolate", "fade", "hide", "select_others", "undo", "redo", "history", "search", "ok"];

    private static readonly string[] BarButtonNames =
        "systems region sex multi_select dissect full_screen leave_full_screen tools more back history redo refresh".Split(' ');

    private readonly Random random = new(seed);
    private readonly Hands hands = new(() => World.Step());
    private readonly List<string> done = [];
    /// <summary>
    /// Taken before the first resize. Sizes are derived from this one and not from the current one,
    /// or repeated factors of 0.7 would shrink 1000 to 700, then 490, and so on.
    /// </summary>
    private readonly Vector2 firstSize = Screen.Size;

    /// <summary>A folder that gets a picture after every burst, for finding what is ugly.</summary>
    public static string Album { get; set; } = "";

    /// <summary>
    /// A journey can start this with "call Monkey.Run 5 ; 300". MemberPath tries the Run with one
    /// parameter first, but it cannot take two values, so this one is called.
    /// </summary>
    public static void Run(int seed, int bursts) => new Monkey(seed).Run(bursts);

    private void Run(int bursts)
    {
        var inspection = new Inspection(hands);
        // At once, so that the fault tells who complained.
        Log.Written.Add(ObjectInspectionCamera.Required, line =>
        {
            // Any level but an ordinary message counts, so a warning is enough to end the run.
            if (line.Level != LogLevel.Message) throw new InvalidOperationException($"The log complains: {line}");
        });
        for (int burst = 1; burst <= bursts; burst++)
        {
            try
            {
                done.Add($"\nBurst {burst}:");
                for (int deeds = random.Next(1, 12); deeds > 0; deeds--) DoSomething();
                // A report comes with every 100th burst and with the last.
                Inspect(inspection, burst % BurstsBetweenReports == 0 || burst == bursts);
            }
            catch (Exception fault)
            {
                // Put together at once, while the modes, the gate and the texts are still as the
                // fault left them. As a JourneyException it is printed by its message alone, and
                // the journey saves a shot.
                throw new JourneyException(string.Join('\n', string.Join(", ", done), fault is JourneyException ? fault.Message : fault,
                    $"Open: {string.Join(", ", ContentModes.Active.Select(mode => mode.GetType().Name))}",
                    $"Gate: {string.Join(", ", InputGate.Reasons)}. Escape: {string.Join(", ", AndroidBackButtonStack.Instance.IDs)}",
                    $"On screen: {string.Join(" | ", UiFinder.VisibleTexts())}"));
            }
        }
        Console.WriteLine($"Pressed {presses.Values.Count(times => times > 0)} different controls, and never "
            + $"{string.Join(", ", presses.Where(control => control.Value == 0).Select(control => control.Key))}.\n{encounters}");
    }

    /// <summary>Often the user is left where they are, so that the next burst goes deeper.</summary>
    private void Inspect(Inspection inspection, bool reports)
    {
        inspection.Glance();
        // Seven digits for the frame keep the pictures of a run in order when sorted by name.
        if (Album != "") SafeFile.Write(Path.Combine(Album, $"{seed}-{Clock.Frame:D7}.png"), Graphics.Capture().EncodePng());
        // Of five draws, 0 tries the model and goes home, 1 only tries the model, and 2 to 4 leave
        // the user where they are. A burst that reports is always taken home first, so that the
        // figures compare like with like.
        int depth = reports ? 0 : random.Next(5);
        if (depth > 1) return;
        done.Add("(inspection)");
        inspection.TryTheModel();
        if (depth > 0) return;
        inspection.GoHome(byPointer: random.Next(2) == 0);
        done.Clear();
        if (reports) Report();
    }

    private static void Report()
    {
        // The canvas lets go of a picture some redraws after it was last shown, and here few frames are drawn.
        for (int redraw = 0; redraw < 125; redraw++) Graphics.DrawFrame(force: true);
        // Objects with finalizers are only freed by a collection after these have run.
        // GetTotalMemory(true) below collects again, so the order matters for the figure.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // What the finalizers have freed still counts as the process's until then.
        new Tidying().AfterFrame(seconds: 1, wasDrawn: false);
        Console.WriteLine(FormattableString.Invariant(
            $"{Clock.Time / 60:F0} min: heap {GC.GetTotalMemory(true) / 1e6:F1} MB, process {Environment.WorkingSet / 1e6:F0} MB, ")
            + $"{Traces.Objects().Count()} objects, {FavoritesManager.Required.entryList.Count} in the library");
    }

    private void DoSomething()
    {
        // The bounds add up: "< 6" has six chances in 65, "< 8" has two, and "< 44" has the eight
        // from 36 on. The last arm is left with 64 alone, so a new deed needs a larger range or a
        // share of another's.
        Action deed = random.Next(65) switch
        {
            < 6 => () => Poke(OnBody()),
            < 8 => () => Poke(Anywhere()),
            < 13 => () => PokeControl(Any(ButtonNames)),
            < 15 => () => PokeControl(Any([.. UiFinder.VisibleTexts(), ""])),
            < 20 => () => Do("key", $"{Any(Keys)} {Any([1, 1, 4, 15])}"),
            < 22 => WithKeyHeld,
            22 => Drag,
            23 => UseFingers,
            24 => () => Do("scroll", $"{random.Next(-6, 7)}"),
            < 28 => Search,
            < 30 => ChangeSetting,
            < 34 => () => PokeControl(Any(BarButtonNames)),
            < 36 => UseTray,
            < 44 => () => PokeSomeControl(),
            < 50 => WorkTheContent,
            < 53 => DragSomeControl,
            < 55 => BrowseMenu,
            < 60 => OpenSomeKind,
            < 62 => TakeNotes,
            62 => () => PokeControl(Any(["settings", "help"])),
            63 => MakeTour,
            _ => FollowLink,
        };
        deed();
        encounters.Note();
        // Two of the eight choices are zero, so the next deed often follows within the same frame.
        Wait(Any([0, 0, 1, 5, 14, 20, 40, 70]));
    }

    private void Poke(string place)
    {
        // 0 is a double click, 1 to 3 a click, 4 one tap and 5 two taps in a row.
        int how = random.Next(6);
        if (how < 4) Do(how == 0 ? "doubleclick" : "click", place);
        for (int tap = 4; tap <= how; tap++)
        {
            Do("touch", "9 began " + place);
            Do("touch", "9 ended " + place);
        }
    }

    private void PokeControl(string textOrName)
    {
        // Noted before the search, so the trail also shows controls that were not on screen.
        done.Add($"({textOrName})");
        if (UiFinder.Find(textOrName) is { } found) Poke(Place(found.Center));
    }

    private void WithKeyHeld()
    {
        string key = Any(HeldKeys);
        Do("keydown", key);
        Wait(2);
        Poke(OnBody());
        // Any deed may happen under the held key, even another one that holds a key.
        DoSomething();
        // One time in five the focus is lost while the key is down, and its release comes only
        // afterwards.
        if (random.Next(5) == 0) Inputs.Post(new FocusLostEvent());
        Do("keyup", key);
    }

    private void Drag()
    {
        string button = Any(["left", "left", "right", "middle"]);
        Do("press", $"{Anywhere()} {button}");
        Do("move", Anywhere());
        // A deed in the middle of the drag, with the button still down.
        if (random.Next(3) == 0) DoSomething();
        Do("move", Anywhere());
        Do("release", button);
    }

    private void UseFingers()
    {
        var fingers = Enumerable.Range(0, random.Next(1, 4)).Select(_ => Point()).ToArray();
        var way = new Vector2(random.Next(-25, 26), random.Next(-25, 26));
        // The second finger goes along with the others or against them: with a way of (10, 0), by
        // frame 3 it has moved 30 to the right or 30 to the left.
        float second = Any([1, -1]);
        // The wait stands in the loop's step, so all fingers are posted before the frame passes.
        // In frame 0 they touch down at their starting points.
        for (int frame = 0, frames = random.Next(1, 8); frame < frames; frame++, Wait(1))
        {
            foreach (var (finger, start) in fingers.Index())
            {
                var point = start + way * frame * (finger == 1 ? second : 1);
                Inputs.Post(new TouchEvent(finger, frame == 0 ? TouchPhase.Began : TouchPhase.Moved, point));
            }
        }
        if (random.Next(4) == 0) Do("key", Any(Keys));
        // Each finger draws its own ending, so one touch may be canceled while another ends
        // normally.
        foreach (var (finger, start) in fingers.Index()) Do("touch", $"{finger} {Any(["ended", "ended", "canceled"])} {Place(start)}");
    }

    private void Search()
    {
        PokeControl("search");
        Wait(2);
        // Without focus in a text field the query's letters would arrive as shortcuts.
        if (!Inputs.TextFocus) return;
        Do("key", "Control+A");
        Do("type", Any(Queries));
        Wait(Any([0, 30, 30]));
        for (int down = random.Next(6); down > 0; down--) Do("key", "Down");
        Do("key", "Enter");
    }

    private void UseTray()
    {
        // Pressed only when the tray is closed, since the press might otherwise close it.
        if (!SystemsTray.Required.IsOpen()) PokeControl("systems");
        Wait(Any([5, 30, 30]));
        if (random.Next(2) == 0)
        {
            PokeControl(UniversalAppMaster.IsIPad() ? "region" : "region/chevron_right");
            Wait(Any([5, 25]));
            PokeControl(RegionSelector.TextOf(Any([.. RegionSelector.Regions])));
        }
        PokeControl("Grid/" + Any([.. SystemsTray.Required.buttons]).system);
    }

    // What may change behind its control's back.
    private void ChangeSetting()
    {
        int which = random.Next(6);
        done.Add($"(setting {which})");
        // Systems, regions and sex are changed only while the body is in front and the bars offer
        // them, as a user could not do it otherwise. Language and size, 1 and 2, may change at
        // nearly any time.
        bool bodyIsOffered = BarRules.Systems && BarRules.Sex && SlidingScreens.Front == null && !MoviePlayer.Required.IsActive;
        if (which is not (1 or 2) && !bodyIsOffered) return;
        // The slides of the help lie over the settings, and are made anew at every opening.
        if (which == 1 && OnboardingScreenController.Required.IsOpen()) return;
        // Both 4 and 5 turn a system on, twice the chance of turning one off, which keeps the body
        // from emptying.
        if (which == 0) AnatomySearchElement.SwitchGenders();
        else if (which == 1) LocalizationManager.Required.ChangeLanguage(Any(Languages));
        else if (which == 2) Resize(Any([firstSize, new(firstSize.Y, firstSize.X), firstSize * 0.7f, firstSize * new Vector2(1.3f, 0.8f)]));
        else if (which == 3) SystemAndRegionManager.Required.TurnSystemOff(Any(Systems), SystemAndRegionManager.FullBody);
        else SystemAndRegionManager.Required.TurnSystemOn(Any(Systems), Any([SystemAndRegionManager.FullBody, "headneck"]));
    }

    private static void Resize(Vector2 size) => Screen.Set((int)size.X, (int)size.Y, Screen.Dpi);

    private string OnBody()
    {
        var camera = ObjectInspectionCamera.Required.MainCamera;
        // The centers of visible renderers count only when they lie in front of the camera and
        // within the safe area. Anywhere is always among the choices, so the list is not empty
        // even when no renderer qualifies.
        return Any([
            Anywhere(),
            .. Main_QX.Required.AllRenderers.Where(renderer => renderer.Visible)
                .Select(renderer => camera.WorldToScreen(renderer.Bounds.Center))
                .Where(point => point.Z > 0 && Screen.SafeArea.Contains(point.AsVector2())).Select(point => Place(point.AsVector2())),
        ]);
    }

    private string Anywhere() => Place(Point());

    private Vector2 Point() => new(random.Next(Screen.Width), random.Next(Screen.Height));

    /// <summary>
    /// Commands take whole pixels with Y flipped, while a TouchEvent posted directly takes the
    /// point as it is. The invariant culture keeps the digits and signs the same on every machine.
    /// </summary>
    private static string Place(Vector2 point) => FormattableString.Invariant($"{(int)point.X} {(int)Screen.FlipY(point).Y}");

    /// <summary>
    /// The array must not be empty, or the index fails.
    /// </summary>
    private T Any<T>(T[] choices) => choices[random.Next(choices.Length)];

    private void Do(string verb, string rest)
    {
        // Noted before it is carried out, so when a command throws, the trail ends with it.
        done.Add($"{verb} {rest}");
        hands.TryDo(verb, rest);
    }

    private void Wait(int frames)
    {
        // Waits are part of the trail as well, in the form of a "frames" step, because timing
        // decides what a later press meets.
        if (frames > 0) done.Add($"frames {frames}");
        for (int i = 0; i < frames; i++) World.Step();
    }
}
